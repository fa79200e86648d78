/*
 * Turns the jackpot targets that a cascade has gathered into one request for a dialog shared by
 * both players. The function it returns first pays out the chains that belong to the partner as
 * plain points. It then empties the first chain that still has targets, draws a config for each of
 * them and sends both along with a snapshot of the card effects. The cascade stays in `contexts`
 * under the id of the request until the dialog lets the game go on.
 */
import type { RandomSource } from '../../rules/seeded-random';
import { chainsOf } from '../board/matching/joined-chains';
import type { BlockType, CascadeState, JackpotTarget } from '../board/types';
import { cardFamilyId } from '../cards/card-families';
import type { CardStateFields } from '../cards/types';
import type { JackpotRuntimePolicy } from './jackpot/jackpot-runtime-policy';
import type { JackpotEffects } from './jackpot/jackpot-types';
import { createJackpotSharedConfig } from './jackpot/shared-jackpot';

/** Cards that help at the machine. The partner sees them, too. */
const JACKPOT_FAMILIES: ReadonlySet<string> = new Set(['jackpot_brake', 'jackpot_time', 'luck']);

export interface SharedJackpotStartDeps {
  policy: Pick<
    JackpotRuntimePolicy,
    | 'symbolPool'
    | 'reelSpeed'
    | 'reelTimeLimitMs'
    | 'reelTimeSegmentCount'
    | 'brakeStacks'
    | 'timeStacks'
    | 'luckAssistPercent'
  >;
  cardState: Pick<CardStateFields, 'activeCards' | 'luckCount'>;
  playerIndex(): number;
  level(): number;
  randomId(): string;
  random?: RandomSource;
  /** By the jackpots that are asked for, the cascade that won them. */
  contexts: Map<string, { cascade: CascadeState }>;
  addCascadeWaveScore(cascade: CascadeState, points: number): void;
  /** False when there can be no shared dialog. */
  request(type: 'jackpot', payload: unknown, goOn: () => void, id: string): boolean;
  completeFinishedMissions(source: string): unknown;
}

/**
 * Starts the jackpots of a cascade for both players. True when they have taken it over: `continuation` then follows
 * them.
 */
export type StartSharedJackpot = (cascade: CascadeState, continuation?: (() => void) | null) => boolean;

/**
 * A bare block type carries no link score, so it gets 0. An object is copied, so that the queue
 * doesn't share it with the cascade.
 */
const asTarget = (target: JackpotTarget | BlockType): JackpotTarget =>
  typeof target === 'number' ? { targetType: target, heldLinkScore: 0 } : { ...target };

export function createSharedJackpotStart(deps: SharedJackpotStartDeps): StartSharedJackpot {
  const { policy, cardState, contexts, random = Math.random } = deps;

  // An owner that is missing or no integer counts as this player, unless the chain is marked as
  // remote.
  function isPartners({ _coopRemoteOrigin, _coopTriggerOwnerIndex: owner }: CascadeState): boolean {
    return Boolean(_coopRemoteOrigin) || (Number.isInteger(owner) && owner !== deps.playerIndex());
  }

  const effects = (): JackpotEffects => ({
    brakeStacks: policy.brakeStacks(),
    timeStacks: policy.timeStacks(),
    luckAssistPercent: policy.luckAssistPercent(),
    luckCount: cardState.luckCount,
    activeCards: cardState.activeCards
      .filter((entry) => JACKPOT_FAMILIES.has(cardFamilyId(entry)))
      .map((entry) => ({ ...entry })),
  });

  /** The partner's game asks for the machine. Here the links count as any others. */
  function creditPartner(chain: CascadeState): void {
    // `splice(0)` empties the chain while reading it, so its targets are paid once and can't be
    // queued below.
    for (const target of chain.jackpotTargets.splice(0)) {
      deps.addCascadeWaveScore(chain, asTarget(target).heldLinkScore || 0);
    }
  }

  return (joined, continuation) => {
    // This has to come before the search: only because the partner's chains are empty by then can
    // `find` pass over them.
    for (const chain of chainsOf(joined)) if (isPartners(chain)) creditPartner(chain);
    // One call takes the targets of one chain; those of a later chain stay where they are.
    const cascade = chainsOf(joined).find(({ jackpotTargets }) => jackpotTargets.length > 0);
    if (!cascade) return false;
    const queue = cascade.jackpotTargets.splice(0).map(asTarget);
    const id = `jackpot:${deps.level()}:${cascade._coopResolutionId || deps.randomId()}`;
    contexts.set(id, { cascade });
    // Configs and queue share their order: `configs[i]` belongs to `queue[i]`.
    const configs = queue.map(({ targetType }) => createJackpotSharedConfig(policy, targetType, random));
    const payload = { queue, configs, effects: effects() };
    // The context is gone before the continuation runs, and missions are completed only after it.
    const goOn = (): void => {
      contexts.delete(id);
      continuation?.();
      deps.completeFinishedMissions('coop-jackpot');
    };
    return deps.request('jackpot', payload, goOn, id);
  };
}
