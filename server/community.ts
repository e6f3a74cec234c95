import type { Database } from './data/database.ts';
import type { Afterwards } from './realtime/afterwards.ts';
import type { Channels } from './realtime/channels.ts';

/** What a running server consists of. */
export interface Community {
  db: Database;
  channels: Channels;
  afterwards: Afterwards;
  uploadsFolder: string;
  /** Where the server itself is reached, for links in what it sends; a request could name any host. */
  address: string;
  /** Those who run it have said where it is reached. */
  isNamed: boolean;
  /** Where e-mails, text messages, push messages and faults go on this machine. */
  print(line: string): void;
}
