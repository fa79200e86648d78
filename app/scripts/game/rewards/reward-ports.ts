import type { CardSystemAssembly } from '../../app/assemblies/rewards/card-system-assembly';
import type { RewardSystemAssembly, RewardSystemAssemblyPorts } from '../../app/ports/reward-system';
import type { VersusCardAttackParts } from '../../versus/card-attack-types';
import type { CascadeState } from '../board/types';
import type { ActiveEffectsRuntimePorts } from '../cards/active-effects-runtime';
import type { CardEffectsComposition, CardEffectsParts } from '../cards/card-effects-types';
import type { CardPresentation } from '../cards/card-presentation';
import type { CardSessionComposition } from '../cards/card-session-types';
import type { CardDefinition, OfferedCard } from '../cards/types';
import type { PointingRoster } from '../coop/dialogs/card-pointers';
import type { ShowScoreLoss } from '../effects/score-loss-flight';
import type { CardChoiceDialog } from './card-choice/card-choice-types';
import type { CardReroll } from './card-choice/card-reroll';
import type { ExperienceProgress, ExperienceRewardLifecycle } from './experience/experience-reward-types';
import type { HudAwardsSession } from './hud/hud-awards';
import type { JackpotComposition } from './jackpot/jackpot-composition';
import type { VersusXPSkipCountdown } from './versus/versus-waiting-skip';

/** What the rewards need of games between players, and of the account. */
export interface RewardSystemParts
  extends VersusCardAttackParts,
    Pick<CardEffectsParts, 'queuedAuthWrites'>,
    Pick<ActiveEffectsRuntimePorts, 'collectOpponentActiveEffects'> {
  /** Shows under the cards of a shared choice which one each player points at. */
  renderCoopCardPointers(
    document: Document,
    challenge: PointingRoster | null,
    owner: number,
    indexes: readonly number[],
    language: string,
  ): void;
}

/** What the parts of the reward system have from each other, and nobody else from them. */
interface RewardInternals {
  showXPGain: HudAwardsSession['showXPGain'];
  _scoreFlightEventFontSize: HudAwardsSession['scoreEventFontSize'];
  _showHudValueFlight: HudAwardsSession['showFlight'];
  showScoreLoss: ShowScoreLoss;

  _activeRerollCount(): number;
  /** What the active cards make of an amount of experience. */
  _xpBoostedAmount(points: number): number;
  _drainXPQueue: ExperienceProgress['drain'];
  _recoverXPRewardFlow: ExperienceRewardLifecycle['recover'];
  _resetXPDialogDom: ExperienceRewardLifecycle['resetDialogDom'];
  _finishXPDialogAndContinue: ExperienceRewardLifecycle['finishDialogAndContinue'];
  _startVersusXPSkipCountdown: VersusXPSkipCountdown['start'];
  _cancelVersusXPSkipCountdown: VersusXPSkipCountdown['cancel'];

  /** By the shared jackpots that this player has asked for, the cascade that won them. */
  _coopJackpotContexts: Map<string, { cascade: CascadeState }>;
  _jackpotPolicy: JackpotComposition['_jackpotPolicy'];
  _jackpotMotion: JackpotComposition['_jackpotMotion'];

  _experienceDialogController: CardChoiceDialog;
  _cardReroll: CardReroll;
  _takeForcedLegendaryOffer: CardReroll['takeForcedLegendaryOffer'];
  _rerollExperienceCardsInstantForAdmin: CardReroll['rerollInstantForAdmin'];
  /** Opens the choice; in co-op, for both players. */
  _showXPDialog(preparedRoll?: OfferedCard[] | null): boolean;
  _updateExperienceInfo(card: CardDefinition | null | undefined): void;
  _renderExperienceCards(hand: OfferedCard[]): void;
  /** The pictures on the cards. */
  _experienceCardAssets(cards: readonly CardDefinition[]): string[];
  /** Settles when every picture has been tried. */
  _warmExperienceCardAssets(cards: readonly CardDefinition[]): Promise<unknown>;

  _cardDescriptionMarkup: CardPresentation['cardDescriptionMarkup'];
  _activeCardDurationLabel: CardPresentation['activeCardDurationLabel'];
  _activeCardDurationBadge: CardPresentation['activeCardDurationBadge'];
}

/** What administrators do to the hand on the table. */
export type CardRewardRuntimeShell = Pick<
  RewardInternals,
  '_takeForcedLegendaryOffer' | '_rerollExperienceCardsInstantForAdmin'
>;

/** Everything within reach in the reward system: what it is given, and what it builds. */
export interface RewardPorts
  extends RewardSystemAssemblyPorts,
    RewardSystemAssembly,
    CardSystemAssembly,
    CardSessionComposition,
    CardEffectsComposition,
    RewardInternals {}
