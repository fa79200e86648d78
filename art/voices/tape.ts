/** Words that have to be understood: kept recordings of a speaking voice, played like a tape. */
import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { filter } from './cave';
import { RATE } from './throat';

const folder = join(dirname(fileURLToPath(import.meta.url)), 'spoken');
const KEPT_RATE = 16000;
const HEADER_BYTES = 44;
/** The first consonant keeps its speed, or the word is lost. */
const STEADY_SHARE = 0.3;

/**
 * @param speed the slower, the deeper
 * @param lastSpeed what the tape slows down to
 */
export function playWord(word: 'hurry-up' | 'no', speed = 1, lastSpeed = speed) {
  const file = readFileSync(join(folder, `${word}.wav`));
  const length = (file.length - HEADER_BYTES) / 2;
  const sampleAt = (i: number) => (i < length ? file.readInt16LE(HEADER_BYTES + 2 * i) / 32768 : 0);
  const out: number[] = [];
  let at = 0;
  while (at < length) {
    const i = Math.floor(at);
    out.push(sampleAt(i) + (sampleAt(i + 1) - sampleAt(i)) * (at - i));
    const slowed = Math.max(0, at / length - STEADY_SHARE) / (1 - STEADY_SHARE);
    at += ((speed + (lastSpeed - speed) * slowed) * KEPT_RATE) / RATE;
  }
  // What lies above was never recorded: it comes from the gaps between the samples.
  return filter(filter(Float32Array.from(out), 'low', 7000), 'low', 7000);
}
