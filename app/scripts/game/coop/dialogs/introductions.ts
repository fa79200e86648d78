/*
 * Leads both players through one common list of introductions, with the host setting the pace.
 * After start() each side repeats its own keys to the other until the showing begins; the host
 * then joins both lists, announces one key at a time and moves on when both players have closed
 * it. Once the list is used up, the host sends 'intro_finish', and each side drops its state and
 * hands goOn to deps.ended. The request object also marks the running round, so a callback from an
 * earlier round can be told apart.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import { type CoopPacket, partnerIndexOf, textField } from '../wire/packets';

export interface CoopIntroductionsDeps extends Pick<RuntimeEnvironment, 'startInterval' | 'cancelInterval'> {
  isHost(): boolean;
  playerIndex(): number;
  level(): number;
  send(op: string, fields?: object): unknown;
  /** Calls back when the introduction has closed, or at once when there is none to show. */
  showIntro(key: string, closed: () => void): void;
  /** Both players have seen them all. */
  ended(goOn: () => void): void;
}

/** The missions' introductions at the start of a level: both players see each one that either doesn't know. */
export interface CoopIntroductions {
  readonly active: boolean;
  start(keys: readonly string[], goOn: () => void): void;
  /** False for an operation that isn't one of these. */
  receive(packet: CoopPacket): boolean;
  reset(): void;
}

/** The partner may still be loading the level, and drops what it hears of it until then. */
const ANNOUNCE_MS = 600;
const MAX_PARTNER_KEYS = 12;

export function createCoopIntroductions(deps: CoopIntroductionsDeps): CoopIntroductions {
  let request: { keys: string[]; goOn(): void; started: boolean } | null = null;
  // Null until the partner has been heard. An empty list means ready with nothing to show, so the
  // host may begin.
  let partnerKeys: string[] | null = null;
  let shownKey = '';
  let announcer: TimerHandle | null = null;
  let finishedLevel: number | null = null;
  // The host's alone:
  let toShow: string[] = [];
  const closedBy = new Set<number>();

  function stopAnnouncing(): void {
    if (announcer !== null) deps.cancelInterval(announcer);
    announcer = null;
  }

  function announce(): void {
    if (request && !request.started) deps.send('intro_ready', { keys: request.keys });
  }

  function forget(): void {
    stopAnnouncing();
    request = null;
    partnerKeys = null;
    shownKey = '';
    toShow = [];
    closedBy.clear();
  }

  function beginIfBothReady(): void {
    if (!deps.isHost() || !request || request.started || !partnerKeys) return;
    request.started = true;
    // Own keys come first and shared ones count once: ['a', 'b'] with ['b', 'c'] gives a, b, c.
    toShow = [...new Set([...request.keys, ...partnerKeys])];
    showNext();
  }

  function showNext(): void {
    closedBy.clear();
    const key = toShow.shift();
    if (key === undefined) {
      deps.send('intro_finish');
      end();
      return;
    }
    deps.send('intro_show', { key });
    show(key);
  }

  function show(key: string): void {
    // Compared again in the callback: an introduction that closes after reset() or a new start()
    // must not count.
    const shownFor = request;
    if (!shownFor) return;
    // Set before showIntro, which may call back at once; countClosed refuses a key that isn't the
    // shown one.
    shownKey = key;
    shownFor.started = true;
    deps.showIntro(key, () => {
      if (request !== shownFor) return;
      if (deps.isHost()) countClosed(key, deps.playerIndex());
      else deps.send('intro_done', { key });
    });
  }

  function countClosed(key: string, player: number): void {
    // The set ignores a second close by the same player, and the key check drops a late one for an
    // introduction already passed.
    if (key && key === shownKey && closedBy.add(player).size === 2) showNext();
  }

  function end(): void {
    if (!request) return;
    // Taken out before forget() clears the request. By the time goOn can run, active is false
    // again.
    const { goOn } = request;
    finishedLevel = deps.level();
    forget();
    deps.ended(goOn);
  }

  function notePartnerKeys(keys: unknown): void {
    // A late announcement would otherwise be stored, and the next start() would begin with old
    // keys.
    if (finishedLevel === deps.level()) return;
    partnerKeys = Array.isArray(keys) ? keys.slice(0, MAX_PARTNER_KEYS).map(textField).filter(Boolean) : [];
    beginIfBothReady();
  }

  return {
    get active() {
      return request !== null;
    },
    start(keys, goOn) {
      request = { keys: [...new Set(keys)], goOn, started: false };
      stopAnnouncing();
      announcer = deps.startInterval(announce, ANNOUNCE_MS);
      announce();
      // The partner's keys may have come before this call.
      beginIfBothReady();
    },
    receive({ op, key, keys }) {
      switch (op) {
        case 'intro_ready':
          notePartnerKeys(keys);
          return true;
        case 'intro_show':
          if (!deps.isHost()) show(textField(key));
          return true;
        case 'intro_done':
          if (deps.isHost()) countClosed(textField(key), partnerIndexOf(deps.playerIndex()));
          return true;
        case 'intro_finish':
          if (!deps.isHost()) end();
          return true;
        default:
          return false;
      }
    },
    reset() {
      forget();
      // Lets the same level be introduced again.
      finishedLevel = null;
    },
  };
}
