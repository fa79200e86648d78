/** The player's decisions in a room. Each is a POST whose answer is the room as it now is. */
import { playerPiece } from '../../rules/versus/player-pieces';
import { normalizeVersusRules } from '../../rules/versus/versus-rules';
import type { Challenge, RoomAction } from '../../rules/wire/challenge';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import { waitForSocialRetry } from '../stream/socket/social-retry';
import type { ChallengeConnection } from './challenge-connection';
import { failureTextKey, holdsGoldPiece, isPassingTrouble } from './challenge-rules';
import type { AccountState, ChallengeContext } from './challenge-state';
import type { VersusChallenges } from './challenge-types';

const ERROR_DISPLAY_MS = 3000;

/** Every other action runs in the lane of its challenge. */
const LANES: Partial<Record<RoomAction['action'], string>> = {
  create: 'host',
  remove: 'host',
  cancel: 'host',
  start: 'host',
  configure: 'configure',
  select_piece: 'piece',
};

/** False when it failed, or when its lane was taken. */
export type Mutate = (
  challengeId: string,
  decision: RoomAction,
  options?: { silent?: boolean },
) => Promise<boolean>;

export interface ChallengeMutationPorts {
  connection: ChallengeConnection;
  ingest(challenge: Challenge): void;
  closeRoom(): void;
}

export interface ChallengeMutations
  extends Pick<VersusChallenges, 'send' | 'cancel' | 'remove' | 'configure' | 'changePiece'> {
  mutate: Mutate;
  /** Trades a king or a queen for the pawn; false when there is none to trade now. */
  giveUpGoldPiece(challenge: Challenge | null): boolean;
  stopErrorTimer(): void;
}

export function createChallengeMutations(
  context: ChallengeContext,
  { connection, ingest, closeRoom }: ChallengeMutationPorts,
): ChallengeMutations {
  const { bridge, pieces } = context;
  const { environment } = bridge;
  let errorTimer: TimerHandle | null = null;

  // Cancels the earlier timer first, or it would wipe a newer message too soon. An empty text only
  // clears. Publishing is left to the caller, except when the time runs out.
  function showError(account: AccountState, text: string): void {
    environment.cancelTimeout(errorTimer);
    account.error = text;
    if (!text) return;
    errorTimer = environment.startTimeout(() => {
      account.error = '';
      context.publish();
    }, ERROR_DISPLAY_MS);
  }

  // The spread order decides: a piece named in `decision` replaces the remembered one, and the
  // controls guide comes last.
  function bodyOf(account: AccountState, challengeId: string, decision: RoomAction): Record<string, unknown> {
    const { action } = decision;
    const bringsPiece = action === 'create' || action === 'accept';
    const asksGuide = action === 'accept' || action === 'ready' || action === 'start';
    // The held room's own mode comes first, as the lobby may be set to another by now. A `create`
    // has no record yet and falls back to the lobby's.
    const mode = account.records.get(challengeId)?.gameMode ?? bridge.mode() ?? 'versus';
    return {
      challengeId,
      sessionId: account.sessionId,
      communityContentSupported: 1,
      ...(bringsPiece && account.playerId && { piece: pieces.remembered(account.playerId) }),
      ...decision,
      ...(asksGuide && bridge.controlsGuide(mode)),
    };
  }

  /** The server knows a repeated `create` by its id, so that one may be sent a second time. */
  async function postWithRetry(account: AccountState, body: Record<string, unknown>) {
    try {
      return await connection.post(account, body);
    } catch (error) {
      const worthAnotherTry = body.action === 'create' && isPassingTrouble(error);
      // One more try at most, with the same body and so the same id. When the wait is refused or
      // cut short, the first error is thrown.
      if (!worthAnotherTry || !(await waitForSocialRetry(environment, 0, error, account.signal))) throw error;
      return connection.post(account, body);
    }
  }

  // Claims a lane, posts, ingests the answer and frees the lane. Failures of the request end as a
  // shown error and `false`, not as a rejection.
  const mutate: Mutate = async (challengeId, decision, { silent = false } = {}) => {
    context.checkAccount();
    const account = context.account();
    if (!(await connection.ensureSession()) || account.signal.aborted) return false;
    const { action } = decision;
    const lane = LANES[action] ?? challengeId;
    // A decision is refused, not queued. `start` and `cancel` share the lane `host` and exclude
    // each other, as do `accept` and `decline` of one challenge, while `configure` and
    // `select_piece` may run side by side.
    if (account.lanes.has(lane)) return false;
    account.lanes.set(lane, action);
    // Raised before the request and again after it, so that an inbox fetched across either moment
    // counts as raced and can't undo the decision.
    account.mutations++;
    showError(account, '');
    context.publish();
    try {
      const { challenge } = await postWithRetry(account, bodyOf(account, challengeId, decision));
      if (account.signal.aborted) return false;
      if (!challenge) throw new Error('Missing challenge snapshot');
      if (lane === 'host') account.hostedId = challenge.id;
      // Remembers the piece in the server's answer, which needn't be the one asked for.
      if (action === 'select_piece' && account.playerId)
        pieces.remember(account.playerId, playerPiece(challenge, account.playerId));
      ingest(challenge);
      if (action !== 'configure' && !silent) bridge.confirm();
      // Dismissed at this revision, which was ingested just above.
      if (action === 'decline' || action === 'leave') account.dismissed.set(challengeId, challenge.revision);
      if (action === 'leave') closeRoom();
      return true;
    } catch (error) {
      if (!account.signal.aborted) showError(account, context.t(failureTextKey(error)));
      return false;
    } finally {
      // An abandoned account is left as it is. Otherwise the lane is freed on success and failure
      // alike, and the inbox is fetched again to catch what the answer didn't tell.
      if (!account.signal.aborted) {
        account.lanes.delete(lane);
        account.mutations++;
        context.publish();
        connection.invalidate();
      }
    }
  };

  // Answers `false` without a request when no hosted room is held.
  async function mutateHosted(decision: RoomAction): Promise<boolean> {
    const { records, hostedId } = context.account();
    return hostedId && records.has(hostedId) ? mutate(hostedId, decision) : false;
  }

  return {
    mutate,
    cancel: () => mutateHosted({ action: 'cancel' }),
    remove: (targetId) => mutateHosted({ action: 'remove', targetId }),
    async configure(rules) {
      const room = context.hosted();
      // Rules can change only while the room waits, has its preflight and isn't a coop one;
      // otherwise nothing is sent.
      if (room?.state !== 'waiting' || !room.preflight || room.gameMode === 'coop') return false;
      return mutate(room.id, { action: 'configure', rules: normalizeVersusRules(rules) });
    },
    async send(ids, participantEmails = {}, rules) {
      // Addresses of players who aren't being invited are dropped.
      const emails = Object.entries(participantEmails).filter(([id]) => ids.includes(id));
      const gameMode = bridge.mode() === 'coop' ? 'coop' : 'versus';
      const content = bridge.content();
      const decision: RoomAction = {
        action: 'create',
        participants: [...ids],
        gameMode,
        ...(content && { content: { type: content.type, id: content.id } }),
        ...(gameMode === 'versus' && { rules: normalizeVersusRules(rules) }),
        ...(emails.length > 0 && { participantEmails: Object.fromEntries(emails) }),
      };
      context.checkAccount();
      const account = context.account();
      // The reset forgets the attempt, so it comes first.
      if (!(await connection.ensureSession()) || account.signal.aborted) return false;
      // The same invitation keeps its id: after a lost answer it can't open a second room.
      const key = JSON.stringify(decision);
      // The key covers the whole decision, including the order of the ids: after a failed send,
      // inviting A and B again reuses the id, while B and A, or other rules, get a new one.
      if (account.sendAttempt?.key !== key)
        account.sendAttempt = { key, id: environment.crypto.randomUUID() };
      const sent = await mutate(account.sendAttempt.id, decision);
      // A failed attempt is kept for the next try. After a success, the same invitation opens a
      // new room.
      if (sent) account.sendAttempt = null;
      return sent;
    },
    // In a room the server decides, and the choice is remembered from its answer. Without one it
    // is only remembered here, for the next `create` or `accept`.
    async changePiece(direction, challenge = context.hosted()) {
      const playerId = bridge.user()?.sub;
      if (!playerId || context.busy()) return false;
      const current = challenge ? playerPiece(challenge, playerId) : pieces.remembered(playerId);
      const piece = pieces.next(playerId, current, direction);
      if (challenge)
        return challenge.state === 'waiting' && mutate(challenge.id, { action: 'select_piece', piece });
      pieces.remember(playerId, piece);
      bridge.confirm();
      context.publish();
      return true;
    },
    // `true` means that the trade was asked for, not that it went through: the result isn't
    // awaited, and `mutate` shows a failure itself.
    giveUpGoldPiece(challenge) {
      if (challenge?.state !== 'waiting' || context.busy()) return false;
      if (!holdsGoldPiece(challenge, context.account().playerId)) return false;
      void mutate(challenge.id, { action: 'select_piece', piece: 'pawn' });
      return true;
    },
    // Leaves the message itself in place; only its timed removal is called off.
    stopErrorTimer: () => environment.cancelTimeout(errorTimer),
  };
}
