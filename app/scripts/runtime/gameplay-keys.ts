import type { MoveDirection } from '../game/piece/types';

/** What a key does to the falling piece for as long as it is down. */
export type GameplayHoldKind = 'horizontal' | 'drop' | 'brake';

export interface GameplayHoldKey {
  id: string;
  kind: GameplayHoldKind;
  direction: MoveDirection;
}

export type KeyFacts = Pick<KeyboardEvent, 'key' | 'code'>;

type HoldRole = Omit<GameplayHoldKey, 'id'>;

const BRAKE: HoldRole = { kind: 'brake', direction: 0 };
const LEFT: HoldRole = { kind: 'horizontal', direction: -1 };
const RIGHT: HoldRole = { kind: 'horizontal', direction: 1 };
const DROP: HoldRole = { kind: 'drop', direction: 1 };

/** By key name, in lower case. */
const ROLE_BY_NAME: ReadonlyMap<string, HoldRole> = new Map([
  ['shift', BRAKE],
  ['arrowleft', LEFT],
  ['a', LEFT],
  ['arrowright', RIGHT],
  ['d', RIGHT],
  ['arrowdown', DROP],
  ['s', DROP],
]);

const ROLE_BY_CODE: ReadonlyMap<string, HoldRole> = new Map([
  ['ShiftLeft', BRAKE],
  ['ShiftRight', BRAKE],
  ['ArrowLeft', LEFT],
  ['KeyA', LEFT],
  ['ArrowRight', RIGHT],
  ['KeyD', RIGHT],
  ['ArrowDown', DROP],
  ['KeyS', DROP],
]);

/** Whether a controller's button was turned into this key event. */
export const isControllerKeyEvent = (event: object): boolean =>
  Boolean((event as { _qvGamepadSynthetic?: boolean })._qvGamepadSynthetic);

/** The same for the press and the release of one physical key, whatever it types by then. */
export const physicalKeyId = ({ key, code }: KeyFacts): string => code || key.toLowerCase();

const answers = new WeakSet<object>();

/** The press has answered a dialog, and steers no piece for as long as the key stays down. */
export const markAnswer = (event: KeyboardEvent): void => void answers.add(event);
export const isAnswer = (event: KeyboardEvent): boolean => answers.has(event);

/** Null for a key that holds nothing. What the key types counts before where it lies. */
export function gameplayHoldKey(event: KeyFacts): GameplayHoldKey | null {
  if (isControllerKeyEvent(event)) return null;
  const role = ROLE_BY_NAME.get(event.key.toLowerCase()) ?? ROLE_BY_CODE.get(event.code);
  return role ? { id: physicalKeyId(event), ...role } : null;
}

/**
 * Whether the key could have held this. By name or by place: on some keyboard layouts one key is a move by
 * the one and a drop by the other, and its release has to end both.
 */
export const releasesHold = ({ key, code }: KeyFacts, kind: GameplayHoldKind): boolean =>
  ROLE_BY_NAME.get(key.toLowerCase())?.kind === kind || ROLE_BY_CODE.get(code)?.kind === kind;

const TEXT_FIELDS = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])';

/** Whether the player is typing into something. */
export function isInTextField(target: EventTarget | null): boolean {
  return Boolean((target as Partial<Element> | null)?.closest?.(TEXT_FIELDS));
}
