/**
 * Holds the melodies and effects as text for play, one step after another with a blank between
 * them. Besides the notes, a letter and a digit, there are the steps -- and .. as well. The speed
 * isn't in the text but is given at the call: VICTORY_TUNE is played with 7 at a door and with 11
 * at the ending.
 */
export const THEME =
  'D4 -- A4 -- D5 -- C5 A4 a4 -- A4 G4 A4 -- -- .. F4 -- A4 -- C5 -- a4 A4 G4 -- F4 E4 G4 -- -- .. D4 -- A4 -- D5 -- E5 F5 E5 -- D5 C5 D5 -- A4 .. a4 -- G4 a4 A4 -- F4 A4 G4 E4 c4 E4 D4 -- -- --';
export const PORTAL_TUNE = 'D3 -- A3 -- D4 -- -- c4 D4 F4 E4 -- A3 -- D4 -- -- --';
export const READY_TUNE = 'A4 .. .. A4 .. .. D5 -- --';
export const WON_TUNE = 'D5 f5 A5 D6 .. A5 D6 -- -- --';
export const LOST_TUNE = 'A4 g4 G4 f4 F4 -- D4 -- A3 -- -- --';
export const GAME_OVER_TUNE = 'D4 -- -- C4 a3 -- A3 -- G3 -- A3 -- D3 -- -- --';
export const VICTORY_TUNE = 'D4 f4 A4 D5 -- A4 D5 -- E5 f5 -- D5 G5 f5 E5 -- A5 -- -- G5 f5 E5 D5 -- -- --';

export const CLICK = 'A5';
export const STEP = 'D4';
export const THUD = 'A2 D2';
export const TICK = 'A6 .. A6';
export const LINK = 'D5 f5 A5 D6';
export const BLAST = 'G2 c3 D2 a2 C2 f2 A1 d2 F1 B1 D1';
export const PRIZE = 'A5 D6 A5 D6 f6 D6 f6 A6';
