// Receiving over the one connection that the client has opened and makes all offers for: each track takes a
// free line of an offer. The client is asked for the next offer when something has changed, and for more lines
// when there are too few.
'use strict';
const lk = require('@livekit/protocol');
const W = require('werift');
const { Receiver } = require('./track');

class Lines {
  constructor(peer) {
    Object.assign(this, {
      peer, connection: peer.publisher.connection, channels: {},
      received: new Map(), leaving: new Set(), returning: new Set(),
    });
    this.connection.onDataChannel.subscribe((channel) => { this.channels[channel.label] = channel; });
    this.requested = { audio: 0, video: 0 };
  }

  subscribe(track) {
    // The client would not notice that a track came back before an answer had been without it.
    if (this.leaving.has(track.sid)) { this.returning.add(track); return; }
    if (this.received.has(track.sid) || !this.peer.mayReceive(track)) return;
    this.received.set(track.sid, new Receiver(track));
    this.askForOffer();
  }

  unsubscribe(sid) {
    const receiver = this.received.get(sid);
    for (const track of this.returning) if (track.sid === sid) this.returning.delete(track);
    if (!receiver) return;
    this.received.delete(sid);
    this.leaving.add(sid);
    receiver.track.receivers.delete(this.peer.identity);
    this.askForOffer();
  }

  choose(sid, settings) { this.received.get(sid)?.choose(settings); }

  // One request for all that changes now.
  askForOffer() {
    if (this.asking) return;
    this.asking = setTimeout(() => {
      this.asking = undefined;
      this.peer.send('mediaSectionsRequirement', new lk.MediaSectionsRequirement(
        { numAudios: this.request('audio'), numVideos: this.request('video') }));
    }, 10);
  }

  // How many lines are missing that were not asked for yet.
  request(kind) {
    const missing = this.waiting(kind).length - this.free(kind).length - this.requested[kind];
    this.requested[kind] += Math.max(0, missing);
    return Math.max(0, missing);
  }

  waiting(kind) { return [...this.received.values()].filter((one) => !one.line && one.track.kind === kind); }

  free(kind) {
    const taken = new Set([...this.received.values()].map((one) => one.line));
    return this.connection.getTransceivers()
      .filter((line) => line.kind === kind && line.offerDirection === 'sendonly' && !taken.has(line));
  }

  // Called between an offer and its answer.
  arrange() {
    for (const kind of ['audio', 'video']) {
      this.requested[kind] = 0;
      const free = this.free(kind);
      const taken = this.waiting(kind).slice(0, free.length).map((receiver) => [receiver, free.shift()]);
      for (const [receiver, line] of taken) this.give(line, receiver);
      for (const line of free) describe(line, []);
    }
    for (const { track, line } of this.received.values()) if (line) this.speak(line, track);
    this.named = new Set(Object.values(this.midToTrackId));
  }

  // Every track has a sender of its own, also where another one was before.
  give(line, receiver) {
    line.sender.stop();
    line.sender = new W.RTCRtpSender(line.kind);
    line.sender.setDtlsTransport(line.dtlsTransport);
    this.connection.router.registerRtpSender(line.sender);
    describe(line, [receiver.track.msid]);
    receiver.sendOver(line);
  }

  // An offer names all codecs that the client knows.
  speak(line, track) {
    const codec = line.codecs.find(({ mimeType }) => mimeType.toLowerCase() === track.info.mimeType.toLowerCase());
    if (!codec) return;
    line.codecs = [codec, ...line.codecs.filter(({ parameters }) => parameters === `apt=${codec.payloadType}`)];
    line.sender.prepareSend(this.connection.transceiverManager.getLocalRtpParams(line));
  }

  get midToTrackId() {
    return Object.fromEntries([...this.received].filter(([, { line }]) => line).map(([sid, { line }]) => [line.mid, sid]));
  }

  // The client knows now which line is whose.
  answered() {
    for (const receiver of this.received.values()) if (receiver.line) receiver.start(this.peer);
    for (const sid of this.leaving) if (!this.named.has(sid)) this.leaving.delete(sid);
    const returning = [...this.returning];
    this.returning.clear();
    returning.forEach((track) => this.subscribe(track));
    if (this.waiting('audio').length || this.waiting('video').length) this.askForOffer();
  }

  // The client offers by itself, and restarts what has to be.
  begin() {}

  resume() {}

  stop() { clearTimeout(this.asking); }
}

function describe(line, msids) {
  line.direction = 'sendonly';
  Object.defineProperty(line, 'msids', { value: msids, configurable: true });
}

module.exports = { Lines };
