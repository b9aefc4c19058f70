import { createMp3Encoder } from 'wasm-media-encoders';

/** What every phone decodes of MP3, and the samples in its frames. */
export type Mp3Rate = 16000 | 22050 | 24000;
const FRAME = 576;

/** Samples that the encoder gives out before the first that it has taken. */
const DELAY = 576;
/** So many samples of a loop's end are encoded before it, and of its start behind it: no edge is heard at its seam. */
const OVERLAP = 1152;

/** Thousands of bits a second; the frame that describes the file needs more room than the others. */
const BITRATE = 32;
const TAG_BITRATE = { kbit: 64, index: 8 };

const encoder = await createMp3Encoder();

/** One channel as an MP3 file. Players cut off what encoding has added, so that loops go on without a gap. */
export function mp3(samples: Float32Array, sampleRate: Mp3Rate, isLoop = false): Buffer {
  const overlap = isLoop ? OVERLAP : 0;
  const input = new Float32Array(samples.length + 2 * overlap);
  input.set(samples, overlap);
  if (isLoop) {
    input.set(samples.subarray(-overlap));
    input.set(samples.subarray(0, overlap), overlap + samples.length);
  }
  encoder.configure({ sampleRate, outputSampleRate: sampleRate, channels: 1, bitrate: BITRATE });
  // The encoder writes over what it has returned.
  const frames = Buffer.concat([Buffer.from(encoder.encode([input])), Buffer.from(encoder.finalize())]);
  const count = Math.round((frames.length * 8 * sampleRate) / (BITRATE * 1000) / FRAME);
  const before = DELAY + overlap;
  const after = count * FRAME - before - samples.length;
  return Buffer.concat([describe(frames, sampleRate, count, before, after), frames]);
}

/** The frame before the first: it tells players how long the file is, and what to cut off at both ends. */
function describe(frames: Buffer, rate: number, count: number, before: number, after: number): Buffer {
  const frame = Buffer.alloc(Math.floor((FRAME * TAG_BITRATE.kbit * 1000) / 8 / rate));
  frames.copy(frame, 0, 0, 4);
  frame[2] = (TAG_BITRATE.index << 4) | (frame[2] & 0b1100);
  const length = frame.length + frames.length;
  let at = 13;
  const write = (value: number, bytes: number) => {
    at = frame.writeUIntBE(value, at, bytes);
  };
  at += frame.write('Info', at, 'latin1');
  // The fields that follow: frames, bytes, a hundred places to jump to, quality.
  write(0b1111, 4);
  write(count, 4);
  write(length, 4);
  for (let percent = 0; percent < 100; percent++) write(Math.floor(percent * 2.56), 1);
  write(0, 4);
  at += frame.write('LAME3.100', at, 'latin1');
  // A constant bitrate; then nothing is said of loudness.
  write(1, 1);
  at += 10;
  write(BITRATE, 1);
  write((before << 12) | after, 3);
  at += 4;
  write(length, 4);
  write(checksum(frames), 2);
  write(checksum(frame.subarray(0, at)), 2);
  return frame;
}

/** CRC-16, as the file's head has it. */
function checksum(bytes: Uint8Array): number {
  let sum = 0;
  for (const byte of bytes) {
    sum ^= byte;
    for (let bit = 0; bit < 8; bit++) sum = (sum >> 1) ^ (sum & 1 ? 0xa001 : 0);
  }
  return sum;
}
