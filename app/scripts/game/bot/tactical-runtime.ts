/*
 * Builds the parts of the bot's tactics in the order in which they depend on each other. The
 * situation comes first because the valuation takes its methods, and the decisions use both; the
 * forecast stands alone.
 */
import {
  type BotForecastPorts,
  type BotForecastSession,
  createAdminBotForecastSession,
} from '../piece/spawn/next-piece-forecast';
import {
  type BotDecisionDeps,
  type BotDecisionSession,
  createAdminBotDecisionSession,
} from './decision-session';
import { type BotSituation, type BotSituationDeps, createAdminBotSituation } from './situation';
import { type BotValuationDeps, createAdminBotValuation } from './valuation';

export interface TacticalRuntimeDeps {
  situation: BotSituationDeps;
  /**
   * The methods of BotSituation are left out because they are filled in from the one situation
   * built here.
   */
  valuation: Omit<BotValuationDeps, keyof BotSituation>;
  decisions: Omit<BotDecisionDeps, keyof BotSituation | 'upgradeValue' | 'inventoryValue'>;
  forecast: BotForecastPorts;
}

export interface TacticalRuntime {
  situation: BotSituation;
  decisions: BotDecisionSession;
  forecast: BotForecastSession;
}

/** What the bot knows of the match, and everything it decides besides the falling piece. */
export function createAdminBotTacticalRuntime(deps: TacticalRuntimeDeps): TacticalRuntime {
  // Its methods are closures that do not use "this", so they can be spread into other objects.
  const situation = createAdminBotSituation(deps.situation);
  const valuation = createAdminBotValuation({ ...deps.valuation, ...situation });
  const decisions = createAdminBotDecisionSession({
    ...deps.decisions,
    ...situation,
    // The rival is read anew for each card valued, so a reveal or a changed board counts at once.
    upgradeValue: (card) => valuation.upgradeValue(card, situation.readOpponent()),
    inventoryValue: valuation.inventoryValue,
  });
  return { situation, decisions, forecast: createAdminBotForecastSession(deps.forecast) };
}
