// The network between one participant and the server.
'use strict';

const linksOf = (connections) => connections.flatMap((one) => one.iceTransports).map(({ connection }) => connection);

// How many packets have come over some connections so far.
const heardOver = (connections) => linksOf(connections).flatMap((link) => link.candidatePairs)
  .reduce((sum, pair) => sum + pair.packetsReceived + pair.requestsReceived, 0);

// After a new beginning the library waits for a way to be found only where no keys were exchanged before.
function lookForWay(connection) {
  for (const { state, iceTransport } of connection.dtlsTransports)
    if (state === 'connected' && !iceTransport.connection.nominated) iceTransport.start().catch(() => {});
}

// Nothing gets through any more, and whoever tries again hears nothing until it is mended.
class BrokenLine {
  constructor(peer) {
    this.waiting = [];
    this.transports = linksOf(peer.connections).flatMap((link) => link.protocols).map(({ transport }) => transport)
      .map((transport) => ({ transport, onData: transport.onData, send: transport.send }));
    for (const { transport } of this.transports) Object.assign(transport, { onData() {}, async send() {} });
    peer.socket.terminate();
  }

  hold(socket) { this.waiting.push(socket); }

  mend() {
    for (const { transport, ...former } of this.transports) Object.assign(transport, former);
    this.waiting.forEach((socket) => socket.destroy());
  }
}

module.exports = { heardOver, lookForWay, BrokenLine };
