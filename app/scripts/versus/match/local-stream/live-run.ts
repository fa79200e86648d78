/*
 * Describes the parts of the running game that local capture may read, as a type without code of
 * its own. Most members are narrowed to the few fields needed, and some types come from the effect
 * and rank modules so that values fit there unchanged. Plain numbers such as rows are copied when
 * read, so they must be read from this record again each time.
 */
import type { BoardDimensions, BoardLevelState, GameBoard } from '../../../game/board/types';
import type { CardRuntimeState } from '../../../game/cards/card-runtime-state';
import type { GameplayTiming, RunMode, RunProgress } from '../../../game/engine/types';
import type { LevelCompletionState, MissionState } from '../../../game/outcome/types';
import type { ExperienceState } from '../../../game/rewards/experience/experience-state';
import type { JackpotRuntimeState } from '../../../game/rewards/jackpot-runtime-state';
import type { InventoryState } from '../../../inventory/types';
import type { InboundInvader } from '../../stream/capture/board-snapshot';
import type { RankContext } from '../../stream/live-rank-session';
import type { AttackEffectSources } from './attack-effects';

/** The records of the running game: the live objects, never copies. */
export interface LiveRun
  extends Pick<AttackEffectSources, 'hallucinations' | 'pieceRain' | 'invasionVariants'> {
  mode: Pick<RunMode, 'versus' | 'running' | 'paused'>;
  challenge: RankContext['challenge'];
  /** In radians. */
  boardRotation: number;
  /**
   * Null when there is no such element, so readers must allow for that.
   */
  startScreen: Pick<Element, 'classList'> | null;
  completion: Pick<
    LevelCompletionState,
    'pendingAdvance' | 'transitionStarted' | 'pendingCascade' | 'waitingForSpace'
  >;
  jackpot: Pick<JackpotRuntimeState, 'round' | 'sequence'>;
  xp: Pick<ExperienceState, 'value' | 'threshold' | 'dialogOpen' | 'dialogClosing'>;
  board: Pick<GameBoard, 'grid' | 'current'>;
  /**
   * A property here, while the bomb's earthquake below gives its state through a call.
   */
  earthquake: { readonly state: unknown };
  bombEarthquake: { state(): unknown };
  boardLevel: Pick<BoardLevelState, 'iceAsyncResolution' | 'iceBootActive' | 'hookShieldActive'>;
  invasion: {
    /**
     * There are two levels of absence: no inbound invasion, or one without an active piece.
     */
    readonly inbound: { activePiece?: InboundInvader | null } | null;
    readonly outbound: unknown;
  };
  dimensions: Pick<BoardDimensions, 'cols'>;
  /**
   * Stands apart from dimensions, which gives only the columns.
   */
  rows: number;
  progress: Pick<RunProgress, 'activeLevelConfig' | 'level' | 'score'>;
  /** The level that a level shift has taken the player from, else the run's. */
  routeLevel(): number;
  /**
   * In milliseconds, unlike the effect times, which are in seconds.
   */
  timing: Pick<GameplayTiming, 'timeLeftMs'>;
  cards: Pick<CardRuntimeState, 'activeCards' | 'centinelCount'>;
  attack: AttackEffectSources['state'];
  /**
   * The effect sources want the bare list, so entries has to be taken out first.
   */
  parasites: { readonly entries: AttackEffectSources['parasites'] };
  inventory: Pick<InventoryState, 'visible' | 'queued'>;
  missions: Pick<MissionState, 'currentMissions'>;
  /**
   * A function, so the answer belongs to the moment of the call.
   */
  deathmatch(): boolean;
  deathmatchRun: { readonly health: number };
  versusRules: { readonly deathmatchMaxHealth: number };
}
