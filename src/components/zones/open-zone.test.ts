/*
 * Runs OpenZone against prepared answers and a realtime line that the test rings by hand. Each
 * request for the zone uses up the next answer, while status, tags and leaders are constant. The
 * first test checks what events do to the change count, the record and the lost zone; the second
 * lets two requests finish in reverse order.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Failure } from '../../providers/api/failure';
import { ZoneApi } from '../../providers/api/zone-api';
import { Realtime } from '../../providers/realtime';
import type { Zone } from '../../records/zones';
import { OpenZone } from './open-zone';
import { ZoneActions } from './zone-actions';

/**
 * Called without arguments it gives the same record again, which OpenZone takes for a change other
 * than a message. An empty string as channel is kept, whereas undefined would fall back to 'a'.
 */
const zone = (message = 'Hello', channel: string | undefined = 'a') =>
  ({ id: '7', name: 'Cooks', zone_websocket_channel: channel, last_message: { message } }) as Zone;

function open(answers: (Zone | Error | Promise<Zone>)[]) {
  // Does nothing until OpenZone has called listen. That happens later than this line, so the
  // returned function looks the variable up at each call.
  let hear = () => {};
  const listen = (_channel: string, _event: string, heard: () => void) => {
    hear = heard;
    return () => undefined;
  };
  const api = {
    zone: async () => {
      // Errors are thrown as a failed request would; a promise is passed on and keeps the request
      // pending until it resolves.
      const answer = answers.shift()!;
      if (answer instanceof Error) throw answer;
      return answer;
    },
    status: async () => ({ role: ['MEMBER'] }),
    hashtags: async () => [],
    mentors: async () => [],
  };
  TestBed.configureTestingModule({
    providers: [
      OpenZone,
      { provide: Realtime, useValue: { listen } },
      { provide: ZoneActions, useValue: {} },
      { provide: ZoneApi, useValue: api },
    ],
  });
  const opened = TestBed.inject(OpenZone);
  opened.move('7');
  return { zone: opened, hear: () => hear() };
}

/**
 * A timer fires only after the promise callbacks already queued, and those they queue in turn,
 * have run.
 */
const settled = () => new Promise(resolve => setTimeout(resolve));

it.each([
  { what: 'a message', events: 1, then: zone('Bye'), changes: 0, name: 'Cooks', isLost: false },
  { what: 'anything else', events: 1, then: zone(), changes: 1, name: 'Cooks', isLost: false },
  { what: 'a message and something else', events: 3, then: zone('Bye'), changes: 1, name: 'Cooks', isLost: false },
  {
    what: 'being taken out of a public zone',
    events: 1,
    then: zone('Hello', ''),
    changes: 1,
    name: 'Cooks',
    isLost: true,
  },
  {
    what: 'being taken out of a private zone',
    events: 1,
    then: new Failure('No', 0),
    changes: 0,
    name: undefined,
    isLost: true,
  },
  {
    what: 'something while the line is down',
    events: 1,
    then: new Failure(''),
    changes: 0,
    name: 'Cooks',
    isLost: false,
  },
])('hears of $what', async ({ events, then, changes, name, isLost }) => {
  // The first answer serves load. The other is given twice, since events heard during one look may
  // call for a second.
  const { zone: opened, hear } = open([zone(), then, then]);
  await opened.load();
  // Runs pending effects, so that listening has begun before the first event; an earlier one would
  // be lost.
  TestBed.tick();
  for (let event = 0; event < events; event++) hear();
  await settled();
  // Three events with a new message raise the count by 1, not 3: the message alone can't account
  // for them all.
  expect([opened.changes(), opened.record()?.name, !!opened.lost()]).toEqual([changes, name, isLost]);
});

it('keeps the latest record, whichever comes last', async () => {
  // The promise below puts its own resolver here at once, so calling answer later finishes the
  // slow request.
  let answer = (_: Zone) => {};
  const slow = new Promise<Zone>(resolve => (answer = resolve));
  const { zone: opened } = open([slow, zone('New')]);
  const first = opened.load();
  await opened.load();
  // The older request has the lower number and a later one has already been answered, so this
  // record must be dropped.
  answer(zone('Old'));
  await first;
  expect(opened.record()?.last_message?.message).toBe('New');
});
