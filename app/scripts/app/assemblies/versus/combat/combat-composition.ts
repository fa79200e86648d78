/*
 * Joins the parts that hold, show and undo the effects of versus attacks into one flat object. The
 * transfer views, the parasites and the invasion are built at once from `api`, while the attack
 * runtime is reached through `attacks`, because it is built later and takes this very object. A
 * new level goes through the `ForLevel` resets, which change the shared attack state in place; the
 * end of a match goes through the `_clear` members, which empty the pending registry, the
 * session's result ids and the views. Thefts and credits of mission progress meet in one
 * controller.
 */
import type { SceneObject } from '../../../../game/board/types';
import { activeChallenge, matchStream, shownPlayerId } from '../../../../runtime/lobby-window';
import {
  type AttackCardPresentation,
  versusAttackCardPresentation,
} from '../../../../versus/attacks/attack-card-presentation';
import { type DuelMissionKind, isValidVersusAttackId } from '../../../../versus/attacks/attack-packets';
import {
  createVersusAttackRuntimeState,
  type VersusAttackRuntimeState,
} from '../../../../versus/attacks/attack-state';
import { clearVersusTransferArtifacts } from '../../../../versus/attacks/presentation/transfer-artifacts';
import type { XpTransferView } from '../../../../versus/attacks/xp-transfer-view';
import type { VersusCardExchangeSession } from '../../../../versus/exchanges/cards/card-exchange-session';
import type { VersusInventoryExchangeSession } from '../../../../versus/exchanges/inventory/inventory-exchange-session';
import type { VersusMissionTransferView } from '../../../../versus/exchanges/mission-transfer-view';
import {
  createVersusInvasionComposition,
  type VersusInvasionComposition,
} from '../../../../versus/invasion/invasion-composition';
import {
  createParasiteRuntime,
  type ParasiteRuntime,
} from '../../../../versus/parasites/parasite-composition';
import type { ParasiteRules } from '../../../../versus/parasites/parasite-rules';
import type { ParasiteSession } from '../../../../versus/parasites/parasite-session';
import type { ParasiteView } from '../../../../versus/parasites/parasite-view';
import {
  createOpponentAttackNotices,
  type OpponentAttackNotices,
} from '../../../../versus/rival/people/attack-notices';
import type { VersusAttackRuntimeComposition } from './attack-runtime-composition';
import { statusNotices } from './combat-page';
import type { CombatPorts } from './combat-ports';
import { wireCardExchange, wireInventoryExchange } from './exchanges';
import { wireTransfers } from './transfers';

/** What attacks leave behind on the player's game, and how it is taken away again. */
export interface VersusCombatComposition extends VersusInvasionComposition {
  /**
   * One mutable object, shared by reference: the `ForLevel` resets below change it in place, so
   * read its fields afresh instead of keeping copies of them.
   */
  _versusAttackState: VersusAttackRuntimeState;
  /** Null for an attack that no card stands for. */
  _versusAttackCardPresentation(kind: string): AttackCardPresentation | null;
  /** Tells at their portraits what the rivals do to each other. */
  _opponentAttackNotices: OpponentAttackNotices;
  _versusInventoryExchangeSession: VersusInventoryExchangeSession;
  _versusCardExchangeSession: VersusCardExchangeSession;

  _versusXPTransferView: XpTransferView;
  _versusMissionTransferView: VersusMissionTransferView;
  /** These answer how much was moved. */
  _stealVersusLocalXP(): number;
  _creditVersusStolenXP(amount: number): number;
  _stealVersusDuelMissionProgress(kind: DuelMissionKind, amount: number): number;
  _creditVersusDuelMissionProgress(kind: DuelMissionKind, amount: number): number;
  _creditVersusParasiteMissionProgress(amount: number): number;
  /** How much of `limit` the player's own mission could take in. */
  _versusDuelMissionCapacity(kind: DuelMissionKind, limit: number): number;
  /** At the end of a match: no theft or reflection is waited for or shown any longer. */
  _clearVersusXPAttackState(): void;

  _versusParasiteRules: ParasiteRules;
  _versusParasiteSession: ParasiteSession;
  _versusParasiteView: ParasiteView;
  _applyVersusParasiteSwarmAttack: ParasiteRuntime['applySwarm'];
  updateVersusParasites: ParasiteRuntime['update'];
  _retargetVersusParasitesHost: ParasiteSession['retargetHost'];
  _destroyVersusParasitesForHostObject(hostObj: SceneObject): number;
  _releaseAllVersusParasites(reason?: string): boolean;
  /** Tells nobody, and forgets the player's own swarms too. */
  _clearVersusParasiteState(): void;

  _clearVersusWallAttackState(options?: { removeOverflow?: boolean; clearQueue?: boolean }): void;
  _clearVersusShrinkZoneAttackState(options?: { clearQueue?: boolean }): void;
  _clearVersusMessAttackState(options?: { clearQueue?: boolean }): void;

  /** Each of these also voids the attacks of its kind that are still being shown. */
  _resetVersusFallSpeedAttackForLevel(): void;
  _resetVersusReverseControlsForLevel(): void;
  _resetVersusTimeSpeedAttackForLevel(): void;
  _resetVersusHideNextForLevel(): void;
  _resetVersusShrinkZoneAttackForLevel(): void;
  _resetVersusMessAttackForLevel(): void;
}

/**
 * A language without an entry falls back to `en-US` where the table is read: `es` gives `es-ES`,
 * while `fr` gives `en-US`.
 */
const LOCALES: Readonly<Record<string, string | undefined>> = { es: 'es-ES', 'zh-CN': 'zh-CN' };

/** `attacks` is built after this, and is asked for only when something is cleared. */
export function createVersusCombatComposition(
  api: CombatPorts,
  attacks: () => VersusAttackRuntimeComposition,
): VersusCombatComposition {
  // Unlike most of `api`, these two are read while this function runs, so they must exist already.
  // They are the records that the attack runtime writes into as well.
  const { _versusAttackSession: session, _versusPendingAttacks: pending } = api;
  const state = createVersusAttackRuntimeState();
  // Looks the challenge up at each call, so the notices and the invasion follow a change of
  // challenge without being rebuilt.
  const challenge = () => activeChallenge(api.window);

  // The notices and the exposed `_versusAttackCardPresentation` use this same function, so an
  // attack has the same card in both. Cards, texts and language are read through functions, so a
  // changed language counts from the next call.
  const cardPresentation = (kind: string) =>
    versusAttackCardPresentation(kind, {
      cards: () => api.CARD_DEFS,
      cardText: (text) => api._cardText(text),
      locale: () => LOCALES[api._languagePreferences.language] ?? 'en-US',
    });

  // The timers and the bubble queue are handed over now, while mode, names and texts are asked for
  // when a notice needs them. The queue is the one shared with the quick messages.
  const notices = createOpponentAttackNotices({
    document: api.document,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    bubbleQueue: api._opponentAvatarBubbleQueue,
    getChallenge: challenge,
    isVersusMode: () => api._runMode.versus,
    // Read at each call, since the signed-in user can change after the combat has been built.
    getSelfId: () => shownPlayerId(api.window, api._identity.googleUser),
    attackCardPresentation: cardPresentation,
    playerDisplayName: (id) => api._versusPlayerDisplayName(id),
    selfLabel: () => api.t('versus.you'),
    playSound: () => api.playVersusAttackNoticeSound(),
  });

  // `parasiteDrain` works on the same `missions` and `missionView` that are exposed below, so a
  // parasite's drain and a duel theft count against the same progress.
  const { xpView, missionView, missions, parasiteDrain } = wireTransfers(api);
  const parasites = createParasiteRuntime(api, {
    isValidAttackId: isValidVersusAttackId,
    showStatus: statusNotices(api),
    match: parasiteDrain,
  });
  // The two `remember` functions are handed over without their session, so they must not rely on
  // `this`. The invasion thereby notes its ids in the same session as the other attacks.
  const invasion = createVersusInvasionComposition(api, {
    stream: () => matchStream(api.window),
    activeChallenge: challenge,
    rememberAttackId: session.rememberAttackId,
    rememberResultId: session.rememberResultId,
  });

  // The invasion is spread first: a member below with the same name would replace the invasion's.
  return {
    ...invasion,
    _versusAttackState: state,
    _versusAttackCardPresentation: cardPresentation,
    _opponentAttackNotices: notices,
    _versusInventoryExchangeSession: wireInventoryExchange(api),
    _versusCardExchangeSession: wireCardExchange(api),

    _versusXPTransferView: xpView,
    _versusMissionTransferView: missionView,
    // `_versusXpTheft` is looked up at the call and not while building, because it may not exist
    // yet at that point.
    _stealVersusLocalXP: () => api._versusXpTheft.steal(),
    _creditVersusStolenXP: (amount) => api._versusXpTheft.credit(amount),
    // Theft and credit are one operation told apart by its direction, and the amount is passed on
    // without a sign: stealing 300 of `score` becomes `change('score', 300, 'lost')`. No options
    // are given, whereas the parasite drain switches the animation off and defers the display.
    _stealVersusDuelMissionProgress: (kind, amount) => missions.change(kind, amount, 'lost'),
    _creditVersusDuelMissionProgress: (kind, amount) => missions.change(kind, amount, 'gained'),
    _creditVersusParasiteMissionProgress: missions.creditParasite,
    _versusDuelMissionCapacity: missions.capacity,
    // Drops what is waited for before it clears what is shown, and sweeps the document for
    // leftovers last. Of the session only the result ids are emptied; the attack ids are not
    // touched here. It calls `attacks()`, so the attack runtime must have been built.
    _clearVersusXPAttackState() {
      pending.clearSteals();
      attacks()._versusMagicMirror.clear();
      session.clearResultIds();
      xpView.clear();
      missionView.clear();
      api._clearVersusInventoryAttackLaunch();
      attacks()._magicMirrorReflectionView.clear();
      clearVersusTransferArtifacts(api.document);
    },

    _versusParasiteRules: parasites.rules,
    _versusParasiteSession: parasites.session,
    _versusParasiteView: parasites.view,
    _applyVersusParasiteSwarmAttack: parasites.applySwarm,
    updateVersusParasites: parasites.update,
    _retargetVersusParasitesHost: parasites.session.retargetHost,
    _destroyVersusParasitesForHostObject: parasites.session.destroyForHostObject,
    _releaseAllVersusParasites: parasites.session.releaseAll,
    // The session and the pending registry are separate stores, so both are cleared here: the
    // first for the parasites in play, the second for the swarms still waiting there.
    _clearVersusParasiteState() {
      parasites.session.clear();
      pending.clearParasites();
    },

    // The effect is looked up at each call, which lets this member exist before the attack runtime
    // does. The options go through unchanged, so one left out gets the effect's own default.
    _clearVersusWallAttackState: (options) => attacks()._versusWallRiseEffect.clear(options),
    _clearVersusShrinkZoneAttackState: (options) => attacks()._versusZoneColumnEffect.clear(options),
    _clearVersusMessAttackState: (options) => attacks()._versusMessBoardEffect.clear(options),

    _resetVersusFallSpeedAttackForLevel: state.resetFallSpeed,
    // The control input is reset only when `resetReverse` answers true. Otherwise a new level
    // leaves the player's input as it is.
    _resetVersusReverseControlsForLevel() {
      if (state.resetReverse()) api._resetVersusHorizontalControlInput();
    },
    _resetVersusTimeSpeedAttackForLevel: state.resetTimeSpeed,
    // The next-piece display is redrawn only when `resetHideNext` answers true, which spares a
    // redraw at levels where nothing has to be uncovered.
    _resetVersusHideNextForLevel() {
      if (state.resetHideNext()) api.refreshNextDisplay();
    },
    // Raising the number is what voids an attack still being shown: if it noted generation 4 and
    // the level makes it 5, the two no longer match. The number goes up before the clearing, so
    // whatever runs during `clear` already sees the new one.
    _resetVersusShrinkZoneAttackForLevel() {
      state.shrinkZoneLevelGeneration += 1;
      attacks()._versusZoneColumnEffect.clear();
    },
    // Works like the shrink zone's reset but with a counter of its own, so voiding one kind leaves
    // the other's showings valid.
    _resetVersusMessAttackForLevel() {
      state.messLevelGeneration += 1;
      attacks()._versusMessBoardEffect.clear();
    },
  };
}
