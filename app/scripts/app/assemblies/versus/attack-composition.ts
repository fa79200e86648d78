/*
 * Builds the attack side of a match and hands it out as one flat record of methods. One runtime
 * state and one set of queues are made first and shared: the wall, zone and mess effects work on
 * both, the timed effects on the state, and the dispatcher gets them along with the start
 * functions of all those effects. An attack thus goes through the dispatcher to a board effect, a
 * timed effect, the parasites or a callback into the game. The per-level resets act on the same
 * state, so what they clear is what the dispatcher and the effects see next.
 */
import type { BoardCell, GridSlot, SceneObject } from '../../../game/board/types';
import { installGameplayLights } from '../../../game/render/scene-primitives';
import {
  VERSUS_ATTACK_DEDUP_LIMIT,
  VERSUS_FALL_SPEED_ATTACK_BONUS,
  VERSUS_MISSION_COMBO_STEAL_AMOUNT,
  VERSUS_MISSION_SCORE_STEAL_AMOUNT,
  VERSUS_TIME_SPEED_ATTACK_BONUS,
} from '../../../rules/attack-tuning';
import { MIN_BOARD_COLS } from '../../../rules/board-tuning';
import { extendPorts } from '../../../runtime/extend-ports';
import {
  type AttackCardPresentation,
  versusAttackCardPresentation,
} from '../../../versus/attacks/attack-card-presentation';
import {
  type AttackDispatcher,
  type AttackDispatcherDeps,
  createVersusAttackEffectDispatcher,
} from '../../../versus/attacks/attack-dispatcher';
import { isValidVersusAttackId } from '../../../versus/attacks/attack-packets';
import {
  createVersusAttackSessionState,
  type VersusAttackSessionState,
} from '../../../versus/attacks/attack-session-state';
import {
  createVersusAttackRuntimeState,
  type VersusAttackRuntimeState,
} from '../../../versus/attacks/attack-state';
import { createBoardAttacks } from '../../../versus/attacks/board-attack-composition';
import { createBoardAttackReadiness } from '../../../versus/attacks/board-readiness';
import { consumeMagicMirror } from '../../../versus/attacks/mirror/magic-mirror-charges';
import {
  createMagicMirrorReflectionView,
  type MagicMirrorReflectionView,
} from '../../../versus/attacks/mirror/magic-mirror-view';
import { useStealGuard } from '../../../versus/attacks/steal-guard';
import { createVersusTimedAttackEffects } from '../../../versus/attacks/timed-attack-effects';
import {
  createVersusXPTransferView,
  VERSUS_XP_STEAL_DURATION_MS,
  type XpTransferView,
} from '../../../versus/attacks/xp-transfer-view';
import type { OutboundInvasion } from '../../../versus/opponent-input-types';
import type { ParasiteAttackResult } from '../../../versus/parasites/parasite-attack';
import {
  createParasiteRuntime,
  type ParasiteMatchParts,
} from '../../../versus/parasites/parasite-composition';
import type { ParasiteRules } from '../../../versus/parasites/parasite-rules';
import type { ParasiteSession } from '../../../versus/parasites/parasite-session';
import type { ParasiteView } from '../../../versus/parasites/parasite-view';
import type { VersusInteractionAssemblyPorts } from '../../ports/versus-interaction';

/** A piece of the player's own on a rival's board, or a rival's on this one. */
export interface VersusInvasionState {
  outbound: OutboundInvasion | null;
  /**
   * Both the invasion and its piece may be absent or null, so a reader has to get past two empty
   * levels before it reaches col and vy.
   */
  inbound?: { activePiece?: { pieceId?: string; phase?: string; col: number; vy: number } | null } | null;
}

/** What attacks need of a match between players, and the game alone hasn't got. */
export interface VersusMatchParts
  extends Pick<
    AttackDispatcherDeps,
    'stealItem' | 'stealCard' | 'stealMissionProgress' | 'flailDamage' | 'exchangeObjects' | 'exchangeBoard'
  > {
  /**
   * Read once while the composition is built and then held by the readiness check. Change the
   * fields of this object; a new object put in its place would not reach that check.
   */
  invasion: VersusInvasionState;
  parasites: ParasiteMatchParts;
  /** Drops every attack that waits to be shown. */
  clearPresentations(): void;
}

/** Attacks on the player's board. Rivals send them, and so do survival and the boss. */
export interface VersusAttackComposition {
  _versusAttackState: VersusAttackRuntimeState;
  _versusAttackSession: VersusAttackSessionState;
  /**
   * Holds the same start functions that the record offers for wall, zone and mess, so an attack
   * sent here and a direct call to a start method work on the same queues.
   */
  _versusAttackEffects: AttackDispatcher;
  /** Null for an attack that no card stands for. */
  _versusAttackCardPresentation(kind: string): AttackCardPresentation | null;
  /** Whether nothing else changes the board. */
  _versusWallAttackCanStart(): boolean;

  _startNextVersusWallAttack(): boolean;
  updateVersusWallRise(deltaSeconds: number): boolean;
  /** The lowest height at which the falling piece may be. */
  _versusWallCurrentSupportY(options?: { swept?: boolean }): number;
  _clearVersusWallAttackState(options?: { removeOverflow?: boolean; clearQueue?: boolean }): void;

  _startNextVersusShrinkZoneAttack(): boolean;
  updateVersusShrinkZone(deltaSeconds: number): boolean;
  _applyVersusExpandZoneCard(randomValue?: number): boolean;
  _versusExpandZoneMaxCols(): number;
  _clearVersusShrinkZoneAttackState(options?: { clearQueue?: boolean }): void;

  _startNextVersusMessAttack(): boolean;
  updateVersusMess(deltaSeconds: number): boolean;
  _isVersusMessReplaceableCell(cell: GridSlot | undefined): boolean;
  _clearVersusMessAttackState(options?: { clearQueue?: boolean }): void;

  _resetVersusFallSpeedAttackForLevel(): void;
  _resetVersusReverseControlsForLevel(): void;
  _resetVersusTimeSpeedAttackForLevel(): void;
  _resetVersusHideNextForLevel(): void;
  _resetVersusShrinkZoneAttackForLevel(): void;
  _resetVersusMessAttackForLevel(): void;

  _applyVersusParasiteSwarmAttack(
    sourceAttackId: string,
    attackerId: string,
    boosted?: boolean,
  ): ParasiteAttackResult;
  updateVersusParasites(now: number, deltaSeconds: number): void;
  _destroyVersusParasitesForHostObject(hostObj: SceneObject): number;
  _releaseAllVersusParasites(reason?: string): boolean;
  _clearVersusParasiteState(): void;
  _versusParasiteRules: ParasiteRules;
  _versusParasiteSession: ParasiteSession;
  _versusParasiteView: ParasiteView;

  /** Spends one of the player's mirrors; false when none is in force. */
  _versusMagicMirror: { consume(): boolean };
  _magicMirrorReflectionView: MagicMirrorReflectionView;
  _showVersusMagicMirrorReflection(): boolean;
  /** Experience on its way to a thief. */
  _versusXPTransferView: XpTransferView;
}

/**
 * Used here just to find the card's picture for the reflection; spending a mirror goes through the
 * active cards instead.
 */
const MIRROR_CARD = 'vs_magic_mirror';
/**
 * One place, kind and delay for the status texts sent through showStatus. The const assertion
 * keeps kind as the literal 'item' instead of widening it to string.
 */
const STATUS = { x: 0, y: 2.2, kind: 'item', delayMs: 80 } as const;

/**
 * Maps a language setting to a locale tag. The undefined in the value type makes callers supply a
 * fallback: 'es' gives 'es-ES', while a language without an entry, such as 'fr', ends as 'en-US'
 * where the table is read.
 */
const LOCALES: Readonly<Record<string, string | undefined>> = { es: 'es-ES', 'zh-CN': 'zh-CN' };

/**
 * The order of construction matters. The readiness check needs the state, the board attacks need
 * the check, and the dispatcher reads the start functions of parasites, mess, zone and wall at
 * once, so those must exist before it. Most calls into the ports are wrapped in arrows, which lets
 * the owning part be looked up when the call happens rather than now.
 */
export function createVersusAttackComposition(
  api: VersusInteractionAssemblyPorts,
  match: VersusMatchParts,
): VersusAttackComposition {
  // The object is kept, not its flags. The getters below read versus, inferno and adminBot at each
  // call, so a change of mode is noticed without building anything anew.
  const { _runMode: run } = api;
  const state = createVersusAttackRuntimeState();
  const queues = createVersusAttackSessionState({ dedupLimit: VERSUS_ATTACK_DEDUP_LIMIT });
  // Adds the attack and invasion state to the ports, so that the readiness check can look at them
  // beside the rest of the game. These are the same objects that the effects change, not a
  // snapshot of their values.
  const owners = extendPorts(api, { _versusAttackState: state, _versusInvasionState: match.invasion });
  const canStart = createBoardAttackReadiness(() => owners);

  // Translates at the moment of showing, so a text follows the language that is set then.
  const showStatus = (key: string): void =>
    api.showFloatingText(api.t(key), STATUS.x, STATUS.y, STATUS.kind, STATUS.delayMs);
  // This and the next two callbacks drop whatever the port returns, because their users expect no
  // result. Each also finds its port at call time.
  const renderUpgrades = () => void api._pauseUpgradesView.renderIfOpen();
  const resetHorizontalInput = () => void api._resetVersusHorizontalControlInput();
  const refreshNext = () => void api.refreshNextDisplay();

  // Comes before the dispatcher, which takes applySwarm from it directly. The board attacks would
  // tolerate a later place, since they reach the session through an arrow.
  const parasites = createParasiteRuntime(api, {
    isValidAttackId: isValidVersusAttackId,
    showStatus,
    match: match.parasites,
  });
  // The three effects share one readiness check, so the wall, the zone and the mess are all held
  // to the same rule for starting. clearPresentations is passed on without its object and must
  // therefore not rely on this.
  const { wall, zone, mess, isMessReplaceable } = createBoardAttacks(api, {
    state,
    queues,
    canStart,
    showStatus,
    clearPresentations: match.clearPresentations,
    // Hands the old and the new cell to the parasite session, so that parasites can follow their
    // host when a board effect puts another cell in its place.
    retargetParasites: (from: BoardCell, to: BoardCell) => parasites.session.retargetHost(from, to),
  });

  const timed = createVersusTimedAttackEffects({
    state,
    // Timed effects count as active in either mode; with versus off and inferno on, the answer is
    // still true.
    isActive: () => run.versus || run.inferno,
    fallBonus: VERSUS_FALL_SPEED_ATTACK_BONUS,
    timeBonus: VERSUS_TIME_SPEED_ATTACK_BONUS,
    resetHorizontalInput,
    botActive: () => run.adminBot,
    invalidateBotPiece: () => api._botMovement.invalidatePiece(),
    refreshNextDisplay: refreshNext,
    playFallSpeed: () => api.playVersusFallSpeedAttackSound(),
    playReverse: () => api.playVersusReverseAttackSound(),
    playTimeSpeed: () => api.playVersusTimeSpeedAttackSound(),
    playHideNext: () => api.playVersusHideNextAttackSound(),
    showStatus,
  });

  // The spread comes first, so a key written out below wins over one of the same name in match.
  // Spreading copies own properties once: functions put on match later are not seen, and methods
  // that live on a prototype would be lost.
  const effects = createVersusAttackEffectDispatcher({
    ...match,
    isVersus: () => run.versus,
    isInferno: () => run.inferno,
    // The call inside reaches the imported function, not this property, since an object key makes
    // no binding in scope. The count is a getter, so each use sees the guards left at that time.
    useStealGuard: () =>
      useStealGuard({
        count: () => api._cardState.versusStealGuardCount,
        cards: api._cardActivationRules,
        renderUpgrades,
      }),
    state,
    queues,
    timed,
    // Asked again at each use because zone attacks change the width during play; minCols beside it
    // is fixed.
    cols: () => api._boardDimensions.cols,
    minCols: MIN_BOARD_COLS,
    scoreStealLimit: VERSUS_MISSION_SCORE_STEAL_AMOUNT,
    comboStealLimit: VERSUS_MISSION_COMBO_STEAL_AMOUNT,
    // The dispatcher wants a result object, so the plain amount is wrapped: a theft that returns
    // 30 is passed on as { amount: 30 }.
    stealXP: () => ({ amount: api._versusXpTheft.steal() }),
    levelBack: () => api._versusWorldShift.back(),
    randomTeleport: () => api._versusWorldShift.teleport(),
    hallucinations: (seconds) => api._versusHallucinations.start(seconds),
    pieceRain: () => api._versusPieceRain.start({ append: true }),
    flipBoard: () => api._requestBoardFlip({ queue: true }),
    parasiteSwarm: parasites.applySwarm,
    startMess: mess.start,
    startShrinkZone: zone.startShrink,
    startWall: wall.start,
  });

  const mirrorView = createMagicMirrorReflectionView({
    document: api.document,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    // Looked up when a reflection is shown, not now, so the stage element need not exist yet. The
    // lookup gives null if there is no such element.
    getStage: () => api.document.getElementById('stage'),
    // Gives undefined instead of throwing when the card list has no entry with this id.
    getAsset: () => api.CARD_DEFS.find(({ id }) => id === MIRROR_CARD)?.asset,
    label: () => api.t('versus.attackReflected'),
    fallback: () => showStatus('versus.attackReflected'),
  });

  const xpTransferView = createVersusXPTransferView({
    document: api.document,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    rectToBodyRect: (rect) => api.rectToBodyRect(rect),
    translate: (key) => api.t(key),
    // The threshold is read on demand, so the view works with the value in force when it asks and
    // not with the one at the start of the match.
    getXPMax: () => api._xpState.threshold,
    updateXPUI: () => api._updateXPUI(),
    durationMs: VERSUS_XP_STEAL_DURATION_MS,
  });

  // A side effect on the scene itself, done once per call of this function. Building a second
  // composition on the same scene would run it again.
  installGameplayLights(api.scene);

  // Many entries are bare references such as wall.start. Called through this record they get the
  // record as this, so the effects, the parasite session and the views must work without their own
  // this.
  return {
    _versusAttackState: state,
    _versusAttackSession: queues,
    _versusAttackEffects: effects,
    // The card list, card text and locale are passed as functions, so a presentation asked for
    // after a change of language uses the new one.
    _versusAttackCardPresentation: (kind) =>
      versusAttackCardPresentation(kind, {
        cards: () => api.CARD_DEFS,
        cardText: (text) => api._cardText(text),
        locale: () => LOCALES[api._languagePreferences.language] ?? 'en-US',
      }),
    _versusWallAttackCanStart: canStart,

    _startNextVersusWallAttack: wall.start,
    updateVersusWallRise: wall.update,
    _versusWallCurrentSupportY: wall.supportY,
    _clearVersusWallAttackState: wall.clear,

    _startNextVersusShrinkZoneAttack: zone.startShrink,
    updateVersusShrinkZone: zone.update,
    _applyVersusExpandZoneCard: zone.expand,
    _versusExpandZoneMaxCols: zone.expandMaxCols,
    _clearVersusShrinkZoneAttackState: zone.clear,

    _startNextVersusMessAttack: mess.start,
    updateVersusMess: mess.update,
    _isVersusMessReplaceableCell: isMessReplaceable,
    _clearVersusMessAttackState: mess.clear,

    _resetVersusFallSpeedAttackForLevel: state.resetFallSpeed,
    // The state is reset first, and the horizontal input is cleared only if that reset answers
    // true. A level that begins without reversed controls leaves the player's input alone.
    _resetVersusReverseControlsForLevel() {
      if (state.resetReverse()) resetHorizontalInput();
    },
    _resetVersusTimeSpeedAttackForLevel: state.resetTimeSpeed,
    // Works like the reverse reset: the display of the next piece is redrawn only when the state
    // says that there was something to reset.
    _resetVersusHideNextForLevel() {
      if (state.resetHideNext()) refreshNext();
    },
    // Raises the generation before clearing, so whatever runs during the clear already sees the
    // new level. If the number goes from 3 to 4, anything that noted 3 can be recognised as
    // belonging to an earlier level.
    _resetVersusShrinkZoneAttackForLevel() {
      state.shrinkZoneLevelGeneration += 1;
      zone.clear();
    },
    // Follows the same order as the zone reset, with a counter of its own, so that a mess attack
    // and a zone attack are dated independently.
    _resetVersusMessAttackForLevel() {
      state.messLevelGeneration += 1;
      mess.clear();
    },

    _applyVersusParasiteSwarmAttack: parasites.applySwarm,
    updateVersusParasites: parasites.update,
    _destroyVersusParasitesForHostObject: parasites.session.destroyForHostObject,
    _releaseAllVersusParasites: parasites.session.releaseAll,
    _clearVersusParasiteState: parasites.session.clear,
    _versusParasiteRules: parasites.rules,
    _versusParasiteSession: parasites.session,
    _versusParasiteView: parasites.view,

    _versusMagicMirror: {
      consume: () =>
        consumeMagicMirror({
          // A getter, because the list is read from the card state when a mirror is spent and may
          // have been replaced since this record was built.
          activeCards: () => api._cardState.activeCards,
          syncLookahead: () => api._syncOracleLookaheadQueue(),
          updateItems: () => api._updateItemsPanel(),
          renderUpgrades,
        }),
    },
    _magicMirrorReflectionView: mirrorView,
    _showVersusMagicMirrorReflection: mirrorView.show,
    _versusXPTransferView: xpTransferView,
  };
}
