/*
 * Checks that `chooseFiles` keeps its input in the document until `change` or `cancel`, then
 * removes it.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { chooseFiles } from './choose-files';

afterEach(() => vi.restoreAllMocks());

it.each(['change', 'cancel'])('the chooser stands in the document until the member is done: %s', async end => {
  // The mocked click opens nothing, but its recorded `this` leads to the input.
  const click = vi.spyOn(HTMLInputElement.prototype, 'click').mockReturnValue();
  const chosen = chooseFiles();
  const chooser = click.mock.contexts[0] as HTMLInputElement;
  expect(chooser.isConnected).toBe(true);
  chooser.dispatchEvent(new Event(end));
  expect(await chosen).toEqual([]);
  expect(chooser.isConnected).toBe(false);
});
