/*
 * Tests the dialogs that two players share, the step to the next level and the closing of helper
 * tips. The helpers wrap sessions in recorded callbacks: `dialogPair` joins a host and a guest
 * whose packets move only on `deliver`, while `advanceSide` gives a single player whose partner is
 * played by handmade packets. Most checks compare logs or recorded calls, so the order of events
 * matters as much as their presence.
 */
import { expect, test, vi } from 'vitest';
import { createCoopRuntimeState } from '../runtime-state';
import type { CoopPacket } from '../wire/packets';
import { createCoopHelperMailbox } from './helper-mailbox';
import { createCoopHelperIntroRouter } from './helper-router';
import { type CoopLevelAdvanceSnapshot, createCoopLevelAdvance } from './level-advance';
import { createCoopModalSession } from './modal';

function dialogSide(index: number) {
  const side = { level: 1, blocked: false, outbox: [] as CoopPacket[], log: [] as string[] };
  // Holds the latest callbacks that the session handed out, so a test can fire the timer or close
  // an introduction itself.
  const hooks = { announce() {}, closeIntro() {} };
  const modal = createCoopModalSession({
    enabled: () => true,
    playerIndex: () => index,
    hostIndex: () => 0,
    level: () => side.level,
    // Stores a copy, so later changes to the payload's own fields do not reach a packet already
    // sent.
    send: (_kind, payload) => side.outbox.push({ ...payload }) > 0,
    setBlocked: (blocked) => Object.assign(side, { blocked }),
    stop() {},
    // No clock runs. The callback is kept for the test to call, and 1 merely serves as the timer's
    // handle.
    startInterval(announce) {
      hooks.announce = announce;
      return 1;
    },
    cancelInterval() {},
    showIntro(key, closed) {
      side.log.push(`intro ${key}`);
      hooks.closeIntro = closed;
    },
    view: () => ({
      open: ({ id }, spectator) => void side.log.push(`${spectator ? 'watch' : 'play'} ${id}`),
      action: (_entry, _action, sender, suggestion) =>
        side.log.push(`${suggestion ? 'hint' : 'act'} ${sender}`),
      resume: () => side.log.push('resume'),
      start() {},
      finish() {},
      reset() {},
    }),
  });
  // Extends `side` itself instead of copying it, so the callbacks above and the tests see the same
  // `blocked`, `level` and logs.
  return Object.assign(side, { modal, hooks });
}

function dialogPair() {
  const [host, guest] = [dialogSide(0), dialogSide(1)];
  async function deliver() {
    // Several rounds let answers to answers arrive, and the await gives pending promise callbacks
    // a turn between them.
    for (let round = 0; round < 6; round++) {
      for (const packet of host.outbox.splice(0)) guest.modal.receive(packet);
      for (const packet of guest.outbox.splice(0)) host.modal.receive(packet);
      await null;
    }
  }
  // Both act before anything is delivered, so their packets cross on the way.
  async function both(act: (side: typeof host) => unknown) {
    act(host);
    act(guest);
    await deliver();
  }
  return { host, guest, deliver, both };
}

test('two choices at once come one after the other, and nobody plays on between them', async () => {
  const { host, guest, deliver, both } = dialogPair();
  // The guest asks first, yet the logs below show the host's dialog `h` played before `g`.
  guest.modal.request('cards', {}, () => guest.log.push('paid'), 'g');
  host.modal.request('cards', {}, undefined, 'h');
  // Until the two sides have exchanged packets, even the player who asked cannot act.
  expect(host.modal.action({})).toBe(false);
  await deliver();
  // The guest only watches `h`: a real action is refused, a suggestion goes through.
  expect([guest.modal.action({}), guest.modal.action({}, { suggestion: true })]).toEqual([false, true]);
  // Player 1 does not own `h`, so an action sent in that name without the suggestion mark is
  // refused on arrival too.
  expect(host.modal.receive({ op: 'action', level: 1, id: 'h', sender: 1, suggestion: false })).toBe(false);
  await both(({ modal }) => modal.complete());
  // `h` is done on both sides, but `g` follows at once, so the games stay blocked in between.
  expect([host.blocked, guest.blocked]).toEqual([true, true]);
  await both(({ modal }) => modal.complete());
  expect(host.log).toEqual(['play h', 'hint 1', 'watch g', 'resume']);
  // The guest's own continuation, `paid`, runs before the game resumes, and `resume` comes once,
  // not after each dialog.
  expect(guest.log).toEqual(['watch h', 'hint 1', 'play g', 'paid', 'resume']);
  expect([host.blocked, guest.blocked]).toEqual([false, false]);
});

test('introductions wait for a late host, show what either lacks, and hold a dialog back', async () => {
  const { host, guest, deliver, both } = dialogPair();
  // The guest reaches level 2 while the host is still on level 1, so its first announcement comes
  // too early.
  guest.level = 2;
  guest.modal.startIntro(['air', 'team'], () => guest.log.push('go'));
  await deliver();
  host.level = 2;
  host.modal.startIntro(['team'], () => host.log.push('go'));
  // Asked for while introductions are still due; the logs show it opening only after `go`.
  guest.modal.request('jackpot', {}, undefined, 'j');
  // Plays the part of the timer's next tick: the guest announces itself again, now that the host
  // is on the same level.
  guest.hooks.announce();
  await deliver();
  // One round of closing for each introduction. The host asked only for `team` but is shown `air`
  // as well, because the guest lacks it.
  await both(({ hooks }) => hooks.closeIntro());
  await both(({ hooks }) => hooks.closeIntro());
  expect(host.log).toEqual(['intro team', 'intro air', 'go', 'watch j']);
  expect(guest.log).toEqual(['intro team', 'intro air', 'go', 'play j']);
});

function advanceSide(fields: Partial<CoopLevelAdvanceSnapshot> = {}) {
  const snapshot: CoopLevelAdvanceSnapshot = {
    ...{ coopMode: true, peerId: 'bo', level: 3, pending: { nextLevel: 4 } },
    ...{ bonusPhase: 'time', waitingForSpace: false },
    ...fields,
  };
  const calls = { send: vi.fn(() => true), resume: vi.fn(), completeMissions: vi.fn() };
  const advance = createCoopLevelAdvance({
    ...calls,
    // Hands out the same object each time, so what `settleBonus` changes in it is seen at the next
    // reading.
    snapshot: () => snapshot,
    rememberEvent: createCoopRuntimeState().rememberEvent,
    // Ends the tally at once instead of over time. It may name `advance` because it runs only
    // after that constant has been set.
    settleBonus() {
      Object.assign(snapshot, { bonusPhase: 'done', waitingForSpace: true });
      advance.markReady();
    },
  });
  return { advance, ...calls };
}

test("the partner's confirmation ends the own tally, and the level advances once", () => {
  const { advance, send, resume, completeMissions } = advanceSide();
  const packet = { kind: 'coop_level_continue', level: 3, nextLevel: 4, ready: true };
  // Belongs to level 2 while this side is on level 3, so it must have no effect.
  advance.receivePacket({ ...packet, level: 2, eventId: 'old' });
  expect(completeMissions).not.toHaveBeenCalled();
  // The event ids differ, so the filter for repeats lets both through; that the level resumes only
  // once is up to the advance itself.
  for (const eventId of ['a', 'b']) advance.receivePacket({ ...packet, eventId });
  expect(completeMissions).toHaveBeenCalled();
  expect(send).toHaveBeenCalledWith('coop_level_ready', { level: 3, nextLevel: 4 });
  expect(resume).toHaveBeenCalledOnce();
});

test('two finished tallies wait until somebody confirms', () => {
  const { advance, resume } = advanceSide({ bonusPhase: 'done', waitingForSpace: true });
  advance.markReady();
  // Carries no `ready: true`, so it tells of a finished tally but confirms nothing.
  advance.receivePacket({ kind: 'coop_level_ready', level: 3, nextLevel: 4, eventId: 'a' });
  expect(resume).not.toHaveBeenCalled();
  advance.requestContinue();
  expect(resume).toHaveBeenCalledOnce();
});

// Each case adds one mark to an otherwise valid pending level, which shows that the mark alone
// causes the refusal.
test.each([{ gameComplete: true }, { editorReturn: true }, { versusLevel: 3 }] as const)(
  '%o is no advance for two',
  (end) => {
    expect(advanceSide({ pending: { nextLevel: 4, ...end } }).advance.requestContinue()).toBe(false);
  },
);

test("the partner's close ends the same tip without an echo, also one that opens later", () => {
  const state = createCoopRuntimeState();
  // Runs queued work immediately, so the test can check results without awaiting.
  const mailbox = createCoopHelperMailbox({ enqueueMicrotask: (work) => work() });
  const closes: unknown[] = [];
  const tip = {
    active: true,
    helperKey: 'bomb',
    // Notes the flag as it stands during the close: true shows that the close is being applied on
    // the partner's behalf.
    close: () => closes.push([tip.helperKey, state.applyingHelperClose]),
  };
  const router = createCoopHelperIntroRouter({
    ...{ state, mailbox, isCoop: () => true, isRunning: () => true, tip: () => tip },
    creatorHint: () => ({ key: '', hide() {} }),
    controlsIntro: () => ({ active: () => false, helperKey: () => 'controls', close() {} }),
    missionOf: () => undefined,
    showMissionIntro: () => false,
    resumeAfterHelper() {},
  });
  // The open tip is `bomb`, so only that key closes something now.
  expect([router.close('skull'), router.close('controls'), router.close('bomb')]).toEqual([
    false,
    false,
    true,
  ]);
  // The close for `skull` came before its tip was open. The mailbox kept it and carries it out as
  // soon as the tip is announced.
  tip.helperKey = 'skull';
  mailbox.notifyOpened('skull', router.close);
  expect(closes).toEqual([
    ['bomb', true],
    ['skull', true],
  ]);
  // The flag must fall again, or the player's own next close would pass for the partner's.
  expect(state.applyingHelperClose).toBe(false);
});

test('a last level won alone is told once, and ends it for the partner without making anybody ready', () => {
  const winner = advanceSide({
    level: 5,
    pending: { gameComplete: true } as CoopLevelAdvanceSnapshot['pending'],
  });
  winner.advance.tellWin();
  // A second call stands for the next frame; the list of sent packets below still holds a single
  // entry.
  winner.advance.tellWin();
  // The pending level names no successor, so the packet's next level is the current one plus one:
  // 5 gives 6.
  const told = { level: 5, nextLevel: 6, ready: false };
  expect(winner.send.mock.calls).toEqual([['coop_level_ready', told]]);

  const partner = advanceSide({ level: 5, pending: { nextLevel: 6 } as CoopLevelAdvanceSnapshot['pending'] });
  partner.advance.receivePacket({ kind: 'coop_level_ready', eventId: 'won', ...told });
  expect(partner.completeMissions).toHaveBeenCalledOnce();
  // The reported win has made neither side ready, so this confirmation alone does not resume the
  // game.
  partner.advance.requestContinue();
  expect(partner.resume).not.toHaveBeenCalled();
});
