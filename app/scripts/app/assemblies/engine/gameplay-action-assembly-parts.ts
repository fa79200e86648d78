import type { CoopPieceRules } from '../../../game/piece/coop-piece-rules';
import type { PieceInteractionParts } from '../../../game/piece/fall/piece-interaction-types';
import type { GameplayEngineAssembly, GameplayEngineAssemblyPorts } from '../../ports/gameplay-engine';
import type { LevelIntroComposition } from '../flow/level-intro-composition';

/** What the action half of the engine takes: the engine's own ports, and what the launch half made. */
export type GameplayActionPorts = GameplayEngineAssemblyPorts &
  Pick<
    GameplayEngineAssembly,
    | '_adminBotConsumeForecastChoice'
    | '_adminBotEnsureForecastChoices'
    | '_cancelLevelIntro'
    | '_controlsIntro'
    | '_infernoVictoryView'
  > &
  Pick<LevelIntroComposition, 'showLevelIntro'>;

/** What the action half takes from other rooms. */
export interface GameplayActionParts extends PieceInteractionParts, CoopPieceRules {}
