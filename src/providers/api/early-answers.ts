import { type Answer, type Request, send } from './send';

// On the window, because what asks early and what takes the answers are loaded apart.
const shared = globalThis as { earlyAnswers?: Map<string, Promise<Answer>> };

const keyOf = ({ method, path, headers, token }: Request): string =>
  `${method} ${path} ${headers === 'none' ? '' : token}`;

export function askEarly(request: Request): void {
  const answer = send(request);
  // Whoever takes it hears of the failure.
  answer.catch(() => undefined);
  (shared.earlyAnswers ??= new Map()).set(keyOf(request), answer);
}

/** The answer to a request that has left before the app was there; once, then it is old. */
export function takeEarly(request: Request): Promise<Answer> | undefined {
  const key = keyOf(request);
  const answer = shared.earlyAnswers?.get(key);
  shared.earlyAnswers?.delete(key);
  const { signal } = request;
  if (!answer || !signal) return answer;
  return new Promise((resolve, reject) => {
    answer.then(resolve, reject);
    signal.addEventListener('abort', () => reject(signal.reason), { once: true });
  });
}

/** What nobody has asked for by now would be old when somebody does. */
export function dropEarly(): void {
  shared.earlyAnswers?.clear();
}
