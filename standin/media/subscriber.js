// Receiving over a connection of its own, for which the server makes the offers.
'use strict';
const lk = require('@livekit/protocol');
const W = require('werift');
const { connectionOptions, loopbackOnly, videoCodecs } = require('./codecs');
const { lookForWay } = require('./network');
const { Receiver } = require('./track');

class Subscriber {
  constructor(peer) {
    Object.assign(this, { peer, received: new Map(), offers: 0, waiting: [], leaving: new Set() });
    this.connection = new W.RTCPeerConnection(connectionOptions());
    this.channels = {
      _reliable: this.connection.createDataChannel('_reliable', { ordered: true }),
      _lossy: this.connection.createDataChannel('_lossy', { ordered: true, maxRetransmits: 0 }),
    };
  }

  begin() { this.negotiate(); }

  // The client's own offers concern only what it sends.
  arrange() {}

  answered() {}

  // What is received changes between negotiations only: an answer is taken for all sections there are.
  whenAnswered(change) {
    if (this.offering) this.waiting.push(change);
    else change();
  }

  subscribe(track) { this.whenAnswered(() => this.add(track)); }

  unsubscribe(sid) { this.whenAnswered(() => this.remove(sid)); }

  choose(sid, settings) { this.whenAnswered(() => this.received.get(sid)?.choose(settings)); }

  add(track) {
    // In one offer with its end a track would go down with it.
    if (this.leaving.has(track.sid)) { this.waiting.push(() => this.add(track)); return; }
    if (this.received.has(track.sid) || !this.peer.mayReceive(track)) return;
    const line = this.connection.addTransceiver(track.kind, { direction: 'sendonly' });
    if (track.isVideo) line.codecs = videoCodecs[track.codec] || videoCodecs.VP8;
    const receiver = new Receiver(track);
    receiver.sendOver(line);
    // A track that is received again has a new section: its name may stand in one only.
    Object.defineProperty(line, 'msids',
      { get: () => (this.received.get(track.sid) === receiver ? [track.msid] : []) });
    this.received.set(track.sid, receiver);
    // The first key frame would be lost on somebody who does not know the track yet.
    this.waiting.push(() => { if (this.received.get(track.sid) === receiver) receiver.start(this.peer); });
    this.negotiate();
  }

  remove(sid) {
    const receiver = this.received.get(sid);
    if (!receiver) return;
    this.received.delete(sid);
    this.leaving.add(sid);
    receiver.track.receivers.delete(this.peer.identity);
    this.connection.removeTrack(receiver.line.sender);
    this.negotiate();
  }

  negotiate(options) { this.offer(options).catch(() => {}); }

  // One offer for all that changes now.
  async offer(options) {
    if (this.peer.closed || this.offering || this.planned) return;
    this.planned = true;
    await null;
    this.planned = false;
    this.offering = true;
    await this.connection.setLocalDescription(await this.connection.createOffer(options));
    this.offers += 1;
    this.peer.send('offer', new lk.SessionDescription(
      { type: 'offer', sdp: loopbackOnly(this.connection.localDescription.sdp), id: this.offers }));
  }

  async takeAnswer(answer) {
    await this.connection.setRemoteDescription({ type: 'answer', sdp: answer.sdp });
    lookForWay(this.connection);
    this.changeWhatWaits();
  }

  changeWhatWaits() {
    this.offering = false;
    this.leaving.clear();
    for (const change of this.waiting.splice(0)) change();
  }

  resume() {
    this.changeWhatWaits();
    this.negotiate({ iceRestart: true });
  }

  stop() {}
}

module.exports = { Subscriber };
