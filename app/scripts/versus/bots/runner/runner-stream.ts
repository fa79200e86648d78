/*
 * Sends what the game captures to the host and handles the bot's attacks on its rivals. `tick`
 * drives it while the world is being played: a status goes out at its own interval whether or not
 * somebody watches, a frame only if the board is observed. The capture functions come from the
 * game through the setters spread into the result. Attacks are remembered by id with their target,
 * so that a later result can be matched to them.
 */
import { captureSetters } from '../../stream/capture-setters';
import type { OutgoingAttack, StreamCaptures, VersusStream } from '../../stream/stream-types';
import { BOT_STATUS_INTERVAL_MS } from '../runner-packets';
import type { KnownRival, KnownRivals } from './known-rivals';
import type { RunnerSeat } from './runner-seat';

const FRAME_INTERVAL_MS = 100;

/** A player's stream, with the host for its only way out. A bot never sees a rival's board. */
export interface BotRunnerStream extends Omit<VersusStream, `receiveBot${string}`> {
  /** What the bot knows of its target. */
  opponentSummary(): KnownRival | null;
  isObserved(): boolean;
  /** Resets, and lets go of the game. */
  release(): void;
}

export function createRunnerStream(seat: RunnerSeat, rivals: KnownRivals): BotRunnerStream {
  const { environment } = seat.bridge;
  /** The target of each. */
  const sentAttacks = new Map<string, string>();
  const captures: StreamCaptures = {};
  let lastFrameAt = 0;
  let lastStatusAt = 0;

  const isPlaying = () => seat.isAlive() && seat.challenge?.match?.world.phase === 'playing';
  const nothing = () => {};

  function captureNow(now = environment.performance.now()): boolean {
    if (!isPlaying() || !seat.observed) return false;
    // Noted even if no frame comes of it, so a failed capture also waits for the next interval.
    lastFrameAt = now;
    const frame = captures.frame?.(now);
    if (!frame) return false;
    seat.send({ type: 'frame', frame, intel: captures.intel?.() ?? null, rank: captures.rank?.() ?? null });
    return true;
  }

  function sendStatus(now: number): void {
    lastStatusAt = now;
    const rank = captures.rank?.() ?? null;
    // The bot's own rank joins those of its rivals, which the choice of a target takes into
    // account.
    if (rank) rivals.noteOwnRank(rank);
    seat.send({ type: 'status', summary: captures.summary?.() ?? null, rank });
  }

  function sendAttackTo(targetId: string, payload: OutgoingAttack): boolean {
    if (!seat.isAlive() || !rivals.isAttackable(targetId)) return false;
    const attack = { ...payload, id: payload.id || environment.crypto.randomUUID() };
    // First, since the answer may come before the attack has returned.
    sentAttacks.set(attack.id, targetId);
    seat.send({ type: 'attack', targetId, attack });
    return true;
  }

  const sendAttackResultTo: VersusStream['sendAttackResultTo'] = (targetId, result) =>
    Boolean(result && seat.isRival(targetId) && seat.send({ type: 'attack_result', targetId, result }));

  // Forgets rivals, target and open attacks but keeps the seat's challenge; the rivals are seeded
  // again with the next `ingest`.
  function reset(): void {
    rivals.clear();
    sentAttacks.clear();
  }

  return {
    ingest(challenge) {
      seat.challenge = challenge ?? null;
      rivals.sync();
    },
    tick(now) {
      if (!isPlaying()) return;
      if (now - lastStatusAt >= BOT_STATUS_INTERVAL_MS) sendStatus(now);
      // After a frame at 1000, a tick at 1090 sends none and one at 1100 does.
      if (now - lastFrameAt >= FRAME_INTERVAL_MS) captureNow(now);
    },
    captureNow,
    // The host decides for each viewer when a frame is full.
    captureFullNow: () => false,
    isObserved: () => seat.observed,

    selected: rivals.selected,
    // `selected` may draw a new target here, so false means that no attackable one was found.
    selectedIsActive: () => rivals.isAttackable(rivals.selected()),
    opponentSummary: rivals.summary,
    watch: rivals.watch,
    state: () => null,

    sendAttackTo,
    sendAttack(payload) {
      // A refused attack keeps the target; only one that was sent lets go of it.
      if (!sendAttackTo(rivals.selected(), payload)) return false;
      // Every attack draws its own target.
      rivals.deselect();
      return true;
    },
    sendAttackResultTo,
    sendDirectResultTo: sendAttackResultTo,
    // True once for each attack, and only with the target it was sent to. A wrong target leaves
    // the entry in place.
    consumeSentAttack: (id, targetId) => sentAttacks.get(id) === targetId && sentAttacks.delete(id),

    ...captureSetters(captures),
    handle: nothing,
    refresh: nothing,
    reconnect: nothing,
    reset,
    release() {
      reset();
      // Without this the stream would still hold the game's capture functions, and through them
      // the game.
      captures.frame = captures.intel = captures.rank = captures.summary = null;
    },
  };
}
