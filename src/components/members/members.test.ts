/*
 * Covers rows, tag counts, folding sections, the message about a full zone, and the paging of a
 * people search. Components are rendered through TestBed and judged by the text in their DOM,
 * while the limit and the search are called directly. Providers that would supply labels, dialogs
 * or the member's own profile are replaced by small stubs, so each case states the whole situation
 * it depends on.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { describe, expect, it } from 'vitest';
import { type Question, Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { RoleLabels } from '../../providers/role-labels';
import type { MemberProfile, MemberSummary } from '../../records/members';
import type { LabelsConfig } from '../../records/settings';
import type { Zone, ZoneStatus } from '../../records/zones';
import { EachMember, MatchSection } from './match-section';
import { isLimitMessage, MemberLimit } from './member-limit';
import { MemberRow } from './member-row';
import { PeopleSearch } from './people-search';
import { OWN_PROFILE } from './profile-variants';
import { FOUND, FOUND_BY_COMPANY, INFLUENCERS, INVITED, type RowVariant } from './row-variants';
import { TagBlock } from './tag-block';

const ravi: MemberSummary = {
  id: '9',
  name: 'Ravi Shenoy',
  profile_image: null,
  designation: 'Chef',
  age: 41,
  city: 'Bengaluru',
  country: 'India',
  attribute_2: 'Lumen Studio',
  membership_role: 'driver',
};
const mask: MemberSummary = { ...ravi, id: '_x', user_mode: 'AVATAR', city: undefined };
const chef = { role: 'driver', shows: ['designation', 'location'] };

/**
 * Each role gets all three fields, with visible 1 for those listed and 0 for the others. Called
 * without roles it gives a configuration with no roles and no fields.
 */
function labels(...roles: { role: string; shows: string[] }[]): LabelsConfig {
  const fields = roles.map(({ role, shows }) => [
    role,
    ['designation', 'age', 'location'].map(key => ({ key, visible: shows.includes(key) ? 1 : 0 })),
  ]);
  return {
    roles: roles.map(({ role }) => ({ value: role, label: role })),
    fields: Object.fromEntries(fields),
  };
}

describe('a row says of a member', () => {
  // The role counts just for some variants. With alumni as the sole role, a driver's row still
  // follows it and shows the age, 41; once driver is there too, the driver's own fields win.
  // Without roles, FOUND leaves the bare name, whereas FOUND_BY_COMPANY and INFLUENCERS show their
  // facts regardless.
  it.each<{ variant: RowVariant; member?: MemberSummary; roles?: LabelsConfig; button: string; below?: string }>([
    { variant: FOUND, roles: labels(chef), button: 'Ravi Shenoy Chef', below: 'Bengaluru, India' },
    { variant: FOUND, roles: labels({ role: 'alumni', shows: ['age'] }), button: 'Ravi Shenoy', below: '41' },
    {
      variant: FOUND,
      roles: labels(chef, { role: 'alumni', shows: [] }),
      button: 'Ravi Shenoy Chef',
      below: 'Bengaluru, India',
    },
    { variant: FOUND, button: 'Ravi Shenoy' },
    { variant: FOUND_BY_COMPANY, button: 'Ravi Shenoy', below: 'Lumen Studio' },
    { variant: INFLUENCERS, button: 'Ravi Shenoy Chef, 41, Bengaluru, India' },
    { variant: INFLUENCERS, member: mask, button: 'Ravi Shenoy India' },
    { variant: INVITED, button: 'Ravi Shenoy 41, Bengaluru, India' },
  ])('$button, $below', async ({ variant, member = ravi, roles = labels(), button, below }) => {
    TestBed.configureTestingModule({ providers: [{ provide: RoleLabels, useValue: { labels: () => roles } }] });
    const fixture = TestBed.createComponent(MemberRow);
    fixture.componentRef.setInput('member', member);
    fixture.componentRef.setInput('variant', variant);
    await fixture.whenStable();
    const row: HTMLElement = fixture.nativeElement;
    // Takes direct children only, so that the name and second line inside .lines stay apart from
    // the line that stands directly in .member.
    const texts = (parent: string) =>
      [...row.querySelectorAll(`${parent} > :is(strong, .second)`)].map(line => line.textContent).join(' ');
    expect(texts('.lines')).toBe(button);
    expect(texts('.member')).toBe(below ?? '');
  });
});

it('a #tag with a single follower says so', async () => {
  const block = TestBed.createComponent(TagBlock);
  // One tag with a single follower and one with two, to set the singular against the plural
  // although the label passed in is plural.
  const tags = [1, 2].map(followers_count => ({ name: `tag${followers_count}`, followers_count, stories_count: 0 }));
  const inputs = { tags, group: 'WORK', variant: OWN_PROFILE, labels: { followers: ' followers' } };
  for (const [name, value] of Object.entries(inputs)) block.componentRef.setInput(name, value);
  await block.whenStable();
  const counts = [...(block.nativeElement as HTMLElement).querySelectorAll('small')];
  expect(counts.map(({ textContent }) => textContent.trim().replace(/\s+/g, ' '))).toEqual([
    '1 follower',
    '2 followers',
  ]);
});

describe('a section of matches', () => {
  // A host is needed because the section requires a projected eachMember template, which inputs
  // alone can't supply.
  @Component({
    imports: [EachMember, MatchSection],
    template: `
      <match-section heading="MATCHES" [members]="members()">
        <i *eachMember="let member">{{ member.name }}</i>
      </match-section>
    `,
  })
  class Page {
    readonly members = signal<readonly MemberSummary[]>([]);
  }

  it('shows five rows first, and once unfolded as many as there were', async () => {
    // There is nothing to scroll here.
    Element.prototype.scrollIntoView = () => undefined;
    const fixture = TestBed.createComponent(Page);
    // The same member fills the whole list; rows are tracked by index, so equal ids don't matter.
    const found = (count: number) => Array<MemberSummary>(count).fill(ravi);
    const shown = async (count: number) => {
      fixture.componentInstance.members.set(found(count));
      await fixture.whenStable();
      const button: HTMLButtonElement | null = fixture.nativeElement.querySelector('button');
      return [fixture.nativeElement.querySelectorAll('i').length, button?.textContent?.trim()];
    };
    // Nobody means no section at all. Five members fit the first five rows, so no button appears;
    // the sixth is held back and brings it.
    expect(await shown(0)).toEqual([0, undefined]);
    expect(await shown(5)).toEqual([5, undefined]);
    expect(await shown(6)).toEqual([5, 'View More...']);
    fixture.nativeElement.querySelector('button').click();
    expect(await shown(6)).toEqual([6, 'View Less']);
    // Unfolding set the number of rows to the 6 members of that moment. With 20 members the
    // section therefore still shows 6 and counts as open, and the next tap folds it back to 5.
    expect(await shown(20)).toEqual([6, 'View Less']);
    fixture.nativeElement.querySelector('button').click();
    expect(await shown(20)).toEqual([5, 'View More...']);
  });
});

describe('a full zone', () => {
  const zone = { member_limit: 10 } as Zone;
  // The email must equal the one in the stubbed profile, or a MEMBER would not be taken for the
  // person who invites.
  const status = (role: 'MEMBER' | 'FOUNDER') =>
    ({ user: { email: 'a@b.in' }, role: [role], mute: false }) as ZoneStatus;
  const words = 'Sorry! You have exceeded to limit of 10 members';
  const texts = {
    exceeded_limit_of: 'More than ',
    contact_admin: '! Ask the admin',
    send_approval_request: '! Ask for more',
    okay: 'Okay',
    cancel: 'Cancel',
  };

  // Only a plain member without a message from the server is sent to the admin and loses the
  // cancel button. An unknown status counts as not plain, and a refusal from the server keeps its
  // own words and both buttons even for a MEMBER.
  it.each([
    { asks: 'MEMBER' as const, buttons: ['okay'], message: 'More than 10! Ask the admin', mayAsk: false },
    { asks: 'FOUNDER' as const, buttons: ['cancel', 'okay'], message: 'More than 10! Ask for more', mayAsk: true },
    { asks: undefined, buttons: ['cancel', 'okay'], message: 'More than 10! Ask for more', mayAsk: true },
    { asks: 'MEMBER' as const, refused: words, buttons: ['cancel', 'okay'], message: words, mayAsk: true },
  ])('offers $buttons with "$message" to $asks', async ({ asks, refused, buttons, message, mayAsk }) => {
    const questions: Question[] = [];
    // The answer is okay in every case, so a false result can come only from the member being
    // plain, not from a cancelled dialog.
    const ask = async (question: Question) => {
      questions.push(question);
      return 'okay';
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: Overlays, useValue: { ask } },
        { provide: ProfileService, useValue: { me: () => ({ email: 'a@b.in' }) } },
      ],
    });
    const limit = TestBed.inject(MemberLimit);
    expect(await limit.tell(zone, asks ? status(asks) : null, texts, refused)).toBe(mayAsk);
    expect(questions.map(question => [Object.keys(question.buttons), question.message])).toEqual([[buttons, message]]);
  });

  // A known beginning anywhere in the text is enough, in each of the three languages; an empty
  // text contains none of them.
  it('is recognised by what the server says', () => {
    const others = ['Sorry, this zone is gone', ''];
    expect([words, 'माफ़ करना! आप 10 से ज़्यादा', 'ಕ್ಷಮಿಸಿ! ನೀವು 10', ...others].map(isLimitMessage)).toEqual([
      true,
      true,
      true,
      false,
      false,
    ]);
  });
});

// The own id is '1_mask' while the first page lists '1': both count as the same member, so that
// entry must vanish from the users.
it('a search lists everybody but the member, page after page', async () => {
  TestBed.configureTestingModule({
    providers: [{ provide: ProfileService, useValue: { me: () => ({ id: '1_mask' }) as MemberProfile } }],
  });
  const pages = [
    { users: [{ ...ravi, id: '1' }, ravi], name: [ravi], user_count: 3 },
    { users: [mask], name: [], user_count: 3 },
    { users: [], name: [], user_count: 3 },
  ].map(page => ({ company_name: [], designation: [], location: [], ...page }));
  // The search injects the profile while it is constructed, hence the injection context. Pages are
  // counted from 1, the array from 0.
  const search = TestBed.runInInjectionContext(() => new PeopleSearch(async (_, page) => pages[page - 1]));
  await search.first();
  await search.next();
  expect(search.emptyPage()).toBe(false);
  // After two pages the 2 + 1 users listed already equal the count of 3, so the section's own
  // paging would stop. Calling next directly still asks for the third page, whose lack of users
  // marks the end.
  await search.next();
  expect(search.emptyPage()).toBe(true);
  expect([search.users(), search.byName(), search.byCompany()]).toEqual([[ravi, mask], [ravi], []]);
  // The total is the first page's user_count and includes the searching member, so it stays 3
  // although two users are shown.
  expect(search.total()).toBe(3);
});
