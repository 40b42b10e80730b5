import assert from 'node:assert/strict';
import { createRequire } from 'node:module';
import test from 'node:test';

const { PictureNumbers, startsKeyFrame } = createRequire(import.meta.url)('../media/codecs.js');

// A VP8 payload with the numbers of its picture and of its base layer.
const payload = (picture, base, isKey = false) =>
  Buffer.from([0x90, 0xe0, 0x80 | (picture >> 8), picture & 0xff, base, 0x20, isKey ? 0 : 1]);

test('pictures are counted on when another size takes over', () => {
  const numbers = new PictureNumbers();
  const sent = (picture, base) => {
    const bytes = payload(picture, base, true);
    numbers.rewrite(bytes);
    assert.equal(startsKeyFrame(bytes, 'VP8'), true);
    return [bytes.readUInt16BE(2) & 0x7fff, bytes[4]];
  };
  assert.deepEqual([[32766, 254], [32767, 255], [32767, 255]].map((one) => sent(...one)),
    [[32766, 254], [32767, 255], [32767, 255]]);
  numbers.restart();
  assert.deepEqual([[700, 9], [702, 11], [701, 10], [703, 12]].map((one) => sent(...one)),
    [[0, 0], [2, 2], [1, 1], [3, 3]]);
  numbers.restart();
  assert.deepEqual(sent(5, 200), [4, 4]);
});
