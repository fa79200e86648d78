/*
 * Puts a live rank session to work for the running match, so that callers needn't gather its
 * context themselves. The session owns the ranks; this layer adds the challenge, the mode and the
 * time to what goes in, and completes the local record with effects from the intel capture on its
 * way out. A change that the session reports comes back through `onRankChanged`, which refreshes
 * the displays.
 */
import type { IntelPayload, RankRecord } from './intel-types';
import {
  createVersusLiveRankSession,
  type RankContext,
  type RankPacket,
  type RankState,
  type ToldRank,
  type VersusLiveRankSession,
  type VersusLiveRankSessionDeps,
} from './live-rank-session';

export interface VersusRankRuntimeDeps extends Omit<VersusLiveRankSessionDeps, 'onRankChanged'> {
  updateRankDisplay(): void;
  selectedOpponentId(): string | null | undefined;
  renderOpponentStats(): void;
  rankState(): RankState;
  captureIntel(): IntelPayload | null;
  challenge(): RankContext['challenge'];
  isVersus(): boolean;
  ownPlayerId(): string | undefined;
  now(): number;
}

/** Joins the live ranks with the running match and with the displays that show them. */
export interface VersusRankRuntimeDomain extends Pick<VersusLiveRankSession, 'ranks' | 'clear'> {
  readonly session: VersusLiveRankSession;
  /** The local player's record. */
  capture(): RankRecord;
  store(uid: string, values: ToldRank): boolean;
  /** Takes a rival's `rank.update`. */
  receive(packet: RankPacket): boolean;
}

export function createVersusRankRuntimeDomain(deps: VersusRankRuntimeDeps): VersusRankRuntimeDomain {
  const session = createVersusLiveRankSession({
    missionProgress: (missions, kinds) => deps.missionProgress(missions, kinds),
    rankMissionProgress: (missions, kinds) => deps.rankMissionProgress(missions, kinds),
    normalizeEffects: (effects) => deps.normalizeEffects(effects),
    // The rank display follows every reported change, but the opponent's stats are drawn again
    // only when the changed player is the selected one.
    onRankChanged(uid) {
      deps.updateRankDisplay();
      if (uid === deps.selectedOpponentId()) deps.renderOpponentStats();
    },
  });
  // Built anew for each call, so the session gets the challenge and the time of that moment, not
  // those at creation.
  const context = (): RankContext => ({
    challenge: deps.challenge(),
    versus: deps.isVersus(),
    now: deps.now(),
  });

  return {
    session,
    ranks: session.ranks,
    capture() {
      const intel = deps.captureIntel();
      // Without intel the record has no effects and both flags are false, not undefined. These
      // fields come after the spread, so they win over any of the same name from the session.
      return {
        ...session.capture(deps.rankState()),
        effects: intel?.effects ?? [],
        iceBootActive: intel?.iceBootActive === true,
        hookShieldActive: intel?.hookShieldActive === true,
      };
    },
    store: (uid, values) => session.store(uid, values, context()),
    receive: (packet) => session.receive(packet, { ...context(), ownId: deps.ownPlayerId() }),
    clear: session.clear,
  };
}
