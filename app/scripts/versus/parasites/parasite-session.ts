/*
 * Keeps the list of parasites on the player's board and leads them from arrival to removal. A
 * swarm picks free blocks at random and adds its entries; the view then lets them fall and marks
 * them as attached, from where their drain timers count. Released parasites stay in the list until
 * the view has shown them flying off and calls `remove`. Attackers are told when a swarm is over,
 * either at the release or when its last live parasite goes.
 */
import type { BoardCell, Grid, GridSlot, SceneObject, ScenePoint } from '../../game/board/types';
import type { RandomSource } from '../../rules/seeded-random';
import type { Parasite } from './parasite-types';
import type { ParasiteView } from './parasite-view';

export interface ParasiteSessionDeps {
  view: ParasiteView;
  /** Tells the attacker that nothing is left of a swarm. */
  sendSourceClear(sourceAttackId: string, attackerId: string): unknown;
  onRelease(reason: string): void;
  /** In milliseconds. */
  now(): number;
  random: RandomSource;
}

export interface ParasiteBoard {
  grid: Grid;
  rows: number;
  cols: number;
  isHostCell(cell: GridSlot | undefined): boolean;
}

export interface ParasiteSwarm extends ParasiteBoard {
  sourceAttackId: string;
  attackerId: string;
  boosted: boolean;
  drainPointsForHost(host: BoardCell | null, boosted: boolean): number;
  cellPos(row: number, col: number): ScenePoint;
  minCount: number;
  maxCount: number;
  fallMs: number;
  scale: number;
  onArrival(): void;
}

export interface DrainTimerOptions {
  active: boolean;
  running: boolean;
  paused: boolean;
  timerFrozen: boolean;
  intervalMs: number;
  onDrain(due: Parasite[]): unknown;
  /** All drain together; otherwise each counts from its own landing. */
  synchronized: boolean;
}

/** The parasites on the player's board. */
export interface ParasiteSession {
  /** In the order in which they came. The live list. */
  readonly entries: Parasite[];
  /** What is seen of them, or only of those that sit on a block, for whoever moves the board's blocks. */
  objects(options?: { sitting?: boolean }): SceneObject[];
  eligibleHosts(board: ParasiteBoard): BoardCell[];
  add(entry: Parasite): void;
  attachSwarm(swarm: ParasiteSwarm): { attached: number };
  /** False when it wasn't there. */
  remove(entry: Parasite, options?: { notify?: boolean }): boolean;
  destroyForHostObject(hostObj: SceneObject): number;
  /** The block has a new record. */
  retargetHost(previousHost: BoardCell, nextHost: BoardCell): void;
  release(selected: readonly Parasite[], reason?: string): boolean;
  releaseAll(reason?: string): boolean;
  /** Takes all away without a word to anyone. */
  clear(): void;
  /** True when something was drained. */
  advanceDrainTimers(deltaSeconds: number, options: DrainTimerOptions): boolean;
}

/**
 * Milliseconds between the starts of two parasites of one swarm: the third begins its fall 170 ms
 * after the first.
 */
const STAGGER_MS = 85;

/**
 * Shuffles in place from the end. `other` may equal `last`, which leaves that item where it is and
 * keeps all orders equally likely.
 */
function shuffle<Item>(items: Item[], random: RandomSource): void {
  for (let last = items.length - 1; last > 0; last -= 1) {
    const other = Math.floor(random() * (last + 1));
    [items[last], items[other]] = [items[other]!, items[last]!];
  }
}

export function createVersusParasiteSession(deps: ParasiteSessionDeps): ParasiteSession {
  const { view, random } = deps;
  // The one list for the whole life of the session. It is handed out as it is, so it has to be
  // changed in place and must not be replaced.
  const entries: Parasite[] = [];
  // A released parasite is still seen, but no longer holds its block, drains, or counts as part of
  // its swarm.
  const isLive = ({ phase }: Parasite): boolean => phase !== 'releasing';
  const sits = ({ phase }: Parasite): boolean => phase === 'attached' || phase === 'draining';

  function eligibleHosts({ grid, rows, cols, isHostCell }: ParasiteBoard): BoardCell[] {
    // Compared by the scene object, not by the cell record. Blocks that a parasite is still
    // falling towards count as taken too, so two don't aim at the same one.
    const occupied = new Set(entries.filter(isLive).map(({ host }) => host?.obj));
    const hosts: BoardCell[] = [];
    for (let row = 0; row < rows; row += 1) {
      for (let col = 0; col < cols; col += 1) {
        const cell = grid[row]?.[col];
        if (cell && isHostCell(cell) && !occupied.has(cell.obj)) hosts.push(cell);
      }
    }
    return hosts;
  }

  function remove(entry: Parasite, { notify = true } = {}): boolean {
    const index = entries.indexOf(entry);
    if (index < 0) return false;
    entries.splice(index, 1);
    view.disposeEntry(entry);
    const { sourceAttackId, attackerId } = entry;
    // The entry has left the list by now, so this looks at the others alone. Releasing ones don't
    // count, since their source was told at the release.
    const isLast = !entries.some((other) => other.sourceAttackId === sourceAttackId && isLive(other));
    if (notify && isLast) deps.sendSourceClear(sourceAttackId, attackerId);
    return true;
  }

  /** High over the board, where its fall begins. */
  function placeAtStart(entry: Parasite): void {
    const { waitSprite, drainSprite, shadowSprite, baseScale, startY = 0 } = entry;
    // With a host, `position` sets x and z from the block, and only the height is changed. Without
    // one, x is the spot where it will miss.
    if (view.position(entry)) waitSprite.position.y = startY;
    else waitSprite.position.set(entry.missX ?? 0, startY, 1.1);
    const { x, y, z } = waitSprite.position;
    drainSprite.position.copy(waitSprite.position);
    shadowSprite.position.set(x + 0.32, y - 0.55, z - 0.06);
    // The sizes here and below are those with which the view's fall begins, so the first frame
    // brings no jump in size.
    shadowSprite.scale.set(1.16 * baseScale, 0.5 * baseScale, 1);
    waitSprite.scale.set(1.5 * baseScale, 1.5 * baseScale, 1);
  }

  function attachSwarm(swarm: ParasiteSwarm): { attached: number } {
    const { minCount, maxCount, boosted, cellPos, rows, cols, scale } = swarm;
    // Both limits can come up, as `random` stays below 1. With 2 to 4 and a random value of 0.5,
    // this is 2 + floor(1.5) = 3.
    const desired = minCount + Math.floor(random() * (maxCount - minCount + 1));
    const hosts = eligibleHosts(swarm);
    shuffle(hosts, random);
    const now = deps.now();
    const { wait, drain } = view.textures(boosted);

    for (let index = 0; index < desired; index += 1) {
      // The hosts are already shuffled, so taking them in order is a random choice without
      // repeats. Once they run out, the rest fall past the board: 4 desired with 2 free blocks
      // give two hits, two misses and an `attached` of 2.
      const host = hosts[index] ?? null;
      const entry: Parasite = {
        sourceAttackId: swarm.sourceAttackId,
        attackerId: swarm.attackerId,
        host,
        boosted,
        phase: host ? 'falling' : 'falling_away',
        drainElapsedMs: 0,
        drainPoints: swarm.drainPointsForHost(host, boosted),
        waitSprite: view.createSprite(wait),
        drainSprite: view.createSprite(drain, 0),
        shadowSprite: view.createShadowSprite(),
        baseScale: scale,
        offsetX: 0,
        offsetY: 0,
        fallStartedAt: now + STAGGER_MS * index,
        fallDuration: swarm.fallMs,
        startY: cellPos(0, 0).y + 2.1 + 0.28 * index,
        exitY: cellPos(rows - 1, 0).y - 3,
        missX: cellPos(0, Math.floor(random() * cols)).x + (random() - 0.5) * 0.35,
        sway: (random() - 0.5) * 0.14,
        fallPhase: random() * 2 * Math.PI,
      };
      placeAtStart(entry);
      entries.push(entry);
    }
    swarm.onArrival();
    return { attached: Math.min(desired, hosts.length) };
  }

  // Starts the flight of the chosen parasites and tells their sources. Entries that are unknown or
  // already flying are left out, so a second call for the same ones answers false and reports
  // nothing.
  function release(selected: readonly Parasite[], reason = 'guard'): boolean {
    const chosen = new Set(selected);
    const leaving = entries.filter((entry) => chosen.has(entry) && isLive(entry));
    if (leaving.length === 0) return false;
    // One message for each source, however many of its parasites leave.
    const sources = new Map<string, string>();
    for (const entry of leaving) {
      if (!sources.has(entry.sourceAttackId)) sources.set(entry.sourceAttackId, entry.attackerId);
      // Puts one with a host at the block's present place, so its flight starts from there.
      view.position(entry);
      entry.phase = 'releasing';
      entry.releaseStartedAt = deps.now();
      entry.releaseVx = (random() - 0.5) * 2.1;
      entry.releaseVy = 0.9 + random() * 0.9;
      entry.releaseSpin = (random() < 0.5 ? -1 : 1) * (4.5 + random() * 5);
      entry.drainSprite.visible = false;
      entry.shadowSprite.visible = false;
    }
    // Sent after all phases have changed, so whoever reacts finds these parasites no longer live.
    for (const [sourceAttackId, attackerId] of sources) deps.sendSourceClear(sourceAttackId, attackerId);
    deps.onRelease(reason);
    return true;
  }

  return {
    entries,
    objects: ({ sitting = false } = {}) =>
      entries
        .filter((entry) => !sitting || sits(entry))
        .flatMap(({ waitSprite, drainSprite, shadowSprite }) => [waitSprite, drainSprite, shadowSprite]),
    eligibleHosts,
    attachSwarm,
    remove,
    release,
    add: (entry) => void entries.push(entry),
    destroyForHostObject(hostObj) {
      // Gathered first, because `remove` takes entries out of the list and would upset a loop over
      // it.
      const doomed = entries.filter((entry) => isLive(entry) && entry.host?.obj === hostObj);
      for (const entry of doomed) remove(entry);
      return doomed.length;
    },
    retargetHost(previousHost, nextHost) {
      for (const entry of entries) if (entry.host === previousHost && isLive(entry)) entry.host = nextHost;
    },
    releaseAll: (reason = 'guard') => release(entries, reason),
    clear() {
      for (const entry of entries) view.disposeEntry(entry);
      // Empties the list in place, so those who hold it see it empty too.
      entries.length = 0;
      view.releaseTextures();
    },
    // Counts time of play only: while the run is paused, stopped or frozen the timers keep their
    // values and go on later.
    advanceDrainTimers(deltaSeconds, options) {
      const { active, running, paused, timerFrozen, intervalMs } = options;
      if (entries.length === 0 || !active || !running || paused || timerFrozen) return false;
      // Seconds become milliseconds; a negative or unreadable delta counts as 0.
      const elapsed = Math.max(0, deltaSeconds || 0) * 1000;
      if (elapsed === 0) return false;
      const counted = entries.filter((entry) => sits(entry) && Boolean(entry.host?.obj.parent));
      if (counted.length === 0) return false;
      // In step, all go by the timer that is furthest. With an interval of 5000, timers at 4900
      // and 1000 and a frame of 200, both drain and go on from 100. Otherwise the first alone
      // drains, and the second stands at 1200.
      const shared = options.synchronized
        ? Math.max(...counted.map((entry) => entry.drainElapsedMs || 0))
        : null;
      const due = counted.filter((entry) => {
        const time = (shared ?? (entry.drainElapsedMs || 0)) + elapsed;
        // What goes beyond the interval is kept for the next one. A frame that spans several
        // intervals still gives a single drain: 11000 at an interval of 5000 leaves 1000.
        entry.drainElapsedMs = time % intervalMs;
        return time >= intervalMs;
      });
      if (due.length > 0) options.onDrain(due);
      return due.length > 0;
    },
  };
}
