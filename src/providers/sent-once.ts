import { randomName } from '../text/random-name';

/**
 * For a form whose answer may get lost (idempotent requests): sent again with the same content, it bears the same id, under which
 * the server takes it only once. After an answer the same words are something new.
 */
export function sentOnce() {
  let last = { content: '', id: '' };
  return async <Answer>(content: object, send: (request_id: string) => Promise<Answer>): Promise<Answer> => {
    const words = JSON.stringify(content);
    if (last.content !== words) last = { content: words, id: randomName() };
    const answer = await send(last.id);
    last = { content: '', id: '' };
    return answer;
  };
}
