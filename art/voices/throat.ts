/**
 * A throat and a mouth: glottal pulses and breath through a row of resonances, one for each formant.
 * What is said is a list of moments; everything glides from one to the next.
 */

export const RATE = 32000;

export interface Moment {
  /** Seconds. */
  at: number;
  /** Hz of the vocal folds. */
  pitch?: number;
  /** Level of the folds, 0 to 1. */
  voice?: number;
  /** Level of the air that rushes past them. */
  breath?: number;
  /** 0 for a clean voice; towards 1 every other pulse fails. */
  growl?: number;
  /** The formants F1 to F5 in Hz. */
  mouth?: number[];
}

/** Formants of a grown man. */
export const MOUTHS = {
  ah: [730, 1090, 2440, 3400, 4300],
  uh: [640, 1190, 2390, 3350, 4250],
  oh: [450, 780, 2300, 3250, 4200],
  oo: [310, 720, 2240, 3200, 4100],
  er: [490, 1350, 1690, 3200, 4200],
  r: [330, 1120, 1500, 3100, 4100],
};

const BANDWIDTHS = [70, 95, 140, 220, 300];
/** Above the formants that speech moves, a throat goes on resonating every 1,000 Hz; without that it sounds muffled. */
const FIXED_FORMANTS = [5300, 6300, 7300, 8300, 9300, 10300, 11300, 12300, 13300, 14300];
/** Moments are read this often, in samples; in between the resonances glide, as steps would hiss. */
const BLOCK = 32;

/** The same voice every time the files are made. */
export function createRandom(seed: number) {
  let state = seed;
  return () => {
    state = (state * 16807) % 2147483647;
    return (state - 1) / 2147483646;
  };
}

/** The factors of a resonator that leaves the lowest tones as they are. */
function resonance(frequency: number, bandwidth: number) {
  const r = Math.exp((-Math.PI * bandwidth) / RATE);
  const c = -r * r;
  const b = 2 * r * Math.cos((2 * Math.PI * frequency) / RATE);
  return { a: 1 - b - c, b, c };
}

/** Sends a whole sound through one resonator. */
function resonate(sound: Float32Array, { a, b, c }: ReturnType<typeof resonance>) {
  let y1 = 0;
  let y2 = 0;
  for (let i = 0; i < sound.length; i++) {
    const y = a * sound[i] + b * y1 + c * y2;
    y2 = y1;
    y1 = y;
    sound[i] = y;
  }
}

/** Gives every moment all members: what it leaves out stays as it was. */
function complete(moments: Moment[]) {
  let last = { pitch: 100, voice: 0, breath: 0, growl: 0, mouth: MOUTHS.uh };
  return moments.map((moment) => {
    last = { ...last, ...moment };
    return last as Required<Moment>;
  });
}

function read(moments: Required<Moment>[], time: number) {
  const next = moments.findIndex((moment) => moment.at > time);
  if (next === 0) return moments[0];
  if (next < 0) return moments[moments.length - 1];
  const a = moments[next - 1];
  const b = moments[next];
  const x = (time - a.at) / (b.at - a.at);
  const s = x * x * (3 - 2 * x);
  const mix = (from: number, to: number) => from + (to - from) * s;
  return {
    pitch: a.pitch * (b.pitch / a.pitch) ** s,
    voice: mix(a.voice, b.voice),
    breath: mix(a.breath, b.breath),
    growl: mix(a.growl, b.growl),
    mouth: a.mouth.map((f, i) => f * (b.mouth[i] / f) ** s),
  };
}

export function speak(
  moments: Moment[],
  {
    size = 1,
    pitch = 1,
    whisper = 0,
    seed = 1,
  }: {
    /** Of the throat; a larger one lowers the formants. */
    size?: number;
    /** Factor on the pitch of every moment. */
    pitch?: number;
    /** From 0 (as written) to 1 (breath alone). */
    whisper?: number;
    seed?: number;
  } = {},
): Float32Array {
  const random = createRandom(seed * 7919 + 13);
  const line = complete(moments);
  const length = Math.ceil(line.at(-1)!.at * RATE);
  const out = new Float32Array(length);
  const shapes = (now: ReturnType<typeof read>) =>
    BANDWIDTHS.map((width, k) => resonance(now.mouth[k] / size, width));
  const formants = shapes(line[0]).map((shape) => ({ ...shape, da: 0, db: 0, dc: 0, y1: 0, y2: 0 }));
  let phase = 1;
  let period = 1;
  let strength = 1;
  let odd = false;
  let tilt = 0;
  let air = 0;
  let now: ReturnType<typeof read> = line[0];

  for (let i = 0; i < length; i++) {
    if (i % BLOCK === 0) {
      now = read(line, i / RATE);
      shapes(now).forEach(({ a, b, c }, k) => {
        const formant = formants[k];
        formant.da = (a - formant.a) / BLOCK;
        formant.db = (b - formant.b) / BLOCK;
        formant.dc = (c - formant.c) / BLOCK;
      });
    }
    // One opening and closing of the folds; a growl makes every other one late and weak.
    phase += 1 / period;
    if (phase >= 1) {
      phase -= 1;
      odd = !odd;
      const jitter = 1 + (random() - 0.5) * (0.015 + 0.12 * now.growl);
      period = Math.max(8, (RATE / (now.pitch * pitch)) * jitter * (odd ? 1 + 0.12 * now.growl : 1));
      strength = (odd ? 1 - 0.65 * now.growl : 1) * (1 - random() * (0.06 + 0.3 * now.growl));
    }
    const open = phase / 0.62;
    const pulse = open < 1 ? (2 * open - 3 * open * open) * strength : 0;
    tilt += 0.55 * (pulse - tilt);
    air += 0.7 * (random() * 2 - 1 - air);
    const rush = air * (now.breath + whisper * now.voice * 0.35) * (open < 1 ? 1 : 0.6);
    let sample = tilt * now.voice * (1 - whisper) + rush;
    for (const formant of formants) {
      formant.a += formant.da;
      formant.b += formant.db;
      formant.c += formant.dc;
      const y = formant.a * sample + formant.b * formant.y1 + formant.c * formant.y2;
      formant.y2 = formant.y1;
      formant.y1 = y;
      sample = y;
    }
    out[i] = sample;
  }
  for (const f of FIXED_FORMANTS) resonate(out, resonance(f / size, (0.09 * f) / size));
  return out;
}
