// One published track and the way of its packets to everybody who receives it.
'use strict';
const lk = require('@livekit/protocol');
const { startsKeyFrame, PictureNumbers, loudnessIn } = require('./codecs');
const { Losses } = require('./losses');
const { Voice } = require('./speakers');

const layerOf = { [lk.VideoQuality.LOW]: 'q', [lk.VideoQuality.MEDIUM]: 'h', [lk.VideoQuality.HIGH]: 'f' };
const ascending = ['q', 'h', 'f'];

class Track {
  constructor(owner, cid, info) {
    Object.assign(this, { owner, cid, info, packets: 0 });
    this.voice = new Voice();
    this.layers = new Map();  // rid, '' without simulcast -> { ssrc, received at, losses }
    this.receivers = new Map();  // participant identity -> Receiver
  }

  get sid() { return this.info.sid; }
  get msid() { return `${this.owner.sid}|${this.sid} ${this.sid}`; }
  get kind() { return this.isVideo ? 'video' : 'audio'; }
  get isVideo() { return this.info.type === lk.TrackType.VIDEO; }
  get codec() { return this.info.mimeType.split('/')[1]; }

  attach(transceiver) {
    this.transceiver = transceiver;
    this.loudnessId = loudnessIn(transceiver.headerExtensions);
    transceiver.receiver.nack.close();
    const take = (media) => media.onReceiveRtp.subscribe((packet) => this.forward(media.rid || '', packet));
    transceiver.receiver.tracks.forEach(take);
    transceiver.onTrack.subscribe(take);
  }

  // Sending changes a packet, so every receiver gets a copy of its own, without header extensions.
  forward(rid, packet) {
    this.packets += 1;
    const loudness = packet.header.extensions.find(({ id }) => id === this.loudnessId);
    if (loudness) this.voice.hear(loudness.payload[0] & 0x7f);
    this.layerOf(rid, packet.header).at = Date.now();
    packet.header.extensions = [];
    for (const receiver of this.receivers.values()) receiver.take(rid, packet);
  }

  layerOf(rid, { ssrc, sequenceNumber }) {
    let layer = this.layers.get(rid);
    if (layer?.ssrc !== ssrc)
      this.layers.set(rid, layer = { ssrc, losses: new Losses(this.transceiver.receiver, ssrc) });
    if (this.isVideo) layer.losses.see(sequenceNumber);
    return layer;
  }

  requestKeyFrame(rid) {
    if (!this.isVideo) return;
    for (const [name, { ssrc }] of this.layers) {
      if (rid === undefined || rid === name) this.transceiver.receiver.sendRtcpPLI(ssrc);
    }
  }

  // The wanted layer, or the best one below it that is being sent, or whatever there is.
  bestLayer(quality) {
    const live = [...this.layers].filter(([, layer]) => Date.now() - layer.at < 2000).map(([rid]) => rid);
    const allowed = ascending.slice(0, ascending.indexOf(layerOf[quality]) + 1);
    return allowed.reverse().find((rid) => live.includes(rid)) ?? ascending.find((rid) => live.includes(rid)) ?? live[0];
  }
}

// What one participant gets of a track, over a line of his once he has one for it.
class Receiver {
  constructor(track) {
    Object.assign(this, { track, quality: lk.VideoQuality.HIGH, disabled: false, rid: undefined, asked: 0 });
    this.numbers = track.codec === 'VP8' ? new PictureNumbers() : undefined;
  }

  sendOver(line) {
    this.line = line;
    line.sender.onPictureLossIndication.subscribe(() => this.track.requestKeyFrame(this.rid));
  }

  // Before, the first key frame would be lost on somebody who does not know the track yet.
  start(peer) {
    const { receivers, owner, sid } = this.track;
    if (receivers.get(peer.identity) === this) return;
    receivers.set(peer.identity, this);
    this.track.requestKeyFrame();
    owner.send('trackSubscribed', new lk.TrackSubscribed({ trackSid: sid }));
  }

  choose(settings) {
    this.disabled = settings.disabled;
    this.quality = settings.width ? qualityFor(this.track.info, settings) : settings.quality;
    this.track.requestKeyFrame();
  }

  take(rid, packet) {
    if (this.disabled) { this.rid = null; return; }
    if (rid !== this.rid && !this.switchTo(rid, packet)) return;
    const copy = packet.serialize();
    this.numbers?.rewrite(copy.subarray(packet.header.serializeSize));
    const { sender } = this.line;
    sender.sendRtp(copy);
    // One that comes late does not count.
    const number = (packet.header.sequenceNumber + sender.seqOffset) & 0xffff;
    if (this.last && ((number - this.last.number) & 0xffff) > 0x7fff) return;
    this.last = { number, timestamp: packet.header.timestamp + sender.timestampOffset, at: Date.now() };
  }

  // A layer can only be entered at a key frame.
  switchTo(rid, packet) {
    if (this.track.bestLayer(this.quality) !== rid) return false;
    if (this.track.isVideo && !startsKeyFrame(packet.payload, this.track.codec)) {
      if (Date.now() - this.asked > 300) { this.asked = Date.now(); this.track.requestKeyFrame(rid); }
      return false;
    }
    if (this.last) this.continueWith(packet.header);
    this.rid = rid;
    return true;
  }

  // The new layer's numbers go on where the former ones ended, and its time where the clock is by now.
  continueWith({ sequenceNumber, timestamp }) {
    const { sender } = this.line;
    const passed = Math.max(1, Date.now() - this.last.at) * (this.track.isVideo ? 90 : 48);
    sender.seqOffset = (this.last.number + 1 - sequenceNumber) & 0xffff;
    sender.timestampOffset = (this.last.timestamp + passed - timestamp) >>> 0;
    this.numbers?.restart();
  }
}

function qualityFor(info, { width }) {
  if (!info.width || width > info.width / 2) return lk.VideoQuality.HIGH;
  return width > info.width / 4 ? lk.VideoQuality.MEDIUM : lk.VideoQuality.LOW;
}

module.exports = { Track, Receiver };
