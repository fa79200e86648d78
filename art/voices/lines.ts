/** The five recorded sounds of the game, by their paths under app/assets. */

import { blend, drive, fadeOut, filter, hall, level } from './cave';
import { playWord } from './tape';
import { createRandom, MOUTHS, type Moment, RATE, speak } from './throat';

const { ah, uh, oh, oo, er, r } = MOUTHS;
const HUGE = 1.16;

/** One throat becomes a demon: a huge body, an octave below it a second one, a whisper above both. */
function demon(moments: Moment[], { grit = 3, seconds = 1.1, wet = 0.3 } = {}) {
  const voices = blend([
    [level(speak(moments, { size: HUGE, seed: 3 }), 1), 1],
    [level(speak(moments, { size: HUGE * 1.15, pitch: 0.5, seed: 5 }), 1), 0.75, 0.006],
    [level(speak(moments, { size: HUGE * 0.97, pitch: 1.035, seed: 8 }), 1), 0.45, 0.013],
    [level(speak(moments, { size: 1, whisper: 1, seed: 11 }), 1), 0.3, 0.004],
  ]);
  const rough = drive(voices, grit);
  const chest = filter(filter(rough, 'high', 45), 'bell', 110, 0.8, 5);
  const near = filter(filter(chest, 'bell', 3200, 0.6, 9), 'low', 11000);
  return fadeOut(hall(near, seconds, wet), 0.3);
}

/** A slow, pleased laugh that sinks. */
function laugh() {
  const moments: Moment[] = [{ at: 0, pitch: 130, growl: 0.18, mouth: uh }];
  const beats = [
    { length: 0.23, pitch: 150, loud: 0.8 },
    { length: 0.22, pitch: 166, loud: 1 },
    { length: 0.23, pitch: 150, loud: 0.95 },
    { length: 0.25, pitch: 134, loud: 0.9 },
    { length: 0.28, pitch: 118, loud: 0.8 },
    { length: 0.5, pitch: 104, loud: 0.75 },
  ];
  let at = 0.02;
  for (const { length, pitch, loud } of beats) {
    moments.push(
      { at, pitch, voice: 0, breath: 0.02, mouth: ah },
      { at: at + 0.035, breath: 0.16 * loud },
      { at: at + 0.06, pitch: pitch * 1.06, voice: loud * 0.7, breath: 0.08 },
      { at: at + 0.085, voice: loud, breath: 0.02 },
      { at: at + length * 0.58, pitch: pitch * 0.88, voice: loud * 0.7, mouth: ah },
      { at: at + length * 0.74, voice: 0, breath: 0.02, mouth: uh },
    );
    at += length;
  }
  moments.push({ at: at + 0.05, breath: 0 });
  return demon(moments, { grit: 2.4, seconds: 1.2, wet: 0.4 });
}

/** A cry of pain: up at once, then torn down through the teeth. */
function hurt() {
  return demon(
    [
      { at: 0, pitch: 125, growl: 0.3, breath: 0.1, mouth: uh },
      { at: 0.04, pitch: 165, voice: 0.9, breath: 0.1, mouth: ah },
      { at: 0.13, pitch: 215, voice: 1, growl: 0.45 },
      { at: 0.34, pitch: 178, growl: 0.75, mouth: ah },
      { at: 0.55, pitch: 118, voice: 0.8, growl: 0.9, mouth: er },
      { at: 0.74, pitch: 78, voice: 0.35, breath: 0.12, mouth: r },
      { at: 0.84, pitch: 66, voice: 0, breath: 0.05 },
      { at: 0.92, breath: 0 },
    ],
    { grit: 4.2, seconds: 0.9, wet: 0.28 },
  );
}

/** A voice in a cave, near enough to be understood. */
function call(voice: Float32Array, seconds: number, wet: number) {
  const near = filter(filter(drive(voice, 1.3), 'high', 90), 'bell', 3200, 0.6, 6);
  return fadeOut(hall(near, seconds, wet), 0.3);
}

/** The last word: a no that falls into the pit with him. */
function no() {
  const voice = playWord('no', 1, 0.7);
  const deep = fadeOut(playWord('no', 0.5, 0.35).slice(0, voice.length), 0.3);
  const voices = blend([
    [level(voice, 1), 1],
    [level(deep, 1), 0.1],
  ]);
  return call(voices, 1.6, 0.15);
}

/** The caller of the overtime: every syllable has to cut through the music. */
const hurryUp = () => call(playWord('hurry-up'), 0.5, 0.1);

/** The final world opens: a choir of the damned swells over a drum the size of a hill. */
function infernoReveal() {
  const seconds = 3.4;
  const choir = [73.42, 110, 146.83, 174.61, 207.65, 220].map((pitch, i) => {
    const enter = 0.12 * i;
    const sung = speak(
      [
        { at: 0, pitch: pitch * 0.94, growl: 0.12, mouth: oo },
        { at: enter + 0.05, voice: 0.02, breath: 0.01 },
        { at: 1.5, pitch, voice: 0.75, breath: 0.03, mouth: oh },
        { at: 2.1, voice: 1, mouth: ah },
        { at: 2.7, pitch, voice: 0.8, growl: 0.3, mouth: ah },
        { at: seconds, pitch: pitch * 0.97, voice: 0, breath: 0, mouth: oh },
      ],
      { size: 1.05 + 0.04 * (i % 3), seed: 20 + i },
    );
    return [level(sung, 1), 0.3] as [Float32Array, number];
  });
  const random = createRandom(99);
  const strike = 2.05;
  const drum = Float32Array.from({ length: RATE * seconds }, (_, i) => {
    const t = i / RATE - strike;
    if (t < 0) return 0;
    const skin = Math.sin(2 * Math.PI * (38 * t + 3.2 * (1 - Math.exp(-t * 14)))) * Math.exp(-t * 2.6);
    return skin + (random() * 2 - 1) * 0.5 * Math.exp(-t * 38);
  });
  const rumble = Float32Array.from({ length: RATE * seconds }, (_, i) => {
    const p = i / (RATE * seconds);
    return (random() * 2 - 1) * Math.sin(Math.PI * p) ** 2;
  });
  const scene = blend([
    ...choir,
    [drum, 0.95],
    [level(filter(filter(rumble, 'low', 140), 'low', 220), 1), 0.35],
  ]);
  return fadeOut(hall(filter(drive(scene, 1.8), 'high', 30), 1.8, 0.4), 0.5);
}

/** Effects play at up to four times their own level, so a recording that sits among them peaks low. */
export const recordings: Record<string, { level: number; perform: () => Float32Array }> = {
  'levels/campaign/inferno/demon/demon_laugh.mp3': { level: 0.16, perform: laugh },
  'levels/campaign/inferno/demon/demon_hurt.mp3': { level: 0.15, perform: hurt },
  'levels/campaign/inferno/demon/demon_no.mp3': { level: 0.25, perform: no },
  'levels/campaign/hurry_up.mp3': { level: 0.42, perform: hurryUp },
  'levels/campaign/inferno/inferno_reveal.mp3': { level: 0.25, perform: infernoReveal },
};
