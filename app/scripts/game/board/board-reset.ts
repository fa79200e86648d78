import type { BoardLevelState, Grid, SceneObject } from './types';

interface Resettable {
  reset(): void;
}
interface Clearable {
  clear(): void;
}
interface Releasable {
  release(): void;
}

/** Everybody who holds cells of the board. */
export interface BoardResetDeps {
  warnings: { clearBoard(): void };
  hiddenAnimations: Resettable;
  gravityView: Resettable;
  gravitySession: Resettable;
  /** Switches the ice boot and the hook shield off, with their visuals. */
  resetProtection(): void;
  clearSecretFlash(): void;
  clearSecretGoggles(): void;
  clearFloatingTexts(): void;
  levelState: Pick<BoardLevelState, 'reset'>;
  clearBoardClear(): void;
  clearParasites(): void;
  /** What rivals do to this board. Each decides by the kind of run whether it outlives the level. */
  attacks: {
    pieceSequence(): void;
    wall(): void;
    fallSpeed(): void;
    reverseControls(): void;
    timeSpeed(): void;
    shrinkZone(): void;
    mess(): void;
    hideNext(): void;
    hallucinations(): void;
    pieceRain(): void;
    lateBoards(): void;
  };
  /** Drops a cascade under way; its points are not credited. */
  clearComboAndIceResolution(): void;
  hiddenCells: Releasable;
  pushedBoard: Resettable;
  clearEarthquake(): void;
  releaseDeathEffects(): void;
  portalClose: Clearable;
  joker: Releasable;
  gearAnimations: Clearable;
  pendingGearMatches: Clearable;
  orientationMismatch: Clearable;
  gearOrientation: Clearable;
  mystery: Releasable;
  blackHole: Clearable;
  clearLavaHeat(): void;
  clearIceFrostTrail(): void;
  clearMaterialConversion(): void;
  anvilChains: Resettable;
  transformResolution: Resettable;
  document: Pick<Document, 'getElementById'>;
  /** A choice of cards outlives the board: a rival may take the player to another level in the middle of it. */
  isCardChoiceOpen(): boolean;
  hudAwards: { clearHookStealState(): void };
  grid(): Grid;
  scene(): SceneObject | null | undefined;
  /** The falling piece, its landing preview and the co-op partner's piece stay in the scene. */
  current(): { obj: SceneObject } | null | undefined;
  ghost(): SceneObject | null | undefined;
  peer(): { obj: SceneObject } | null | undefined;
  removeSceneObject(object: SceneObject): void;
  /** Installs an empty grid of the current width. */
  replaceGrid(): void;
  environmentTextures: Releasable;
}

export interface BoardResetController {
  reset(): void;
}

/** Removes the blocks that nobody holds any longer, such as those of an interrupted landing. */
export function removeOrphanedBoardObjects(
  scene: SceneObject | null | undefined,
  retained: ReadonlySet<SceneObject>,
  removeSceneObject: (object: SceneObject) => void,
): void {
  for (const object of [...(scene?.children ?? [])]) {
    if (Number.isInteger(object.userData?.typeIdx) && !retained.has(object)) removeSceneObject(object);
  }
}

export function createBoardResetController(deps: BoardResetDeps): BoardResetController {
  function removeBlocks(): void {
    for (const slots of deps.grid()) {
      for (const cell of slots) if (cell?.obj) deps.removeSceneObject(cell.obj);
    }
    const retained = [deps.current()?.obj, deps.ghost(), deps.peer()?.obj];
    removeOrphanedBoardObjects(
      deps.scene(),
      new Set(retained.filter((object): object is SceneObject => Boolean(object))),
      (object) => deps.removeSceneObject(object),
    );
  }

  return {
    /** Owners let go of their cells first; only then do the blocks and the grid go. */
    reset() {
      deps.warnings.clearBoard();
      deps.hiddenAnimations.reset();
      deps.gravityView.reset();
      deps.gravitySession.reset();
      deps.resetProtection();
      deps.clearSecretFlash();
      deps.clearSecretGoggles();
      deps.clearFloatingTexts();
      deps.levelState.reset();
      deps.clearBoardClear();
      deps.clearParasites();

      for (const end of Object.values(deps.attacks)) end();

      deps.clearComboAndIceResolution();
      deps.hiddenCells.release();
      deps.pushedBoard.reset();
      deps.clearEarthquake();
      deps.releaseDeathEffects();
      deps.portalClose.clear();
      deps.joker.release();
      deps.gearAnimations.clear();
      deps.pendingGearMatches.clear();
      deps.orientationMismatch.clear();
      deps.gearOrientation.clear();
      deps.mystery.release();
      deps.blackHole.clear();
      deps.clearLavaHeat();
      deps.clearIceFrostTrail();
      deps.clearMaterialConversion();
      deps.anvilChains.reset();
      deps.transformResolution.reset();
      if (!deps.isCardChoiceOpen()) {
        deps.document.getElementById('xp-modal')?.classList.remove('active', 'closing');
      }
      deps.hudAwards.clearHookStealState();

      removeBlocks();
      deps.replaceGrid();
      deps.environmentTextures.release();
    },
  };
}
