/** Every snapshot comes in here, whoever asked for it. */
import { playerPiece } from '../../rules/versus/player-pieces';
import type { Challenge } from '../../rules/wire/challenge';
import type { ChallengeLaunch } from './challenge-launch';
import {
  awaitsReply,
  hasDeparted,
  holdsGoldPiece,
  isPreaccepted,
  isSnapshot,
  membersOf,
  statusOf,
  waitsInRoom,
} from './challenge-rules';
import type { ChallengeContext } from './challenge-state';
import type { ChallengeNotice } from './notice/challenge-notice';

export interface ChallengeIntakePorts {
  notice: ChallengeNotice;
  launch: ChallengeLaunch;
  /** The match session and the world picker. */
  passOn(challenge: Challenge): void;
}

export interface ChallengeIntake {
  /** Takes a snapshot that concerns the player and is newer than the held one. */
  ingest(challenge: Challenge): void;
  forget(challengeId: string): void;
}

export function createChallengeIntake(
  context: ChallengeContext,
  { notice, launch, passOn }: ChallengeIntakePorts,
): ChallengeIntake {
  const { bridge } = context;
  const { environment } = bridge;

  // Equal revisions are dropped too: with 7 held, another 7 is ignored and 8 is taken. A poll and
  // a POST may therefore deliver the same room in any order.
  function isNews(challenge: Challenge): boolean {
    const { ignored, records, playerId } = context.account();
    if (!isSnapshot(challenge) || ignored.has(challenge.id)) return false;
    const held = records.get(challenge.id);
    return (
      membersOf(challenge).some(({ id }) => id === playerId) && !(held && held.revision >= challenge.revision)
    );
  }

  // Only a departure that is new since `before` names the challenge to the bridge; one already
  // known counts as an ordinary reset.
  function resetSelection(challenge: Challenge, before: Challenge | undefined): void {
    const someoneDeparted = challenge.participants.some(
      ({ id, status }) => hasDeparted(status) && statusOf(before, id) !== status,
    );
    if (someoneDeparted) bridge.onSelectionReset(challenge);
    else bridge.onSelectionReset();
  }

  // The lobby hears of these two a microtask later, when the notice is up to date.
  function announceFirstGuest(challengeId: string): void {
    // The record is read again inside the microtask, since the room may have closed or been
    // forgotten by then.
    environment.enqueueMicrotask(() => {
      const room = context.account().records.get(challengeId);
      if (room?.state === 'waiting' && room.preflight) bridge.onPreaccepted(room);
    });
  }

  function announceInvitation(challenge: Challenge): void {
    // `ingest` marks the id as seen only after this call, so the lobby hears of an invitation
    // once, while the notice gets each newer snapshot.
    if (!context.account().seen.has(challenge.id))
      environment.enqueueMicrotask(() => bridge.onInvitationReceived(challenge));
    notice.offer(challenge);
  }

  // The order matters: what compares old with new needs `before`, read ahead of the replacement,
  // and what follows `records.set` may count on finding the new snapshot there.
  function ingest(challenge: Challenge): void {
    if (!isNews(challenge)) return;
    const account = context.account();
    const { playerId } = account;
    const { id, state } = challenge;
    const before = account.records.get(id);
    const hosting = challenge.host.id === playerId;
    const invited = awaitsReply(challenge, playerId);

    // The player held a gold piece and now has the pawn. Remembering the pawn keeps the next
    // invitation or acceptance from bringing the lost piece again.
    const demoted = holdsGoldPiece(before, playerId) && playerPiece(challenge, playerId) === 'pawn';
    if (demoted && playerId) context.pieces.remember(playerId, 'pawn');
    account.records.set(id, challenge);
    if (!invited) notice.forgetCountdown(id);
    passOn(challenge);

    const stage = context.stageOf(challenge);
    if (hosting && challenge.clearSelection) resetSelection(challenge, before);
    if (waitsInRoom(before, playerId) && state !== 'waiting' && stage !== 'selecting') notice.closeRoom();
    // The room exists, even if the answer to its `create` was lost. Clearing the attempt gives a
    // later identical invitation a fresh id.
    if (account.sendAttempt?.id === id) account.sendAttempt = null;
    if (hosting && isPreaccepted(challenge) && !isPreaccepted(before)) announceFirstGuest(id);
    if (invited) announceInvitation(challenge);
    if (state === 'waiting') account.seen.add(id);
    // Arming again with each snapshot adopts its latest `launchAt`; any other stage takes back a
    // launch that was planned.
    if (stage === 'launching') launch.arm(challenge);
    else launch.disarm(id);
    if (stage === 'launching' || stage === 'selecting') notice.openRoom(challenge);
  }

  // `launched` and `ignored` keep the id on purpose of their checks: a room that comes back is
  // neither launched twice nor let in once ignored.
  function forget(id: string): void {
    const { records, dismissed, seen, launching, ruleVisuals } = context.account();
    for (const marks of [records, dismissed, seen, launching, ruleVisuals]) marks.delete(id);
    launch.disarm(id);
    notice.forgetCountdown(id);
  }

  return { ingest, forget };
}
