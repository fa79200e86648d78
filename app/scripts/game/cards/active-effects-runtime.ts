import type { NormalizedIntel } from '../../versus/stream/intel-types';
import type { LiveRankRecord } from '../../versus/stream/live-rank-session';
import {
  type ActiveEffect,
  type ActiveEffectSources,
  collectActiveEffects,
  type StatusEffect,
} from './active-effects';
import { type ActiveEffectsView, createActiveEffectsView } from './active-effects-view';
import type { ActiveCard, CardDefinition } from './types';

/** What is known of the rival whose board is shown, and since when. */
export interface OpponentEffectsRequest
  extends Pick<ActiveEffectSources, 'cardDefs' | 'cardText' | 'durationLabel' | 'translate'> {
  selectedId: string;
  intel: NormalizedIntel | null;
  intelPlayerId: string | null | undefined;
  receivedAt: number;
  /** What the rival's ranking row says, when there is one. */
  rank: LiveRankRecord | undefined;
  now: number;
}

export interface ActiveEffectsRuntimePorts
  extends Pick<ActiveEffectSources, 'cardText' | 'durationLabel' | 'translate'> {
  document: Document;
  /** Running, and not paused. */
  isPlaying(): boolean;
  isVersus(): boolean;
  /** A match, a survival run or the boss encounter: others' attacks may act on the player. */
  isTimedMode(): boolean;
  playExpiryTick(): void;
  activeCards(): readonly ActiveCard[];
  /** The attacks that act on the player now. */
  statusEffects(): readonly { id: string; remaining?: number; seconds?: number }[];
  cardDefs(): readonly CardDefinition[];
  iceBootActive(): boolean;
  hookShieldActive(): boolean;
  /** The empty text when none is selected. */
  selectedOpponentId(): string;
  opponentIntel(): NormalizedIntel | null;
  opponentIntelPlayerId(): string | null | undefined;
  opponentIntelReceivedAt(): number;
  opponentRank(id: string): LiveRankRecord | undefined;
  collectOpponentActiveEffects(request: OpponentEffectsRequest): readonly ActiveEffect[];
  /** Milliseconds. */
  now(): number;
}

/** What is at work on the player, under the board, and on the rival, in the rival's small board. */
export interface ActiveEffectsRuntime {
  own: ActiveEffectsView;
  opponent: ActiveEffectsView;
  update(): void;
}

const NONE: readonly never[] = [];

export function createActiveEffectsRuntimeDomain(ports: ActiveEffectsRuntimePorts): ActiveEffectsRuntime {
  const { document, now, cardText, durationLabel, translate } = ports;
  const texts = { cardText, durationLabel, translate };

  const statusEffects = (): readonly StatusEffect[] =>
    ports.isTimedMode()
      ? ports.statusEffects().map(({ id, seconds }) => ({ id, secondsRemaining: seconds ?? null }))
      : NONE;

  const own = createActiveEffectsView({
    document,
    now,
    playTick() {
      if (ports.isPlaying()) ports.playExpiryTick();
    },
    effects: () =>
      collectActiveEffects({
        ...texts,
        activeCards: ports.activeCards(),
        cardDefs: ports.cardDefs(),
        iceBootActive: ports.iceBootActive(),
        hookShieldActive: ports.hookShieldActive(),
        statusEffects: statusEffects(),
      }),
  });

  function opponentEffects(): readonly ActiveEffect[] {
    const selectedId = ports.isVersus() ? ports.selectedOpponentId() : '';
    if (!selectedId) return NONE;
    return ports.collectOpponentActiveEffects({
      ...texts,
      cardDefs: ports.cardDefs(),
      selectedId,
      intel: ports.opponentIntel(),
      intelPlayerId: ports.opponentIntelPlayerId(),
      receivedAt: ports.opponentIntelReceivedAt(),
      rank: ports.opponentRank(selectedId),
      now: now(),
    });
  }

  const opponent = createActiveEffectsView({
    document,
    now,
    effects: opponentEffects,
    containerId: 'versus-opponent-active-effects',
    frameSelector: '#versus-opponent .versus-opponent-frame',
    minSize: 16,
    maxSize: 30,
    gap: 4,
    contextKey: ports.selectedOpponentId,
    pulseOnExpiry: false,
    animateEntry: true,
  });

  return {
    own,
    opponent,
    update() {
      own.update();
      opponent.update();
    },
  };
}
