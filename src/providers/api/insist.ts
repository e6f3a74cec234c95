import { isRefusal, SessionOver } from './failure';

/**
 * For what is refused, or undone, when it is done twice: without an answer the app looks whether it was done, and sends again only
 * what wasn't. Undefined when nothing is known but that it was.
 */
export async function insistOnce<T>(send: () => Promise<T>, isDone: () => Promise<boolean>): Promise<T | undefined> {
  try {
    return await send();
  } catch (error) {
    if (isRefusal(error)) throw error;
    return (await isDone()) ? undefined : send();
  }
}

/** Whether the server says no to a question: what isn't there any more, or not for the member, can't be read. */
export async function isRefused(question: Promise<unknown>): Promise<boolean> {
  try {
    await question;
    return false;
  } catch (error) {
    if (isRefusal(error) && !(error instanceof SessionOver)) return true;
    throw error;
  }
}
