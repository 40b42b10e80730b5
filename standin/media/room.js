// A room: who is in it, and what all of them are told.
'use strict';
const lk = require('@livekit/protocol');
const { newSid } = require('./peer');
const { Speakers } = require('./speakers');

class Room {
  constructor(name, server) {
    Object.assign(this, { name, server, sid: newSid('RM_'), metadata: '', recording: false, peers: new Map(), createdAt: Date.now() });
    this.speakers = new Speakers(this);
  }

  info() {
    return new lk.Room({
      sid: this.sid, name: this.name, metadata: this.metadata, numParticipants: this.peers.size,
      creationTime: BigInt(Math.floor(this.createdAt / 1000)), activeRecording: this.recording,
    });
  }

  broadcast(kind, value) { for (const peer of this.peers.values()) peer.send(kind, value); }

  announce(peers) {
    const known = peers.filter((peer) => peer.identity !== this.slow?.identity);
    if (known.length < peers.length) this.slow.tell = () => this.announce(peers);
    this.broadcast('update', new lk.ParticipantUpdate({ participants: known.map((peer) => peer.info()) }));
  }

  tellQuality(peers) { for (const peer of this.peers.values()) peer.tellQuality(peers); }

  remove(peer) {
    if (this.peers.get(peer.identity) === peer) this.peers.delete(peer.identity);
    this.announce([peer]);
    if (this.peers.size) return;
    this.speakers.stop();
    if (this.server.rooms.get(this.name) === this) this.server.rooms.delete(this.name);
  }
}

module.exports = { Room };
