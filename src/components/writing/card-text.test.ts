import { TestBed } from '@angular/core/testing';
import { describe, expect, it, vi } from 'vitest';
import { Navigation } from '../../providers/navigation';
import { receivedForm } from '../../text/mentions';
import { CardText } from './card-text';

const ann = receivedForm({ id: '17_a', name: 'Ann <b>Lee</b>' });

describe('card-text', () => {
  const push = vi.fn();

  async function shown(text: string): Promise<HTMLElement> {
    TestBed.configureTestingModule({ providers: [{ provide: Navigation, useValue: { push } }] });
    const fixture = TestBed.createComponent(CardText);
    fixture.componentRef.setInput('text', text);
    await fixture.whenStable();
    return fixture.nativeElement;
  }

  // The first row gets a blank between "Hi" and the mention, but none before the comma. In the
  // second, blanks part the two mentions and "now".
  it.each([
    ['Hi' + ann + ', welcome', 'Hi @Ann <b>Lee</b>, welcome'],
    [`${ann}${ann}now`, '@Ann <b>Lee</b> @Ann <b>Lee</b> now'],
    [`see ${ann} there (${ann}).`, 'see @Ann <b>Lee</b> there (@Ann <b>Lee</b>).'],
    ['<img src=x onerror="alert(1)"> {"id": 5}', '<img src=x onerror="alert(1)"> {"id": 5}'],
  ])('%s', async (received, text) => {
    const element = await shown(received);
    expect(element.textContent).toBe(text);
    expect(element.querySelector('img, b')).toBeNull();
  });

  it('opens whom it mentions, by the whole id', async () => {
    const element = await shown(`Thanks ${ann}`);
    element.querySelector('button')?.click();
    // The id has to arrive whole, with what follows its underscore.
    expect(push).toHaveBeenCalledWith('YourProfilePage', { id: '17_a' });
  });

  // The javascript: text stays plain. The comma shows as part of the link but isn't in its
  // address.
  it('links web addresses only, apart from the app', async () => {
    const element = await shown('javascript:alert(1) www.a.bc, x');
    const links = [...element.querySelectorAll('a')];
    expect(links.map(link => [link.getAttribute('href'), link.textContent])).toEqual([
      ['http://www.a.bc', 'www.a.bc,'],
    ]);
    expect(links[0].rel).toContain('noopener');
  });
});
