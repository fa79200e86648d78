/*
 * Joins the whole course of an attack, from packet to effect. Reception checks and routes a packet
 * and puts the attack in the presentation queue; on arrival the runner calls the dispatcher's
 * apply, which starts a board effect or another consequence. The attack state comes from combat
 * and the queues from the ports, so this code creates neither and shares both with their other
 * users. Board effects, dispatcher, presentation and reception are built in that order, each
 * taking something from those before it.
 */
import type { GridSlot } from '../../../../game/board/types';
import { installGameplayLights } from '../../../../game/render/scene-primitives';
import { extendPorts } from '../../../../runtime/extend-ports';
import type { AttackDispatcher } from '../../../../versus/attacks/attack-dispatcher';
import { type BoardAttacks, createBoardAttacks } from '../../../../versus/attacks/board-attack-composition';
import { createBoardAttackReadiness } from '../../../../versus/attacks/board-readiness';
import type { VersusMagicMirrorSession } from '../../../../versus/attacks/mirror/magic-mirror-session';
import type { MagicMirrorReflectionView } from '../../../../versus/attacks/mirror/magic-mirror-view';
import type { VersusAttackPresentationView } from '../../../../versus/attacks/presentation/presentation-view';
import type { VersusAttackRouter } from '../../../../versus/attacks/receiving/attack-router';
import { wireAttackEffects } from './attack-effects';
import { wireAttackPresentation } from './attack-presentation';
import { wireAttackReception } from './attack-reception';
import type { VersusCombatComposition } from './combat-composition';
import { statusNotices } from './combat-page';
import type { CombatPorts } from './combat-ports';

/** Attacks on the player's board, from their arrival to their effect. Rivals send them, and so do survival and the boss. */
export interface VersusAttackRuntimeComposition {
  _receiveVersusAttack: VersusAttackRouter['receive'];
  _receiveVersusAttackResult: VersusAttackRouter['receiveResult'];
  _versusAttackPresentationView: VersusAttackPresentationView;
  _versusAttackEffects: AttackDispatcher;

  _versusMagicMirror: VersusMagicMirrorSession;
  _magicMirrorReflectionView: MagicMirrorReflectionView;
  _showVersusMagicMirrorReflection(): boolean;
  /**
   * The mirror session's own settlePending under another name, so both ways of calling it act on
   * the same pending attacks.
   */
  _settleVersusMirroredAttackPending: VersusMagicMirrorSession['settlePending'];

  /** Whether nothing else changes the board. */
  _versusWallAttackCanStart(): boolean;

  /**
   * The whole effect is offered next to its single methods. Both lead to the same object, so a
   * wall started through one is updated or cleared through the other.
   */
  _versusWallRiseEffect: BoardAttacks['wall'];
  _startNextVersusWallAttack(): boolean;
  updateVersusWallRise(deltaSeconds: number): boolean;
  /** The lowest height at which the falling piece may be. */
  _versusWallCurrentSupportY(options?: { swept?: boolean }): number;

  _versusZoneColumnEffect: BoardAttacks['zone'];
  _startNextVersusShrinkZoneAttack(): boolean;
  updateVersusShrinkZone(deltaSeconds: number): boolean;
  _applyVersusExpandZoneCard(randomValue?: number): boolean;
  _versusExpandZoneMaxCols(): number;

  _versusMessBoardEffect: BoardAttacks['mess'];
  _startNextVersusMessAttack(): boolean;
  updateVersusMess(deltaSeconds: number): boolean;
  _isVersusMessReplaceableCell(cell: GridSlot | undefined): boolean;
}

/**
 * Expects combat to hold its state, sessions and receivers already, because several of them are
 * read while wiring and not on first use.
 */
export function createVersusAttackRuntimeComposition(
  api: CombatPorts,
  combat: VersusCombatComposition,
): VersusAttackRuntimeComposition {
  const { _versusAttackState, _versusInvasionState } = combat;
  // Puts the attack and invasion state beside the ports for the readiness check. Both references
  // are taken once, so these objects must be changed in place and not replaced in combat.
  const owners = extendPorts(api, { _versusAttackState, _versusInvasionState });
  const canStart = createBoardAttackReadiness(() => owners);

  // The effects come first since the dispatcher needs their start functions, although they in turn
  // need the presentation, which is built last but one.
  const board = createBoardAttacks(api, {
    state: _versusAttackState,
    queues: api._versusAttackSession,
    canStart,
    showStatus: statusNotices(api),
    // Closes that circle: presentation is looked up only when the clearing happens. A call before
    // its declaration has run would throw, so no board effect may clear presentations while it is
    // being built.
    clearPresentations: (): void => presentation.queue.clear(),
    retargetParasites: combat._retargetVersusParasitesHost,
  });
  const effects = wireAttackEffects(api, combat, board);
  // The same canStart serves the board effects and the presentation, so the two can't disagree on
  // whether the board is calm.
  const presentation = wireAttackPresentation(api, combat, { apply: effects.apply, boardIsCalm: canStart });
  // Gets the queue alone; reception can line attacks up for showing but doesn't touch the view.
  const { router, mirror, mirrorView } = wireAttackReception(api, combat, presentation.queue);
  const { wall, zone, mess } = board;

  // Changes the scene directly, once for each call of this function.
  installGameplayLights(api.scene);

  // The methods are handed out without their objects, so router, mirror and effects must not
  // depend on this. _showVersusMagicMirrorReflection, for instance, is the very function that the
  // mirror session was given for showing a reflection.
  return {
    _receiveVersusAttack: router.receive,
    _receiveVersusAttackResult: router.receiveResult,
    _versusAttackPresentationView: presentation.view,
    _versusAttackEffects: effects,

    _versusMagicMirror: mirror,
    _magicMirrorReflectionView: mirrorView,
    _showVersusMagicMirrorReflection: mirrorView.show,
    _settleVersusMirroredAttackPending: mirror.settlePending,

    _versusWallAttackCanStart: canStart,

    _versusWallRiseEffect: wall,
    _startNextVersusWallAttack: wall.start,
    updateVersusWallRise: wall.update,
    _versusWallCurrentSupportY: wall.supportY,

    _versusZoneColumnEffect: zone,
    _startNextVersusShrinkZoneAttack: zone.startShrink,
    updateVersusShrinkZone: zone.update,
    _applyVersusExpandZoneCard: zone.expand,
    _versusExpandZoneMaxCols: zone.expandMaxCols,

    _versusMessBoardEffect: mess,
    _startNextVersusMessAttack: mess.start,
    updateVersusMess: mess.update,
    _isVersusMessReplaceableCell: board.isMessReplaceable,
  };
}
