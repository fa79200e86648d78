import type { Challenge } from '../../../rules/wire/challenge';

export interface VersusOpponentInputDeps {
  /** The player's piece is in the watched board, or on its way there. */
  invasionLocked(): boolean;
  challenge(): Challenge | null | undefined;
  selfId(): string | null | undefined;
  selected(): string | null | undefined;
  /** False when the stream refuses. */
  watch(id: string): boolean | undefined;
  renderAvatars(challenge: Challenge): void;
  pulse(direction: number): void;
  playSound(): void;
  isVersus(): boolean;
  isRunning(): boolean;
  isPaused(): boolean;
  consumeKey(event: KeyboardEvent): void;
  markKeyboard(): void;
}

/** Moves the choice of whom to watch and attack. Each answers whether it did anything. */
export interface VersusOpponentInputController {
  /** To the living rival before (negative) or after the watched one. */
  cycle(direction: number): boolean;
  /** The same, with the button's pulse and a sound. */
  activate(direction: number): boolean;
  /** Q and E. */
  handleKeyboard(event: KeyboardEvent): boolean;
}

const KEY_DIRECTIONS: ReadonlyMap<string, number> = new Map([
  ['q', -1],
  ['e', 1],
]);

/** In the match's order. */
function livingRivals({ host, participants, match }: Challenge, selfId: string | null | undefined): string[] {
  const known = new Set([host, ...participants].map(({ id }) => id));
  return (match?.players ?? [])
    .filter(({ id, status }) => id !== selfId && status === 'alive' && known.has(id))
    .map(({ id }) => id);
}

export function createVersusOpponentInputController(
  deps: VersusOpponentInputDeps,
): VersusOpponentInputController {
  function cycle(direction: number): boolean {
    const challenge = deps.challenge();
    if (deps.invasionLocked() || !challenge || !direction) return false;
    const rivals = livingRivals(challenge, deps.selfId());
    if (rivals.length < 2) return false;
    // From a rival who is out, the way leads to either end of the list.
    const place = rivals.indexOf(deps.selected() ?? '');
    const next = rivals.at(direction < 0 ? Math.max(place, 0) - 1 : (place + 1) % rivals.length);
    if (!next || !deps.watch(next)) return false;
    deps.renderAvatars(challenge);
    return true;
  }

  function activate(direction: number): boolean {
    if (!cycle(direction)) return false;
    deps.pulse(direction);
    deps.playSound();
    return true;
  }

  /** Who is out may still look at those who play on. */
  const isOut = (): boolean =>
    deps
      .challenge()
      ?.match?.players.some(({ id, status }) => id === deps.selfId() && status === 'eliminated') ?? false;

  function handleKeyboard(event: KeyboardEvent): boolean {
    if (!deps.isVersus() || deps.isPaused() || !(deps.isRunning() || isOut())) return false;
    const direction = KEY_DIRECTIONS.get(event.key?.toLowerCase());
    if (!direction || event.ctrlKey || event.altKey || event.metaKey) return false;
    if (!event.repeat && !activate(direction)) return false;
    deps.consumeKey(event);
    if (!event.repeat) deps.markKeyboard();
    return true;
  }

  return { cycle, activate, handleKeyboard };
}
