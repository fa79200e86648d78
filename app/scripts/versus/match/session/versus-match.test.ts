// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { showDeathAnnouncement } from '../../../game/outcome/game-over/death-announcement';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import { takeLeftMatch } from './left-match';
import { recorder, snapshot, standing } from './match.fixture';
import { createVersusMatch } from './versus-match';
import type { VersusMatch, VersusMatchBridge } from './versus-match-types';

let match: VersusMatch;
/**
 * The recorder's list: calls to bridge members that the setup below doesn't provide, such as
 * onExit and onResult.
 */
let calls: unknown[][];
/**
 * A mock of its own, so that tests can make it fail. Its calls are not in the list above.
 */
const send = vi.fn<VersusMatchBridge['send']>();
const count = (name: string) => calls.filter(([called]) => called === name).length;
const actions = () => send.mock.calls.map(([action]) => action);
/**
 * Undefined when the element isn't there, which tests use to check that something has gone.
 */
const text = (selector: string) => document.querySelector(selector)?.textContent;

beforeEach(() => {
  // Comes before the match is created, so that its timers are under the tests' control.
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="stage"></div>';
  // The mock outlives a test, so its calls and a rejection set by an earlier test are dropped
  // here.
  send.mockReset().mockResolvedValue(undefined);
  const bridge = recorder<VersusMatchBridge>({
    environment: {
      window: window as RuntimeWindow,
      document,
      windowStore: sessionStorage,
      navigator,
      performance,
      // Looks up window.setTimeout at the time of the call, so the timer in force then is used.
      startTimeout: (run, ms) => window.setTimeout(run, ms),
      cancelTimeout: (timer) => window.clearTimeout(timer ?? undefined),
      startInterval: (run, ms) => window.setInterval(run, ms),
      cancelInterval: (timer) => window.clearInterval(timer ?? undefined),
    },
    user: () => ({ sub: 'ana' }),
    language: () => 'en',
    botScores: () => ({ 'bot:1': 40 }),
    // Health falls to 0 once the game has been told to stop. A report that still says 900 shows
    // that the rank was read before that.
    ownRank: () => ({ score: 70, health: count('onEliminated') ? 0 : 900 }),
    send,
  });
  calls = bridge.calls;
  match = createVersusMatch(bridge.deps);
});

afterEach(() => {
  // After a reset no timer may be left. The count is taken while the fake timers are still
  // installed, as it covers only those.
  match.reset();
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

it('beats every ten seconds, whatever the clock says, and forfeits only when the page goes', async () => {
  // Each send fails here, and the beats must go on all the same.
  send.mockRejectedValue(new Error('lost'));
  match.ingest(snapshot());
  // Sets the clock back an hour. A beat timed by the date instead of an interval would stall.
  vi.setSystemTime(Date.now() - 3_600_000);
  // The first beat goes out at once, the second after 10,000 ms, and the third would come at
  // 20,000. So two are expected at 19,999.
  await vi.advanceTimersByTimeAsync(19_999);
  // Hiding the page is not leaving it: this must add neither a beat nor a forfeit.
  document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
  expect(actions()).toEqual(['heartbeat', 'heartbeat']);
  window.dispatchEvent(new Event('pagehide'));
  expect(send).toHaveBeenLastCalledWith('forfeit', 'm1', {
    data: { cause: 'disconnect', botScores: { 'bot:1': 40 } },
    keepalive: true,
  });
  expect(match.canPlay('m1')).toBe(false);
  // Another player's id neither matches nor uses up the note. Ana's first call takes it, and her
  // second finds nothing.
  expect(['ben', 'ana', 'ana'].map((id) => takeLeftMatch(sessionStorage, id))).toEqual([false, true, false]);
});

it('reports a death as soon as the heartbeat under way returns', async () => {
  match.ingest(snapshot());
  // The first loss is recorded, and the second call is refused because the player is already out.
  expect([match.eliminate('eliminate', 'skull'), match.eliminate()]).toEqual([true, false]);
  // The heartbeat's promise hasn't settled yet, so the report is still held back.
  expect(actions()).toEqual(['heartbeat']);
  // Advancing by zero lets pending promises settle without moving the time.
  await vi.advanceTimersByTimeAsync(0);
  expect(send).toHaveBeenLastCalledWith('eliminate', 'm1', {
    data: { cause: 'skull', score: 70, health: 900, botScores: { 'bot:1': 40 } },
  });
  // Long enough for the announcement to end. No panel follows, because no snapshot has brought a
  // result.
  await vi.advanceTimersByTimeAsync(3000);
  expect([count('onEliminated'), match.visible()]).toEqual([1, false]);
});

it('shows the tray after the announcement, and closes it without a forfeit', async () => {
  match.ingest(snapshot());
  // The finish is in milliseconds and the start below in seconds. 1.7e9 seconds are 1.7e12 ms,
  // which leaves 150,000 ms or 2.5 minutes, shown as 3.
  const result = { winnerId: 'ben', standings: standing(2, 1234, -12), finishedAt: 1.7e12 + 150_000 };
  match.ingest(snapshot({ revision: 2, out: { ana: 'skull' }, result, startedAt: 1.7e9 }));
  // One millisecond short of the announcement's 3000, so that the next step pins the moment at
  // which the panel appears.
  await vi.advanceTimersByTimeAsync(2999);
  expect(match.visible()).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(text('[data-tray="silver"] .vs-result-main')).toBe('You loseDeath by skull−12ELOPlay time 3 min');
  expect(text('.vs-result-footer')).toBe('BEN won the match.Your ELO 1,234 → 1,222Close');
  // Enter drops no piece, so it closes the panel even in its first second.
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  // The match was already over, so closing it sends nothing beyond the first heartbeat.
  expect([match.visible(), count('onResult'), count('onExit'), actions()]).toEqual([
    false,
    1,
    1,
    ['heartbeat'],
  ]);
});

// Each row gives the round, then the expected onMissed count and whether the player is still
// joined. Only round 1 counts as a missed start.
it.each([
  ['lets go of a player whom the first world did not wait for', 1, [1, false]],
  ['keeps a player whom a later world did not wait for, until the result', 2, [0, true]],
])('%s', async (_, round, expected) => {
  const roster = ['ana', 'ben', 'cy'];
  const out = { ana: 'disconnect' } as const;
  match.ingest(snapshot({ roster, world: { phase: 'preparing', round } }));
  match.ingest(snapshot({ roster, revision: 2, out, world: { phase: 'playing', round } }));
  expect([count('onMissed'), match.joined()]).toEqual(expected);
  match.ingest(snapshot({ roster, revision: 3, out, result: { winnerId: 'ben' } }));
  await vi.advanceTimersByTimeAsync(3000);
  // Both players get their result once, for the rating. The panel appears only for the one who was
  // still joined, so the second expected value serves again.
  expect([count('onResult'), match.visible()]).toEqual([1, expected[1]]);
});

it('celebrates the later of two deaths', () => {
  const roster = ['ana', 'ben', 'cy'];
  match.ingest(snapshot({ roster }));
  // Both deaths arrive in one snapshot. Ben has elimination order 1 and cy 2, so cy is announced,
  // and it is celebrated because ana has won.
  match.ingest(
    snapshot({ roster, revision: 2, out: { ben: 'skull', cy: 'timeout' }, result: { winnerId: 'ana' } }),
  );
  expect(text('[data-celebrate="true"] .death-announcement-title')).toContain('CY');
});

// The flag decides whether a match is under way when the reset comes, and with it who owns the
// announcement.
it.each([
  ['ends the announcement of a death in it', true],
  ['leaves the announcement to a game that the player plays alone', false],
])('an account that changes %s', async (_, isInMatch) => {
  if (isInMatch) match.ingest(snapshot());
  const completed = showDeathAnnouncement(document, {
    cause: 'skull',
    language: 'en',
    startTimeout: (run, ms) => window.setTimeout(run, ms),
    cancelTimeout: (timer) => window.clearTimeout(timer ?? undefined),
  });
  match.reset();
  await vi.advanceTimersByTimeAsync(3000);
  // The promise gives true when the announcement ran to its end and false when it was cut short,
  // the opposite of the flag.
  expect(await completed).toBe(!isInMatch);
});

it('stops a game that still runs when it leads out of it', () => {
  // No one is out and no result has come, so exit() itself has to stop the game before it leads
  // out.
  match.ingest(snapshot());
  match.exit();
  expect([count('onEliminated'), count('onExit'), match.joined()]).toEqual([1, 1, false]);
});

it('counts the place itself when the standings give none', () => {
  // The fixture's standings are empty. Ana is the first out of five, with b out after her and
  // three still alive, which makes her fifth. The data-place attribute reads 4 here while the text
  // gives 5.
  match.ingest(
    snapshot({
      roster: ['ana', 'b', 'c', 'd', 'e'],
      out: { ana: 'score', b: 'score' },
      result: { winnerId: 'e' },
    }),
  );
  expect(text('[data-tray="steel"][data-place="4"] .vs-result-place')).toBe('5');
});

it('lets a beaten racer wait undisturbed, or abandon', () => {
  const world = { mode: 'campaign_race' } as const;
  match.ingest(snapshot({ world }));
  // Only this client knows of the loss so far, and the panel is there without any timer being
  // advanced.
  match.eliminate('eliminate', 'deathmatch');
  expect(text('.vs-result-confirming')).toBe('Confirming the result…');
  const button = document.querySelector('button');
  match.ingest(snapshot({ world, revision: 2 }));
  // The same element, not just an equal one: rebuilding the card would take the focus from the
  // button.
  expect(document.querySelector('button')).toBe(button);

  // The fingers still play: what drops a piece doesn't give up a possible win, nor does anything at first.
  const isLeft = () => send.mock.calls.some(([action]) => action === 'forfeit');
  // Returns a function, so that the key is pressed when a loop calls it and not when the lists are
  // built.
  const key = (name: string) => () => void window.dispatchEvent(new KeyboardEvent('keydown', { key: name }));
  // Only the given index reports a fresh press. Button 0 stands among the drops below and button 1
  // among the ways to leave.
  const pad = (pressed: number) => () =>
    void match.handleGamepad({} as Gamepad, 0, (index) => index === pressed);
  const drops = [key(' '), pad(0)];
  const leaves = [key('Enter'), key('Escape'), pad(1), () => button?.click()];
  // All of these fall in the panel's first second, in which even the ways to leave do nothing.
  for (const press of [...drops, ...leaves]) press();
  // The second is over now. What drops a piece still must not leave, since the race may yet be
  // won.
  vi.advanceTimersByTime(1000);
  for (const press of drops) press();
  // Covers both loops at once: none of the presses so far has sent a forfeit.
  expect(isLeft()).toBe(false);
  button?.click();
  expect(send).toHaveBeenLastCalledWith('forfeit', 'm1', {
    data: { cause: 'abandon', botScores: { 'bot:1': 40 } },
    keepalive: true,
  });
});

it('a result is not closed by the fingers that still play', () => {
  match.ingest(snapshot());
  match.ingest(snapshot({ revision: 2, out: { ben: 'skull' }, result: { winnerId: 'ana' } }));
  // Small steps stop within 50 ms of the panel's appearance, so the first drop falls well inside
  // its calm second.
  while (!match.visible()) vi.advanceTimersByTime(50);
  const drop = () => window.dispatchEvent(new KeyboardEvent('keydown', { key: ' ' }));
  drop();
  expect(count('onExit')).toBe(0);
  // With a final result there is no win left to lose, so after the calm second the space key
  // closes the panel too.
  vi.advanceTimersByTime(1000);
  drop();
  expect(count('onExit')).toBe(1);
});

it('delivers an old result once, ignores stale snapshots, and ends when cancelled', () => {
  match.ingest(snapshot());
  // It has the same revision as the snapshot before it, so the death in it is ignored and ana can
  // still play.
  match.ingest(snapshot({ out: { ana: 'skull' } }));
  // A finished match with another id arrives twice, the second time with a higher revision. Its
  // result is still delivered only once and doesn't disturb the running match.
  for (const revision of [1, 2]) match.ingest(snapshot({ id: 'old', revision, result: {} }));
  expect([count('onResult'), match.canPlay('m1'), match.visible()]).toEqual([1, true, false]);
  // A cancelled match stops the game and leads out at once, without a panel and without a forfeit.
  match.ingest(snapshot({ revision: 2, state: 'cancelled' }));
  expect([count('onEliminated'), count('onExit'), actions()]).toEqual([1, 1, ['heartbeat']]);
});

it('tells a player who is out that the others play on, and lets go of him', async () => {
  // Three players, so that two are left to play on when ana is out.
  match.ingest(snapshot({ roster: ['ana', 'ben', 'cy'] }));
  match.eliminate('eliminate', 'deathmatch');
  await vi.advanceTimersByTimeAsync(1500);
  expect(text('.vs-out-notice')).toBe('EliminatedThe others play on.Leave match');
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  // The notice has gone with the exit, so its text is undefined.
  expect([text('.vs-out-notice'), count('onExit')]).toEqual([undefined, 1]);
});

it.each(['coop', 'versus'] as const)(
  'leaves an abandoned %s game once that is announced',
  async (gameMode) => {
    match.ingest(snapshot({ gameMode }));
    match.eliminate('abandon');
    // The exit waits for the announcement of the loss, which takes 3000 ms in both modes.
    expect(count('onExit')).toBe(0);
    await vi.advanceTimersByTimeAsync(3000);
    expect(count('onExit')).toBe(1);
  },
);
