/** What stands between a throat and a demon in its hall: layers, overdrive, filters, stone walls. */
import { RATE } from './throat';

/** Adds sounds, each with its level and delay in seconds. */
export function blend(layers: [Float32Array, number, number?][]) {
  const length = Math.max(...layers.map(([sound, , delay = 0]) => sound.length + Math.round(delay * RATE)));
  const out = new Float32Array(length);
  for (const [sound, level, delay = 0] of layers) {
    const from = Math.round(delay * RATE);
    for (let i = 0; i < sound.length; i++) out[from + i] += sound[i] * level;
  }
  return out;
}

function peakOf(sound: Float32Array) {
  let peak = 0;
  for (const sample of sound) peak = Math.max(peak, Math.abs(sample));
  return peak;
}

/** Brings the loudest sample to a level. */
export function level(sound: Float32Array, level: number) {
  const factor = level / (peakOf(sound) || 1);
  return sound.map((sample) => sample * factor);
}

/** Warm overdrive: bends the peaks, so that the quiet parts come forward. */
export function drive(sound: Float32Array, amount: number) {
  return level(sound, 1).map((sample) => Math.tanh(sample * amount + 0.12) - Math.tanh(0.12));
}

/**
 * A second-order filter.
 * @param gain dB, for a bell
 */
export function filter(
  sound: Float32Array,
  type: 'low' | 'high' | 'bell',
  frequency: number,
  q: number = Math.SQRT1_2,
  gain = 0,
) {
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
 * @param seconds until the echo has fallen by 60 dB
 */
export function hall(sound: Float32Array, seconds: number, wet: number) {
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

/** Ends in silence instead of a click. */
export function fadeOut(sound: Float32Array, seconds: number) {
  const length = Math.round(seconds * RATE);
  const from = sound.length - length;
  return sound.map((sample, i) => (i < from ? sample : sample * ((sound.length - 1 - i) / length) ** 2));
}
