/*
 * Moves the board's running effects out of the live views and back again. capture reads the views
 * into fields, detach then empties the views, and restore hands the fields back after a relaunch.
 * The order matters: detach clears what capture reads, so a capture made after it would miss the
 * effects. Two values travel in a nested state object, apart from the effects they belong to.
 */
import type { AnvilChainSession } from '../../game/blocks/anvil/chains';
import type { GearAnimationController } from '../../game/blocks/gear/animation-controller';
import type { JokerTransformSession } from '../../game/blocks/joker/transform';
import type { MysteryRevealSession } from '../../game/blocks/mystery/reveal';
import type { PortalCloseView } from '../../game/blocks/portal/close-view';
import type { BlockType, BoardLevelState } from '../../game/board/types';
import type { GearOrientationView } from '../../game/effects/obstacles/gear-orientation-view';
import type { LavaSizzleView } from '../../game/effects/obstacles/lava-sizzle-view';
import type { OrientationMismatchView } from '../../game/effects/orientation-mismatch-view';
import type { IceFrostTrailView } from '../../game/effects/specials/ice-frost-trail-view';
import type { MaterialConversionFx } from '../../game/effects/specials/sand-metal-view';
import type { SecretRevealView } from '../../game/outcome/secrets/reveal-view';

/** The board's running effects, under the names of their ports. */
export interface InterruptedGameViews {
  readonly _secretRevealView: SecretRevealView;
  readonly _portalCloseView: PortalCloseView;
  readonly _jokerTransformSession: JokerTransformSession;
  readonly _gearAnimations: GearAnimationController;
  readonly _gearOrientationView: GearOrientationView;
  /**
   * Narrowed to the two fields that are captured, cleared and restored here.
   */
  readonly _boardLevelState: Pick<
    BoardLevelState,
    'pendingGearMatchResolutions' | 'gearLandingMatchBypassCell'
  >;
  readonly _mysteryRevealSession: MysteryRevealSession;
  readonly _lavaSizzleView: LavaSizzleView;
  readonly _iceFrostTrailView: IceFrostTrailView;
  readonly _materialConversionView: MaterialConversionFx;
  readonly _anvilChains: AnvilChainSession;
  readonly _orientationMismatchView: OrientationMismatchView;
  readonly _levelUniqueHiddenRewards: Set<BlockType>;
}

/**
 * The gear resolutions and hidden rewards are copied into arrays, because detach clears those live
 * sets in place. The other fields hold what the view itself hands out, with no copy made here.
 */
const captureFields = (views: InterruptedGameViews) => ({
  secretRevealFx: views._secretRevealView.snapshot(),
  closingPortals: views._portalCloseView.snapshot(),
  jokerTransforms: views._jokerTransformSession.transforms,
  gearRotationAnims: views._gearAnimations.snapshot(),
  gearIndicatorAnims: views._gearOrientationView.entries(),
  pendingGearMatchResolutions: [...views._boardLevelState.pendingGearMatchResolutions],
  gearLandingMatchBypassCell: views._boardLevelState.gearLandingMatchBypassCell,
  mysteryReveals: views._mysteryRevealSession.reveals,
  lavaSizzleFx: views._lavaSizzleView.snapshot(),
  iceFrostTrailFx: views._iceFrostTrailView.snapshot().effects,
  materialConversionFx: views._materialConversionView.snapshot(),
  anvilSequences: views._anvilChains.sequences,
  orientationMismatchShakeAnims: views._orientationMismatchView.snapshot(),
  levelUniqueHiddenRewards: [...views._levelUniqueHiddenRewards],
});

/**
 * Inferred from captureFields, so a field added there becomes part of the snapshot type by itself.
 * detach and restore still have to be extended by hand.
 */
export type VisualFields = ReturnType<typeof captureFields>;

/**
 * Kept apart from the effect lists and joined with them again in restore.
 */
export interface VisualStateFields {
  pendingMysteryRevealForceGravity: boolean;
  iceFrostTrailSeq: number;
}

type CapturedVisuals = VisualFields & { state: VisualStateFields };

export interface InterruptedGameVisuals {
  capture(): CapturedVisuals;
  /** The views forget their effects and release nothing: the snapshot still holds the scene objects. */
  detach(): void;
  restore(snapshot: CapturedVisuals): void;
}

/**
 * Keeps no state of its own: what is captured lives in the returned object alone, so the caller
 * has to hold on to it until restore.
 */
export function createInterruptedGameVisuals(views: InterruptedGameViews): InterruptedGameVisuals {
  return Object.freeze<InterruptedGameVisuals>({
    // Reads the frost trail view twice, for its effects and for its sequence. Both readings happen
    // in one synchronous call, so they belong together.
    capture: () => ({
      ...captureFields(views),
      state: {
        pendingMysteryRevealForceGravity: views._mysteryRevealSession.pendingForceGravity,
        iceFrostTrailSeq: views._iceFrostTrailView.snapshot().sequence,
      },
    }),

    detach() {
      views._secretRevealView.detach();
      views._portalCloseView.detach();
      views._jokerTransformSession.detach();
      views._gearAnimations.detach();
      views._gearOrientationView.detach();
      // Empties the set that the level goes on using, which is why capture copied its members
      // first.
      views._boardLevelState.pendingGearMatchResolutions.clear();
      views._boardLevelState.gearLandingMatchBypassCell = null;
      views._mysteryRevealSession.detach();
      views._lavaSizzleView.detach();
      views._iceFrostTrailView.detach();
      views._materialConversionView.detach();
      views._anvilChains.reset();
      views._orientationMismatchView.detach();
      views._levelUniqueHiddenRewards.clear();
    },

    restore(saved) {
      const { _boardLevelState: level, _levelUniqueHiddenRewards: hiddenRewards } = views;
      views._secretRevealView.restore(saved.secretRevealFx);
      views._portalCloseView.restore(saved.closingPortals);
      views._jokerTransformSession.restore(saved.jokerTransforms);
      views._gearAnimations.restore(saved.gearRotationAnims);
      views._gearOrientationView.restore(saved.gearIndicatorAnims);
      // Saved as an array, so the members go back into the level's own set one by one.
      for (const pending of saved.pendingGearMatchResolutions) level.pendingGearMatchResolutions.add(pending);
      level.gearLandingMatchBypassCell = saved.gearLandingMatchBypassCell;
      // The reveals and their gravity flag were stored in different places and go back in one
      // call.
      views._mysteryRevealSession.restore(saved.mysteryReveals, saved.state.pendingMysteryRevealForceGravity);
      views._lavaSizzleView.restore(saved.lavaSizzleFx);
      // Puts together again the pair that snapshot returned, whose sequence was stored under
      // state.
      views._iceFrostTrailView.restore({
        effects: saved.iceFrostTrailFx,
        sequence: saved.state.iceFrostTrailSeq,
      });
      views._materialConversionView.restore(saved.materialConversionFx);
      views._anvilChains.restore(saved.anvilSequences);
      views._orientationMismatchView.restore(saved.orientationMismatchShakeAnims);
      // The relaunch has hidden rewards of its own, on a board that is gone again.
      hiddenRewards.clear();
      // The port is read-only, so its set is refilled and not replaced.
      for (const type of saved.levelUniqueHiddenRewards) hiddenRewards.add(type);
    },
  });
}
