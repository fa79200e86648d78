/*
 * Builds a campaign game at rest on which saving and coming back can be tested. Board and scene
 * come from the board-session bench; the other owners are small doubles or the program's own state
 * objects, gathered in `records`, over which the runtime is built. A test then changes `records`,
 * `shown` or `flags` and calls the runtime, which works on the same objects and so meets the
 * change. Two benches given one storage act as two pages of the same player.
 */
import { Group } from 'three';
import { createBoardSessionBench } from '../../../app/assemblies/board/board-session.fixture';
import { createBombDroughtSession } from '../../blocks/bomb/drought';
import { createBombEarthquakeQueue } from '../../blocks/bomb/earthquake-queue';
import { drawnBoard } from '../../board/board-drawing.fixture';
import { createGameplayHelperSession } from '../../launch/hints/gameplay-helper-session';
import { createHorizontalInputState } from '../../piece/steering/horizontal-input-state';
import { createJackpotRuntimeState } from '../../rewards/jackpot-runtime-state';
import { createLevelCompletionRuntimeState } from '../level-completion-state';
import type { RunStateOwner } from '../run-state-owners';
import { createSecretRevealView } from '../secrets/reveal-view';
import { createSoloResumeRuntime, type SoloResumeRuntimePorts } from './solo-resume-runtime';

const nothing = (): void => {};

/** Run state that is one plain record. */
function plainOwner<Fields extends object>(fields: Fields): Fields & RunStateOwner {
  // The names are fixed here, so what `Object.assign` adds later, such as `dialogOpen` on `xp`,
  // stays out of the snapshots.
  const names = Object.keys(fields) as (keyof Fields)[];
  const owner = {
    ...fields,
    // The values are read from `owner` at each call, so later changes count. They aren't copied:
    // an array in the snapshot is the owner's own array.
    snapshot: () => Object.fromEntries(names.map((name) => [name, owner[name]])),
    restore(saved: Partial<Fields> | null | undefined) {
      // A name that is missing from the saved record keeps its value, and no record at all changes
      // nothing. A field saved as null is put back, since `in` asks for the name and not for the
      // value.
      for (const name of names) if (saved && name in saved) owner[name] = saved[name] as never;
    },
  };
  return owner as Fields & RunStateOwner;
}

/** What a page keeps when it is closed. */
export function createStoreDouble() {
  // The map is handed out with the double, so that tests can read the texts and spoil them
  // directly. Its order of insertion is the order that `key` counts in.
  const texts = new Map<string, string>();
  return {
    texts,
    get length() {
      return texts.size;
    },
    // Past the end this gives null and not undefined, as a real Storage does.
    key: (index: number) => [...texts.keys()][index] ?? null,
    getItem: (key: string) => texts.get(key) ?? null,
    setItem: (key: string, text: string) => void texts.set(key, text),
    removeItem: (key: string) => void texts.delete(key),
  } as unknown as Storage & { texts: Map<string, string> };
}

/** A running campaign game on a drawn board, with the real scene under it, and what keeps it. For tests. */
export function createSoloSaveBench(drawing = 'a', storage = createStoreDouble()) {
  const bench = createBoardSessionBench();
  const { board, dimensions, runMode, session, ports } = bench;
  board.grid = drawnBoard(drawing);
  dimensions.cols = board.grid[0].length;
  board.grid.forEach((cells, row) => {
    cells.forEach((cell, col) => {
      // Each block is put exactly where its cell lies, which lets the board count as resting. The
      // tests show how little is allowed: 0.06 to the side is already a slide.
      const { x, y } = ports.cellPos!(row, col);
      cell?.obj.position.set(x, y, 0);
    });
  });
  bench.spawn(2);

  const shown = new Map<string, string>();
  const document = {
    // An element is found for whatever id, hidden by its own style. It has just the one class that
    // a test put in `shown` for it, such as 'active' for 'hs-modal'.
    getElementById: (id: string) => ({
      style: { display: 'none' },
      classList: { contains: (name: string) => shown.get(id) === name },
    }),
    createElement: () => ({ getContext: () => null }),
  } as unknown as Document;
  // Score and level stand here and in `fields`, with equal values at first. Tests set
  // `progress.score` to 0 for a new game that begins, and `fields.score` to change what is
  // captured.
  const progress = { score: 500, level: 3, adminUsed: false, activeLevelConfig: { worldName: 'Forest' } };
  const fields = plainOwner({
    level: 3,
    score: 500,
    timeLeftMs: 42000 as number | null,
    adminUsedForRun: false,
  });
  // This is added after `plainOwner` has taken its names, so `capture` doesn't land in the
  // snapshot that it spreads.
  Object.assign(fields, {
    capture: () => ({ ...fields.snapshot(), currentMissions: [], itemSlots: [], queuedItemSlots: [] }),
  });
  const flags = { admin: false, score: 0, skullObject: null as unknown };

  const records = {
    window: { addEventListener: nothing, removeEventListener: nothing },
    document,
    persistentStore: storage,
    // It gives a handle but doesn't call back, so no save comes by the clock.
    startInterval: () => 1,
    cancelInterval: nothing,
    fields,
    runMode,
    editorMode: { playtest: false },
    worldContent: { onlineWorld: null as unknown },
    progress,
    board,
    dimensions,
    boardLevel: bench.levelState,
    completion: createLevelCompletionRuntimeState(),
    cards: plainOwner({ activeCards: [] as object[], pendingCardRoll: [], lookaheadQueue: [] }),
    xp: Object.assign(plainOwner({ xpValue: 7 }), {
      dialogOpen: false,
      rewardQueued: false,
      rewardDeferred: false,
      pendingValue: 0,
    }),
    resonance: plainOwner({ legendaryResonanceWorldKey: 'forest' }),
    ranking: {
      elapsedSeconds: 61.5,
      restore(seconds: number) {
        records.ranking.elapsedSeconds = seconds;
      },
    },
    survivalProgress: plainOwner({ level: 4 }),
    survivalHazards: plainOwner({ pendingId: '' }),
    bombDrought: createBombDroughtSession({ start: 1, strong: 2, bonus: 1, strongBonus: 2 }),
    hiddenRewards: session._levelUniqueHiddenRewards,
    attacks: {
      hideNextActive: false,
      hideNextTurnsRemaining: 0,
      reverseControlsActive: true,
      wallRise: null as unknown,
      mess: null as unknown,
      reset: nothing,
    },
    attackQueues: { wallQueue: [{ id: 'w' }], shrinkZoneQueue: [], messQueue: [] },
    pieceRain: null,
    hallucinations: { secondsRemaining: 0, clear: nothing, restore: nothing },
    parasites: {
      entries: [] as object[],
      // Empties the array in place, so that whoever holds `entries` sees it empty too.
      clear: () => void records.parasites.entries.splice(0),
      add: (entry: object) => void records.parasites.entries.push(entry),
    },
    parasiteView: {
      textures: () => ({ wait: 'wait', drain: 'drain' }),
      createSprite: (texture: unknown) => texture,
      createShadowSprite: nothing,
      position: () => true,
    },
    interrupted: { snapshot: null as unknown },
    skullDeath: { getObject: () => flags.skullObject },
    dyingBlocks: [] as unknown[],
    earthquake: { state: null as unknown },
    bombEarthquake: createBombEarthquakeQueue({
      now: () => 0,
      explosionEnd: () => 800,
      blastEnd: (time) => time,
      isBlocked: () => true,
      trigger: nothing,
    }),
    jackpot: createJackpotRuntimeState(),
    potion: { usePending: false },
    gravity: { remaining: () => 0 },
    joker: { transforms: [] as unknown[] },
    mystery: { reveals: [] as unknown[], pendingForceGravity: false },
    anvils: { activeCount: 0 },
    pushed: {
      pendingBoardMatch: false,
      cascade: null,
      pendingSkullCells: [],
      gravityHoldCells: [] as unknown[],
    },
    gearAnimations: session._gearAnimations,
    conversion: { hasPour: () => false },
    portalClose: { hasDeferredRemoval: () => false },
    boardClear: { state: () => null },
    hudAwards: { activeFlights: 0, pendingXPFlightAwards: 0, pendingHookStealPoints: 0, hookScoreAnim: null },
    introBonus: { active: false, pendingSeconds: 0, restorePending: nothing },
    blackHoles: session._blackHoleField,
    skullRetention: { snapshot: () => [], restore: nothing },
    timer: { state: () => ({ lastWarningSecond: 12, hurryActive: true }), restore: nothing },
    horizontal: createHorizontalInputState(() => 0),
    campaignStats: plainOwner({ pairs: 9 }),
    helpers: createGameplayHelperSession({ hasSeenHelper: () => false }),
    lavaVisuals: session._lavaHeatVisuals,
    botForecast: plainOwner({ choices: [] }),
    secretReveal: createSecretRevealView({
      document,
      now: () => 0,
      getGrid: () => board.grid,
      getScene: () => bench.scene,
      createBlockGroup: ports.createBlockGroup!,
      removeSceneObject: (object) => void object.removeFromParent(),
      cellPos: ports.cellPos!,
      playHintSound: nothing,
    }),
    campaignSession: { worldMode: 'campaign', practiceReturnContext: null },

    boardFlipActive: () => false,
    // `flags` is asked at each call, so a test can switch this on after the runtime is built.
    isAdminModeActive: () => flags.admin,
    setAdminBotMode: nothing,
    worldRef: () => ({ key: 'forest', levels: [{}] }),
    translate: String,
    blockMarkup: () => '',
    frameAsset: () => '',
    // The promise is made at the call and not up front, so a rejection arises only where a view
    // asks for slices and handles it.
    loadFrameSlices: () => Promise.reject(new Error('No frame')),
    playConfirm: nothing,
    cellPos: ports.cellPos!,
    tilt: nothing,
    rotate: nothing,
    createBlock: ports.createBlockGroup!,
    createFixed: ports.createFixedObstacleGroup!,
    createGhost: () => new Group(),
    createEmpty: () => new Group(),
    addToScene: (object: Group) => void bench.scene.add(object),
    frontMesh: session._gearIndicatorFrontMesh,
    setOrientation: session._gearOrientationView.setIndicator,
    attachLucky: nothing,
    syncReward: nothing,
    refreshStatue: nothing,
    prepareRestore: nothing,
    clearCurrent: session.clearCurrent,
    resetGrid: session.resetGrid,
    restoreCardTextures: nothing,
    finishRestore: nothing,
    launchGameplay: async () => undefined,
    returnToMenu: nothing,
    playResumeIntro: async () => true,
  };
  // The cast turns off the check of the ports' types, so a port that is lacking in `records` shows
  // only when a test runs into it.
  const runtime = createSoloResumeRuntime(records as unknown as SoloResumeRuntimePorts);
  return { ...bench, records, runtime, storage, shown, flags };
}
