import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { ChatApi } from '../../providers/api/chat-api';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ChatOpener } from './chat-opener';

it('opens a chat, and says why there is none', async () => {
  const opened: unknown[] = [];
  // Runs the work directly, so no loading notice is involved.
  const during = (_: string, work: () => Promise<unknown>) => work();
  const toastFailure = async ({ message }: Error) => void opened.push(message);
  const chatWith = async (id: string) => {
    // Just the id '3' is refused; '_mask' gets a chat.
    if (id === '3') throw new Error('refused');
    return { id: '12', chat_websocket_channel: 'channel' };
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ChatApi, useValue: { chatWith } },
      {
        provide: Navigation,
        useValue: { awaited: () => async () => true, push: async (...page: unknown[]) => void opened.push(page) },
      },
      { provide: Overlays, useValue: { during, toastFailure } },
    ],
  });
  const opener = TestBed.inject(ChatOpener);
  // The missing picture is expected to arrive as an empty string in the page's parameters.
  const quiet = { id: '_mask', name: 'Quiet Lamp', profile_image: null };
  await opener.startChat(quiet, 'Loading...');
  await opener.startChat({ ...quiet, id: '3' }, 'Loading...');
  const chat = { chatId: '12', userId: '_mask', name: 'Quiet Lamp', webChatId: 'channel', profileImage: '' };
  expect(opened).toEqual([['MessagesPage', chat], 'refused']);
});
