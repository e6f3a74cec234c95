/*
 * Keeps one RoomMessages for each pair of room kind and id, made on the first request and returned
 * again on later ones. When MemberState reports a drop, the messages of each room are cleared, and
 * unless the member stays the same the rooms are forgotten too.
 */
import { inject, Injectable } from '@angular/core';
import { ChatApi, type Room } from '../../providers/api/chat-api';
import { MemberState } from '../../providers/member-state';
import { ProfileService } from '../../providers/profile';
import { sameMember } from '../../text/ids';
import { TextBoxes } from '../writing/text-boxes';
import { RoomMessages } from './room-messages';

/** The chats that were opened since the app started. They show at once when the member comes back. */
@Injectable({ providedIn: 'root' })
export class Rooms {
  private readonly api = inject(ChatApi);
  private readonly boxes = inject(TextBoxes);
  private readonly me = inject(ProfileService).me;
  private readonly rooms = new Map<string, RoomMessages>();

  constructor() {
    inject(MemberState).onDrop(isSameMember => {
      for (const room of this.rooms.values()) room.clear();
      if (!isSameMember) this.rooms.clear();
    });
  }

  of(room: Room): RoomMessages {
    const name = `${room.kind} ${room.id}`;
    const messages =
      this.rooms.get(name) ??
      new RoomMessages({
        room,
        api: this.api,
        box: this.boxes.of(name),
        // Looks up the profile at each call, so a kept room goes by the member of that moment.
        isMine: ({ from }) => sameMember(from.id, this.me()?.id),
      });
    this.rooms.set(name, messages);
    return messages;
  }
}
