import type { BlackHoleField } from '../../../game/blocks/black-hole/field';
import type { BlackHoleRuntimeController } from '../../../game/blocks/black-hole/runtime-controller';
import type { WoodenCrateCollapse } from '../../../game/blocks/crate-collapse';
import type { GearAnimationController } from '../../../game/blocks/gear/animation-controller';
import type { GearMatchSession } from '../../../game/blocks/gear/match-session';
import type { GearRotationPolicy } from '../../../game/blocks/gear/rotation-policy';
import type { HiddenRewardCellSession } from '../../../game/blocks/hidden-reward/cells';
import type { LavaHeatController } from '../../../game/blocks/lava/heat-controller';
import type { LavaHeatVisuals } from '../../../game/blocks/lava/heat-visuals';
import type { CursedStatueRules } from '../../../game/blocks/statue/rules';
import type { CursedStatueSpread } from '../../../game/blocks/statue/spread';
import type { BoardResetController } from '../../../game/board/board-reset';
import type { CampaignBoardCells } from '../../../game/board/campaign-board-cells';
import type { BoardCell } from '../../../game/board/types';
import type { GearOrientationView } from '../../../game/effects/obstacles/gear-orientation-view';
import type { LavaSizzleView } from '../../../game/effects/obstacles/lava-sizzle-view';
import type { CursedStatueEffectsView } from '../../../game/effects/obstacles/statue-effects-view';
import type { HiddenRewardOverlayView } from '../../../game/effects/specials/hidden-reward-overlay-view';
import type { IceFrostTrailView } from '../../../game/effects/specials/ice-frost-trail-view';
import type { SecretRewardComposition } from '../../../game/outcome/secrets/reward-types';
import type { RuntimeDomainSlot } from '../../../runtime/runtime-domain-slot';
import type { BoardSessionAssemblyPorts } from '../../ports/board-session';

/** What the mechanics take from the game, and from the session that builds them. */
export type BoardMechanicsPorts = BoardSessionAssemblyPorts & {
  _resolveRandomInitialCell: CampaignBoardCells['resolveRandomInitialCell'];
  _secretGogglesAvailableForActiveLevel(): boolean;
};

/** The board's reset, what containers hide, and the faces that show it. */
export interface BoardSetupComposition
  extends Pick<
    HiddenRewardCellSession,
    | 'applyHiddenRewardToBlockCell'
    | 'createBrickCell'
    | 'createFixedObstacleCell'
    | 'hiddenRewardContainerIdForCell'
    | 'isHiddenRewardContainerCell'
    | 'isHiddenRewardContainerType'
  > {
  /** Empty it when a game ends: the next reset binds the owners of that moment. */
  _boardResetSlot: RuntimeDomainSlot<BoardResetController>;
  /** Leaves an empty grid of the current width, and nobody who remembers the old one. */
  resetGrid(): void;
  _hiddenRewardCells: HiddenRewardCellSession;
  _levelUniqueHiddenRewards: HiddenRewardCellSession['uniqueHiddenRewards'];
  syncBrickRewardOverlay: HiddenRewardOverlayView['sync'];
  refreshBrickRewardOverlays: HiddenRewardOverlayView['refresh'];
  /** Once per frame. The open faces show everything, so it has nothing to do. */
  updateCentinelBrickGlow(now: number): void;
}

/** Lava, frost, crates and cursed statues. */
export interface BoardHazardComposition {
  _lavaHeatController: LavaHeatController;
  _lavaHeatEligibleCell: LavaHeatController['eligibleCell'];
  _lavaHeatStepForCell: LavaHeatController['heatStepForCell'];
  _updateLavaHeatTimer: LavaHeatController['updateTimer'];
  _lavaHeatVisuals: LavaHeatVisuals;
  _setLavaHeatVisual: LavaHeatVisuals['set'];
  _coolLavaHeat: LavaHeatVisuals['cool'];
  _clearLavaHeatBeforeCellRemoval: LavaHeatVisuals['clearBeforeRemoval'];
  _clearAllLavaHeatVisuals: LavaHeatVisuals['clearAll'];
  _syncLavaHeatVisuals: LavaHeatVisuals['sync'];
  _lavaSizzleView: LavaSizzleView;
  updateLavaSizzleFx: LavaSizzleView['update'];
  _iceFrostTrailView: IceFrostTrailView;
  _beginIceFrostTrail: IceFrostTrailView['begin'];
  _spawnIceFrostContact: IceFrostTrailView['contact'];
  _emitIceFrostTrail: IceFrostTrailView['emit'];
  _finishIceFrostTrail: IceFrostTrailView['finish'];
  updateIceFrostTrailFx: IceFrostTrailView['update'];
  _triggerWoodenCrateCollapse: WoodenCrateCollapse['trigger'];
  _cursedStatueRules: CursedStatueRules;
  _cursedStatueCanWake: CursedStatueRules['canWake'];
  _deactivateUnsupportedCursedStatues: CursedStatueRules['deactivateUnsupported'];
  /** Gives a statue the face of its present state; leaves every other cell alone. */
  _cursedStatueRefreshTexture(cell: BoardCell | null | undefined): void;
}

/** Gears, and the blocks that they and the player turn. */
export interface GearRuntimeComposition {
  _gearAnimations: GearAnimationController;
  _isGearRotationActiveFor: GearAnimationController['isRotationActiveFor'];
  _triggerGearTwitchAnim: GearAnimationController['twitch'];
  _triggerGearRotationAnim: GearAnimationController['rotate'];
  /** Once per frame. */
  _updateGearRotationAnims(deltaSeconds: number): void;
  _deferMatchesUntilGearAnimationsFinish: GearMatchSession['defer'];
  _isStandardBlockCell: GearRotationPolicy['isStandardCell'];
  _isGearOrientableCell: GearRotationPolicy['isOrientableCell'];
  _canRotateCurrentBlock: GearRotationPolicy['canRotateCurrent'];
  _rotateCurrentBlockClockwise: GearRotationPolicy['rotateCurrentClockwise'];
  _gearOrientationView: GearOrientationView;
  _gearIndicatorFrontMesh: GearOrientationView['frontMesh'];
  _setGearIndicatorOnCell: GearOrientationView['setIndicator'];
  _gearOrientationNotchEligible: GearOrientationView['notchEligible'];
  _updateGearIndicatorAnims: GearOrientationView['updateGuide'];
  /** Call it when blocks around a gear have changed. */
  _updateGearIndicators(): void;
}

/** Everything that special blocks and obstacles do to the board. */
export interface BoardMechanicsRuntimeComposition
  extends BoardSetupComposition,
    Omit<BoardHazardComposition, '_cursedStatueRules'>,
    GearRuntimeComposition,
    Omit<SecretRewardComposition, '_clearSecretGogglesPreview'> {
  _cursedStatueEffects: CursedStatueEffectsView;
  _cursedStatueSpread: CursedStatueSpread;
  _updateCursedStatueTimer: CursedStatueSpread['updateTimer'];
  _blackHoleField: BlackHoleField;
  _useBlackHoleCard: BlackHoleRuntimeController['useCard'];
  _updateBlackHoleField: BlackHoleRuntimeController['updateField'];
  _updateBlackHoleVisuals: BlackHoleRuntimeController['updateVisuals'];
}

/** Who lets go of the old board at a reset, besides the owners among the ports. */
export type BoardResetOwners = Pick<
  BoardMechanicsRuntimeComposition,
  | '_blackHoleField'
  | '_clearAllLavaHeatVisuals'
  | '_clearSecretClueFlash'
  | '_gearAnimations'
  | '_gearOrientationView'
  | '_iceFrostTrailView'
> &
  Pick<SecretRewardComposition, '_clearSecretGogglesPreview'>;
