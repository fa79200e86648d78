// @vitest-environment happy-dom

import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createGamepadButtonGlyphs } from '../../input/gamepad/gamepad-button-glyphs';
import { DEFAULT_VERSUS_RULES } from '../../rules/versus/versus-rules';
import type { Challenge } from '../../rules/wire/challenge';
import { noteLeftMatch } from '../match/session/left-match';
import { createVersusMatch } from '../match/session/versus-match';
import { createVersusWorlds } from '../world-picker/versus-worlds';
import { guest, invitation, refusal, setUpChallenges, started } from './challenges.fixture';
import { createVersusInvitationAudioUnlock } from './invitation-audio-unlock';

let game: ReturnType<typeof setUpChallenges>;
/**
 * Moves the fake clock and lets promises settle along the way. With no argument it still flushes
 * the promise callbacks that are due, which is how the tests wait for an answer.
 */
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
/** True when the notice kept the key to itself. */
const key = (name: string, target: EventTarget = window) =>
  !target.dispatchEvent(new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true }));
const texts = (selector: string) =>
  [...game.notice.querySelectorAll(selector)].map((element) => element.textContent);
/**
 * The player hosts here, and in joined() the player is a guest who has accepted. The two helpers
 * cover both sides of a waiting challenge.
 */
const room = (changes: Partial<Challenge> = {}) =>
  invitation({ host: guest('me'), participants: [guest('Ben')], ...changes });
/**
 * Revision 2 places it after a plain invitation, because a snapshot that is not newer than the one
 * held is ignored.
 */
const joined = (changes: Partial<Challenge> = {}) =>
  invitation({ revision: 2, participants: [guest('me', 'accepted')], ...changes });

beforeEach(() => {
  // The fake clock has to stand before the service is built, so that timers started during the
  // setup are fake too and can be counted at the end.
  vi.useFakeTimers();
  game = setUpChallenges();
});

afterEach(() => {
  game.service.release();
  // Counted before the real timers return, since the count exists only on the fake clock. The
  // expectation comes last, so a failure here does not leave the next test on a fake clock.
  // Release must leave no timer running and nothing in the body.
  const timersLeft = vi.getTimerCount();
  vi.useRealTimers();
  expect([timersLeft, document.body.children.length]).toEqual([0, 0]);
});

describe('the inbox', () => {
  it('takes only newer snapshots that concern the player, and announces an invitation once', async () => {
    game.server.ignoredIds = ['old'];
    await game.deliver(
      invitation(),
      invitation({ id: 'old' }),
      invitation({ id: 'other', participants: [guest('Ben')] }),
    );
    // The same revision with another host changes nothing, so Ana stays. Revision 2 then replaces
    // her, and the angle brackets in the new name must come out as text: read as markup, the
    // textContent would be just Eve.
    await game.deliver(invitation({ host: guest('Eve') }));
    expect(texts('.challenge-name')).toEqual(['Ana']);
    await game.deliver(invitation({ host: guest('<b>Eve</b>'), revision: 2 }));
    expect(texts('.challenge-name')).toEqual(['<b>Eve</b>']);
    expect(game.lobby.onInvitationReceived).toHaveBeenCalledOnce();
    await game.deliver();
    expect(game.notice.hidden).toBe(true);
  });

  it('drops an inbox that raced a mutation, and fetches again', async () => {
    await game.deliver();
    // Keeps the inbox answer under way until arrive() is called. The send finishes in between, so
    // the inbox that arrives late is empty and knows nothing of the new room; taking it would wipe
    // the room out.
    let arrive = () => {};
    game.server.inboxDelay = new Promise((resolve) => {
      arrive = resolve;
    });
    const stale = game.service.refresh();
    await wait();
    game.server.answer.mockReturnValue(room());
    await game.service.send(['Ben']);
    arrive();
    await stale;
    expect(game.service.hosted()?.id).toBe('c1');
    // The third fetch is the repeat, after the one of the delivery and the stale one.
    await wait(80);
    expect(game.server.fetches).toBe(3);
  });

  it('hears that the match has begun from an inbox that raced one', async () => {
    await game.deliver(joined());
    game.server.challenges = [started({}, { revision: 3 })];
    // The change of piece is refused while a fetch is under way, and that fetch already carries
    // the started match. The preparing view shows that its news gets through although the two
    // overlapped.
    game.server.answer.mockRejectedValue(refusal(409, 'CHALLENGE_CLOSED'));
    const fetched = game.service.refresh();
    await game.service.changePiece(1, joined());
    await fetched;
    expect(game.notice.dataset.view).toBe('preparing');
  });

  // Over the same twenty seconds an empty inbox leads to three fetches and a waiting room to five.
  it.each([
    [[], 3],
    [[room()], 5],
  ])('polls faster while something waits', async (challenges, fetches) => {
    await game.deliver(...challenges);
    await wait(20_000);
    expect(game.server.fetches).toBe(fetches);
  });
});

describe('a match that ends without a result', () => {
  const calledOff = (changes: Partial<Challenge> = {}) => invitation({ state: 'cancelled', ...changes });

  it.each([
    ['versus', ['Challenge canceled', 'This match does not change ELO.']],
    ['coop', ['Challenge canceled']],
  ] as const)('is told in %s, for a while', async (gameMode, words) => {
    game.onMatchExit(calledOff({ gameMode }));
    expect(texts('.challenge-identity > *')).toEqual(words);
    await wait(10_000);
    expect(game.notice.hidden).toBe(true);
  });

  it('needs no word to whoever has called it off', async () => {
    // Calling off goes first and names the id of the challenge that then exits. The same exit
    // without it shows the notice, as the cases above do.
    await game.cancelSelection('c1');
    game.onMatchExit(calledOff());
    expect(game.notice.hidden).toBe(true);
  });

  it('takes the choice of the first world along when it begins without its player', async () => {
    // The service from beforeEach has to go first, because afterEach releases just the one that
    // game holds by then. The new one uses the real match and world picker, so the overlay really
    // enters the page.
    game.service.release();
    game = setUpChallenges({ createMatch: createVersusMatch, createWorlds: createVersusWorlds });
    const choosing = started({ phase: 'selecting', round: 0, chooserId: 'me' });
    await game.deliver(choosing);
    const isChoosing = () => document.querySelector('.vs-world-overlay') !== null;
    const before = isChoosing();
    // Cloned, so that marking a player as eliminated does not also alter the snapshot that was
    // already delivered.
    const later = structuredClone({ ...choosing, revision: 2 });
    later.match!.players[1]!.status = 'eliminated';
    await game.deliver(later);
    expect([before, isChoosing(), texts('.challenge-identity > *').length]).toEqual([true, false, 2]);
  });

  it('is told to its player after a reload, behind whatever asks for an answer', async () => {
    // The note lies in sessionStorage, which outlives a reload of the page. The invitation is
    // shown ahead of it, and the note gets its turn once the inbox is empty.
    noteLeftMatch(sessionStorage, 'me');
    await game.deliver(invitation());
    expect(texts('.challenge-name')).toEqual(['Ana']);
    await game.deliver();
    expect(texts('.challenge-name')).toEqual(['You left the match']);
  });
});

it.each([
  ['leads out of a match', true],
  ["leaves the player's own game alone", false],
])('a sign-in that the service no longer takes %s, and is told', async (_, isInMatch) => {
  await game.deliver(started({ phase: 'playing' }));
  const { match } = game.service;
  vi.mocked(match.joined).mockReturnValue(isInMatch);
  game.server.refuses = true;
  game.service.sync();
  // Number() turns the case into a count of calls: one exit from a match, none from a solo game.
  // The message appears in both cases and goes away once the service takes the sign-in again.
  expect(vi.mocked(match.exit).mock.calls.length).toBe(Number(isInMatch));
  expect(texts('.challenge-identity > *')[0]).toBe('Your sign-in has run out');
  game.server.refuses = false;
  game.service.sync();
  expect(game.notice.hidden).toBe(true);
});

describe('decisions', () => {
  // A 503 counts as passing trouble, so the first send makes two requests; the 409 refusals are
  // final and make one each. Of the four ids the first three agree, since the invitation still
  // goes to Ben alone, though Eve's entry is gone from the second argument. Inviting Eve brings a
  // new id.
  it('repeats a create once, and keeps its id until the invitation changes', async () => {
    game.server.answer.mockRejectedValue(refusal(503));
    const first = game.service.send(['Ben'], { Ben: 'ben@example.com', Eve: 'eve@example.com' });
    await wait(1300);
    expect([await first, game.service.error()]).toEqual([
      false,
      'Could not update the challenge. Try again.',
    ]);
    game.server.answer.mockRejectedValue(refusal(409, 'PLAYER_UNAVAILABLE'));
    await game.service.send(['Ben'], { Ben: 'ben@example.com' });
    await game.service.send(['Eve']);
    const ids = game.sent().map(({ challengeId }) => challengeId);
    expect(ids.map((id) => id === ids[0])).toEqual([true, true, true, false]);
    expect(game.sent()[0]).toMatchObject({ piece: 'rook', gameMode: 'versus', communityContentSupported: 1 });
    expect(game.service.error()).toBe('A selected player is no longer available.');
    await wait(3000);
    expect(game.service.error()).toBe('');
  });

  it('drops the answer that belongs to another account', async () => {
    // The account changes while the request is under way, before its answer is returned. The room
    // in that answer must then appear nowhere, and neither an error nor the busy state may stay
    // behind.
    game.server.answer.mockImplementation(() => {
      game.server.user = '';
      game.service.sync();
      return room();
    });
    expect(await game.service.send(['Ben'])).toBe(false);
    expect([game.service.hosted(), game.service.error(), game.service.busy()]).toEqual([null, '', false]);
  });

  // Just the campaign raced by world names a chooser, and that is the host although the one guest
  // left is a bot. The other two cases send no chooserId.
  it.each([
    ['deathmatch', 'world', undefined],
    ['campaign', 'full', undefined],
    ['campaign', 'world', 'me'],
  ] as const)(
    'starts %s (%s) without those who left, and lets no bot choose',
    async (missionsMode, campaignRaceMode, chooser) => {
      const bot = guest('bot:expert', 'accepted');
      await game.deliver(room({ participants: [guest('Ben', 'declined'), bot] }));
      game.server.answer.mockReturnValue(room({ revision: 2, participants: [bot] }));
      expect(await game.service.start({ missionsMode, campaignRaceMode })).toBe(true);
      // The order matters: Ben, who declined, is removed first, and the start follows on the room
      // of revision 2 that the removal returned.
      expect(game.sent()).toMatchObject([
        { action: 'remove', targetId: 'Ben' },
        { action: 'start', prepareWorlds: true, rules: { missionsMode } },
      ]);
      expect(game.sent()[1]?.chooserId).toBe(chooser);
    },
  );

  it('sends nothing for a room that is not ready, or for a bot that is none', async () => {
    // Without preflight an accepted guest is not yet ready, so canStart refuses the room. Of the
    // two bot actions, the first names a guest who is no bot, and the second a bot that this room
    // does not hold.
    await game.deliver(room({ preflight: false, participants: [guest('Ben', 'accepted')] }));
    expect(await game.service.start()).toBe(false);
    expect(await game.service.botAction('Ben', 'forfeit', 'c1')).toBe(false);
    expect(await game.service.botAction('bot:expert', 'cancel', 'c1')).toBe(false);
    expect(game.sent()).toEqual([]);
  });
});

describe('the notice', () => {
  it('names the guest of an open room who has yet to answer', async () => {
    await game.deliver(room({ participants: [guest('Ben', 'accepted'), guest('Cleo')] }));
    expect(texts('.challenge-name')).toEqual(['Cleo']);
  });

  it('accepts once with Enter, unlocks the sound and holds the player in the room', async () => {
    const getAudioCtx = vi.fn();
    createVersusInvitationAudioUnlock({ notice: game.notice, getAudioCtx });
    await game.deliver(invitation());
    const field = document.body.appendChild(document.createElement('input'));
    // False means that the event was let through: Backspace has nothing to leave yet, and an Enter
    // pressed in a text field belongs to that field.
    expect([key('Backspace'), key('Enter', field)]).toEqual([false, false]);
    field.remove();
    game.server.answer.mockResolvedValue(joined());
    // Both presses come before the answer can arrive, so the second meets a request that is still
    // under way and must not send another.
    key('Enter');
    key('Enter');
    await wait();
    expect(game.sent()).toMatchObject([{ action: 'accept', piece: 'rook', controlsGuideSupported: 1 }]);
    expect(getAudioCtx).toHaveBeenCalled();
    expect([key('Escape'), game.service.focused(), texts('button')]).toEqual([true, true, ['Leave room']]);
    await game.deliver(joined({ revision: 3, state: 'cancelled' }));
    expect(game.lobby.onRoomActive.mock.calls.map(([open]) => open)).toEqual([true, false]);
    expect(game.lobby.onFocus.mock.calls).toEqual([[true], [false]]);
  });

  // The first invitation is shown for 29 seconds and then stands 10 seconds behind a newer one,
  // which do not count. Turning back to it adds the last second, and at 30 it is declined. That
  // request fails with a 500 and is sent again, after which the second invitation takes its place.
  it('counts only the time in which an invitation is shown, and tries a failed decline again', async () => {
    await game.deliver(invitation());
    await wait(29_000);
    await game.deliver(invitation(), invitation({ id: 'c2', createdAt: 2 }));
    await wait(10_000);
    expect([texts('.challenge-pager'), game.sent()]).toEqual([['‹1 / 2›'], []]);
    game.server.answer.mockRejectedValue(refusal(500));
    game.notice.querySelector<HTMLElement>('[data-action="previous"]')?.click();
    await wait(1000);
    expect(game.sent()).toMatchObject([{ action: 'decline', challengeId: 'c1' }]);
    game.server.answer.mockResolvedValue(
      invitation({ revision: 2, participants: [guest('me', 'declined')] }),
    );
    await wait(5000);
    expect(game.notice.dataset.challengeId).toBe('c2');
    // A decline brought about by time asks the player for no confirmation.
    expect(game.lobby.confirm).not.toHaveBeenCalled();
  });

  it.each([
    ['hears a press during which it is drawn anew', {}, ['accept']],
    ['takes no press for another invitation', { id: 'c2' }, []],
  ])('%s', async (_, next, actions) => {
    await game.deliver(invitation());
    const accept = game.notice.querySelector<HTMLElement>('[data-action="accept"]')!;
    accept.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    // Arrives between pointerdown and pointerup. With the same id the press still accepts the
    // invitation in its newer form. With c2 it counts for nothing, or the player would answer an
    // invitation that was not on the screen when the press began.
    await game.deliver(invitation({ revision: 2, host: guest('Eve'), ...next }));
    window.dispatchEvent(new Event('pointerup'));
    // A browser gives no click to what has left the page.
    if (accept.isConnected) accept.click();
    await wait(100);
    expect([game.sent().map(({ action }) => action), texts('.challenge-name')]).toEqual([actions, ['Eve']]);
  });

  // Without focus on a button, Enter accepts. The redraw by revision 2 must not lose the focus, or
  // a player who had reached Decline would accept instead.
  it.each<[reached: 'accept' | 'decline' | null, sent: string]>([
    [null, 'accept'],
    ['accept', 'accept'],
    ['decline', 'decline'],
  ])('with the focus on %s, Enter sends %s, even when the card was drawn anew', async (reached, sent) => {
    await game.deliver(invitation());
    if (reached) game.notice.querySelector<HTMLElement>(`[data-action="${reached}"]`)!.focus();
    await game.deliver(invitation({ revision: 2 }));
    key('Enter');
    await wait();
    expect(game.sent()).toMatchObject([{ action: sent }]);
  });

  it('keeps the focus on a refused Decline, so that the next Enter declines again', async () => {
    await game.deliver(invitation());
    game.notice.querySelector<HTMLElement>('[data-action="decline"]')!.focus();
    game.server.answer.mockRejectedValue(refusal(500));
    for (const _press of [1, 2]) {
      key('Enter');
      // Gives the refusal time to arrive, so that the second press is not swallowed as a repeat of
      // the first. Had the focus been lost, that press would send an accept.
      await wait(100);
    }
    expect(game.sent().map(({ action }) => action)).toEqual(['decline', 'decline']);
  });

  it('keeps the focus on the button that turns to the next invitation', async () => {
    await game.deliver(invitation(), invitation({ id: 'c2', host: guest('Eve') }));
    game.notice.querySelector<HTMLElement>('[data-action="next"]')!.focus();
    // Two presses turn to the other invitation and back. Two different names show that both
    // reached the button, and nothing sent shows that neither was taken as an answer.
    const shown = ['Enter', 'Enter'].map((name) => {
      key(name);
      return texts('.challenge-name').join();
    });
    expect([new Set(shown).size, game.sent()]).toEqual([2, []]);
  });

  it('tells on its card that an answer failed, and leaves time for another', async () => {
    await game.deliver(invitation());
    // Leaves 100 ms of the 30 seconds. Were the time not extended by the failed accept, the
    // decline would follow almost at once; instead it is still absent 4 seconds later and there
    // after 5.2.
    await wait(29_900);
    game.server.answer.mockRejectedValue(refusal(500));
    game.notice.querySelector<HTMLElement>('[data-action="accept"]')?.click();
    await wait();
    expect(texts('.challenge-error')).toEqual(['Could not update the challenge. Try again.']);
    await wait(4000);
    expect(game.sent()).toMatchObject([{ action: 'accept' }]);
    await wait(1200);
    expect(game.sent()).toMatchObject([{ action: 'accept' }, { action: 'decline' }]);
  });

  it('lights the rule that the host changed, for a moment', async () => {
    await game.deliver(joined());
    expect(texts('.challenge-badge').join('|')).toBe(
      '1,000 XP|Versus Cards|Synchronized RNG|Death match|10 min|20,000 life|30%–90% speed|Up to 16 block types|20% special blocks',
    );
    await game.deliver(joined({ revision: 3, rules: { ...DEFAULT_VERSUS_RULES, xpPerUpgrade: 500 } }));
    await wait(500);
    // Draws the card again, so the mark is worked out anew and not just left over. It has to
    // survive a redraw at 500 ms and be gone from one at 1,150 ms.
    game.service.refreshLanguage();
    expect([texts('.is-changed'), texts('.challenge-level strong')]).toEqual([['500 XP'], ['Max']]);
    await wait(650);
    game.service.refreshLanguage();
    expect(texts('.is-changed')).toEqual([]);
    // Two snapshots of the joined room were delivered, but only the second changed a rule.
    expect(game.lobby.onRulesUpdated).toHaveBeenCalledOnce();
  });

  const friend = {
    ...guest('Ben'),
    status: 'available',
    friendship: 'accepted',
    canInvite: true,
    invitationPolicy: 'idle',
  } as const;

  // The 12 seconds behind the invitation and the 20 under the pointer do not count. The card is
  // shown for 4 seconds, then 5.999, and the last millisecond completes the ten. The same friend
  // with the status playing is turned down and gets no card.
  it('shows a friend for ten seconds, not counting the time behind an invitation or under the pointer', async () => {
    await game.deliver(invitation());
    expect(game.service.friendOnline({ ...friend, status: 'playing' })).toBe(false);
    game.service.friendOnline(friend);
    await wait(12_000);
    await game.deliver();
    await wait(4000);
    game.notice.dispatchEvent(new Event('pointerenter'));
    await wait(20_000);
    game.notice.dispatchEvent(new Event('pointerleave'));
    await wait(5999);
    expect(game.notice.hidden).toBe(false);
    await wait(1);
    expect(game.notice.hidden).toBe(true);
  });

  it.each(['invitation', 'friend'])(
    'leaves the buttons to a solo game until Y turns to the %s',
    async (card) => {
      game.lobby.isPressUsed.mockImplementation((press) => press === 'buttons');
      await game.deliver(...(card === 'invitation' ? [invitation()] : []));
      if (card === 'friend') game.service.friendOnline(friend);
      const pad = { buttons: [], axes: [0, 0] } as Partial<Gamepad> as Gamepad;
      // Presses are told through the callback, which is why the pad itself can have no buttons.
      // The result is true when the notice took the press and false when it is left to the game.
      const press = (pressed: number) => game.service.handleGamepad(pad, 0, (button) => button === pressed);
      expect([press(0), press(1), game.sent(), game.lobby.onFocus.mock.calls]).toEqual([
        false,
        false,
        [],
        [],
      ]);
      // Button 3 turns to the card, 1 goes back to the game, 3 turns to the card again and 0 acts
      // on it. For an invitation that sends one request; for a friend it sends nothing and opens
      // two choices.
      expect([press(3), press(1), press(3), press(0)]).toEqual([true, true, true, true]);
      expect(game.lobby.onFocus.mock.calls).toEqual([[true], [false], [true]]);
      await wait();
      expect([game.sent().length, texts('.challenge-choices button').length]).toEqual(
        card === 'invitation' ? [1, 0] : [0, 2],
      );
    },
  );

  it.each(['Escape', 'Backspace'])('returns from an invitation by %s, as its hint says', async (back) => {
    await game.deliver(invitation());
    const pad = { buttons: [], axes: [0, 0] } as Partial<Gamepad> as Gamepad;
    game.service.handleGamepad(pad, 0, (button) => button === 3);
    // Going back only gives up the focus. Nothing is sent, so the invitation is neither declined
    // nor accepted.
    expect([key(back), game.sent(), game.lobby.onFocus.mock.calls]).toEqual([true, [], [[true], [false]]]);
  });

  it("names the button as the player's controller shows it", async () => {
    const glyphs = createGamepadButtonGlyphs({ document, MutationObserver });
    glyphs.nativePresence({ connected: true, controllerTypes: ['playstation'] });
    game.lobby.isPressUsed.mockImplementation((press) => press === 'buttons');
    await game.deliver(invitation());
    await wait(250);
    const badge = game.notice.querySelector('.challenge-hint [aria-label="△"]');
    expect(badge).not.toBeNull();
    await wait(250);
    // The same element has to be in the page after another 250 ms: a hint that has not changed is
    // not built anew.
    expect(badge!.isConnected).toBe(true);
    glyphs.release();
  });

  it('names Y only while it turns to the card, and lets a match that goes on have its keys', async () => {
    const used = new Set(['buttons']);
    game.lobby.isPressUsed.mockImplementation((press) => used.has(press));
    await game.deliver(invitation());
    const hint = () => texts('.challenge-hint:not([hidden])');
    expect(hint()).toEqual(['Y · Respond']);
    // The set is read through the mock at each call, so the game can take up the turning press in
    // mid-test. The hint then has to go within 250 ms without a new snapshot.
    used.add('turn');
    await wait(250);
    expect(hint()).toEqual([]);
    used.delete('turn');
    const pad = { buttons: [], axes: [0, 0] } as Partial<Gamepad> as Gamepad;
    game.service.handleGamepad(pad, 0, (button) => button === 3);
    // No key is pressed after this. The notice finds out by itself that play goes on, and gives up
    // the focus within 250 ms.
    game.lobby.gameplayActive.mockReturnValue(true);
    await wait(250);
    expect(game.lobby.onFocus.mock.calls).toEqual([[true], [false]]);
  });

  it('holds a solo game for the choice of mode, which a click on "Invite" opens, until one elsewhere', async () => {
    await game.deliver();
    game.service.friendOnline(friend);
    game.notice.querySelector<HTMLElement>('[data-action="invite-online"]')?.click();
    expect([game.lobby.onFocus.mock.calls, key('ArrowLeft')]).toEqual([[[true]], true]);
    // A click outside the notice ends the hold: the game is let go and the next ArrowLeft passes
    // through.
    document.body.click();
    expect([game.lobby.onFocus.mock.calls, key('ArrowLeft')]).toEqual([[[true], [false]], false]);
  });

  // False means that the default of mousedown was prevented, which keeps the browser from moving
  // the focus to the button. In a room the default is left alone.
  it('leaves the focus where the player writes when the mouse presses a card, but not a room', async () => {
    const press = () =>
      game.notice
        .querySelector('button')
        ?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }));
    await game.deliver(invitation());
    expect(press()).toBe(false);
    await game.deliver(invitation({ revision: 2, participants: [guest('me', 'accepted')] }));
    expect(press()).toBe(true);
  });

  // Accepting holds the player in the room. When the world is to be chosen, the focus returns to
  // the button behind, but if another element has taken it in the meantime it stays there.
  it('gives the focus back when the world is chosen, unless the choice has taken it', async () => {
    const [behind, world] = ['behind', 'world'].map((id) => {
      const button = document.body.appendChild(document.createElement('button'));
      button.id = id;
      return button;
    });
    const focused: string[] = [];
    for (const isTaken of [false, true]) {
      // Each pass needs an id of its own, because the first pass ends its challenge at revision 4
      // and the second starts again with a plain invitation.
      const id = `taken: ${isTaken}`;
      behind!.focus();
      await game.deliver(invitation({ id }));
      game.server.answer.mockResolvedValue(joined({ id }));
      key('Enter');
      await wait();
      if (isTaken) world!.focus();
      await game.deliver(started({ phase: 'selecting', round: 0 }, { id, revision: 3 }));
      focused.push(document.activeElement!.id);
      await game.deliver(joined({ id, revision: 4, state: 'cancelled' }));
    }
    for (const button of [behind, world]) button!.remove();
    expect(focused).toEqual(['behind', 'world']);
  });

  it('asks for the mode when the lobby is closed, by controller too', async () => {
    await game.deliver();
    game.service.friendOnline(friend);
    const pad = { buttons: [], axes: [1, 0] } as Partial<Gamepad> as Gamepad;
    game.service.handleGamepad(pad, 0, (button) => button === 0);
    // Longer than the ten seconds that a friend's card lasts: once the choice of mode is open, it
    // does not run out.
    await wait(20_000);
    // The time is passed in as an argument and does not come from the fake clock. The stick is
    // held to the right throughout, and these passes must end on coop and not run past it.
    for (const now of [0, 279]) game.service.handleGamepad(pad, now, () => false);
    game.lobby.prepareFriendLobby.mockResolvedValue(true);
    key('Enter');
    await wait();
    expect(game.lobby.prepareFriendLobby).toHaveBeenCalledWith(friend, 'coop');
    expect(game.notice.hidden).toBe(true);
  });
});

describe('the launch', () => {
  // The server's clock is a minute ahead, so launch times are given on that clock. The second
  // snapshot moves the launch from one second to three; after one second two are left. The start
  // comes at 1,000 + 2,119 + 1 = 3,120 ms, which is 120 ms past the launch time, and not a
  // millisecond earlier.
  it('comes once, at the newest time on the clock of the server, even if it fails', async () => {
    game.server.clockAhead = 60_000;
    const now = Date.now() + 60_000;
    game.lobby.onStarted.mockRejectedValue(new Error('No world'));
    await game.deliver(started({ phase: 'playing' }, { launchAt: now + 1000 }));
    await game.deliver(started({ phase: 'playing' }, { launchAt: now + 3000, revision: 2 }));
    await wait(1000);
    expect([texts('.challenge-number'), key('x')]).toEqual([['3', '2'], true]);
    // Somebody sets the computer's clock back, which tells nothing of the server's.
    vi.setSystemTime(Date.now() - 60_000);
    await wait(2119);
    expect(game.lobby.onStarted).not.toHaveBeenCalled();
    expect(texts('.challenge-clock')).toEqual(['Preparing the world…']);
    await wait(1);
    expect(game.lobby.onRoomActive).toHaveBeenLastCalledWith(
      false,
      expect.objectContaining({ state: 'started' }),
    );
    // A later round, after the start was called and failed, must not call it a second time.
    await game.deliver(started({ phase: 'playing', round: 2 }, { launchAt: now, revision: 3 }));
    await wait(500);
    expect(game.lobby.onStarted).toHaveBeenCalledOnce();
    expect(game.notice.hidden).toBe(true);
  });

  it('waits for the guide, then reports the world ready in one loop that pauses between passes', async () => {
    await game.deliver(started({}, {}, true));
    expect([await game.service.readyWorld(started({})), game.notice.hidden]).toEqual([false, true]);
    const preparing = started({}, { revision: 2 });
    await game.deliver(preparing);
    // The first answer does not yet list the player as ready, the second is a passing failure and
    // the third confirms. Two callers share these three requests; a loop for each would send more.
    game.server.answer
      .mockReturnValueOnce(preparing)
      .mockRejectedValueOnce(refusal(503))
      .mockReturnValue(started({ readyIds: ['me'] }, { revision: 3 }));
    const both = Promise.all([game.service.readyWorld(preparing), game.service.readyWorld(preparing)]);
    // One request after 900 ms shows that the loop pauses after an answer that does not confirm,
    // instead of asking again at once.
    await wait(900);
    expect(game.sent()).toHaveLength(1);
    await wait(3000);
    expect([await both, game.sent().length, texts('[role="status"]')]).toEqual([
      [true, true],
      3,
      ['Preparing the world… 1/2'],
    ]);
  });

  it('hears of the ready world soon after the service was away for long', async () => {
    const preparing = started({});
    await game.deliver(preparing);
    game.server.answer.mockRejectedValue(refusal(503));
    const report = game.service.readyWorld(preparing);
    // A long run of failures must not stretch the pause between tries beyond reach: the report has
    // to succeed within 10 seconds of the service's return.
    await wait(70_000);
    game.server.answer.mockReturnValue(started({ readyIds: ['me'] }, { revision: 2 }));
    await wait(10_000);
    // The race keeps the test from hanging: a report that is still open loses to the plain string,
    // while one that has settled wins because it stands first.
    expect(await Promise.race([report, 'still waits'])).toBe(true);
  });
});
