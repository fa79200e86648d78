import { findCard } from './card-catalog';
import { type CardDurationRules, DEATHMATCH_TURNS_PER_LEVEL } from './card-durations';
import { isRevealCard } from './card-families';
import type { ActiveCard, CardDefinition } from './types';

/** What a reset of all cards puts back besides the cards themselves, in the order of the calls. */
export interface CardResetPorts {
  clearCardVisualEffects(): void;
  resetEffects(): void;
  refreshBrickRewardOverlays(): void;
  restoreSpecialTextures(): void;
  clearOffers(): void;
  releaseDecodedImages(): void;
  clearPendingSecretHint(): void;
  clearLookahead(): void;
  cancelIntroTimeBonus(): void;
  releaseXPFlow(): void;
  cancelVersusXPSkip(): void;
  resetXPDialog(): void;
  clearWaitingForXPReward(): void;
}

export interface CardEffectLifecyclePorts extends CardResetPorts {
  definitions(): readonly CardDefinition[];
  /** Asked at every use: an interrupted game swaps the list for another. */
  activeCards(): ActiveCard[];
  durations: Pick<CardDurationRules, 'equivalentTurns' | 'isTimedMode' | 'isTurnModeInstant'>;
  /** A deathmatch or the boss encounter. */
  isDeathmatch(): boolean;
  isSurvival(): boolean;
  syncLookahead(): void;
  updateItems(): void;
  /** Redraws the pause menu's cards while it is open. */
  renderPauseUpgrades(): void;
  /** Counts a turn off rivals' attacks; true when one changed. */
  tickVersusAttackTurns(): boolean;
}

/** What a clock does to a card. Dropped cards have nothing to undo. */
type Verdict = 'same' | 'counted' | 'over' | 'dropped';

/** The life of active cards: they wait, take effect, count down and leave. */
export interface CardEffectLifecycle {
  tickLevels(): void;
  /** At every landing. True when something changed. */
  tickTurns(): boolean;
  /** In every frame of play. True when a card ran out. */
  tickSeconds(deltaSeconds: number): boolean;
  /** Cards that were chosen between levels take effect. */
  activatePending(): void;
  /** Cards that pay at level starts pay. */
  applyLevelStart(): void;
  /** Takes back what an administrator granted. */
  clearAdminGranted(): void;
  resetAll(): void;
}

export function createCardEffectLifecycle(ports: CardEffectLifecyclePorts): CardEffectLifecycle {
  const { durations } = ports;
  const definitionOf = ({ id }: ActiveCard) => findCard(ports.definitions(), id);

  /**
   * Judges every active card, the latest first, and takes off those that are over. A card leaves the list
   * before it is undone: if that fails, nothing stays behind that would never end.
   */
  function walk(judge: (entry: ActiveCard) => Verdict): { changed: boolean; revealed: boolean } {
    const entries = ports.activeCards();
    let changed = false;
    let revealed = false;
    for (let index = entries.length - 1; index >= 0; index--) {
      const entry = entries[index]!;
      const verdict = judge(entry);
      if (verdict === 'same') continue;
      changed = true;
      if (verdict === 'counted') continue;
      entries.splice(index, 1);
      if (verdict === 'dropped') continue;
      revealed ||= isRevealCard(entry.id);
      if (!entry.pendingActivation) definitionOf(entry)?.removeEffect?.();
    }
    return { changed, revealed };
  }

  function refresh(revealed: boolean): void {
    ports.syncLookahead();
    if (revealed) ports.updateItems();
    ports.renderPauseUpgrades();
  }

  function countTurn(entry: ActiveCard): Verdict {
    const card = definitionOf(entry);
    if (entry.pendingActivation || !card) return 'same';
    if (durations.isTurnModeInstant(card)) return 'dropped';
    if (Number.isFinite(entry.secondsRemaining) || entry.levelsRemaining === 0) return 'same';
    if (durations.equivalentTurns(card) === 0) return 'same';
    entry.levelsRemaining--;
    if (entry.levelsRemaining <= 0) return 'over';
    if (entry.levelsRemaining % DEATHMATCH_TURNS_PER_LEVEL === 0) {
      card.levelStartEffect?.({ immediate: true, deathmatchTurn: ports.isDeathmatch(), survivalTurn: false });
    }
    return 'counted';
  }

  return Object.freeze({
    tickLevels() {
      if (durations.isTimedMode()) return;
      const { revealed } = walk((entry) => {
        if (entry.levelsRemaining === 0 || entry.pendingActivation) return 'same';
        entry.levelsRemaining--;
        return entry.levelsRemaining <= 0 ? 'over' : 'counted';
      });
      refresh(revealed);
    },
    tickTurns() {
      if (!ports.isDeathmatch() && !ports.isSurvival()) return false;
      const attacksChanged = ports.tickVersusAttackTurns();
      // Survival's cards last levels.
      if (ports.isSurvival()) return attacksChanged;
      const { changed, revealed } = walk(countTurn);
      if (!changed && !attacksChanged) return false;
      refresh(revealed);
      return true;
    },
    tickSeconds(deltaSeconds: number) {
      if (!(deltaSeconds > 0) || !Number.isFinite(deltaSeconds) || !durations.isTimedMode()) return false;
      const { changed, revealed } = walk((entry) => {
        if (entry.pendingActivation || !Number.isFinite(entry.secondsRemaining)) return 'same';
        entry.secondsRemaining = Math.max(0, entry.secondsRemaining! - deltaSeconds);
        return entry.secondsRemaining === 0 ? 'over' : 'same';
      });
      if (changed) refresh(revealed);
      return changed;
    },
    activatePending() {
      let revealed = false;
      for (const entry of ports.activeCards()) {
        if (!entry.pendingActivation) continue;
        delete entry.pendingActivation;
        revealed ||= isRevealCard(entry.id);
        const card = definitionOf(entry);
        // Cards that pay at level starts are paid by the pass that follows.
        if (!card?.levelStartEffect) card?.effect?.();
      }
      ports.syncLookahead();
      if (revealed) ports.updateItems();
    },
    applyLevelStart() {
      for (const entry of ports.activeCards()) {
        if (!entry.pendingActivation) definitionOf(entry)?.levelStartEffect?.({ intro: true });
      }
    },
    clearAdminGranted() {
      walk((entry) => (entry.adminGranted ? 'over' : 'same'));
      refresh(true);
    },
    resetAll() {
      ports.clearCardVisualEffects();
      for (const entry of ports.activeCards()) {
        if (!entry.pendingActivation) definitionOf(entry)?.removeEffect?.();
      }
      ports.resetEffects();
      ports.refreshBrickRewardOverlays();
      ports.restoreSpecialTextures();
      ports.clearOffers();
      ports.releaseDecodedImages();
      ports.clearPendingSecretHint();
      ports.clearLookahead();
      ports.cancelIntroTimeBonus();
      ports.releaseXPFlow();
      ports.cancelVersusXPSkip();
      ports.resetXPDialog();
      ports.clearWaitingForXPReward();
    },
  });
}
