/*
 * Checks `routeMessage` on one match with three humans, of whom `a` is the host, and one bot. The
 * tables cover who receives each action and under which stamps, and what reaches nobody; a last
 * test covers a match that is over. Each message goes through `route`, which adds forged identity
 * fields.
 */
import { expect, it } from 'vitest';
import { type Fields, routeMessage } from './routing';

const BOT = 'bot:expert';
const match = { id: 'm', revision: 1, round: 1, hostId: 'a', roster: ['a', 'b', 'c', BOT], over: false };
const forged = { from: 'forged', watcherId: 'forged', connectionId: 'addressed' };
/**
 * The case's own fields come last, so it can replace the round. The real sender is always on
 * connection `own`, which a forged stamp would contradict.
 */
const route = (sub: string, sent: Fields, over = false) =>
  routeMessage({ ...match, over }, { sub, connectionId: 'own' }, { round: 1, ...forged, ...sent });

// Each row holds the sender, the action, its other fields, the expected receivers and the stamps.
// A bot has no socket, so subscribing to one asks the host `a` for its stream.
it.each<[string, string, Fields, string[], Fields]>([
  [
    'b',
    'stream.subscribe',
    { targetId: 'c' },
    ['c'],
    { type: 'stream.watch', watcherId: 'b', connectionId: 'own' },
  ],
  [
    'b',
    'stream.subscribe',
    { targetId: BOT },
    ['a'],
    { type: 'stream.watch', watcherId: 'b', connectionId: 'own' },
  ],
  ['b', 'stream.send', {}, match.roster, { type: 'stream.message', from: 'b', connectionId: 'own' }],
  ['b', 'match.event', { targetId: 'a', payload: [null] }, ['a'], { type: 'match.event', from: 'b' }],
  ['b', 'rank.update', { type: 'pong' }, ['a', 'c'], { type: 'rank.update', from: 'b' }],
  ['a', 'bot.attack', { botId: BOT, targetId: 'b' }, ['b'], { type: 'bot.attack', from: BOT }],
  ['a', 'bot.attack_result', { botId: BOT, targetId: 'b' }, ['b'], { type: 'bot.attack_result', from: BOT }],
  ['a', 'bot.attack_result', { botId: 'a', targetId: 'b' }, ['b'], { type: 'bot.attack_result', from: 'a' }],
  ['b', 'bot.attack_result', { botId: BOT, targetId: 'c' }, ['a'], { type: 'bot.attack_result', from: 'b' }],
  ['a', 'bot.attack_notice', { botId: BOT, targetId: 'b' }, ['b', 'c'], { type: 'attack.notice', from: BOT }],
  ['a', 'bot.rank.update', { botId: BOT }, ['b', 'c'], { type: 'rank.update', from: BOT }],
  ['a', 'bot.quick_message', { botId: BOT, targetId: 'c' }, ['c'], { type: 'quick.message', from: BOT }],
])('passes on what %s sends as %s %j', (sub, action, fields, players, stamps) => {
  const routed = route(sub, { action, ...fields });
  expect(routed?.players).toEqual(players);
  // The stamps are spread last, as in the router: the `rank.update` row sends the type `pong` and
  // must still come out as `rank.update`. A forged `from` or `watcherId` left in the message would
  // fail the comparison.
  expect(routed?.message).toEqual({ round: 1, ...fields, ...stamps });
});

it.each<[string, string, Fields]>([
  ['a stranger', 'z', { action: 'quick.message' }],
  ['an old round', 'b', { action: 'quick.message', round: 0 }],
  ['a target outside the match', 'b', { action: 'match.event', targetId: 'z' }],
  ['a guest who speaks for a bot', 'b', { action: 'bot.attack', botId: BOT, targetId: 'c' }],
  ['a host who speaks for a guest', 'a', { action: 'bot.rank.update', botId: 'b' }],
  ['a bot of another match', 'a', { action: 'bot.attack', botId: 'bot:beginner', targetId: 'c' }],
  ['a notice of the service', 'b', { action: 'challenge.changed' }],
])('drops %s', (_, sub, sent) => {
  // Being dropped takes two forms: an old round gives no route at all, while a target outside the
  // match gives a route with no players.
  expect(route(sub, sent)?.players ?? []).toEqual([]);
});

it('passes on only last words once the match is over', () => {
  expect(route('a', { action: 'bot.quick_message', botId: BOT, targetId: 'b' }, true)?.players).toEqual([
    'b',
  ]);
  expect(route('a', { action: 'match.event', targetId: 'b' }, true)).toBeUndefined();
});
