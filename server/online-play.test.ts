/*
 * Plays matches against a service that is started for the test, through HTTP posts and sockets,
 * and checks answers, inboxes, ratings and stored rows. The start helper returns clients for two
 * players and registers the closing of the service, which runs after the test. The service goes by
 * a test clock, moved with advance or through a clock function, so leases, tokens and deadlines
 * run out at a chosen moment. What the service then does on its own is polled for with eventually.
 */
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { sql } from 'kysely';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { clearChallenges } from './matches/store';
import { act, comeOnline, inboxOf, launchMatch, openSocket } from './online-play.fixture';
import { createTestClient, startTestService, TEST_EPOCH, type TestServiceOptions } from './service.fixture';
import { makeWorld } from './worlds/worlds.fixture';

/**
 * Moving the test clock doesn't make the service act at once, so this tries again every 100 ms,
 * for up to a minute of real time.
 */
const eventually = <T>(check: () => Promise<T>) => vi.waitFor(check, { timeout: 60_000, interval: 100 });

const cleanups: (() => unknown)[] = [];
afterEach(async () => {
  // The latest cleanup runs first: a service closes before the folder with its database is
  // deleted. Taking everything out with splice keeps the next test from running it again.
  for (const cleanup of cleanups.splice(0).reverse()) await cleanup();
});

async function start(options?: TestServiceOptions) {
  const service = await startTestService(options);
  cleanups.push(service.close);
  return { service, ana: service.as('ana'), ben: service.as('ben') };
}

describe('a match', () => {
  it('runs from the invitation to the ratings, over HTTP and sockets', async () => {
    const { service, ana, ben } = await start();
    // Ben gets two sockets, to tell what goes to all his windows from what goes to the one that
    // asked for it.
    const [anaLine, benLine, benOtherLine] = [
      await openSocket(ana),
      await openSocket(ben),
      await openSocket(ben),
    ];
    const strangerLine = await openSocket(service.as('eve'));
    const { id, host } = await launchMatch(ana, ben, 'ben', { piece: 'king' });
    // Ana asks for a king and gets a pawn. The same request is granted in the second launch below,
    // after her win.
    expect(host.piece).toBe('pawn');
    await benLine.next('challenge.changed');
    const scope = { challengeId: id, round: 1 };

    // None of this may cost Ben his line: the subscription that follows is sent on the same
    // socket.
    for (const junk of ['', 'null', '{', '['.repeat(9000)]) benLine.socket.send(junk);
    benLine.send({ ...scope, action: 'quick.message', text: 'x'.repeat(300_000) });
    strangerLine.send({ ...scope, action: 'quick.message', text: 'boo' });
    benLine.send({ ...scope, action: 'stream.subscribe', targetId: 'ana', watchId: 'w' });
    // The connection id reaches Ana with the request to be watched, and she has to send it back
    // with her stream messages.
    const { connectionId } = await anaLine.next('stream.watch');
    anaLine.send({ ...scope, action: 'stream.send', connectionId, kind: 'board', payload: [1, null] });
    anaLine.send({ ...scope, action: 'quick.message', text: 'hi' });
    expect(await benLine.next('stream.message')).toMatchObject({ from: 'ana', payload: [1, null] });
    await benOtherLine.next('quick.message');
    // Ana sent her greeting after the stream message, so whatever the second socket was due has
    // come by now. Nothing may be left over: the stream went to the subscribing socket alone, and
    // neither the oversized text nor the stranger's came through.
    expect(
      [...anaLine.unread, ...benOtherLine.unread].filter(({ type }) => type !== 'challenge.changed'),
    ).toEqual([]);

    // Three equal reports at once must count as one loss. Ratings start at 300 and move by 16, to
    // 284 and 316; a second count would move them further.
    await Promise.all([1, 2, 3].map(() => act(ben, id, 'eliminate', { cause: 'skull' })));
    expect((await inboxOf(ana)).hosted?.match?.result).toMatchObject({ winnerId: 'ana', rated: true });
    expect((await ben.get('/user/profile')).body.state.profile).toMatchObject({
      elo: 284,
      eloUpdatedAt: TEST_EPOCH,
    });
    const { players } = (await service.guest.get('/social/leaderboard?limit=100')).body;
    expect(players).toMatchObject([
      { id: 'ana', elo: 316 },
      { id: 'ben', elo: 284 },
    ]);

    const again = await launchMatch(ana, ben, 'ben', { piece: 'king' });
    expect(again.host).toMatchObject({ piece: 'king', elo: 316 });
    // The inbox has one hosted place, which the new match takes. The finished one moves to the
    // incoming list, although Ana hosted it too, and the reset then clears both.
    expect(await inboxOf(ana)).toMatchObject({ hosted: { id: again.id }, incoming: [{ id }] });
    expect((await ana.post('/social/challenges', { action: 'reset' })).body.ignoredIds).toHaveLength(2);
    expect(await inboxOf(ana)).toMatchObject({ hosted: null, incoming: [] });
  });

  it('is only offered to who can come, and only once', async () => {
    const { service, ana, ben } = await start();
    // Returns the error code or else the id, so that one comparison covers a refusal as well as a
    // success. The id is typed as string because the narrower type of randomUUID would not admit
    // the malformed one used below.
    const create = async (
      client: typeof ana,
      participants: string[],
      fields = {},
      id: string = randomUUID(),
    ) => {
      const { body } = await act(client, id, 'create', { participants, ...fields });
      return body.code ?? body.challenge.id;
    };
    await ben.get('/user/profile');
    expect(await create(ana, ['ben'])).toBe('PLAYER_UNAVAILABLE');
    await comeOnline(ben, 'playing');
    await ben.put('/user/settings', { settings: { invitationPolicy: 'idle' } });
    expect(await create(ana, ['ben'])).toBe('PLAYER_INVITATIONS_BLOCKED');
    await ben.put('/user/settings', { settings: { onlineVisibility: 'friends' } });
    // To Ana, a Ben who shows himself to friends alone looks like one who isn't there: the code is
    // the same as before he came online.
    expect(await create(ana, ['ben'])).toBe('PLAYER_UNAVAILABLE');
    expect(await create(ana, ['bot:expert'], { gameMode: 'coop' })).toBe('PLAYER_UNAVAILABLE');
    expect(await create(ana, ['bot:expert'], { content: { type: 'world', id: 'gone' } })).toBe(
      'CHALLENGE_CHANGED',
    );
    expect(await create(ana, ['ana'])).toBe('BAD_REQUEST');
    expect(await create(ana, ['bot:expert'], {}, 'trailer:1')).toBe('BAD_REQUEST');

    const id = randomUUID();
    const byEmail = { participantEmails: { ben: 'Ben@quorravel.local' } };
    // Ben is still hidden from Ana, but his address lets the invitation through, whatever its
    // capitals. Both posts carry the same id, and the repeated one gets the same challenge instead
    // of an error.
    expect(await Promise.all([1, 2].map(() => create(ana, ['ben'], byEmail, id)))).toEqual([id, id]);
    expect(await create(ana, ['bot:expert'])).toBe('CHALLENGE_ACTIVE');
    // An id that is taken doesn't let another player in as host, even one who is invited there.
    expect(await create(ben, ['bot:expert'], {}, id)).toBe('FORBIDDEN');
    expect((await act(service.as('eve'), id, 'heartbeat')).status).toBe(403);
    expect((await act(ben, randomUUID(), 'accept')).body.code).toBe('CHALLENGE_NOT_FOUND');
    await act(ana, id, 'remove', { targetId: 'ben' });
    expect((await inboxOf(ben)).incoming).toEqual([]);
  });

  it('ends at its start if its world was taken back meanwhile, and makes room for another', async () => {
    const { service, ana, ben } = await start();
    const { id: worldId, path } = await makeWorld(service, 'approved');
    await comeOnline(ben);
    const content = { type: 'world', id: worldId };
    const invite = async (id: string) =>
      (await act(ana, id, 'create', { participants: ['ben'], gameMode: 'coop', content })).body;
    const id = randomUUID();
    await invite(id);
    await act(ben, id, 'accept');
    // The world is withdrawn after Ben has accepted, so it's the start that has to notice. It
    // refuses and also cancels the room.
    await ana.put(path, { isPublic: false });
    expect((await act(ana, id, 'start')).body.code).toBe('CHALLENGE_CHANGED');
    expect((await inboxOf(ana)).hosted?.state).toBe('cancelled');
    // The code names the missing world and not an active challenge, so the cancelled room no
    // longer holds Ana back.
    expect((await invite(randomUUID())).code).toBe('CHALLENGE_CHANGED');

    await ana.put(path, { isPublic: true });
    await service.as('admin').put(path, { approved: true });
    const next = randomUUID();
    await invite(next);
    await act(ben, next, 'accept');
    expect((await act(ana, next, 'start')).body.challenge.state).toBe('started');
  });

  it("doesn't let invitations try more addresses than a look-up may", async () => {
    const { service, ana, ben } = await start();
    await ben.put('/user/settings', { settings: { onlineVisibility: 'friends' } });
    await comeOnline(ben);
    const invite = async (name: string) => {
      const fields = { participants: ['ben'], participantEmails: { ben: `${name}@quorravel.local` } };
      return (await act(ana, randomUUID(), 'create', fields)).status;
    };
    // Ten wrong addresses use up what is allowed. The right one, tried as the eleventh, gets the
    // same 409, so the answer doesn't give it away; a minute later it works.
    for (let guess = 0; guess < 10; guess += 1) expect(await invite(`guess${guess}`)).toBe(409);
    expect(await invite('ben')).toBe(409);
    service.advance(60_000);
    expect(await invite('ben')).toBe(200);
  });

  it('puts off who calls off one invitation after the other, which the guest fetches too', async () => {
    const { service, ana, ben } = await start();
    const picture = 'https://lh3.googleusercontent.com/ana';
    await ana.put('/user/profile', { name: 'Ana', picture });
    await comeOnline(ben);
    const invite = async (id: string = randomUUID()) =>
      (await act(ana, id, 'create', { participants: ['ben'] })).status;
    const ids = Array.from({ length: 50 }, () => randomUUID());
    for (const id of ids) {
      expect(await invite(id)).toBe(200);
      await act(ana, id, 'cancel');
    }
    await ana.post('/social/challenges', { action: 'reset' });
    // Neither calling off nor the reset makes room: after fifty invitations a new one gets 503.
    // Repeating the id of the fiftieth still gets 200, since that challenge exists already.
    expect([await invite(), await invite(ids[49])]).toEqual([503, 200]);
    const pictures = async () => (await inboxOf(ben)).incoming.map(({ host }) => host.avatar);
    expect(await pictures()).toEqual(ids.map(() => picture));
    service.advance(30_000);
    // Half a minute later all fifty are still listed, but the host's picture has become an empty
    // string.
    expect(await pictures()).toEqual(ids.map(() => ''));

    const waiting = randomUUID();
    await comeOnline(ana);
    await act(ben, waiting, 'create', { participants: ['ana'] });
    expect((await act(ana, waiting, 'accept')).status).toBe(200);
    await act(ana, waiting, 'leave');
    // After ten minutes the fifty no longer count against Ana. Ben reports himself again, so that
    // his absence can't be the cause of a refusal.
    service.advance(600_000);
    await comeOnline(ben);
    expect(await invite()).toBe(200);
  });

  it('soon forgets what was called off, and not what was played', async () => {
    const { service, ana, ben } = await start();
    const { id } = await launchMatch(ana, ben, 'ben');
    await act(ben, id, 'forfeit', { cause: 'abandon' });
    const calledOff = randomUUID();
    await act(ana, calledOff, 'create', { participants: ['ben'] });
    await act(ana, calledOff, 'cancel');
    const { db } = service.services;
    // The clock has stood still, so both were closed at TEST_EPOCH. That is before the limit for
    // cancelled challenges, one millisecond later, but not before the limit for played ones, which
    // is TEST_EPOCH itself.
    await clearChallenges(db, TEST_EPOCH, TEST_EPOCH + 1);
    expect((await inboxOf(ben)).incoming.map((challenge) => challenge.id)).toEqual([id]);
    // A single challenge id among the member rows shows that those of the cancelled one were
    // deleted with it.
    expect(await db.selectFrom('challenge_member').select('challengeId').distinct().execute()).toHaveLength(
      1,
    );
  });

  it('keeps a player whose token runs out, and loses one who falls silent', async () => {
    // The clock jumps, as if the service had been away.
    const { service, ana } = await start({ timings: { absenceMs: 60_000 } });
    // Ben's token lasts ten seconds. The raised absenceMs keeps the jumps below from passing for
    // an absence of the service, so that they count as silence of the players.
    const ben = createTestClient(service.origin, await service.authorization('ben', 10));
    const { id } = await launchMatch(ana, ben, 'ben');
    service.advance(6000);
    await act(ana, id, 'heartbeat');
    service.advance(14_000);
    expect((await act(ben, id, 'heartbeat')).status).toBe(200);
    // It's now 36 seconds since the launch. Ana was last heard at 6 and Ben at 20, so she has been
    // silent for 30 seconds and he for 16, and she is the one who loses.
    service.advance(16_000);
    await eventually(async () => expect((await inboxOf(ana)).hosted?.match?.result?.winnerId).toBe('ben'));
    expect((await act(ben, id, 'heartbeat')).status).toBe(200);
    // A token that ran out is still accepted just after the result, but no longer half a minute
    // later.
    service.advance(30_000);
    expect((await act(ben, id, 'heartbeat')).status).toBe(401);
  });

  it('lets a token that ran out see its match through, until the player gives up, and enter no other', async () => {
    // Leases of ten minutes keep the jump of eleven seconds from costing anyone the match, so that
    // it's the tokens alone that run out.
    const { service, ana } = await start({ timings: { absenceMs: 600_000, beatLeaseMs: 600_000 } });
    const guests = ['ben', 'cleo', 'dora'];
    const [ben, cleo, dora] = await Promise.all(
      guests.map(async (name) => createTestClient(service.origin, await service.authorization(name, 10))),
    );
    for (const guest of [ben, cleo, dora]) await comeOnline(guest);
    // This is sent while Ben is still free and his token valid, so that he has a second room to
    // try later.
    const invitation = randomUUID();
    await act(service.as('eve'), invitation, 'create', { participants: ['ben'] });
    const id = randomUUID();
    await act(ana, id, 'create', { participants: guests, rules: { missionsMode: 'deathmatch' } });
    for (const guest of [ben, cleo, dora]) await act(guest, id, 'accept');
    await act(ana, id, 'start');
    for (const player of [ana, ben, cleo, dora]) await act(player, id, 'ready_world', { round: 1 });
    service.advance(11_000);

    const beat = async (client: typeof ana) => (await act(client, id, 'heartbeat')).status;
    // Tries the three ways into another match: to host one, to accept an invitation and to report
    // ready.
    const enter = async () => [
      (await act(ben, randomUUID(), 'create', { participants: ['eve'] })).status,
      (await act(ben, invitation, 'accept')).status,
      (await act(ben, invitation, 'ready')).status,
    ];
    expect(await enter()).toEqual([409, 409, 409]);
    for (const player of [ben, cleo]) await act(player, id, 'eliminate', { cause: 'skull' });
    // Being eliminated frees Ben from the match, so the refusal turns from 409, for being busy, to
    // 401, for the token. His heartbeats in the old match are still accepted.
    expect([await beat(ben), await beat(cleo), await enter()]).toEqual([200, 200, [401, 401, 401]]);
    // Abandoning ends what the late token may do, even for Cleo, who is already out. Ben was
    // eliminated too but hasn't given up, and keeps his access.
    await act(cleo, id, 'forfeit', { cause: 'abandon' });
    expect([await beat(ben), await beat(cleo), await beat(dora)]).toEqual([200, 401, 200]);
    // Dora was the last opponent of Ana still playing, so this finishes the match. Ben can still
    // read the result, until half a minute has passed.
    await act(dora, id, 'forfeit', { cause: 'abandon' });
    expect([await beat(ben), await beat(dora)]).toEqual([200, 401]);
    expect((await inboxOf(ben)).incoming.find((match) => match.id === id)?.state).toBe('finished');
    service.advance(30_000);
    expect(await beat(ben)).toBe(401);
  });

  it('lets a late token see the result of a match that was lost by a broken line', async () => {
    const { service, ana } = await start({ timings: { absenceMs: 600_000, beatLeaseMs: 600_000 } });
    const late = createTestClient(service.origin, await service.authorization('ben', 10));
    // The bot takes a third seat, so that the match goes on after Ben's loss and its result is
    // still to come.
    const { id } = await launchMatch(ana, late, 'ben', { participants: ['ben', 'bot:expert'] });
    await act(ana, id, 'bot_ready_world', { targetId: 'bot:expert', round: 1 });
    service.advance(11_000);
    // The page says it again with every heartbeat.
    const lose = async () => (await act(late, id, 'forfeit', { cause: 'disconnect' })).status;
    // Unlike abandon, the cause disconnect leaves the late token its access, and a repeated report
    // is answered like the first.
    expect([await lose(), await lose(), await lose()]).toEqual([200, 200, 200]);
    await act(ana, id, 'bot_eliminate', { targetId: 'bot:expert', cause: 'skull' });
    expect((await inboxOf(late)).incoming[0]?.match?.result?.winnerId).toBe('ana');
    service.advance(30_000);
    expect(await lose()).toBe(401);
  });

  it('keeps a late token in its co-op game, which a valid one may leave behind', async () => {
    const { service, ana, ben } = await start({ timings: { absenceMs: 600_000, beatLeaseMs: 600_000 } });
    const late = createTestClient(service.origin, await service.authorization('ben', 10));
    await launchMatch(ana, late, 'ben', { gameMode: 'coop' });
    service.advance(11_000);
    const invite = async (client: typeof ben) =>
      (await act(client, randomUUID(), 'create', { participants: ['bot:expert'] })).status;
    // The order matters. The late token is still bound to the running co-op game and gets 409. The
    // valid one leaves that game for a new room, after which nothing holds the late token any more
    // and it gets 401.
    expect([await invite(late), await invite(ben), await invite(late)]).toEqual([409, 200, 401]);
  });

  it.each(['sqlite', 'postgres'] as const)(
    'has nobody lose for an absence of the service on %s',
    async (database) => {
      const { service, ana, ben } = await start({ database });
      const { id } = await launchMatch(ana, ben, 'ben');
      // With the usual timings a jump of a minute counts as an absence of the service. The match
      // is marked as interrupted and goes on, though both players were silent just as long.
      service.advance(60_000);
      await eventually(async () => {
        const { document } = await service.services.db
          .selectFrom('challenge')
          .select('document')
          .executeTakeFirstOrThrow();
        expect(document).toContain('interruptedAt');
      });
      expect((await inboxOf(ana)).hosted?.state).toBe('started');
      // After the interruption a lost connection cancels the match instead of deciding it, and
      // Ben's rating stays at 300.
      const { body } = await act(ben, id, 'forfeit', { cause: 'disconnect' });
      expect(body.challenge.state).toBe('cancelled');
      expect((await ben.get('/user/profile')).body.state.profile.elo).toBe(300);
    },
  );

  it('keeps a player out of a second one, from a second window too', async () => {
    const { service, ana, ben } = await start();
    const eve = service.as('eve');
    const invite = async (client: typeof ana, guest: string, id: string = randomUUID()) => {
      const { body } = await act(client, id, 'create', { participants: [guest] });
      return body.code ?? body.challenge.id;
    };
    await comeOnline(ben);
    // Eve has to invite Ben before his match begins, as he is unavailable to others during it.
    const invitation = await invite(eve, 'ben');
    const { id } = await launchMatch(ana, ben, 'ben');
    const isRefused = async () => {
      for (const entry of ['accept', 'ready'])
        expect((await act(ben, invitation, entry)).body.code).toBe('CHALLENGE_ACTIVE');
      expect(await invite(ben, 'eve')).toBe('CHALLENGE_ACTIVE');
      expect(await invite(service.as('cleo'), 'ben')).toBe('PLAYER_UNAVAILABLE');
    };
    await isRefused();
    // The reset takes the match off Ben's list but doesn't end it. He is still playing, so the
    // same refusals must follow.
    await ben.post('/social/challenges', { action: 'reset' });
    await isRefused();
    expect((await inboxOf(ben)).incoming.map((challenge) => challenge.id)).toEqual([invitation]);

    // Giving up does free him, and the invitation from before the match can still be accepted.
    await act(ben, id, 'forfeit', { cause: 'abandon' });
    expect((await act(ben, invitation, 'accept')).status).toBe(200);
  });

  it('lets a player sit in one room at a time', async () => {
    const { service, ana, ben } = await start();
    for (const client of [ana, ben]) await comeOnline(client);
    const rooms = { own: randomUUID(), entered: randomUUID(), open: randomUUID() };
    await act(ana, rooms.own, 'create', { participants: ['ben'] });
    await act(ben, rooms.own, 'accept');
    await act(service.as('cleo'), rooms.entered, 'create', { participants: ['ana'] });
    await act(service.as('eve'), rooms.open, 'create', { participants: ['ana'] });
    // By entering Cleo's room Ana gives up her own, which is cancelled although Ben had accepted.
    // The invitation from Eve stays open.
    await act(ana, rooms.entered, 'accept');
    const { hosted, incoming } = await inboxOf(ana);
    expect(hosted).toMatchObject({ id: rooms.own, state: 'cancelled' });
    expect(incoming.map(({ id }) => id).sort()).toEqual([rooms.entered, rooms.open].sort());

    // Moving on to Eve's room takes Ana out of Cleo's, which is cancelled as its one guest has
    // left.
    await act(ana, rooms.open, 'accept');
    const left = (await inboxOf(service.as('cleo'))).hosted;
    expect(left).toMatchObject({ state: 'cancelled', participants: [{ status: 'left' }] });

    // Hosting a room counts as leaving too: Eve's is cancelled without Ana having said so there.
    await act(ana, randomUUID(), 'create', { participants: ['ben'] });
    expect((await inboxOf(service.as('eve'))).hosted?.state).toBe('cancelled');
  });

  it('lets co-op partners begin again at once, without showing them the old game', async () => {
    const { ana, ben } = await start();
    await launchMatch(ana, ben, 'ben', { gameMode: 'coop' });
    // The roles are swapped and the first game is still running. The new one replaces it in both
    // inboxes, with nothing left over from the old.
    const { id } = await launchMatch(ben, ana, 'ana', { gameMode: 'coop' });
    expect(await inboxOf(ana)).toMatchObject({ hosted: null, incoming: [{ id }] });
    expect(await inboxOf(ben)).toMatchObject({ hosted: { id }, incoming: [] });
  });

  it('tells the partner of a player who leaves their co-op game for another match', async () => {
    const { service, ana, ben } = await start();
    const other = randomUUID();
    await comeOnline(ben);
    await act(service.as('cleo'), other, 'create', { participants: ['ben'] });
    const { id } = await launchMatch(ana, ben, 'ben', { gameMode: 'coop' });
    await act(ben, other, 'accept');
    // From the room there is still a way back.
    expect((await inboxOf(ana)).hosted).toMatchObject({ id, state: 'started' });
    // It's this report that ends the old game for Ana; accepting the other invitation left it
    // running.
    await act(ben, id, 'forfeit', { cause: 'disconnect' });
    expect((await inboxOf(ana)).hosted).toMatchObject({ id, state: 'finished' });
    expect((await inboxOf(ben)).incoming.map((challenge) => challenge.id)).toEqual([other]);
  });

  it('outlives a restart, with its leases given anew', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'quorravel-match-'));
    cleanups.push(() => rmSync(folder, { recursive: true, force: true }));
    const settings = { database: join(folder, 'service.db') };
    const first = await startTestService({ settings });
    // The first service is closed even if the launch fails, and before the second one opens the
    // same database file.
    const { id } = await launchMatch(first.as('ana'), first.as('ben'), 'ben').finally(first.close);

    let now = TEST_EPOCH + 29_000;
    // The function reads the variable at each call, so raising now below moves the clock of the
    // running service.
    const { ana, ben } = await start({ settings, clock: () => now });
    const anaLine = await openSocket(ana);
    const event = { action: 'match.event', challengeId: id, round: 1, targetId: 'ben', kind: 'attack' };
    // Ben is back later than Ana, and must not miss what she says.
    for (const payload of [1, 2]) anaLine.send({ ...event, payload });
    anaLine.send({ action: 'ping' });
    // The pong comes after the service has taken both events, so they were surely sent while Ben
    // had no socket. They must be kept for him and reach him ahead of the third.
    await anaLine.next('pong');
    const benLine = await openSocket(ben);
    anaLine.send({ ...event, payload: 3 });
    for (const payload of [1, 2, 3])
      expect(await benLine.next('match.event')).toMatchObject({ from: 'ana', payload });
    // On her old lease Ana would be gone before Ben's timeout is settled.
    await act(ben, id, 'eliminate', { cause: 'timeout' });
    now += 3000;
    await act(ana, id, 'heartbeat');
    await anaLine.next('challenge.changed');
    expect((await inboxOf(ana)).hosted?.match?.players).toMatchObject([
      { status: 'alive' },
      { reason: 'timeout' },
    ]);
  });

  it('is played across two processes on one PostgreSQL', async () => {
    let now = TEST_EPOCH;
    const clock = () => now;
    const { service, ana } = await start({ database: 'postgres', clock });
    const anaLine = await openSocket(ana);
    // The second service gets the database of the first and the same clock, so that the two share
    // their data and agree on the time.
    const { ben } = await start({ settings: { database: service.services.settings.database }, clock });
    const benLine = await openSocket(ben);
    const { id } = await launchMatch(ana, ben, 'ben');
    await Promise.all([inboxOf(ana), inboxOf(ben), anaLine.next('challenge.changed')]);
    const scope = { challengeId: id, round: 1 };

    // Equal messages must both arrive. The long string has 3 × 15,000 = 45,000 code units, among
    // them NUL, which a PostgreSQL text can't hold, and half of a surrogate pair. The fifty
    // numbers show whether the order is kept.
    const payloads = [
      'same',
      'same',
      '龍\u0000\ud83d'.repeat(15_000),
      ...Array.from({ length: 50 }, (_, n) => n),
    ];
    for (const payload of payloads)
      benLine.send({ ...scope, action: 'match.event', targetId: 'ana', payload });
    // The first unread event is taken at each step, so a lost, doubled or swapped one fails the
    // comparison.
    for (const payload of payloads) expect((await anaLine.next('match.event')).payload).toBe(payload);
    benLine.send({ ...scope, action: 'stream.subscribe', targetId: 'ana', watchId: 'w' });
    const { connectionId } = await anaLine.next('stream.watch');
    anaLine.send({ ...scope, action: 'stream.send', connectionId, kind: 'board' });
    expect(await benLine.next('stream.message')).toMatchObject({ from: 'ana' });

    // Ben's health came through the other process than his request does.
    anaLine.send({ ...scope, action: 'rank.update', score: 9, health: 10 });
    benLine.send({ ...scope, action: 'rank.update', score: 1, health: 20 });
    await Promise.all([anaLine.next('rank.update'), benLine.next('rank.update')]);
    await Promise.all(
      [ana, service.as('ben')].map((client) => act(client, id, 'eliminate', { cause: 'timeout' })),
    );
    const { db } = service.services;
    // The clock may move on only when Ben's health is in the stored match, or the two timeouts
    // could be settled without it.
    await eventually(async () =>
      expect((await db.selectFrom('challenge').select('document').execute())[0].document).toContain(
        '"health":20',
      ),
    );
    now += 3000;
    // Both ran out of time, and health decides ahead of score: Ben wins with 20 against 10, though
    // his score is 1 against 9.
    await eventually(async () =>
      expect((await inboxOf(ben)).incoming[0].match?.result?.winnerId).toBe('ben'),
    );
    expect((await ben.get('/user/profile')).body.state.profile.elo).toBe(316);

    // The listeners are set before the connections are cut, so that a quick close isn't missed.
    // The sockets of both processes have to close.
    const closed = Promise.all([anaLine, benLine].map(({ socket }) => once(socket, 'close')));
    await sql`select pg_terminate_backend(pid) from pg_stat_activity where application_name = 'quorravel-link'`.execute(
      db,
    );
    await closed;
  });
});

it('opens a socket once for a ticket, in time, and from an allowed page', async () => {
  const { service, ana } = await start();
  const ticket = async (): Promise<string> => (await ana.post('/social/realtime')).body.url;
  // A refused handshake gives an error whose message ends with the HTTP status, so its last three
  // characters are enough to compare.
  const attempt = (url: string, origin?: string) =>
    once(new WebSocket(url, { origin }), 'open').then(
      () => 'open',
      (error) => error.message.slice(-3),
    );
  const url = await ticket();
  expect(url).toMatch(/^ws:\/\/127\.0\.0\.1:\d+\/social\/socket\?ticket=/);
  expect(await attempt(url, 'https://elsewhere.example')).toBe('403');
  // The attempt from the foreign page didn't use up the ticket, as the same address still opens a
  // socket here. After that it is spent.
  expect(await attempt(url, 'http://localhost:5173')).toBe('open');
  expect(await attempt(url)).toBe('401');
  const late = await ticket();
  service.advance(30_000);
  expect(await attempt(late)).toBe('401');
});

it('ends a socket that is not renewed in time, whatever its owner says', async () => {
  const { ana } = await start();
  // The spy has to be in place before the socket opens, to record the timer that is set for it.
  // The real setTimeout still runs.
  const timers = vi.spyOn(globalThis, 'setTimeout');
  cleanups.push(() => timers.mockRestore());
  const { socket } = await openSocket(ana);
  // Finds the timer of 960,000 ms, which is 16 minutes, and calls its callback by hand instead of
  // waiting. Without such a timer the socket would stay open and the test would time out.
  const [end] = timers.mock.calls.find(([, ms]) => ms === 960_000) ?? [];
  const closed = once(socket, 'close');
  end?.();
  await closed;
});
