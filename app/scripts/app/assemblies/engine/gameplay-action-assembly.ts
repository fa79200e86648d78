/*
 * Builds the movement of the falling piece, its interactions, the matches and the level flow, and
 * merges them into one object. The parts need each other in a circle, so the build order is fixed:
 * a part built earlier reaches a later one through deferred calls or getters, while a later part
 * simply receives the earlier members. The hook shield and the ice contact are made in between,
 * because the interaction takes them as ready objects. The last direction of the piece lives in
 * the movement and is shared with the ice contact.
 */
import { createFallingIceContactSession } from '../../../game/board/contacts/ice';
import type { EffectResizeSession } from '../../../game/effects/effect-resize-session';
import { createGameplayEffectResizeSession } from '../../../game/effects/effect-resize-session';
import type { HookShieldRuntime } from '../../../game/effects/specials/hook-shield-runtime';
import { createHookShieldRuntime } from '../../../game/effects/specials/hook-shield-runtime';
import { createPieceInteractionComposition } from '../../../game/piece/fall/piece-interaction-composition';
import type { PieceInteractionComposition } from '../../../game/piece/fall/piece-interaction-types';
import { createPieceMovementComposition } from '../../../game/piece/steering/piece-movement-composition';
import type { PieceMovementComposition } from '../../../game/piece/steering/piece-movement-types';
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import { extendPorts } from '../../../runtime/extend-ports';
import { createMatchEffectsComposition } from '../board/match-effects-composition';
import type { MatchEffectsComposition } from '../board/match-effects-types';
import { createLevelFlowComposition } from '../flow/level-flow-composition';
import type { LevelFlowComposition } from '../flow/level-flow-types';
import type { GameplayActionParts, GameplayActionPorts } from './gameplay-action-assembly-parts';

/** The operations that the falling piece needs of the matches, which are built after it. */
const matchCallsOfThePiece = [
  '_showTreasurePickup',
  'activateAnvilBelow',
  'addCurrentAnvilFallStrength',
  'anvilCellResistance',
  'createAnvilResistanceImpactFx',
  'findSecretMatchesForAnchors',
  'placeCurrentAnvilOnBoard',
  'resolveCurrentAnvilImpact',
  'revealBrickHiddenReward',
  'shouldAnimateAnvilResistanceImpact',
  'triggerAnvilSkullGameOver',
  'triggerOrientationMismatchFeedback',
  'updateAnvilResistanceImpactFx',
] as const satisfies readonly (keyof MatchEffectsComposition)[];

export interface GameplayActionAssembly
  extends PieceMovementComposition,
    PieceInteractionComposition,
    MatchEffectsComposition,
    LevelFlowComposition {
  _hookShieldView: HookShieldRuntime['view'];
  /** Call it when the protection from hooks may have changed. Takes the clock's time in ms, or reads it. */
  _syncEnvironmentalProtectionVisuals(now?: number): void;
  _effectResizeSession: EffectResizeSession;
}

/** The falling piece, what it meets, what matches, and what a won level leads to. */
export function createGameplayActionAssembly(
  api: GameplayActionPorts,
  parts: GameplayActionParts,
): GameplayActionAssembly {
  // The arrow function names a constant that is assigned further down. These operations may
  // therefore be handed on during the build, but called only once `matchEffects` exists.
  const matchCalls = createDeferredDomainCalls(() => matchEffects, matchCallsOfThePiece);
  const levelCalls = createDeferredDomainCalls(() => levelFlow, ['missionsComplete']);

  const movement: PieceMovementComposition = createPieceMovementComposition(
    extendPorts(api, {
      // A getter, because `interaction` is not yet assigned while this object is made: a plain
      // property would read it at once and throw. The movement may read it only after the build.
      get _portalTravelerSession() {
        return interaction._portalTravelerSession;
      },
      _showTreasurePickup: matchCalls._showTreasurePickup,
      missionsComplete: levelCalls.missionsComplete,
    }),
    parts,
  );

  const hookShield = createHookShieldRuntime({
    document: api.document,
    // Scene, cards and board are asked for through functions, so the shield works with what the
    // ports hold at that moment and not with what they held at the build.
    getScene: () => api.scene,
    getBoardLevelState: () => api._boardLevelState,
    getCardState: () => api._cardState,
    getGameBoard: () => api._gameBoard,
    now: () => api.performance.now(),
  });

  const fallingIceContact = createFallingIceContactSession({
    current: () => api._gameBoard.current,
    grid: () => api._gameBoard.grid,
    cols: () => api._boardDimensions.cols,
    cellPos: api.cellPos,
    iceBootActive: () => api._boardLevelState.iceBootActive,
    // Read from and written to the movement's own state. A copy kept here would let sliding on ice
    // and steering disagree about the direction.
    lastDirection: () => movement._horizontalMotionState.currentLastDir,
    setLastDirection(dir) {
      movement._horizontalMotionState.currentLastDir = dir;
    },
    random: Math.random,
    clearBufferedMove: movement._clearBufferedMove,
    spawnIceFrostContact: api._spawnIceFrostContact,
    beginIceFrostTrail: api._beginIceFrostTrail,
    playIceSlideSound: api.playIceSlideSound,
  });

  const interaction: PieceInteractionComposition = createPieceInteractionComposition(
    // Not in one literal with the getter: the engine then shares its layout with `movement`, and keeps a bot alive.
    extendPorts(extendPorts(api, { ...movement, ...matchCalls }), {
      get _boardMatchRules() {
        return matchEffects._boardMatchRules;
      },
      _fallingIceContact: fallingIceContact,
      _pulseHookShield: hookShield.pulse,
      _stageHookSteal: hookShield.stageSteal,
      // Names the very constant being assigned, which works because the body runs only when a
      // piece lands, after the composition has returned.
      land: () => interaction._landingResolver.land(),
    }),
    parts,
  );

  // Gets the movement but not the interaction. From here on the deferred match calls and
  // `_boardMatchRules` above can be answered.
  const matchEffects: MatchEffectsComposition = createMatchEffectsComposition(extendPorts(api, movement));

  const effectResize = createGameplayEffectResizeSession({
    window: api.window,
    layout: matchEffects._layoutFloatingTexts,
  });

  const levelFlow: LevelFlowComposition = createLevelFlowComposition(
    extendPorts(extendPorts(api, movement), { _hookShieldView: hookShield.view }),
  );

  // Spreading copies the members as they are now, and where two parts share a name the later one
  // wins. All four parts must be complete by this point.
  return {
    ...movement,
    ...interaction,
    ...matchEffects,
    ...levelFlow,
    _hookShieldView: hookShield.view,
    // The default is worked out anew at each call and only for a missing or undefined time, so a
    // given 0 stays 0.
    _syncEnvironmentalProtectionVisuals: (now = api.performance.now()) => hookShield.sync(now),
    _effectResizeSession: effectResize,
  };
}
