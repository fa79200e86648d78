/** From a full room to a prepared world: the host's start, and what each player then reports. */
import { isBotId } from '../../rules/versus/versus-bots';
import { normalizeVersusRules, type VersusRules } from '../../rules/versus/versus-rules';
import type { Challenge, RoomAction } from '../../rules/wire/challenge';
import { waitForSocialRetry } from '../stream/socket/social-retry';
import type { ChallengeConnection } from './challenge-connection';
import type { Mutate } from './challenge-mutations';
import { canStart, hasDeparted, isEligible } from './challenge-rules';
import type { ChallengeContext } from './challenge-state';
import type { VersusChallenges } from './challenge-types';

/**
 * Names as callers pass them. `botAction` refuses others and adds the prefix, so 'eliminate' is
 * sent as 'bot_eliminate'.
 */
const BOT_ACTIONS = ['heartbeat', 'eliminate', 'forfeit', 'level_finish', 'level_complete', 'ready_world'];

export interface ChallengeStart
  extends Pick<VersusChallenges, 'start' | 'readyWorld' | 'closeControls' | 'botAction'> {
  /** The player backs out of the choice of a world; true when the challenge is over for them. */
  cancelSelection(challengeId: string): Promise<boolean>;
  /** The player has called it off. */
  hasCancelled(challengeId: string): boolean;
}

/**
 * Deathmatch and a full campaign race leave no first world to choose. Missing rules do need a
 * chooser: undefined is neither 'deathmatch' nor 'campaign', so both conditions hold.
 */
const needsChooser = (rules: VersusRules | undefined): boolean =>
  rules?.missionsMode !== 'deathmatch' &&
  !(rules?.missionsMode === 'campaign' && rules.campaignRaceMode === 'full');

/**
 * A match without a guide counts as one whose guide isn't open.
 */
const guideIsOpen = ({ match }: Challenge): boolean =>
  Boolean(match?.controlsGuide?.required && !match.controlsGuide.closed);

export function createChallengeStart(
  context: ChallengeContext,
  connection: ChallengeConnection,
  mutate: Mutate,
): ChallengeStart {
  const { environment } = context.bridge;
  // The report loops that are running, by key. Callers that ask for the same report share one
  // promise instead of sending side by side.
  const reports = new Map<string, Promise<boolean>>();
  let cancelledId = '';

  // The host is a candidate too, so the list is never empty and the remainder is a valid index.
  // With a host and two eligible guests, a draw of 7 gives 7 % 3 = 1, the first of those guests.
  function drawChooser(room: Challenge): string {
    const humans = room.participants.filter(
      (guest) => isEligible(room, guest) && !guest.bot && !isBotId(guest.id),
    );
    const candidates = [room.host, ...humans];
    const [draw = 0] = environment.crypto.getRandomValues(new Uint32Array(1));
    return candidates[draw % candidates.length]!.id;
  }

  // Co-op sends neither rules nor a chooser. In a preflight room the lobby's rules are normalized
  // and sent along; in others the room's own rules merely decide whether somebody must choose.
  function startDecision(room: Challenge, lobbyRules: unknown): RoomAction {
    if (room.gameMode === 'coop') return { action: 'start', prepareWorlds: true };
    const rules = room.preflight ? normalizeVersusRules(lobbyRules) : room.rules;
    return {
      action: 'start',
      prepareWorlds: true,
      ...(room.preflight && { rules }),
      ...(needsChooser(rules) && { chooserId: drawChooser(room) }),
    };
  }

  // Snapshots are replaced while a request is under way, so the room is looked up again after each
  // wait instead of trusting the one from before.
  function stillWaiting(id: string): Challenge | null {
    const room = context.hosted();
    return room?.id === id && room.state === 'waiting' ? room : null;
  }

  /** Sends the action until `verdict` has one, or the round is no longer being prepared. */
  function report(
    action: string,
    { id, match }: Challenge,
    verdict: (held: Challenge) => boolean | null,
  ): Promise<boolean> {
    // The record is held for the whole loop. After a change of account it still looks at its own
    // aborted signal, not at the next player's records.
    const account = context.account();
    const round = match?.world.round;

    // Three answers: true and false settle the report, null means send again. A loop begun for
    // round 1 gets false as soon as the held snapshot shows round 2 or another phase.
    function outcome(): boolean | null {
      const held = account.records.get(id);
      if (account.signal.aborted || held?.state !== 'started') return false;
      return held.match?.world.round === round && held.match?.world.phase === 'preparing'
        ? verdict(held)
        : false;
    }

    async function insist(): Promise<boolean> {
      // The outcome is asked before the first send, so a report that the held snapshot already
      // settles costs no request.
      for (let attempt = 0; outcome() === null; attempt++) {
        if (!(await connection.ensureSession()) || account.signal.aborted) return false;
        // A failure is turned into a value, because the retry below takes it into account when it
        // waits; null stands for an answer that arrived.
        const failure = await connection.sendMatchAction(action, id, { data: { round } }).then(
          () => null,
          (error: unknown) => error,
        );
        // An answer that settles nothing is waited out like a failure, or the loop would flood the server.
        if (outcome() === null && !(await waitForSocialRetry(environment, attempt, failure, account.signal)))
          return false;
      }
      return outcome() === true;
    }

    // The session and the round are part of the key, so a new account or a later round never joins
    // an older loop.
    const key = [account.sessionId, action, id, round].join(':');
    // The entry is removed when the loop ends, so a later call can report afresh. The removal runs
    // after the `set` below, as `finally` calls back asynchronously.
    const running = reports.get(key) ?? insist().finally(() => reports.delete(key));
    reports.set(key, running);
    return running;
  }

  const isPreparing = (challenge: Challenge | null): challenge is Challenge =>
    Boolean(challenge?.id) &&
    Number.isInteger(challenge?.match?.world?.round) &&
    challenge?.match?.world.phase === 'preparing';

  const isReady = ({ match }: Challenge): boolean =>
    Boolean(match?.world.readyIds.some((id) => id === context.account().playerId));

  return {
    async start(rules) {
      const account = context.account();
      const room = context.hosted();
      if (room?.state !== 'waiting' || context.busy() || !canStart(room)) return false;
      // The flow may take several requests. This lane keeps `busy()` true between them, so a
      // second press of start is turned away.
      account.lanes.set('start-flow', 'start');
      context.publish();
      try {
        for (const { id: targetId } of room.participants.filter(({ status }) => hasDeparted(status))) {
          // Guests who have left are removed one after another. One refusal, or a room that
          // stopped waiting meanwhile, ends the start.
          if (!(await mutate(room.id, { action: 'remove', targetId })) || !stillWaiting(room.id))
            return false;
        }
        // The chooser must be drawn from the room as it is after the removals, not from the
        // snapshot taken at the beginning.
        const cleared = stillWaiting(room.id);
        return cleared !== null && (await mutate(room.id, startDecision(cleared, rules)));
      } finally {
        // Frees the lane on the record where it was taken, even if another account has begun
        // since.
        account.lanes.delete('start-flow');
        context.publish();
      }
    },
    async readyWorld(challenge) {
      if (!isPreparing(challenge)) return false;
      if (isReady(challenge)) return true;
      // An open guide gives false, so the report ends rather than repeats until it is closed. If
      // it is open from the start, nothing is sent at all.
      return report('ready_world', challenge, (held) => {
        if (!context.canPlay(held.id)) return false;
        if (isReady(held)) return true;
        return guideIsOpen(held) ? false : null;
      });
    },
    async closeControls(challenge) {
      if (!isPreparing(challenge) || !guideIsOpen(challenge)) return false;
      // Closed counts as success only if the match still has a required guide; if it has none, the
      // answer is false.
      return report('controls_close', challenge, (held) =>
        guideIsOpen(held) ? null : Boolean(held.match?.controlsGuide?.required),
      );
    },
    hasCancelled: (id) => id === cancelledId,
    async cancelSelection(id) {
      // Noted before the first wait, since the match may exit while the request is still running
      // and the exit handler asks `hasCancelled`. Just the latest id is kept.
      cancelledId = id;
      const { records, playerId } = context.account();
      const held = records.get(id);
      // A waiting room is cancelled by its host, while a guest merely leaves it. A started match
      // takes the other path and is over only if the returned snapshot says 'cancelled'.
      if (held?.state === 'waiting')
        return mutate(id, { action: held.host.id === playerId ? 'cancel' : 'leave' });
      if (held?.state !== 'started' || !(await connection.ensureSession())) return false;
      return (await connection.sendMatchAction('cancel_selection', id))?.state === 'cancelled';
    },
    async botAction(botId, action, challengeId, data) {
      if (!isBotId(botId) || !BOT_ACTIONS.includes(action) || !(await connection.ensureSession()))
        return false;
      // The report's own fields can't make it one about somebody else.
      const name = `bot_${action}`;
      return connection.sendMatchAction(name, challengeId, {
        data: { ...data, action: name, challengeId, targetId: botId },
      });
    },
  };
}
