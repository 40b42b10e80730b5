// Who speaks in a room, by the loudness that senders write on their packets. Everybody is told only what has
// changed for him, and only of people whom he receives.
'use strict';
const lk = require('@livekit/protocol');

const intervalMs = 400;
const quietFrom = 35;  // below the loudest possible, in dB
const partOfTime = 0.4;

// The sound of one track since it was last looked at.
class Voice {
  constructor() { this.begin(); }

  begin() { Object.assign(this, { steps: 0, loudSteps: 0, loudest: quietFrom }); }

  hear(level) {
    this.steps += 1;
    if (level > quietFrom) return;
    this.loudSteps += 1;
    this.loudest = Math.min(this.loudest, level);
  }

  // 0 for silence. In eighths, so that small changes are none.
  take() {
    const speaks = this.loudSteps && this.loudSteps >= this.steps * partOfTime;
    const level = speaks ? Math.ceil(8 * 10 ** (-this.loudest / 20)) / 8 : 0;
    this.begin();
    return level;
  }
}

class Speakers {
  constructor(room) {
    Object.assign(this, { room, pretended: new Map() });
    this.timer = setInterval(() => this.look(), intervalMs).unref();
  }

  // For tests: this loud from now on, whatever the person's tracks say.
  pretend(peer, level) {
    this.pretended.set(peer.sid, level);
    this.look();
  }

  look() {
    const peers = [...this.room.peers.values()];
    const levels = new Map(peers.map((peer) => {
      const voices = [...peer.tracks.values()].map((track) => track.voice.take());
      return [peer.sid, this.pretended.get(peer.sid) ?? Math.max(0, ...voices)];
    }));
    for (const peer of peers) this.tell(peer, levels);
  }

  tell(peer, levels) {
    const heard = new Set([peer.sid, ...[...peer.receiving.received.values()].map(({ track }) => track.owner.sid)]);
    const speakers = [];
    for (const [sid, loud] of levels) {
      const level = heard.has(sid) ? loud : 0;
      if (level === (peer.speakers.get(sid) ?? 0)) continue;
      peer.speakers.set(sid, level);
      speakers.push(new lk.SpeakerInfo({ sid, level, active: level > 0 }));
    }
    if (speakers.length) peer.send('speakersChanged', new lk.SpeakersChanged({ speakers }));
  }

  stop() { clearInterval(this.timer); }
}

module.exports = { Speakers, Voice };
