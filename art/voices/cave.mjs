/** What stands between a throat and a demon in its hall: layers, overdrive, filters, stone walls. */
import { RATE } from './throat.mjs';

/** Adds sounds, each with its level and delay in seconds. @param {[Float32Array, number, number?][]} layers */
export function blend(layers) {
  const length = Math.max(...layers.map(([sound, , delay = 0]) => sound.length + Math.round(delay * RATE)));
  const out = new Float32Array(length);
  for (const [sound, level, delay = 0] of layers) {
    const from = Math.round(delay * RATE);
    for (let i = 0; i < sound.length; i++) out[from + i] += sound[i] * level;
  }
  return out;
}

/** @param {Float32Array} sound */
export function peakOf(sound) {
  let peak = 0;
  for (const sample of sound) peak = Math.max(peak, Math.abs(sample));
  return peak;
}

/** Brings the loudest sample to a level. @param {Float32Array} sound @param {number} level */
export function level(sound, level) {
  const factor = level / (peakOf(sound) || 1);
  return sound.map((sample) => sample * factor);
}

/** Warm overdrive: bends the peaks, so that the quiet parts come forward. @param {Float32Array} sound */
export function drive(sound, amount) {
  return level(sound, 1).map((sample) => Math.tanh(sample * amount + 0.12) - Math.tanh(0.12));
}

/**
 * A second-order filter. @param {Float32Array} sound @param {'low' | 'high' | 'bell'} type
 * @param {number} frequency @param {number} q @param {number} [gain] dB, for a bell
 */
export function filter(sound, type, frequency, q = Math.SQRT1_2, gain = 0) {
  const w = (2 * Math.PI * frequency) / RATE;
  const cos = Math.cos(w);
  const alpha = Math.sin(w) / (2 * q);
  const lift = 10 ** (gain / 40);
  const [b0, b1, b2, a0, a2] = {
    low: [(1 - cos) / 2, 1 - cos, (1 - cos) / 2, 1 + alpha, 1 - alpha],
    high: [(1 + cos) / 2, -(1 + cos), (1 + cos) / 2, 1 + alpha, 1 - alpha],
    bell: [1 + alpha * lift, -2 * cos, 1 - alpha * lift, 1 + alpha / lift, 1 - alpha / lift],
  }[type];
  let x1 = 0;
  let x2 = 0;
  let y1 = 0;
  let y2 = 0;
  return sound.map((x) => {
    const y = (b0 * x + b1 * x1 + b2 * x2 + 2 * cos * y1 - a2 * y2) / a0;
    x2 = x1;
    x1 = x;
    y2 = y1;
    y1 = y;
    return y;
  });
}

/** Path lengths between the walls, in samples; they share no factor, so no echo stands out. */
const WALLS = [887, 1129, 1427, 1613, 1973, 2239, 2557, 2953];

/**
 * A stone hall: eight delay lines that feed one another, dulled at every turn.
 * @param {Float32Array} sound @param {number} seconds until the echo has fallen by 60 dB @param {number} wet
 */
export function hall(sound, seconds, wet) {
  const out = new Float32Array(sound.length + Math.round(seconds * RATE));
  const lines = WALLS.map((length) => ({
    buffer: new Float32Array(length),
    at: 0,
    dull: 0,
    keep: 10 ** ((-3 * length) / (seconds * RATE)),
  }));
  const heard = lines.map(() => 0);
  for (let i = 0; i < out.length; i++) {
    const dry = i < sound.length ? sound[i] : 0;
    let sum = 0;
    lines.forEach((line, k) => {
      line.dull += 0.55 * (line.buffer[line.at] - line.dull);
      heard[k] = line.dull * line.keep;
      sum += heard[k];
    });
    let echo = 0;
    lines.forEach((line, k) => {
      line.buffer[line.at] = dry + heard[k] - sum / 4;
      line.at = (line.at + 1) % line.buffer.length;
      echo += k % 2 ? heard[k] : -heard[k];
    });
    out[i] = dry + (echo * wet) / Math.sqrt(lines.length);
  }
  return out;
}

/** Ends in silence instead of a click. @param {Float32Array} sound @param {number} seconds */
export function fadeOut(sound, seconds) {
  const length = Math.round(seconds * RATE);
  const from = sound.length - length;
  return sound.map((sample, i) => (i < from ? sample : sample * ((sound.length - 1 - i) / length) ** 2));
}
