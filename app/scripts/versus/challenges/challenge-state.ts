/** Everything that the challenges hold for one account. Another account starts from a new record. */
import type { Challenge } from '../../rules/wire/challenge';
import {
  awaitsReply,
  newestFirst,
  START_STAGES,
  type StartStage,
  startStageOf,
  waitsInRoom,
} from './challenge-rules';
import type { ChallengeTranslate } from './challenge-text';
import type { ChallengeBridge, ChallengeEnvironment } from './challenge-types';
import type { ChallengeCollaborators } from './collaborators';
import type { RuleVisuals } from './rule-summary';

export interface AccountState {
  readonly playerId: string | null;
  /** Tells the server this page from the player's earlier ones. */
  readonly sessionId: string | null;
  /** Fires when the account ends. What was begun for it looks here after every wait, and stops. */
  readonly signal: AbortSignal;
  sessionReset: boolean;
  pendingReset: Promise<boolean> | null;
  /** Rises when a mutation begins and when it ends: an inbox that was fetched across it may be stale. */
  mutations: number;
  fetching: boolean;
  fetchAgain: boolean;
  /** On the page's clock, which never goes back. */
  refreshedAt: number;
  /** From the page's clock to the server's; null until the server has told the time. */
  clockOffset: number | null;
  readonly records: Map<string, Challenge>;
  hostedId: string | null;
  /** Challenges of the player's earlier pages. */
  readonly ignored: Set<string>;
  /** Invitations that were announced. */
  readonly seen: Set<string>;
  /** The revision at which the player put a challenge away. */
  readonly dismissed: Map<string, number>;
  readonly launching: Set<string>;
  readonly launched: Set<string>;
  readonly ruleVisuals: RuleVisuals;
  /** The lanes in use, with the action that holds each. A lane carries one request at a time. */
  readonly lanes: Map<string, string>;
  /** The last invitation that may have reached the server without an answer. */
  sendAttempt: { key: string; id: string } | null;
  error: string;
  connectionError: string;
}

export const createAccountState = (
  playerId: string | null,
  sessionId: string | null,
  signal: AbortSignal,
): AccountState => ({
  playerId,
  sessionId,
  signal,
  sessionReset: false,
  pendingReset: null,
  mutations: 0,
  fetching: false,
  fetchAgain: false,
  refreshedAt: -Infinity,
  clockOffset: null,
  records: new Map(),
  hostedId: null,
  ignored: new Set(),
  seen: new Set(),
  dismissed: new Map(),
  launching: new Set(),
  launched: new Set(),
  ruleVisuals: new Map(),
  lanes: new Map(),
  sendAttempt: null,
  error: '',
  connectionError: '',
});

const BUSY_LANES = ['host', 'session', 'piece', 'start-flow'];

export interface StartingChallenge {
  challenge: Challenge;
  stage: StartStage;
}

/** What the held snapshots say. */
export interface ChallengeQueries {
  busy(): boolean;
  serverNow(): number;
  hosted(): Challenge | null;
  /** The waiting challenges of others that concern the player, newest first. */
  notices(): Challenge[];
  /** How far a match of this player is on the way to its first world. */
  stageOf(challenge: Challenge): StartStage | null;
  starting(): StartingChallenge | null;
}

/** What the service's modules share. */
export interface ChallengeContext
  extends ChallengeQueries,
    Pick<ChallengeCollaborators, 'pieces' | 'competitiveLevel'> {
  readonly bridge: ChallengeBridge;
  account(): AccountState;
  /** Follows a change of account; true when there was one. */
  checkAccount(): boolean;
  canPlay(challengeId: string): boolean;
  t: ChallengeTranslate;
  /** Draws the notice and tells the lobby. */
  publish(): void;
}

export function createChallengeQueries(
  { performance }: Pick<ChallengeEnvironment, 'performance'>,
  account: () => AccountState,
  canPlay: (challengeId: string) => boolean,
): ChallengeQueries {
  const held = () => [...account().records.values()].sort(newestFirst);

  function stageOf(challenge: Challenge): StartStage | null {
    const { playerId, launched } = account();
    const stage = startStageOf(challenge);
    if (!stage || !playerId || launched.has(challenge.id)) return null;
    return challenge.roster.includes(playerId) && canPlay(challenge.id) ? stage : null;
  }

  return {
    stageOf,
    busy: () => BUSY_LANES.some((lane) => account().lanes.has(lane)),
    serverNow() {
      const { clockOffset } = account();
      return clockOffset === null ? Date.now() : performance.now() + clockOffset;
    },
    hosted() {
      const { records, hostedId } = account();
      const challenge = hostedId ? records.get(hostedId) : null;
      return challenge && (challenge.state === 'waiting' || stageOf(challenge) === 'selecting')
        ? challenge
        : null;
    },
    notices() {
      const { playerId, dismissed } = account();
      return held().filter(
        (challenge) =>
          challenge.host.id !== playerId &&
          dismissed.get(challenge.id) !== challenge.revision &&
          (awaitsReply(challenge, playerId) || waitsInRoom(challenge, playerId)),
      );
    },
    starting() {
      const challenges = held();
      for (const stage of START_STAGES) {
        const challenge = challenges.find((candidate) => stageOf(candidate) === stage);
        if (challenge) return { challenge, stage };
      }
      return null;
    },
  };
}
