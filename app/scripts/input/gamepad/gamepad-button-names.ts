export type GamepadFamily = 'playstation' | 'generic';

const PLAYSTATION_SYMBOLS: Readonly<Record<string, string>> = { A: '✕', B: '○', X: '□', Y: '△' };
const LETTER_OF_SYMBOL: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(PLAYSTATION_SYMBOLS).map(([letter, symbol]) => [symbol, letter]),
);

const PLAYSTATION_NAME =
  /playstation|dualshock|dualsense|sony|054c|\b(?:ps|ds)[345]\b|^wireless controller(?:\s|$)/;

/**
 * Names that stand alone. Only Latin letters make them part of a word: "AÑADIR" has no button A, but "按B返回"
 * has its B.
 */
const wholeWord = (names: string): string =>
  `(?<![\\p{Script=Latin}\\p{N}_])(?:${names})(?![\\p{Script=Latin}\\p{N}_])`;
const FACE_BUTTON = new RegExp(wholeWord('[ABXY]'), 'gu');
const BUTTON = new RegExp(`(${wholeWord('START|SELECT|[LR][123BT]|[ABXY]')}|[✕○□△])`, 'u');

/**
 * Steam Input may present a PlayStation controller as another one, so the desktop's word counts too, as long
 * as it has seen no other kind.
 */
export function gamepadFamily(
  pad: Pick<Gamepad, 'id'> | null,
  nativeTypes: readonly string[] = [],
): GamepadFamily {
  const isPlaystation =
    PLAYSTATION_NAME.test((pad?.id ?? '').toLowerCase()) ||
    (nativeTypes.length > 0 && nativeTypes.every((type) => type === 'playstation'));
  return isPlaystation ? 'playstation' : 'generic';
}

/** The text with the names that this family prints on its buttons. */
export const formatGamepadButtons = (text: string, family: GamepadFamily): string =>
  family === 'playstation' ? text.replace(FACE_BUTTON, (letter) => PLAYSTATION_SYMBOLS[letter]) : text;

/** Text and button ids in turn, text first. One piece when the text names no button. */
export const splitAtButtons = (text: string): string[] =>
  text.split(BUTTON).map((piece, index) => (index % 2 === 1 ? (LETTER_OF_SYMBOL[piece] ?? piece) : piece));
