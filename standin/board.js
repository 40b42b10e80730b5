// A whiteboard that somebody has drawn: its document, and its picture as a PNG of our own making.
import { deflateSync } from 'node:zlib';

const [width, height] = [960, 600];
const wave = (left, top, length) =>
  Array.from({ length: 60 }, (_, i) => [
    left + (length * i) / 59, top + 0.06 * Math.sin(i / 4),
  ]).flat();
const box = (left, top) =>
  [[0, 0], [0.2, 0], [0.2, 0.18], [0, 0.18], [0, 0]].flatMap(([x, y]) => [left + x, top + y]);
const lines = [
  [0xff1e293b, box(0.08, 0.2)], [0xff1e293b, box(0.42, 0.2)], [0xff1e293b, box(0.72, 0.6)],
  [0xff2563eb, [0.28, 0.29, 0.42, 0.29]], [0xff2563eb, [0.62, 0.38, 0.72, 0.6]],
  [0xffdc2626, wave(0.08, 0.75, 0.5)],
];

export function drawnBoard() {
  const ops = lines.map(([c, p], i) => ({
    t: 's', id: `u:1_${1767225600000000 + i}_${i}`, by: 'u:1', ep: 0, c, w: 0.004, tl: 'pen', p,
  }));
  return {
    opCount: ops.length, json: Buffer.from(JSON.stringify({ v: 1, epoch: 0, ops })), png: picture(),
  };
}

function picture() {
  const pixels = Buffer.alloc(width * height * 3, 0xff);
  for (const [color, points] of lines)
    for (let i = 2; i < points.length; i += 2) draw(pixels, color, points.slice(i - 2, i + 2));
  const rows = Buffer.alloc((width * 3 + 1) * height);
  for (let y = 0; y < height; y++)
    pixels.copy(rows, y * (width * 3 + 1) + 1, y * width * 3, (y + 1) * width * 3);
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 2, 0, 0, 0], 8);
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]), chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)), chunk('IEND', Buffer.alloc(0)),
  ]);
}

function draw(pixels, color, [x1, y1, x2, y2]) {
  const steps = Math.ceil(Math.hypot((x2 - x1) * width, (y2 - y1) * height)) || 1;
  for (let i = 0; i <= steps; i++) {
    const x = Math.round((x1 + ((x2 - x1) * i) / steps) * width);
    const y = Math.round((y1 + ((y2 - y1) * i) / steps) * height);
    for (let dy = -1; dy <= 1; dy++)
      for (let dx = -1; dx <= 1; dx++)
        pixels.writeUIntBE(color & 0xffffff, ((y + dy) * width + x + dx) * 3, 3);
  }
}

function chunk(type, data) {
  const body = Buffer.concat([Buffer.from(type), data]);
  const whole = Buffer.alloc(body.length + 8);
  whole.writeUInt32BE(data.length, 0);
  body.copy(whole, 4);
  whole.writeUInt32BE(checksum(body), body.length + 4);
  return whole;
}

function checksum(bytes) {
  let crc = ~0;
  for (const byte of bytes) {
    crc ^= byte;
    for (let bit = 0; bit < 8; bit++) crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0);
  }
  return ~crc >>> 0;
}
