/*
 * Runs the way from SEND to the server with a real HomeComposer, while the APIs, overlays and
 * navigation are faked. The tests cover what must not happen: a card sent to the wrong people,
 * under another identity, or twice. Composers made within one test share their drafts through
 * HomeDrafts, which is how one timeline can take over from another. Time is faked too, so waits
 * end only when a test moves the clock.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Refusal } from '../../device/refusal';
import { CardApi } from '../../providers/api/card-api';
import { Failure } from '../../providers/api/failure';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { MemberApi } from '../../providers/api/member-api';
import { ZoneApi } from '../../providers/api/zone-api';
import { EventLog } from '../../providers/event-log';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { MemberState } from '../../providers/member-state';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { Realtime } from '../../providers/realtime';
import type { CardPage } from '../cards/card-page';
import { HomeComposer } from './home-composer';

/**
 * Stands for an answer that never came. HomeComposer turns a refusal into an empty list of zones
 * but passes this one on.
 */
const lost = new Failure('');
const riders = { id: '5', name: 'Sunday Riders', zone_type: 'PRIVATE', hashtags: [] };

/** The server, answering as the test says. */
const cards = { publish: vi.fn() };
const zones = { grouped: vi.fn() };
const members = { collection: vi.fn() };
/** The member, who reads the toasts and picks a zone. */
const overlays = {
  toastFailure: vi.fn(),
  // Hands back the promise itself, so a lost list still rejects in popupListZones. As plain
  // functions, this and the next one aren't touched when the mocks are reset.
  unlessQuick: (_: string, work: Promise<unknown>) => work,
  during: (_: string, work: () => unknown) => work(),
};
const navigation = { popover: vi.fn() };

/** A home timeline with its composer open. */
function home(): HomeComposer {
  const page = { isOnTop: true, scrollUp: () => {}, reload: () => {} } as unknown as CardPage;
  const composer = TestBed.runInInjectionContext(() => new HomeComposer(page));
  // After the scroll, publish gives up on a composer that isn't open.
  composer.open();
  return composer;
}

/**
 * The draft has no tags of its own here, so the text needs a #tag, or publish stops at a toast.
 */
function write(composer: HomeComposer, text: string): void {
  composer.draft.update(draft => ({ ...draft, title: { text, picks: [] } }));
}

/**
 * Publishing waits for the page to scroll, on the faked clock: awaiting it before the timers run
 * would never end.
 */
async function send(composer: HomeComposer): Promise<void> {
  const published = composer.publish();
  await vi.runAllTimersAsync();
  await published;
}

beforeEach(() => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      { provide: CardApi, useValue: cards },
      { provide: ZoneApi, useValue: zones },
      { provide: MemberApi, useValue: members },
      { provide: HashtagApi, useValue: { similar: async () => [] } },
      { provide: Overlays, useValue: overlays },
      { provide: Navigation, useValue: navigation },
      { provide: EventLog, useValue: { log: () => {} } },
      { provide: LanguagesProvider, useValue: { section: () => signal({}) } },
      { provide: ProfileService, useValue: { me: signal({ id: '7' }) } },
      { provide: Realtime, useValue: {} },
    ],
  });
});

afterEach(() => {
  vi.useRealTimers();
  // The mocks are shared by the whole file, so answers and counted calls must not reach the next
  // test.
  vi.resetAllMocks();
});

it('a card doesn’t go to everybody because the list of zones got lost, and is sent once it is there', async () => {
  zones.grouped.mockRejectedValue(lost);
  const composer = home();
  write(composer, 'For friends only #dinner');
  await send(composer);
  expect(overlays.toastFailure).toHaveBeenCalledExactlyOnceWith(lost);
  expect(composer.draft().title.text).toBe('For friends only #dinner');
  expect(cards.publish).not.toHaveBeenCalled();

  // The lost list has been forgotten, so this second SEND asks the server again.
  zones.grouped.mockResolvedValue([riders]);
  navigation.popover.mockResolvedValue({ data: riders, tags: [] });
  await send(composer);
  expect(cards.publish).toHaveBeenCalledExactlyOnceWith('post', expect.objectContaining({ zone_id: '5' }));
  expect(composer.draft().title.text).toBe('');
});

it('whoever has been put into a first zone since the start is asked where the card is to go', async () => {
  zones.grouped.mockResolvedValueOnce([]).mockResolvedValue([riders]);
  const composer = home();
  // The empty list must have come in and been forgotten before SEND; otherwise publish would wait
  // for that same list and find no zone to ask about.
  await vi.runAllTimersAsync();
  write(composer, 'For my new friends #dinner');
  await send(composer);
  expect(navigation.popover).toHaveBeenCalledOnce();
  // The popover has no answer set, which counts as a closed picker, so nothing is sent.
  expect(cards.publish).not.toHaveBeenCalled();
});

it('a card never goes out under the mask when it was put on after SEND', async () => {
  // Passing true means the same member, so the draft stays; the raised identity is what publishing
  // compares with the one at SEND.
  const putOnMask = () => {
    TestBed.inject(MemberState).drop(true);
    TestBed.inject(GlobalStore).identity.update(n => n + 1);
  };
  const composer = home();
  write(composer, 'Says Asha #tea');
  // While the member's zones are on their way
  zones.grouped.mockImplementation(async () => (putOnMask(), []));
  await send(composer);
  expect(cards.publish).not.toHaveBeenCalled();

  // And before a lost card is sent once more
  zones.grouped.mockResolvedValue([]);
  // The lost card isn't found among the member's own, so it can't pass for delivered.
  members.collection.mockResolvedValue([]);
  cards.publish.mockImplementation(async () => {
    putOnMask();
    throw lost;
  });
  await send(composer);
  expect(cards.publish).toHaveBeenCalledOnce();
  // Exactly one toast for both rounds: the first one ended silently, before anything was sent.
  expect(overlays.toastFailure).toHaveBeenCalledExactlyOnceWith(new Refusal('other_identity'));
  expect(composer.draft().title.text).toBe('Says Asha #tea');
});

it('a card is published once, though another home timeline takes it over', async () => {
  zones.grouped.mockResolvedValue([]);
  members.collection.mockResolvedValue([]);
  let loseAnswer = () => {};
  // Only the first call hangs until loseAnswer runs; a later one gets undefined, which counts as
  // success.
  cards.publish.mockReturnValueOnce(new Promise((_, fail) => (loseAnswer = () => fail(lost))));
  const first = home();
  write(first, 'Whose umbrella is this? #lostandfound');
  const published = first.publish();
  // Long enough to get past the 500 ms of scrolling, so the first card is on its way.
  await vi.advanceTimersByTimeAsync(1000);

  // While it is on its way
  void home().publish();
  // The second composer holds the same draft and has ample time to send it, yet the count must
  // stay at one.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(cards.publish).toHaveBeenCalledOnce();
  loseAnswer();
  await published;

  // And when it has to be sent again: the server knows it by its id.
  const last = home();
  await send(last);
  const ids = cards.publish.mock.calls.map(([, card]) => card.request_id);
  // Proves two things: there were exactly two calls, and both carried the same id.
  expect(ids).toEqual([ids[0], ids[0]]);
  expect(last.draft().title.text).toBe('');
});
