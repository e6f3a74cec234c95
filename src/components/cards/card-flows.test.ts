/*
 * Runs Reactions, Votes, Ratings and Replies against a real CardStore and CardState, while the
 * server, the dialogs and the navigation are mocks. A test puts a card into the store, starts a
 * tap, moves the fake clock on and reads the outcome from the store, the draft or the calls of the
 * mocks. The cards share the id '1', so `shown()` and `page.state.of('1')` speak of the same one.
 * The mocks live as long as the module and are reset after a test, so answers have to be set
 * before the tap that needs them.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Failure } from '../../providers/api/failure';
import { CardApi } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import { GlobalStore } from '../../providers/global-store';
import { Navigation } from '../../providers/navigation';
import { changeSender } from '../../providers/on-its-way';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { Realtime } from '../../providers/realtime';
import type { FeedItem, Story, StoryViewerState } from '../../records/card';
import type { SentAttachment } from '../../records/media';
import { NO_MEDIA } from '../media/picked-media';
import { CardPage } from './card-page';
import { CARD_SERVICES } from './card-services';
import { CardState } from './card-state';
import { HOME_CARDS } from './card-variants';
import { Ratings } from './ratings';
import { Reactions } from './reactions';
import { Replies } from './replies';
import { Votes } from './votes';

/**
 * The id has a suffix, while the second option below belongs to '7'. The test of the own answer
 * expects the two to be taken for the same member.
 */
const me = { id: '7_mask', name: 'Asha' };
/**
 * The first option is somebody else's and has 4 votes, so one more makes 5. The poll and the
 * question share this very array, and tests compare with it, so a test must not change it in
 * place.
 */
const options = [
  { id: 'a', name: 'Pizza', response_count: 4, user: { id: '9', name: 'Ann' } },
  { id: 'b', name: 'Dosa', response_count: 0, user: { id: '7', name: 'Asha' } },
];
const refusal = new Failure('Not today', 0);

/**
 * Lays the given fields over a card with 3 likes and no answer, one level deep: `card({ likes: 4
 * }, { liked: 1 })` keeps dislikes 0 and has no type. The cast is needed because the record is
 * incomplete.
 */
function card(feed: Partial<Story>, user: Partial<StoryViewerState> = {}): FeedItem {
  return {
    id: 'entry',
    feed: {
      id: '1',
      title: 'Lunch',
      likes: 3,
      dislikes: 0,
      user: { id: '9' },
      comments: [],
      latest_comments: [],
      ...feed,
    },
    user: { liked: 0, disliked: 0, is_answered: 0, user_responses: [], ...user },
  } as unknown as FeedItem;
}
const post = card({ type: 'Story.Post' });
const poll = card({ type: 'Story.Poll', poll_type: 'poll', options });
const question = card({ type: 'Story.Poll', poll_type: 'recommend', options });
const review = card({ type: 'Story.Review', votes: 2 });

/** The server, answering when the test says so. */
const api = {
  like: vi.fn(),
  dislike: vi.fn(),
  undoReaction: vi.fn(),
  vote: vi.fn(),
  rate: vi.fn(),
  recommend: vi.fn(),
  respond: vi.fn(),
  comment: vi.fn(),
  card: vi.fn(),
};
/** The member, tapping one of the buttons that are offered. */
const overlays = {
  ask: vi.fn(),
  tell: vi.fn(),
  tellFailure: vi.fn(),
  toast: vi.fn(),
  // A plain function and not a mock, so resetting the mocks doesn't touch it. It starts the work
  // at once, with no loader around it.
  during: (_: string, work: () => unknown) => work(),
};
const navigation = { popover: vi.fn() };

let page: CardPage;
/**
 * Reads the store anew with every call, so call it again after a change. The card must have been
 * put there before, as the `!` only silences the compiler.
 */
const shown = (): FeedItem => TestBed.inject(CardStore).get('1')()!;
/**
 * Hands the card back, so that storing it fits into the argument of a tap.
 */
const show = (item: FeedItem): FeedItem => {
  TestBed.inject(CardStore).put(item);
  return item;
};
/** An answer that the test gives when it likes. */
function later() {
  // A promise runs its function at once, so both are set before `later` returns.
  let resolve!: (answer: unknown) => void;
  let reject!: (error: Failure) => void;
  const promise = new Promise((yes, no) => ((resolve = yes), (reject = no)));
  return { promise, resolve, reject };
}
/**
 * Moves the fake clock by two seconds and lets promises go on in between. Awaiting a tap whose
 * answer is still held back would hang, so such tests start it with `void` and call this instead.
 */
const settled = () => vi.advanceTimersByTimeAsync(2000);

beforeEach(() => {
  // Comes first, so that timers started by the services and the tests already run on the fake
  // clock.
  vi.useFakeTimers();
  // Every text is its own name.
  const label = (name: string) => name;
  // Has only the parts of a page that the tests call for. It is made anew each time, as drafts and
  // ratings live in its state and would otherwise reach the next test.
  page = { variant: HOME_CARDS, state: new CardState(), label, isInFront: true } as unknown as CardPage;
  TestBed.configureTestingModule({
    providers: [
      CARD_SERVICES,
      { provide: CardPage, useFactory: () => page },
      { provide: CardApi, useValue: api },
      { provide: Overlays, useValue: overlays },
      { provide: Navigation, useValue: navigation },
      { provide: Realtime, useValue: {} },
      { provide: ProfileService, useValue: { me: signal(me) } },
    ],
  });
});

afterEach(() => {
  vi.useRealTimers();
  // Takes away the calls as well as the answers. A mock without an answer gives undefined, which
  // the test of the back key relies on.
  vi.resetAllMocks();
});

describe('likes', () => {
  it('two quick taps reach the server in their order, and the later one stays', async () => {
    const liked = later();
    api.like.mockReturnValue(liked.promise);
    api.undoReaction.mockResolvedValue(card({ likes: 3 }, { liked: 0 }));
    const reactions = TestBed.inject(Reactions);

    void reactions.tap('like', show(post));
    expect(shown().feed.likes).toBe(4);
    // This tap still brings the card with liked 0, yet it has to become an undo. What counts is
    // what the first tap has left behind, not the argument.
    void reactions.tap('like', post);
    await settled();
    // Two seconds have gone by and the first request is still open, so the second one has to wait
    // for it. Sent side by side they could arrive the other way round.
    expect(api.undoReaction).not.toHaveBeenCalled();

    liked.resolve(card({ likes: 4 }, { liked: 1 }));
    await settled();
    expect(api.undoReaction).toHaveBeenCalledOnce();
    expect(shown()).toMatchObject({ feed: { likes: 3 }, user: { liked: 0 } });
  });

  it('a refused like keeps its look and holds up nothing', async () => {
    api.like.mockRejectedValue(refusal);
    api.dislike.mockResolvedValue(card({ likes: 3, dislikes: 1 }, { disliked: 1 }));
    const reactions = TestBed.inject(Reactions);
    await reactions.tap('like', show(post));
    // The refusal takes nothing back: liked stays 1. The dislike after it still goes out, and its
    // answer sets likes to 3 and dislikes to 1.
    expect(shown().user.liked).toBe(1);
    await reactions.tap('dislike', shown());
    expect(shown()).toMatchObject({ feed: { likes: 3, dislikes: 1 }, user: { disliked: 1 } });
  });
});

describe('votes', () => {
  // Puts the card into the store with every tap, so a second tap starts again from the card it is
  // given.
  const tap = (item: FeedItem, option = options[0]) => TestBed.inject(Votes).response(show(item), option);

  it('counts at once, then as the server has it', async () => {
    const counted = later();
    overlays.ask.mockResolvedValue('vote');
    api.vote.mockReturnValue(counted.promise);
    // The vote itself is answered with a mere `true`; the numbers come from loading the card. 9
    // differs from the 5 counted on the device, so the test can tell which of them is shown.
    api.card.mockResolvedValue(
      card({ ...poll.feed, options: [{ ...options[0], response_count: 9 }] }, { is_answered: 1 }),
    );
    const voting = tap(poll);
    await settled();
    // Arrays must match in length, so the empty object holds the place of the second option.
    expect(shown()).toMatchObject({ feed: { options: [{ response_count: 5 }, {}] }, user: { user_responses: ['a'] } });
    counted.resolve(true);
    await voting;
    expect(api.vote).toHaveBeenCalledWith('1', 'a', 'poll');
    expect(shown().feed.options?.[0].response_count).toBe(9);
  });

  it('takes a refused vote back, but not what others did meanwhile', async () => {
    const refused = later();
    overlays.ask.mockResolvedValue('vote');
    api.vote.mockReturnValue(refused.promise);
    const voting = tap(poll);
    await settled();
    // A newer card with 50 likes comes in before the refusal. Putting back the whole card from
    // before the tap would show 3 likes again, so only the vote itself may be undone.
    const fresh = show(card({ ...poll.feed, likes: 50 }));
    refused.reject(refusal);
    await voting;
    expect(shown()).toMatchObject(fresh);
    expect(overlays.tellFailure).toHaveBeenCalledWith(refusal, expect.anything());
  });

  // The rows are told apart by their message. The poll is closed by `is_answered` alone; under the
  // question it takes the member's own option, or an option id that is already in
  // `user_responses`.
  it.each([
    ['a poll has one vote', { ...poll, user: { ...poll.user, is_answered: 1 } }, options[0], 'voted_already'],
    [
      'no vote for the own answer',
      { ...question, user: { ...question.user, is_answered: 1 } },
      options[1],
      'cannot_vote',
    ],
    [
      'an answer has one vote of each member',
      { ...question, user: { ...question.user, is_answered: 1, user_responses: ['a'] } },
      options[0],
      'already_voted_for_this',
    ],
  ])('%s', async (_, item, option, refusal) => {
    // Even a dialog that is agreed to sends no vote here.
    overlays.ask.mockResolvedValue('ok');
    void tap(item as FeedItem, option);
    await settled();
    expect(overlays.ask).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ message: refusal }));
    expect(api.vote).not.toHaveBeenCalled();
  });

  it('an option that the back key let go can be tapped again', async () => {
    // No answer is set for `ask`, so it gives undefined, as a dialog does that closes without a
    // button. The first tap must leave no lock behind, or the second dialog wouldn't come.
    await tap(poll);
    await tap(poll);
    expect(overlays.ask).toHaveBeenCalledTimes(2);
  });

  it('two options touched at once open one dialog', async () => {
    // This dialog stays open for the whole test, so the second option is tapped while the first is
    // still being asked about.
    overlays.ask.mockReturnValue(later().promise);
    void tap(poll);
    void tap(poll, options[1]);
    await settled();
    expect(overlays.ask).toHaveBeenCalledOnce();
  });

  it('an impatient second tap opens no second dialog', async () => {
    // Here the dialog is answered straight away, but both taps have started before that answer is
    // worked on. Cancelling leaves the card as it was.
    overlays.ask.mockResolvedValue('cancel');
    const answered = { ...question, user: { ...question.user, is_answered: 1 } } as FeedItem;
    void tap(answered);
    void tap(answered);
    await settled();
    expect(overlays.ask).toHaveBeenCalledOnce();
    expect(shown()).toMatchObject(answered);
  });
});

describe('ratings', () => {
  const view = () => page.state.of('1');

  // 0 is falsy and must still go out as a rating. The checkbox sends the word 'not_sure' in place
  // of a number.
  it.each([
    ['0 is a rating', (ratings: Ratings) => ratings.myMethod(review, 0), 0],
    ['not sure', (ratings: Ratings) => ratings.updateCheckbox(review, true), 'not_sure'],
  ])('%s', async (_, choose, sent) => {
    overlays.ask.mockResolvedValue('confirm');
    api.rate.mockResolvedValue(card({ type: 'Story.Review', votes: 3 }, { is_answered: 1 }));
    show(review);
    // Typed with curly quotes, the text is expected at the server with straight ones. After
    // success the box is empty.
    view().reply.draft.set({ text: '“Fine”', picks: [] });
    await choose(TestBed.inject(Ratings));
    expect(api.rate).toHaveBeenCalledWith('1', '"Fine"', sent, expect.any(String));
    expect(shown().feed.votes).toBe(3);
    expect(view().reply.draft().text).toBe('');
  });

  it('after a refusal everything stands as it was, ready for another try', async () => {
    overlays.ask.mockResolvedValue('confirm');
    api.rate.mockRejectedValue(refusal);
    view().reply.draft.set({ text: 'Fine', picks: [] });
    await TestBed.inject(Ratings).myMethod(show(review), 8);
    // Neither the 8 nor the text is cleared, so the member can send the same again. The failure is
    // told by a toast and not by `tellFailure`.
    expect(view().rating().value).toBe(8);
    expect(view().reply.draft().text).toBe('Fine');
    expect(overlays.toast).toHaveBeenCalledExactlyOnceWith('something_went_wrong');
  });

  it('a cancelled rating is gone, and 0 asks again only after another value', async () => {
    overlays.ask.mockResolvedValue('cancel');
    const ratings = TestBed.inject(Ratings);
    await ratings.myMethod(show(review), 8);
    expect(view().rating()).toEqual({ value: null, notSure: false, cancelled: true });
    // After the cancelled 8, a 0 opens no dialog and the count stays at 1. The 1 that follows is a
    // new choice and opens the second.
    await ratings.myMethod(review, 0);
    expect(overlays.ask).toHaveBeenCalledOnce();
    await ratings.myMethod(review, 1);
    expect(overlays.ask).toHaveBeenCalledTimes(2);
    expect(api.rate).not.toHaveBeenCalled();
  });
});

describe('replies', () => {
  const image: SentAttachment = { type: 'image', url: '/x.png', name: 'name_image' };
  const view = () => page.state.of('1');
  const sent = (text: string, ...attachments: SentAttachment[]) => expect.objectContaining({ text, attachments });
  // Writes the text into the draft, because `submitComment` takes it from there. Attached media
  // are left alone and have to be set before.
  const send = (item: FeedItem, text: string) => {
    view().reply.draft.set({ text, picks: [] });
    return TestBed.inject(Replies).submitComment(show(item));
  };

  it('an answer empties its box and shows under the card', async () => {
    api.respond.mockResolvedValue(card({ comments: [{ id: 'c' }] }));
    void send(post, 'I come along');
    await settled();
    expect(api.respond).toHaveBeenCalledExactlyOnceWith('1', sent('I come along'));
    expect(view().reply.draft().text).toBe('');
    expect(shown().feed.comments).toHaveLength(1);
  });

  it('an answer is never sent by another identity than the one that tapped', async () => {
    void send(post, 'I come along');
    // The identity changes right after the tap, before the clock has moved. So the request must
    // not leave within the tap, and the text has to be in the box afterwards.
    TestBed.inject(GlobalStore).identity.update(n => n + 1);
    await settled();
    expect(api.respond).not.toHaveBeenCalled();
    expect(view().reply.draft().text).toBe('I come along');

    // Nor one that waits behind another.
    const first = later();
    api.respond.mockReturnValue(first.promise);
    void send(post, 'First');
    await settled();
    void send(post, 'Second');
    await settled();
    // 'Second' is waiting behind the unanswered 'First' when the sender changes. Once 'First' is
    // answered, 'Second' must go back to its box instead of being sent.
    changeSender(true);
    first.resolve(post);
    await settled();
    expect(api.respond).toHaveBeenCalledExactlyOnceWith('1', sent('First'));
    expect(view().reply.draft().text).toBe('Second');
  });

  it('a refused answer returns to its box with everything attached', async () => {
    api.comment.mockRejectedValue(refusal);
    view().reply.media.set({ ...NO_MEDIA, images: [image] });
    void send(poll, 'Look');
    await settled();
    expect(view().reply.draft().text).toBe('Look');
    expect(view().reply.media().images).toEqual([image]);
    expect(overlays.tellFailure).toHaveBeenCalledOnce();
  });

  it('a refused answer returns above what was typed meanwhile', async () => {
    const refused = later();
    api.respond.mockReturnValue(refused.promise);
    void send(post, 'First');
    await settled();
    view().reply.draft.set({ text: 'Second', picks: [] });
    refused.reject(refusal);
    await settled();
    expect(view().reply.draft().text).toBe('First\nSecond');
  });

  it('a comment changes only the comments of its card', async () => {
    const written = [{ id: 'c' }] as Story['latest_comments'];
    // The answer has likes 0 and no options. Taking it over whole would lose the 3 likes and the
    // options, so just the two lists of comments may come from it.
    api.comment.mockResolvedValue(card({ comments: written, latest_comments: written, likes: 0 }));
    void send(poll, 'Look');
    await settled();
    expect(shown().feed).toMatchObject({ comments: written, latest_comments: written, likes: 3, options });
  });

  describe('under a question', () => {
    // 'pizza ' is found to be the listed 'Pizza' in spite of the small letter and the blank. 'ok'
    // empties the box, while closing the dialog otherwise leaves the text untouched, blank
    // included.
    it.each([
      ['ok', ''],
      [undefined, 'pizza '],
    ])('an answer that is listed is refused, whatever its letters, and %s leaves "%s"', async (tapped, left) => {
      overlays.ask.mockResolvedValue(tapped);
      void send(question, 'pizza ');
      await settled();
      expect(overlays.ask).toHaveBeenCalledWith(expect.objectContaining({ message: 'already_recommended' }));
      expect(navigation.popover).not.toHaveBeenCalled();
      expect(view().reply.draft().text).toBe(left);
    });

    it.each([
      ['post_answer', api.recommend],
      ['post_comment', api.comment],
      [undefined, null],
    ])('the member chooses %s', async (choice, called) => {
      navigation.popover.mockResolvedValue(choice);
      // Both requests get an answer, so a wrong one shows in the counts below. In the row with
      // null neither may be called, and the text stays.
      for (const request of [api.recommend, api.comment]) request.mockResolvedValue(question);
      void send(question, 'Idli');
      await settled();
      for (const request of [api.recommend, api.comment]) {
        expect(request).toHaveBeenCalledTimes(request === called ? 1 : 0);
      }
      expect(view().reply.draft().text).toBe(called ? '' : 'Idli');
    });

    it('a refused answer disappears from the list and returns to the box', async () => {
      const refused = later();
      navigation.popover.mockResolvedValue('post_answer');
      api.recommend.mockReturnValue(refused.promise);
      void send(question, 'Idli');
      await settled();
      // The member's own answer is listed as the third option while the request is still open. The
      // refusal brings the list back to two.
      expect(shown().feed.options).toHaveLength(3);
      refused.reject(refusal);
      await settled();
      expect(shown()).toMatchObject({ feed: { options }, user: { is_answered: 0 } });
      expect(view().reply.draft().text).toBe('Idli');
    });

    // Without words there is nothing to offer as an answer, so the choice between answer and
    // comment is skipped.
    it('pictures alone go out as a comment', async () => {
      api.comment.mockResolvedValue(question);
      view().reply.media.set({ ...NO_MEDIA, images: [image] });
      void send(question, '');
      await settled();
      expect(api.comment).toHaveBeenCalledWith('1', sent('', image));
      expect(navigation.popover).not.toHaveBeenCalled();
    });
  });
});
