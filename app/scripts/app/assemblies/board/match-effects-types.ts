import type { AnvilBoardActions } from '../../../game/blocks/anvil/board-actions';
import type { addAnvilFallStrength, anvilCellResistance, cellKey } from '../../../game/blocks/anvil/cell';
import type { AnvilChainSession } from '../../../game/blocks/anvil/chains';
import type { CurrentAnvilImpact } from '../../../game/blocks/anvil/current-impact';
import type { AnvilImpactView } from '../../../game/blocks/anvil/impact-view';
import type { BlastCells } from '../../../game/blocks/bomb/blast';
import type { HiddenRewardReveal } from '../../../game/blocks/hidden-reward/reveal';
import type { AnvilSkullContact } from '../../../game/blocks/skull/anvil-contact';
import type { JackpotRewardNotice } from '../../../game/blocks/treasure-reward-session';
import type { MatchDetector } from '../../../game/board/matching/match-detector';
import type { BoardMatchRules } from '../../../game/board/matching/match-rules';
import type { BlockType, GridPosition, ScenePoint } from '../../../game/board/types';
import type { FloatingNotice } from '../../../game/effects/floating-notice-element';
import type { FloatingNoticeView, ItemPickupOptions } from '../../../game/effects/floating-notice-view';
import type { MatchEffectsView } from '../../../game/effects/match-effects-view';
import type { OrientationMismatchView } from '../../../game/effects/orientation-mismatch-view';
import type { PieceMovementComposition } from '../../../game/piece/steering/piece-movement-types';
import type { StageProjection } from '../../../game/render/stage-projection';
import type { InventoryItem } from '../../../inventory/types';
import type { GameplayActionPorts } from '../engine/gameplay-action-assembly-parts';

/** The engine's ports, and the falling piece. */
export type MatchEffectsPorts = GameplayActionPorts & PieceMovementComposition;

/** What anvils do, on the board and as the falling piece. */
export interface AnvilMechanisms {
  _anvilChains: AnvilChainSession;
  activateAnvilBelow: AnvilChainSession['activateAnvilBelow'];
  updateAnvilSequences: AnvilChainSession['updateAnvilSequences'];
  resolveBoardAnvilImpactsIfSettled: AnvilChainSession['resolveBoardAnvilImpactsIfSettled'];
  addCurrentAnvilFallStrength: CurrentAnvilImpact['addFallStrength'];
  resolveCurrentAnvilImpact: CurrentAnvilImpact['resolve'];
  shouldAnimateAnvilResistanceImpact: CurrentAnvilImpact['shouldAnimate'];
  placeCurrentAnvilOnBoard: CurrentAnvilImpact['placeOnBoard'];
  createAnvilResistanceImpactFx: AnvilImpactView['create'];
  updateAnvilResistanceImpactFx: AnvilImpactView['update'];
  detonateBombCellByAnvil: AnvilBoardActions['detonateBombCellByAnvil'];
  triggerAnvilSkullGameOver: AnvilSkullContact;
  anvilCellResistance: typeof anvilCellResistance;
  addAnvilFallStrength: typeof addAnvilFallStrength;
  cellKey: typeof cellKey;
}

/** What the player is told over the stage. */
export interface StageNotices {
  stagePointFromWorld: StageProjection['pointFromWorld'];
  _bombBlastFxActive: MatchEffectsView['bombs'];
  _showBombTripleFx: MatchEffectsView['showBomb'];
  _showSecretMatchTrace: MatchEffectsView['showSecret'];

  /** Waits its turn, unless the details give it priority. A detail goes before the argument of its name. */
  showFloatingText(
    text: string,
    x: number,
    y: number,
    kind?: string,
    delayMs?: number,
    lifetimeMs?: number,
    details?: Partial<FloatingNotice> | null,
  ): void;
  _floatingTextQueue: FloatingNoticeView['queue'];
  _drainFloatingTextQueue: FloatingNoticeView['drain'];
  _layoutFloatingTextEntry: FloatingNoticeView['layoutEntry'];
  /** Places every notice and effect over the stage anew. */
  _layoutFloatingTexts(): void;
  /** Takes everything off the stage, what still waits included. */
  _clearFloatingTexts(): void;

  _showSecretMatchNotice: FloatingNoticeView['showSecretMatch'];
  _showSecretFoundNotice(): void;
  _showItemPickup(
    item: InventoryItem,
    source?: Parameters<FloatingNoticeView['showItemPickup']>[1],
    options?: ItemPickupOptions,
  ): void;
  _showTreasurePickup(type: BlockType, source?: ScenePoint | null): void;
  /** Keeps a notice until the jackpot's reels are gone. False when none spin. */
  _queueJackpotRewardNotice(kind: JackpotRewardNotice<InventoryItem>['kind'], value: unknown): boolean;
  _flushJackpotRewardNotices(notices?: readonly JackpotRewardNotice<InventoryItem>[]): void;
}

/** Which cells match, and what the player is shown of it. */
export interface MatchEffectsComposition
  extends AnvilMechanisms,
    StageNotices,
    Pick<BoardMatchRules, 'groupCenter' | 'isBombType' | 'isMatchableCell'>,
    Pick<
      MatchDetector,
      'anchoredMatchGroup' | 'findMatchGroups' | 'findMatchGroupsForAnchors' | 'findSecretMatchesForAnchors'
    > {
  _boardMatchRules: BoardMatchRules;
  revealBrickHiddenReward: HiddenRewardReveal['reveal'];
  /** What the bombs of a group reach at the moment. */
  bombBlastCellsForGroup(group: readonly GridPosition[]): BlastCells;
  _orientationMismatchView: OrientationMismatchView;
  updateOrientationMismatchShakes: OrientationMismatchView['update'];
  /** Shows why a link was refused: a neighbour of the same symbol stands turned. */
  triggerOrientationMismatchFeedback(row: number, col: number): boolean;
}
