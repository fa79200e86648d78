/*
 * Plays a versus match of three up to its first round and then lets the leases run out together,
 * to check that the standings follow the last heartbeats.
 */
import { expect, it } from 'vitest';
import type { PlayerCard } from '../../../app/scripts/rules/wire/challenge';
import { openRoom } from './room';
import { MATCH_TIMINGS as timings } from './timings';
import { applyAction, applyTime } from './transition';

it('of those who fall silent together, the last to be heard holds out longest', () => {
  const card = (id: string): PlayerCard => ({ id, name: id, avatar: '', elo: 300, piece: 'pawn' });
  const moment = { now: 0, timings, random: () => 0.5 };
  const rules = { missionsMode: 'deathmatch' };
  const invitation = { id: 'x', host: card('a'), guests: ['b', 'c'].map(card), content: null, campaign: [] };
  let record = openRoom({ ...invitation, gameMode: 'versus', rules }, 0);
  for (const id of ['b', 'c']) record = applyAction(record, id, { action: 'accept' }, moment);
  record = applyAction(record, 'a', { action: 'start' }, moment);
  for (const id of ['a', 'b', 'c'])
    record = applyAction(record, id, { action: 'ready_world', round: 1 }, moment);

  // One millisecond apart and not in seat order, so that only sorting by heartbeat gives b, a, c:
  // b was heard last, at 10,003, and comes first, while c fell silent at 10,001 and comes last.
  const lastHeard = { a: 10_002, b: 10_003, c: 10_001 };
  const leases = Object.entries(lastHeard).map(([id, beatAt]) => [id, { polledAt: 0, beatAt }] as const);
  record = applyTime(record, new Map(leases), { ...moment, now: 100_000 });
  expect(record.challenge.match?.result?.standings.map(({ id }) => id)).toEqual(['b', 'a', 'c']);
});
