// One published track and the way of its packets to everybody who receives it.
'use strict';
const lk = require('@livekit/protocol');
const { startsKeyFrame, PictureNumbers, loudnessIn } = require('./codecs');
const { Voice } = require('./speakers');

const layerOf = { [lk.VideoQuality.LOW]: 'q', [lk.VideoQuality.MEDIUM]: 'h', [lk.VideoQuality.HIGH]: 'f' };
const ascending = ['q', 'h', 'f'];

class Track {
  constructor(owner, cid, info) {
    Object.assign(this, { owner, cid, info, packets: 0 });
    this.voice = new Voice();
    this.layers = new Map();  // rid, '' without simulcast -> { ssrc, received at }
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
    // The library counts the packets of all layers as one row and would find losses everywhere.
    if (this.info.simulcast) transceiver.receiver.nack.close();
    const take = (media) => media.onReceiveRtp.subscribe((packet) => this.forward(media.rid || '', packet));
    transceiver.receiver.tracks.forEach(take);
    transceiver.onTrack.subscribe(take);
  }

  // Sending changes a packet, so every receiver gets a copy of its own, without header extensions.
  forward(rid, packet) {
    this.packets += 1;
    const loudness = packet.header.extensions.find(({ id }) => id === this.loudnessId);
    if (loudness) this.voice.hear(loudness.payload[0] & 0x7f);
    this.layers.set(rid, { ssrc: packet.header.ssrc, at: Date.now() });
    packet.header.extensions = [];
    for (const receiver of this.receivers.values()) receiver.take(rid, packet);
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
    this.line.sender.sendRtp(copy);
  }

  // A layer can only be entered at a key frame.
  switchTo(rid, packet) {
    if (this.track.bestLayer(this.quality) !== rid) return false;
    if (this.track.isVideo && !startsKeyFrame(packet.payload, this.track.codec)) {
      if (Date.now() - this.asked > 300) { this.asked = Date.now(); this.track.requestKeyFrame(rid); }
      return false;
    }
    if (this.rid !== undefined) this.continueWith(packet.header);
    this.rid = rid;
    return true;
  }

  // The new layer's numbers go on where the former ones ended, one picture later.
  continueWith({ sequenceNumber, timestamp }) {
    const { sender } = this.line;
    sender.seqOffset = (sender.sequenceNumber + 1 - sequenceNumber) & 0xffff;
    sender.timestampOffset = (sender.timestamp + 3000 - timestamp) >>> 0;
    this.numbers?.restart();
  }
}

function qualityFor(info, { width }) {
  if (!info.width || width > info.width / 2) return lk.VideoQuality.HIGH;
  return width > info.width / 4 ? lk.VideoQuality.MEDIUM : lk.VideoQuality.LOW;
}

module.exports = { Track, Receiver };
