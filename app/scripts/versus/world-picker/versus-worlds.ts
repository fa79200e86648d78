/** The rounds of a match: one player picks the world, everybody prepares it, and it starts for all at once. */
import type { Challenge } from '../../rules/wire/challenge';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import type { VersusWorlds, VersusWorldsBridge } from '../challenges/collaborators';
import type { PickerCommands } from './picker-keys';
import { mountPickerOverlay, type PickerOverlay } from './picker-overlay';
import type { PickerScene } from './picker-panel';
import {
  defaultVersusWorldSelection,
  hasMatch,
  type MatchSnapshot,
  pickerMode,
  randomWorldId,
  roundKey,
  secondsUntil,
  worldOptions,
} from './picker-rules';
import type { PickerTextKey } from './picker-texts';
import { createRoundReports } from './round-reports';

/**
 * Countdown, deadline and launch are all looked at on this beat, so each may come up to about a
 * tenth of a second late.
 */
const TICK_MS = 100;
/** For a choice that came without a deadline. */
const CHOICE_MS = 20_000;
/**
 * Holds back the automatic choice alone; the player may try again at once.
 */
const AUTOMATIC_RETRY_MS = 1500;

export function createVersusWorlds(bridge: VersusWorldsBridge): VersusWorlds {
  const { environment } = bridge;
  let snapshot: MatchSnapshot | null = null;
  // The id of a world, not its place in the list.
  let selection = 0;
  /** The player's one request that is under way. */
  let request: object | null = null;
  // Kept as a key and not as text, so that a redraw in another language translates it too.
  let error: PickerTextKey | null = null;
  /** Rises with every other challenge: what comes back from an earlier one is dropped. */
  let epoch = 0;
  // The round that has had its default selection. Without it, each repeated snapshot would undo
  // the player's moves.
  let defaultedKey = '';
  let fallback: { key: string; deadline: number } | null = null;
  let automatic: { key: string; retryAt: number } | null = null;
  let overlay: PickerOverlay | null = null;
  let ticker: TimerHandle | null = null;
  // A round is in the first set while its launch runs and in the second once that has settled,
  // well or badly.
  const launching = new Set<string>();
  const launched = new Set<string>();
  const reports = createRoundReports(bridge, () => snapshot);

  const playerId = () => bridge.user()?.sub;
  const mode = () => snapshot && pickerMode(snapshot, playerId(), launched);
  const options = () => (snapshot ? worldOptions(snapshot, bridge) : []);
  const canChoose = () => mode() === 'choose' && !request;
  const commands: PickerCommands = {
    mode,
    canChoose,
    selectWorld,
    move,
    choose,
    chooseRandom,
    exitSelection,
  };

  function choiceDeadline(current: MatchSnapshot): number {
    const { chooseBy = 0 } = current.match.world;
    if (Number.isFinite(chooseBy) && chooseBy > 0) return chooseBy;
    const key = roundKey(current);
    // Set at the first question in a round and then kept. Computed afresh each time, the deadline
    // would move along with the clock and never come.
    if (fallback?.key !== key) fallback = { key, deadline: bridge.serverNow() + CHOICE_MS };
    return fallback.deadline;
  }

  const choiceSeconds = (current: MatchSnapshot) => secondsUntil(choiceDeadline(current), bridge.serverNow());

  function currentScene(): PickerScene | null {
    const view = mode();
    if (!snapshot || !view) return null;
    const seconds =
      view === 'choose' ? choiceSeconds(snapshot) : secondsUntil(snapshot.launchAt ?? 0, bridge.serverNow());
    return {
      mode: view,
      snapshot,
      options,
      selection,
      busy: request !== null,
      error,
      language: bridge.language(),
      seconds,
    };
  }

  function setTicking(wanted: boolean): void {
    // The ticker in place is kept, so repeated renders do not stack intervals.
    if (wanted) ticker ??= environment.startInterval(tick, TICK_MS);
    else {
      environment.cancelInterval(ticker);
      ticker = null;
    }
  }

  function render(): void {
    const scene = currentScene();
    setTicking(scene !== null && scene.mode !== 'watch');
    if (scene) {
      overlay ??= mountPickerOverlay(bridge, commands);
      overlay.draw(scene);
    } else {
      overlay?.release();
      overlay = null;
    }
  }

  function tick(): void {
    // Comes first so that the view matches the clock before anything falls due; it also stops the
    // ticker once there is nothing left to show.
    render();
    if (!snapshot || !mode()) return;
    if (snapshot.match.world.phase === 'selecting') chooseWhenDue(snapshot);
    else void launchWhenDue(snapshot);
  }

  function chooseWhenDue(current: MatchSnapshot): void {
    const key = roundKey(current);
    const now = bridge.serverNow();
    if (!canChoose() || choiceSeconds(current) > 0) return;
    if (automatic?.key === key && now < automatic.retryAt) return;
    // Noted before the request goes out, so even a failure that returns at once has to wait: an
    // attempt at 20.0 seconds is followed by one at 21.5.
    automatic = { key, retryAt: now + AUTOMATIC_RETRY_MS };
    chooseRandom();
  }

  async function launchWhenDue(current: MatchSnapshot): Promise<void> {
    const key = roundKey(current);
    // The ticker calls this again and again while the launch is pending, and the set keeps it to
    // one start. Without a launch time nothing starts.
    if (!current.launchAt || bridge.serverNow() < current.launchAt || launching.has(key)) return;
    launching.add(key);
    const startedIn = epoch;
    try {
      await bridge.onWorldStarted(current);
    } catch {
      // The launch reports its own failure, and a round is launched once either way.
    }
    // A launch that settles after the player has moved on to another challenge must not mark or
    // redraw anything there.
    if (epoch !== startedIn) return;
    launching.delete(key);
    launched.add(key);
    render();
  }

  // Both ways of moving the selection end here, so neither can change it while a request is under
  // way.
  function select(id: number | undefined, sounds: boolean): void {
    if (!canChoose() || id === undefined) return;
    selection = id;
    const scene = currentScene();
    if (scene) overlay?.turn(scene);
    if (sounds) bridge.navigate();
  }

  function selectWorld(id: number): void {
    select(options().find((option) => option.id === id)?.id, id !== selection);
  }

  function move(step: number): void {
    const all = options();
    const index = all.findIndex(({ id }) => id === selection);
    // Wraps at both ends, as `at` counts negative places from the back: with three worlds, index 0
    // and step -1 give the last, index 2 and step 1 the first. An empty list gives undefined,
    // which `select` ignores.
    select(all.at((index + step) % all.length)?.id, step !== 0);
  }

  /** Keeps the picker busy while `ask` runs. */
  async function perform(
    ask: () => Promise<unknown>,
    failure: PickerTextKey,
    onSuccess: () => void,
  ): Promise<void> {
    // A fresh object marks this call. If `reset` has cleared the request and another has begun,
    // the late end of this one leaves the newer mark alone.
    const own = {};
    const startedIn = epoch;
    request = own;
    error = null;
    render();
    // A falsy answer counts as a failure just like a rejection. That covers a cancellation
    // answered with false and a choice whose world is no longer among the options.
    const succeeded = await ask().then(Boolean, () => false);
    if (request === own) request = null;
    if (epoch === startedIn) {
      if (succeeded) onSuccess();
      else error = failure;
    }
    render();
  }

  function choose(): void {
    if (!snapshot || !canChoose() || snapshot.match.world.completed.includes(selection)) return;
    const { id, match } = snapshot;
    const option = options().find((candidate) => candidate.id === selection);
    const data = option && { worldId: option.id, levelCount: option.levelCount, round: match.world.round };
    void perform(
      async () => data && bridge.send('choose_world', id, { data }),
      'error',
      () => bridge.confirm(),
    );
  }

  function chooseRandom(): void {
    if (!snapshot || !canChoose()) return;
    const id = randomWorldId(options(), snapshot.match.world.completed, environment.crypto);
    if (id === undefined) return;
    // The order matters, since `choose` sends whatever is selected at that moment.
    selectWorld(id);
    choose();
  }

  /** Ends the match for everybody. */
  function exitSelection(): void {
    if (!snapshot || request || (mode() !== 'choose' && mode() !== 'watch')) return;
    const { id } = snapshot;
    void perform(async () => bridge.cancelSelection(id), 'exitError', close);
  }

  function close(): void {
    // Without a snapshot there is no mode, so the render below removes the overlay and stops the
    // ticker. Reports that wait for a retry find no match and end with false.
    snapshot = null;
    render();
  }

  function leaveChallenge(): void {
    epoch++;
    error = null;
    reports.drop();
  }

  function ingest(next: Challenge): void {
    // A challenge without a match, or one whose roster lacks this player, leaves the present state
    // as it is.
    if (!hasMatch(next) || !next.roster.includes(playerId() ?? '')) return;
    // Has to be compared before `snapshot` is replaced, as both branches look at the previous one.
    if (next.id !== snapshot?.id) leaveChallenge();
    // A choice that the service made meanwhile has overtaken the failure of the player's own.
    else if (next.match.world.phase !== snapshot.match.world.phase) error = null;
    snapshot = next;
    const view = mode();
    if (view === 'choose' && defaultedKey !== roundKey(next)) {
      defaultedKey = roundKey(next);
      selection = defaultVersusWorldSelection(next, options());
    } else if ((view === 'preparing' || view === 'countdown') && typeof next.match.world.id === 'number') {
      // Once the choice is made, the selection follows the world of the match for everybody,
      // whatever was selected here before.
      selection = next.match.world.id;
    }
    render();
  }

  return {
    ingest,
    syncInitial({ id, state }) {
      // Closes on word that this very match is no longer started; news of other challenges is
      // ignored.
      if (id === snapshot?.id && state !== 'started') close();
    },
    reportFinish: reports.reportFinish,
    reportLevel: reports.reportLevel,
    visible: () => overlay !== null,
    handleGamepad(pad, now, edge) {
      if (!overlay) return false;
      overlay.handleGamepad(pad, now, edge);
      return true;
    },
    refreshLanguage: render,
    reset() {
      // Raises the epoch first, so a request or launch still under way cannot write into the state
      // cleared below.
      leaveChallenge();
      request = null;
      close();
      launching.clear();
      launched.clear();
      fallback = null;
      automatic = null;
      defaultedKey = '';
    },
  };
}
