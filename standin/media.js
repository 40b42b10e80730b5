// The bridge to the media server, which is a module of its own and may be absent. With it, who is in a room
// is what the media server says; without it, whoever fetched a token counts as present.
import { enter, isLive, isModerator, leave } from './meetings.js';

export const mediaKey = 'standin';

export async function openMedia(app, { port, secret, wanted }) {
  if (!wanted) return new Media(app, null, secret);
  let server = null;
  try {
    const { startMedia } = await import('./media/server.js');
    server = await startMedia({ port, key: mediaKey, secret, host: '127.0.0.1' });
  } catch (error) {
    if (!/ERR_MODULE_NOT_FOUND|MODULE_NOT_FOUND/.test(error.code)) throw error;
  }
  return new Media(app, server, secret);
}

export class Media {
  constructor(app, server, secret) {
    Object.assign(this, { app, server, secret });
    if (server) this.timer = setInterval(() => this.sync(), 500).unref();
  }

  get url() {
    return this.server?.url ?? '';
  }

  async close() {
    clearInterval(this.timer);
    await this.server?.close();
  }

  // Rooms and people come and go by themselves: asking for what is gone already is no failure.
  tell(control, room, identity, options) {
    try {
      return this.server?.control[control](room, identity, options);
    } catch {
      return undefined;
    }
  }

  peers(room) {
    return this.tell('state')?.find(one => one.name === room)?.peers ?? [];
  }

  sync() {
    if (!this.server) return;
    for (const meeting of this.app.world.meetings.values()) {
      if (!isLive(meeting)) continue;
      const here = new Set(this.peers(meeting.uuid).map(peer => peer.identity));
      for (const identity of here) {
        const known = meeting.room.live.has(identity);
        if (!known)
          enter(
            this.app,
            meeting,
            meeting.room.expected.get(identity) ?? { identity, name: identity },
          );
      }
      for (const [identity, person] of meeting.room.live) {
        if (!here.has(identity) && !person.pretended) leave(this.app, meeting, identity);
      }
    }
  }

  // A token was given out: the person is expected, and without a media server here at once. Whoever is here
  // already is so on the new device from now on.
  expect(meeting, person) {
    meeting.room.expected.set(person.identity, person);
    if (!this.server || meeting.room.live.has(person.identity)) enter(this.app, meeting, person);
  }

  mute(room, identity, sources, muted) {
    const tracks = this.peers(room).find(peer => peer.identity === identity)?.tracks ?? [];
    for (const track of tracks)
      if (sources.includes(track.source))
        this.tell('mute', room, identity, { sid: track.sid, muted });
  }

  applyPolicy(meeting) {
    for (const { identity, chatId } of meeting.room.live.values()) {
      const { canPublish: publish, canPublishSources: sources } = publishGrants(meeting, chatId);
      this.tell('permission', meeting.uuid, identity, { publish, sources });
    }
  }
}

// What a person may publish, as the media server's token grants; an empty list of sources means all.
export function publishGrants(meeting, chatId) {
  const { participantAudioOn, participantVideoOn, participantScreenShareOn } = meeting.info;
  const sources = [
    ...(participantAudioOn ? ['microphone'] : []), ...(participantVideoOn ? ['camera'] : []),
    ...(participantScreenShareOn ? ['screen_share', 'screen_share_audio'] : []),
  ];
  const all = sources.length === 4 || isModerator(meeting, chatId);
  return { canPublish: all || sources.length > 0, canPublishSources: all ? [] : sources };
}
