/*
 * Wires the parts that record, keep, offer and restore a solo game onto one set of live ports.
 * Capture and restore go through the checkpoint, which draws on the helpers for board effects,
 * parasites and runtime state; the session decides when to call it, with the store, view, gate and
 * launch at hand. The parts share the same records by reference, so what one restores the others
 * see.
 */
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import { isStartScreenShown } from '../../../runtime/start-screen';
import type { BoardDimensions, BoardLevelState, GameBoard } from '../../board/types';
import type { RunMode, RunProgress } from '../../engine/types';
import type { XpStateFields } from '../../rewards/types';
import { SURVIVAL_WORLD_REF } from '../../survival/survival-world';
import type { RunStateOwners } from '../run-state-owners';
import {
  createSoloGameCheckpoint,
  type SoloCheckpointPorts,
  type SoloGameCheckpoint,
  type SoloRunRecords,
} from './checkpoint';
import {
  createSavedBoardEffects,
  createSavedParasites,
  type SavedEffectsDeps,
  type SavedParasitesDeps,
} from './effects';
import { createSoloRuntimeCheckpoint, type SoloRuntimePorts } from './runtime';
import { createSoloResumeGate, type SoloResumeGateDeps } from './solo-resume-gate';
import { createSoloResumeLaunch, type SoloResumeLaunchDeps } from './solo-resume-launch';
import { createSoloResumeSession, type SoloResumeSession } from './solo-resume-session';
import { createSoloResumeView, type SoloResumeView, type SoloResumeViewDeps } from './solo-resume-view';
import { createSoloSaveStore, type SoloSaveStore } from './store';
import type { SoloMode } from './types';
import { validSoloSave } from './validation';

/**
 * Ports that createSoloResumeRuntime fills in itself, so its caller doesn't supply them in this
 * form. The worldRef of the ports takes no mode, while the checkpoint's version does.
 */
type DerivedCheckpointPorts =
  | 'read'
  | 'worldRef'
  | 'setCols'
  | 'captureParasites'
  | 'captureBoardEffects'
  | 'captureRuntime'
  | 'restoreBoardEffects'
  | 'restoreParasites'
  | 'restoreRuntime';

/** The live records of the game and what acts on them. Each record is read and written in place. */
export interface SoloResumeRuntimePorts
  extends RunStateOwners,
    Omit<SoloCheckpointPorts, DerivedCheckpointPorts>,
    Omit<SoloRuntimePorts, keyof RunStateOwners | 'runMode' | 'attacks'>,
    Omit<
      SoloResumeGateDeps,
      'document' | 'runMode' | 'board' | 'xp' | 'introBonus' | 'attacks' | 'parasites'
    >,
    Omit<SavedEffectsDeps, 'grid' | 'skullRetention' | 'lavaVisuals'>,
    Omit<SavedParasitesDeps, 'grid'>,
    Omit<SoloResumeViewDeps, 'document'>,
    Omit<SoloResumeLaunchDeps, 'saveMode'>,
    Pick<RuntimeEnvironment, 'document' | 'persistentStore' | 'startInterval' | 'cancelInterval'> {
  window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
  runMode: RunMode;
  progress: Pick<RunProgress, 'score'>;
  editorMode: { readonly playtest: boolean };
  worldContent: { readonly onlineWorld: unknown };
  board: GameBoard;
  boardLevel: BoardLevelState;
  dimensions: BoardDimensions;
  /**
   * One xp record serves several parts, so it has to satisfy each of their types. The same holds
   * for the intersections below.
   */
  xp: RunStateOwners['xp'] & XpStateFields;
  introBonus: RunStateOwners['introBonus'] & SoloResumeGateDeps['introBonus'];
  lavaVisuals: RunStateOwners['lavaVisuals'] & SavedEffectsDeps['lavaVisuals'];
  attacks: SoloRunRecords['attacks'] & SoloResumeGateDeps['attacks'];
  hiddenRewards: SoloRunRecords['hiddenRewards'];
  /** Holds a solo game while a match is played. */
  interrupted: { readonly snapshot: unknown };
  skullDeath: { getObject(): unknown };
  /** Lets the game run, unless something holds play. */
  startPlay(): unknown;
  /** The world that holds the campaign run's level. */
  worldRef(): unknown;
}

/** Keeps an interrupted campaign or survival game. */
export interface SoloResumeRuntime {
  session: SoloResumeSession;
  checkpoint: SoloGameCheckpoint;
  store: SoloSaveStore;
  view: SoloResumeView;
  release(): void;
}

/**
 * Nothing is saved on its own yet after this call: the timer and page listeners start with
 * session.install().
 */
export function createSoloResumeRuntime(ports: SoloResumeRuntimePorts): SoloResumeRuntime {
  const { document, runMode, board, completion } = ports;
  // A function rather than the array, so that the helpers find the current grid even after
  // board.grid has been replaced.
  const grid = () => board.grid;

  // Matches, demos, practice, editor playtests and online worlds have no solo record. Inferno
  // isn't ruled out here, so a run lost there still counts against the campaign's record.
  function recordMode(): SoloMode | null {
    const { versus, coop, demo, practice, survival } = runMode;
    if (versus || coop || demo || practice) return null;
    if (ports.editorMode.playtest || ports.worldContent.onlineWorld) return null;
    return survival ? 'survival' : 'campaign';
  }

  // Stricter than recordMode: with inferno on and survival off, recordMode gives 'campaign' but
  // this gives null, so nothing is written while the old record can still be forgotten.
  const saveMode = () => (runMode.inferno || isStartScreenShown(document) ? null : recordMode());

  const hasClass = (id: string, name: string) =>
    document.getElementById(id)?.classList.contains(name) === true;

  // During a match, or while a solo game is held for one, the signs below needn't belong to the
  // solo run, so they don't end it.
  function ended(): boolean {
    if (ports.interrupted.snapshot || runMode.versus || runMode.coop) return false;
    // A pendingAdvance without gameComplete is an ordinary level change and doesn't count as an
    // end.
    return (
      Boolean(ports.skullDeath.getObject()) ||
      completion.pendingAdvance?.gameComplete === true ||
      hasClass('gameover-img-overlay', 'active-overlay') ||
      hasClass('hs-modal', 'active')
    );
  }

  const effects = createSavedBoardEffects({ ...ports, grid });
  const parasites = createSavedParasites({ ...ports, grid });
  const runtime = createSoloRuntimeCheckpoint(ports);
  const checkpoint = createSoloGameCheckpoint({
    ...ports,
    // The ports are spread anew at each read, since cols is a plain number and a copy made once
    // would miss later changes.
    read: () => ({ ...ports, cols: ports.dimensions.cols }),
    worldRef: (mode) => (mode === 'survival' ? SURVIVAL_WORLD_REF : ports.worldRef()),
    // Writes to the shared dimensions, which the gate compares row lengths with and read takes
    // cols from.
    setCols(cols) {
      ports.dimensions.cols = cols;
    },
    captureParasites: parasites.capture,
    captureBoardEffects: effects.capture,
    captureRuntime: runtime.capture,
    restoreBoardEffects: effects.restore,
    restoreParasites: parasites.restore,
    restoreRuntime: runtime.restore,
  });
  const store = createSoloSaveStore(ports.persistentStore, validSoloSave);
  const view = createSoloResumeView(ports);
  const session = createSoloResumeSession({
    window: ports.window,
    startInterval: ports.startInterval,
    cancelInterval: ports.cancelInterval,
    store,
    checkpoint,
    view,
    saveMode,
    recordMode,
    // Read at the time of each save: at zero the session writes no record and clears the mode's
    // old one instead.
    score: () => ports.progress.score,
    startPlay: ports.startPlay,
    canCapture: createSoloResumeGate(ports),
    ended,
    launch: createSoloResumeLaunch({ ...ports, saveMode }),
  });

  return {
    session,
    checkpoint,
    store,
    view,
    // Releasing the session stops its timers and page listeners, so no automatic save follows. The
    // stored record stays.
    release() {
      session.release();
      view.release();
    },
  };
}
