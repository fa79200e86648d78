/*
 * Runs the dialogs that both players see, one at a time, with the host as referee. A request joins
 * the host's queue; the host opens it on both sides, starts it once both views are ready and
 * finishes it once both players are done. The guest reports with 'request', 'ready' and 'done' and
 * follows 'open', 'start' and 'finish'. Introductions use the same packets and the same blocking
 * of play, and queued dialogs wait while they run. finish() lifts the block when no dialog,
 * request or introduction is left.
 */
import { isRecord } from '../../../rules/is-record';
import { type CoopPacket, type CoopSend, partnerIndexOf } from '../wire/packets';
import type { CoopDialogEntry, CoopModalSession } from './dialog-types';
import { type CoopIntroductionsDeps, createCoopIntroductions } from './introductions';

/** The shared dialogs on this player's screen. */
export interface CoopDialogView {
  /** Settles once the view takes input. */
  open(entry: CoopDialogEntry, spectator: boolean): Promise<void> | void;
  /** Both views are mounted. */
  start(entry: CoopDialogEntry): void;
  action(entry: CoopDialogEntry, action: unknown, sender: number, suggestion: boolean): void;
  finish(entry: CoopDialogEntry, spectator: boolean): void;
  /** Nothing shared is left. */
  resume(): void;
  reset(): void;
}

export interface CoopModalDeps
  extends Pick<CoopIntroductionsDeps, 'startInterval' | 'cancelInterval' | 'level' | 'showIntro'> {
  enabled(): boolean;
  playerIndex(): number;
  hostIndex(): number;
  send: CoopSend;
  setBlocked(blocked: boolean): void;
  /** Stops the run. */
  stop(): void;
  view(): CoopDialogView;
}

/**
 * Copies the four known fields and gives null when id, type or owner doesn't fit; payload goes on
 * as it came.
 */
function readEntry(sent: unknown): CoopDialogEntry | null {
  if (!isRecord(sent)) return null;
  const { id, type, owner, payload } = sent;
  const isValid =
    typeof id === 'string' && (type === 'cards' || type === 'jackpot') && (owner === 0 || owner === 1);
  return isValid ? { id, type, owner, payload } : null;
}

/** Nothing here times out: a partner who is gone ends the match, and that resets it. */
export function createCoopModalSession(deps: CoopModalDeps): CoopModalSession {
  let active: CoopDialogEntry | null = null;
  let opening = false;
  let started = false;
  let serial = 0;
  /** What follows each of this player's own requests. */
  const pending = new Map<string, (() => void) | undefined>();
  // The host's alone:
  const queue: CoopDialogEntry[] = [];
  const seen = new Set<string>();
  const ready = new Set<number>();
  const done = new Set<number>();

  const isHost = (): boolean => deps.playerIndex() === deps.hostIndex();
  const partner = (): number => partnerIndexOf(deps.playerIndex());
  const isOwn = (entry: CoopDialogEntry): boolean => entry.owner === deps.playerIndex();
  const send = (op: string, fields: object = {}) =>
    deps.send('coop_modal', { op, level: deps.level(), ...fields });

  const intros = createCoopIntroductions({
    ...deps,
    isHost,
    send,
    ended(goOn) {
      // Released first, because goOn or the next queued dialog may block play again.
      deps.setBlocked(false);
      goOn();
      openNext();
    },
  });

  function block(): void {
    deps.setBlocked(true);
    deps.stop();
  }

  function setActive(entry: CoopDialogEntry | null): void {
    active = entry;
    opening = entry !== null;
    started = false;
    // Both counts start anew with each change of dialog, so answers to the last one can't count
    // for the next.
    ready.clear();
    done.clear();
  }

  function accept(entry: CoopDialogEntry): void {
    // An id is taken once until reset(). When both players ask with the same key, one dialog
    // opens, and each side's own goOn follows it.
    if (seen.has(entry.id)) return;
    seen.add(entry.id);
    queue.push(entry);
    block();
    openNext();
  }

  function openNext(): void {
    // Called again when a dialog or the introductions end. Only the host fills the queue, so the
    // guest's calls stop here.
    const entry = active || intros.active ? undefined : queue.shift();
    if (!entry) return;
    send('open', { entry });
    open(entry);
  }

  function open(entry: CoopDialogEntry): void {
    // A repeated 'open' must not clear the counts or open the view a second time.
    if (active?.id === entry.id) return;
    setActive(entry);
    block();
    void Promise.resolve(deps.view().open(entry, !isOwn(entry))).then(() => {
      // A reset or another dialog may have come in between. The object is compared, not the id,
      // because ids can recur once reset() has set serial back.
      if (active !== entry) return;
      opening = false;
      if (isHost()) countReady(entry, deps.playerIndex());
      else send('ready', { id: entry.id });
    });
  }

  function countReady(entry: CoopDialogEntry, player: number): void {
    // One player's repeated report leaves the size at 1, so the dialog can't start with a single
    // view ready.
    if (ready.add(player).size < 2 || started) return;
    send('start', { id: entry.id });
    start(entry);
  }

  function start(entry: CoopDialogEntry): void {
    started = true;
    deps.view().start(entry);
  }

  function countDone(entry: CoopDialogEntry, player: number): void {
    if (done.add(player).size < 2) return;
    // Read before finish() and sent along, because the guest's own queue is empty: it tells the
    // guest to stay blocked for the next 'open'.
    const more = queue.length > 0;
    send('finish', { id: entry.id, more });
    finish(entry, more);
    openNext();
  }

  function finish(entry: CoopDialogEntry, more: boolean): void {
    const goOn = pending.get(entry.id);
    pending.delete(entry.id);
    deps.view().finish(entry, !isOwn(entry));
    // Has to come before goOn, which may ask for another dialog at once; openNext() takes none
    // while one is active.
    setActive(null);
    goOn?.();
    // An entry in pending is a request whose dialog hasn't finished yet, so play stays blocked for
    // it.
    if (active || pending.size > 0 || queue.length > 0 || intros.active || more) return;
    deps.setBlocked(false);
    deps.view().resume();
  }

  function receiveAction(entry: CoopDialogEntry | null, packet: CoopPacket): boolean {
    const suggestion = packet.suggestion === true;
    // A plain action has to come from the dialog's owner; the other player can send suggestions.
    if (!entry || packet.sender !== partner() || (!suggestion && isOwn(entry))) return false;
    deps.view().action(entry, packet.action, partner(), suggestion);
    return true;
  }

  function receive(packet: CoopPacket): boolean {
    if (!deps.enabled() || packet.level !== deps.level()) return false;
    const named = active?.id === packet.id ? active : null;
    const offered = readEntry(packet.entry);
    switch (packet.op) {
      case 'request':
        if (isHost() && offered && !isOwn(offered)) accept(offered);
        return true;
      case 'open':
        if (!isHost() && offered) open(offered);
        return true;
      case 'ready':
        if (isHost() && named) countReady(named, partner());
        return true;
      case 'start':
        if (!isHost() && named) start(named);
        return true;
      case 'action':
        return receiveAction(named, packet);
      case 'done':
        if (isHost() && named) countDone(named, partner());
        return true;
      case 'finish':
        if (!isHost() && named) finish(named, packet.more === true);
        return true;
      default:
        // The operations of the introductions end up here; intros returns false for one it doesn't
        // know.
        return intros.receive(packet);
    }
  }

  return {
    get started() {
      return started;
    },
    get introActive() {
      return intros.active;
    },
    get active() {
      return active;
    },
    get isOwner() {
      return active !== null && isOwn(active);
    },
    request(type, payload, goOn, key) {
      if (!deps.enabled()) return false;
      const owner = deps.playerIndex();
      // Player 1's first request on level 4 becomes "4:1:1". The owner's index keeps the two
      // players' counters apart.
      const id = key || `${deps.level()}:${owner}:${++serial}`;
      // A repeat counts as accepted, but its goOn isn't kept.
      if (pending.has(id) || active?.id === id) return true;
      const entry = { id, type, payload, owner };
      pending.set(id, goOn);
      block();
      if (isHost()) accept(entry);
      else send('request', { entry });
      return true;
    },
    action(action, { suggestion = false } = {}) {
      // Refused until 'start', so that no action reaches a partner whose view isn't ready.
      if (!active || opening || !started || (!suggestion && !isOwn(active))) return false;
      const sender = deps.playerIndex();
      send('action', { id: active.id, action, sender, suggestion });
      deps.view().action(active, action, sender, suggestion);
      return true;
    },
    complete() {
      if (!active) return false;
      // Both players have to report, whoever owns the dialog; the second report finishes it.
      if (isHost()) countDone(active, deps.playerIndex());
      else send('done', { id: active.id });
      return true;
    },
    receive,
    startIntro(keys, goOn) {
      // Without a partner to wait for, the game goes on at once.
      if (!deps.enabled()) return goOn();
      block();
      intros.start(keys, goOn);
    },
    reset() {
      intros.reset();
      setActive(null);
      serial = 0;
      queue.length = 0;
      // What was to follow these requests is dropped, not called.
      pending.clear();
      seen.clear();
      deps.setBlocked(false);
      deps.view().reset();
    },
  };
}
