// The missing packets of one row, which are asked for again. The library has something like it, but takes the
// layers of a picture for a single row, and gives up before a busy machine can answer.
'use strict';
const W = require('werift');

const patienceMs = 1000;
const repeatMs = 50;
const mostAtOnce = 200;

class Losses {
  constructor(receiver, ssrc) { Object.assign(this, { receiver, ssrc, missing: new Map() }); }

  see(number) {
    this.missing.delete(number);
    this.newest ??= (number - 1) & 0xffff;
    const ahead = (number - this.newest) & 0xffff;
    if (ahead > 0x7fff) return;
    for (let back = Math.min(ahead, mostAtOnce) - 1; back > 0; back--) this.missing.set((number - back) & 0xffff, Date.now());
    this.newest = number;
    if (this.missing.size && !this.timer) this.ask();
  }

  ask() {
    this.timer = undefined;
    for (const [number, since] of this.missing) if (Date.now() - since > patienceMs) this.missing.delete(number);
    if (!this.missing.size) return;
    const feedback = new W.GenericNack(
      { senderSsrc: this.receiver.rtcpSsrc, mediaSourceSsrc: this.ssrc, lost: [...this.missing.keys()] });
    this.receiver.dtlsTransport.sendRtcp([new W.RtcpTransportLayerFeedback({ feedback })]).catch(() => {});
    this.timer = setTimeout(() => this.ask(), repeatMs);
  }
}

module.exports = { Losses };
