/*
 * Runs MemberApi's directory search against an Api whose post only records what it gets, and
 * checks which path and body each text leads to, with a zone and without.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Api } from './api';
import { MemberApi } from './member-api';

// Only the search without a zone encodes a plain text, as Base64 of its UTF-8 bytes. "a + b+c"
// splits into "a ", " b" and "c": the spaces stay and the third part is dropped.
it.each([
  { text: 'é ravi', asks: '/util/search/people', with: { search_string: 'w6kgcmF2aQ==', people_type: 'my_network' } },
  { text: 'a + b+c', asks: '/util/conditional/search/people', with: { search_string_1: 'a ', search_string_2: ' b' } },
  { text: '+', asks: '/util/conditional/search/people', with: { search_string_1: '', search_string_2: '' } },
  { text: 'é ravi', zone: '7', asks: '/zone/7/search/people', with: { search_string: 'é ravi' } },
  {
    text: 'a+',
    zone: '7',
    asks: '/zone/7/condition/search/people',
    with: { search_string_1: 'a', search_string_2: '' },
  },
])('"$text" asks $asks', async ({ text, zone, asks, with: body }) => {
  const requests: [string, object][] = [];
  const users = [{ id: '2' }];
  const post = async (path: string, body: object) => {
    requests.push([path, body]);
    return { users, user_count: 1 };
  };
  TestBed.configureTestingModule({ providers: [{ provide: Api, useValue: { post } }] });
  const found = await TestBed.inject(MemberApi).directory(text, 3, zone);
  // page_size isn't among the expected fields, so it may change without failing here.
  expect(requests).toEqual([[asks, expect.objectContaining({ ...body, page: 3 })]]);
  expect(found).toMatchObject({ users, user_count: 1, location: [] });
});
