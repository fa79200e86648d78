// @vitest-environment happy-dom
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import type { ChallengeContent } from '../../rules/wire/challenge';
import { guest, invitation, refusal, started } from '../challenges/challenges.fixture';
import { lobbyBench, pass, player } from './lobby.fixture';

/**
 * Each call asks the fixture for a room of its own, so a test can spread it with a higher revision
 * and leave other tests alone. The player "me" hosts, and "ana" is the only guest.
 */
const hostedRoom = () => invitation({ host: guest('me'), participants: [guest('ana')] });
const WORLD: ChallengeContent = {
  type: 'world',
  id: 'w',
  name: 'W',
  imageKey: '',
  worldCount: 1,
  levelCount: 3,
  worlds: [],
};
/**
 * The host's own slot is left out, so `ids(SLOTS)` lists just the opponents, and "me" is missing
 * from the expectations even when the host is seated.
 */
const SLOTS = '.vs-room-slot:not(.vs-host)';

describe('the session', () => {
  // The bench's `world` plays the service: a test changes it, lets time pass, and looks at what
  // the lobby made of it. Through 40 seconds without an answer the screen stays open, the room
  // "c1" is kept and the count of presence requests stays at 1.
  it('keeps room and challenge through a lost request and new credentials, but not through a sign-out', async () => {
    const { lobby, world, open, isOpen, ids, sent } = lobbyBench([player('ana')]);
    world.hosted = hostedRoom();
    await open();
    world.reachable = false;
    await pass(40_000);
    expect([isOpen(), lobby.challenges.hosted()?.id, sent('presence').length]).toEqual([true, 'c1', 1]);

    // The raised revision stands for new credentials of the same user. The seated guest remains,
    // and presence is announced a second time under them.
    Object.assign(world, { reachable: true, revision: 2 });
    await lobby.syncSession();
    expect([ids(SLOTS), sent('presence').length]).toEqual([['ana'], 2]);

    // Without a user the room is dropped as well as the screen, and a further `open()` is turned
    // down with false.
    world.user = null;
    await lobby.syncSession();
    expect([isOpen(), lobby.challenges.hosted(), lobby.open()]).toEqual([false, null, false]);
  });

  // An emoji like this one takes two UTF-16 units, so 45 of them have a length of 90, and the cut
  // has to leave 40 whole ones with a length of 80. Counting units instead would stop at 20 emoji.
  it('cuts a quick message after 40 emoji, and leaves the caret where the player types', async () => {
    const { $, open } = lobbyBench();
    await open();
    const field = $<HTMLInputElement>('[data-quick-message]');
    field.value = '🎉'.repeat(45);
    // Offset 4 lies behind the second emoji. Assigning a shorter text to `value` sends the caret
    // to the end, so the lobby has to put it back after the cut.
    field.setSelectionRange(4, 4);
    field.dispatchEvent(new Event('input', { bubbles: true }));
    expect([field.value, field.selectionStart]).toEqual(['🎉'.repeat(40), 4]);
    // The browser's own limit counts an emoji as two.
    expect(field.hasAttribute('maxlength')).toBe(false);
  });

  it('leaves the tooltip to the keys while the mouse is hidden, and gives it to one that is seen', async () => {
    const { $, open } = lobbyBench([player('ana')]);
    await open();
    // The body is shared by the tests of this file, so the class has to go even when an
    // expectation fails first.
    onTestFinished(() => document.body.classList.remove('cursor-hidden'));
    const described: (string | null)[] = [];
    // The hidden mouse comes first, so its null shows that the pointer set nothing. In the other
    // order a tooltip from the first round would have to be cleared before null could appear.
    for (const isHidden of [true, false]) {
      document.body.classList.toggle('cursor-hidden', isHidden);
      const control = $('.vs-email-open');
      control.dispatchEvent(new PointerEvent('pointermove', { bubbles: true, pointerType: 'mouse' }));
      described.push(control.getAttribute('aria-describedby'));
    }
    expect(described).toEqual([null, 'vs-action-tooltip']);
  });

  // Presence must neither be sent with each sync nor wait for a wall clock that has moved, so the
  // test calls the sync by hand at chosen moments and counts the requests.
  it('renews presence on every tick, early or with a clock that was set back', async () => {
    const { lobby, sent } = lobbyBench();
    await lobby.syncSession();
    // Time elapsed by this clock is now about minus one hour. A plain comparison with the last
    // renewal would find nothing due for that whole hour, and the counts would stay at 1.
    vi.setSystemTime(Date.now() - 3_600_000);
    const counts: number[] = [];
    // After 20,000 ms nothing is due and the count stays 1. Another 14,995 ms make 34,995 since
    // the first request, 5 ms short of 35 seconds, and that already counts as due, giving 2. A
    // further 34,995 ms give 3.
    for (const ms of [20_000, 14_995, 34_995]) {
      // Each time just before the lobby's own tick, which then finds nothing to do.
      vi.advanceTimersByTime(ms);
      await lobby.syncSession();
      counts.push(sent('presence').length);
    }
    expect(counts).toEqual([1, 2, 3]);
  });

  it('closes when the service refuses the credentials', async () => {
    const { world, bridge, open, isOpen } = lobbyBench();
    // The 401 comes from an ordinary list request, not from the session's own. It reaches the
    // lobby through the request client's `onAuthRejected`, which tells the bridge and closes the
    // screen, and the bridge may hear of it just once.
    world.answers.users = () => Promise.reject(refusal(401));
    await open();
    expect([isOpen(), bridge.onAuthRejected.mock.calls.length]).toEqual([false, 1]);
  });

  it('withdraws with the page, and leaves nothing behind on release', async () => {
    const { lobby, host, open, sent } = lobbyBench();
    await open();
    window.dispatchEvent(new Event('pagehide'));
    // A page that is going away drops its ordinary requests; `keepalive` lets this one outlive it,
    // so the service learns that the player has left.
    expect(sent('presence').at(-1)?.options).toMatchObject({ method: 'DELETE', keepalive: true });
    lobby.release();
    await pass();
    window.dispatchEvent(new Event('pagehide'));
    // The two presence requests are the one from opening and the DELETE. The second `pagehide`
    // adds none, which shows that the listener on the window is gone, and no timer or element
    // remains either.
    expect([vi.getTimerCount(), host.children.length, sent('presence').length]).toEqual([0, 0, 2]);
  });
});

describe('the screen', () => {
  it('shows a failed preparation and opens on the retry', async () => {
    const { lobby, $, act } = lobbyBench();
    lobby.openPreparing({ mode: 'coop' });
    // The reason is set before the preparation is completed with false, so that the layer can name
    // it instead of a general failure.
    lobby.setPreparationFailureReason('steam');
    expect(lobby.completePreparation(false)).toBe(false);
    expect($('.vs-preparing-layer').textContent).toContain('Steam could not verify');
    await act('prepare-retry');
    // The entries are evaluated from left to right: the layer and the mode are read first, and
    // only then does a late completion arrive, which returns false because the retry has already
    // opened the lobby.
    expect([$('.vs-preparing-layer').hidden, lobby.mode(), lobby.completePreparation(true)]).toEqual([
      true,
      'coop',
      false,
    ]);
  });

  // Closing for a game must not send the player back to the content, so `onClose` stays silent
  // then. The selection outlives the screen, and "ana" is still seated in the next one.
  it('keeps the selection for a later screen, and leads back to the content unless a game starts', async () => {
    const { lobby, host, open, act, ids } = lobbyBench([player('ana')]);
    const onClose = vi.fn();
    await open({ content: WORLD, onClose });
    await act('match-add', 'ana');
    lobby.close({ startingGame: true });
    await pass(500);
    expect([host.children.length, onClose.mock.calls.length]).toEqual([0, 0]);
    // No `onClose` is passed this time. The one from the first `open` is still in force and is
    // called once when the lobby closes without a game.
    await open({ content: WORLD });
    expect(ids(SLOTS)).toEqual(['ana']);
    lobby.close();
    expect(onClose).toHaveBeenCalledOnce();
  });

  // A browser sends a click only if the pressed element is still there on release. A redraw that
  // falls between the two has to wait, or the player's press would be lost.
  it('draws no control anew between its press and its click', async () => {
    const { lobby, $, open, ids } = lobbyBench([player('ana')]);
    await open();
    const control = $('[data-action="match-add"][data-uid="ana"]');
    control.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    // A language refresh normally draws the screen anew, so it stands for whatever redraw may come
    // while the button is down.
    lobby.refreshLanguage();
    expect(control.isConnected).toBe(true);
    window.dispatchEvent(new Event('pointerup'));
    control.click();
    // The click seats "ana", and with it the list is drawn again: the old button has left the
    // document by now.
    expect([control.isConnected, ids(SLOTS)]).toEqual([false, ['ana']]);

    // A press that ends beside its control has no click, and one that opens a menu has no end.
    for (const end of ['pointerup', 'contextmenu']) {
      // No click follows in either round, so the postponed redraw cannot wait for one. It has to
      // happen by itself within 100 ms of the `pointerup` or, where the menu swallows that, of the
      // `contextmenu`.
      $('[data-action="match-add"]').dispatchEvent(new Event('pointerdown', { bubbles: true }));
      const row = $('.vs-player');
      lobby.refreshLanguage();
      window.dispatchEvent(new Event(end));
      await pass(100);
      expect(row.isConnected).toBe(false);
    }
  });

  // The room is followed through its whole life by changing `world.hosted` and waiting for the
  // lobby to ask again. Opening without a mode takes over the co-op mode of the waiting room.
  it('shows a room that waits in its own mode, and the answer of the last guest to leave it', async () => {
    const { lobby, world, open, press, $, ids } = lobbyBench();
    world.hosted = invitation({ host: guest('me'), participants: [guest('ana')], gameMode: 'coop' });
    await lobby.syncSession(true);
    await pass(100);
    await open();
    expect([lobby.mode(), ids(SLOTS)]).toEqual(['coop', ['ana']]);

    // Changes to one room carry rising revisions, here 2 and then 3, which mark each snapshot as
    // newer than the one the lobby holds.
    world.hosted = { ...hostedRoom(), revision: 2 };
    await pass(5100);
    await press('[data-room-view="rules"]');
    const participants = [guest('ana', 'left')];
    // The room ends while the host looks at the rules. The view has to return to the guests, since
    // the answer "Left the room" is shown there.
    world.hosted = { ...world.hosted, revision: 3, state: 'cancelled', clearSelection: true, participants };
    await pass(5100);
    expect($('[data-room-panel="guests"]').hidden).toBe(false);
    expect($('[data-response]').textContent).toBe('Player 2 · Left the room');

    // Asked anew, she plays a match, and has left nothing since.
    for (const hosted of [{ ...hostedRoom(), id: 'again' }, null]) {
      // The new id makes this another room, not a later state of the cancelled one. When it is
      // gone too, "ana" is still selected, but her old answer must not come back.
      world.hosted = hosted;
      await pass(60_000);
    }
    expect([ids(SLOTS), document.querySelector('[data-response]')]).toEqual([['ana'], null]);
  });

  // Two modes are on the screen at once: the invitation is marked as co-op, while the send button
  // keeps the wording of the lobby's own mode.
  it('keeps the words of its mode while an invitation to the other one waits', async () => {
    const { world, open, $ } = lobbyBench();
    world.answers.challenges = () => ({ incoming: [invitation({ gameMode: 'coop' })] });
    await open();
    expect(document.querySelector('[data-view="invitation"][data-game-mode="coop"]')).not.toBeNull();
    expect($('.vs-challenge-send').textContent).toBe('Send challenge');
  });

  it('lets a host leave only once the challenge is cancelled', async () => {
    const { lobby, world, $, open, act, isOpen } = lobbyBench();
    world.hosted = hostedRoom();
    // The service fails the first attempt, so leaving would strand the guests in a room that still
    // exists. The screen stays, the error is shown, and the question can be confirmed again.
    world.answers.cancel = () => Promise.reject(refusal(500));
    await open();
    // While a room is hosted, a request to open with other content is refused with false, as it
    // would change what the guests were invited to.
    expect(lobby.open({ content: WORLD })).toBe(false);
    await act('back');
    await act('exit-confirm');
    expect([isOpen(), $('.vs-exit-error').textContent]).toEqual([
      true,
      'The challenge could not be canceled. Try again.',
    ]);
    world.answers.cancel = () => ({ challenge: { ...hostedRoom(), revision: 2, state: 'cancelled' } });
    await act('exit-confirm');
    expect(isOpen()).toBe(false);
  });

  // An acceptance moves the room to its rules, behind the question. That change must not carry the
  // keyboard selection with it, or Enter would press something other than "Cancel".
  it('keeps "Cancel" selected when a guest accepts while the host is asked about leaving', async () => {
    const { world, $, open, act, sent } = lobbyBench();
    world.hosted = hostedRoom();
    await open();
    await act('back');
    await pass(100);
    world.hosted = { ...hostedRoom(), revision: 2, participants: [guest('ana', 'accepted')] };
    await pass(11_000);
    expect($('[data-room-panel="rules"]').hidden).toBe(false);
    // The key goes to the body and not to a button, so the outcome depends on the lobby's own idea
    // of what is selected. The question closes and no cancel request is sent.
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    await pass();
    expect([$('.vs-exit-layer').hidden, sent('cancel').length]).toEqual([true, 0]);
  });

  it('keeps "Cancel" marked, and pressed by Enter, after a click on the words of that question', async () => {
    const { world, $, open, act, sent } = lobbyBench();
    world.hosted = hostedRoom();
    await open();
    await act('back');
    await pass(100);
    $('#vs-exit-body').dispatchEvent(new Event('pointerdown', { bubbles: true }));
    // A real press on plain text takes the focus away, but a dispatched event does not, so
    // `blur()` does it. The mark has to stay on the button although the browser's focus has gone.
    $('[data-action="exit-dismiss"]').blur();
    expect($('.vs-focus').dataset.action).toBe('exit-dismiss');
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    await pass();
    expect([$('.vs-exit-layer').hidden, sent('cancel').length]).toEqual([true, 0]);
  });

  // A capture borrows the room: its bot takes the place of the selection, sending calls `onStart`,
  // and ending it brings "ana" back.
  it('gives the room back after a video capture', async () => {
    const { lobby, open, act, ids } = lobbyBench([player('ana')]);
    const onStart = vi.fn();
    await open();
    await act('match-add', 'ana');
    // A capture is refused unless the body carries `trailer-capture-mode`, which is why the same
    // call is made again once the class is set.
    expect(lobby.openVideoCapture({ sub: 'star' }, onStart)).toBe(false);
    document.body.classList.add('trailer-capture-mode');
    lobby.openVideoCapture({ sub: 'star' }, onStart);
    // During a capture the human "ana" is refused and the bot is accepted.
    expect([lobby.addVideoCaptureBot('ana'), lobby.addVideoCaptureBot('bot:expert')]).toEqual([false, true]);
    await act('challenge-send');
    expect(onStart).toHaveBeenCalledOnce();
    lobby.endVideoCapture();
    await open();
    expect(ids(SLOTS)).toEqual(['ana']);
  });

  it('keeps the bot of a video capture seated when the challenges notice the capture', async () => {
    const { lobby, open, ids } = lobbyBench();
    await open();
    document.body.classList.add('trailer-capture-mode');
    lobby.openVideoCapture({ sub: 'star' }, vi.fn());
    lobby.addVideoCaptureBot('bot:expert');
    // Two seconds give the challenges time to react to the capture. Their reaction must not clear
    // the seat that was filled after it began.
    await pass(2000);
    expect(ids(SLOTS)).toEqual(['bot:expert']);
  });
});

describe('the players', () => {
  it('lists the online before bots before the rest, and stops at a repeated cursor', async () => {
    const { world, open, ids, sent } = lobbyBench([
      player('off', { status: 'offline' }),
      player('me'),
      player('ana'),
    ]);
    // Each page names the same next cursor. The list asks once with it and stops when it comes
    // back unchanged; otherwise it would load pages without end.
    world.social.nextCursor = 'same';
    await open();
    expect(ids('.vs-player')).toEqual(['ana', 'bot:beginner', 'bot:intermediate', 'bot:expert', 'off']);
    // The part of the path behind the page size shows the order: the first request has no cursor,
    // the second has "same", and there is no third. The player "me" is missing from the list
    // above, as nobody plays against themselves.
    expect(sent('users').map(({ path }) => path.split('limit=24')[1])).toEqual(['', '&cursor=same']);
  });

  it('acts on the relationship that was shown, and ignores an older snapshot afterwards', async () => {
    const { world, open, act, sent, $ } = lobbyBench([player('ana')]);
    world.social.relationships = { ana: { status: 'incoming', id: 'r1' } };
    await open();
    // The answer has social revision 2, while `world.social` goes on saying "incoming". The friend
    // mark lasts only if the older snapshot is ignored when it arrives later.
    world.answers.friends = () => ({
      socialRevision: 2,
      relationships: { ana: { status: 'accepted', id: 'r1' } },
    });
    await act('accept', 'ana');
    // The id of the relationship goes along with the action, so the service can tell which request
    // the player saw when pressing the button.
    expect(sent('friends')[0]?.options.body).toMatchObject({
      targetId: 'ana',
      action: 'accept',
      relationshipId: 'r1',
    });
    expect($('.vs-player[data-uid="ana"]').querySelector('.vs-friend-indicator')).not.toBeNull();
  });

  // In the first row the service would answer with "eve", so the refusal rests on the typed
  // address, compared without regard to case. The last row seats a player who is not public,
  // because whoever knows the address may invite. Two rows share an address, and the index keeps
  // their names apart.
  it.each([
    ['ME@example.com', player('eve'), 'You cannot add yourself.', []],
    ['eve@example.com', player('eve', { status: 'offline' }), 'Must be online to join the match', []],
    ['eve@example.com', player('eve', { public: false }), 'Player added to the match.', ['eve']],
  ])('adds %s to the match by address (%#)', async (address, user, toast, seated) => {
    const { world, open, act, press, ids, $ } = lobbyBench();
    world.answers.resolve_email = () => ({ user });
    await open();
    await act('email');
    await press('[data-email-mode="match"]');
    $<HTMLInputElement>('input[type="email"]').value = address;
    $('form').dispatchEvent(new Event('submit', { bubbles: true }));
    await pass(100);
    expect([$('.vs-toast').textContent, ids(SLOTS)]).toEqual([toast, seated]);
  });

  it('offers the match to an address as soon as the room is free again', async () => {
    const { lobby, world, open, act, $ } = lobbyBench();
    world.hosted = hostedRoom();
    await open();
    await act('email');
    // The button is looked up once and held, so the open dialog has to enable this very element
    // when the room becomes free.
    const match = $<HTMLButtonElement>('[data-email-mode="match"]');
    expect(match.disabled).toBe(true);
    world.hosted = null;
    lobby.challenges.invalidate();
    await pass(200);
    expect(match.disabled).toBe(false);
  });

  // The selection is cut down on the way into co-op: of the expert bot, "ana" and "bob", in that
  // order, "ana" stays, since the bot before her does not count as a human.
  it('keeps the first human for co-op, and invites only who is online', async () => {
    const { world, open, act, ids, sent } = lobbyBench([player('ana'), player('bob')]);
    await open();
    for (const id of ['bot:expert', 'ana', 'bob']) await act('match-add', id);
    await open({ mode: 'coop' });
    expect(ids(SLOTS)).toEqual(['ana']);
    await open();
    // Co-op dropped "bob" for good, so he has to be added again after the return to the other
    // mode.
    await act('match-add', 'bob');
    // Going offline does not unseat "ana". She stays selected, but the invitation is addressed to
    // "bob" alone.
    world.social.users = [player('ana', { status: 'offline' }), player('bob')];
    await pass(15_000);
    await act('challenge-send');
    expect(sent('create')[0]?.options.body).toMatchObject({ participants: ['bob'] });
  });

  it('says why nobody can be invited while all who are chosen are offline', async () => {
    const { world, open, act, $ } = lobbyBench([player('ana')]);
    // The button is looked up at each reading, because a redraw may have replaced it in between.
    const send = () => $<HTMLButtonElement>('.vs-challenge-send');
    await open();
    await act('match-add', 'ana');
    expect([send().disabled, send().title]).toEqual([false, '']);
    world.social.users = [player('ana', { status: 'offline' })];
    await pass(15_000);
    expect([send().disabled, send().title]).toEqual([true, 'At least one selected opponent must be online.']);
  });
});

it('leads from the invitation to the start of the match', async () => {
  const { world, open, act, sent, $ } = lobbyBench();
  const pressEnter = async () => {
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    await pass(200);
  };
  // The answer is also stored as the hosted room, so that later snapshots agree with it and do not
  // take the new room away.
  world.answers.create = () => {
    world.hosted = invitation({ host: guest('me'), participants: [guest('bot:expert', 'ready')] });
    return { challenge: world.hosted };
  };
  await open();
  await act('match-add', 'bot:expert');
  $('[data-action="challenge-send"]').focus();
  // The focus is set once, before the loop. The first Enter sends the challenge; the second has to
  // land on the start button that follows it, not on the one that cancels.
  for (let presses = 0; presses < 2; presses++) await pressEnter();
  expect([sent('create').length, sent('start').length, sent('cancel').length]).toEqual([1, 1, 0]);
});

describe('the rules', () => {
  it('sends an open room the last of a burst, one request at a time', async () => {
    const { world, open, press, sent } = lobbyBench();
    let answer = () => {};
    world.hosted = hostedRoom();
    // The request stays open until the test calls `answer`, which shows what the lobby holds back
    // in the meantime.
    world.answers.configure = () =>
      new Promise((resolve) => {
        answer = () => resolve({ challenge: world.hosted });
      });
    await open();
    // 1000 is replaced by 1500 after 100 ms, before it was sent. 1500 goes out during the next 300
    // ms and remains unanswered, so 500 has to wait. That makes one request before the answer and
    // two after it, with 1500 and 500.
    for (const [xp, wait] of [
      [1000, 100],
      [1500, 300],
      [500, 300],
    ]) {
      await press(`[data-xp-per-upgrade="${xp}"]`);
      await pass(wait);
    }
    expect(sent('configure')).toHaveLength(1);
    answer();
    await pass();
    expect(sent('configure').map(({ options }) => options.body)).toMatchObject([
      { rules: { xpPerUpgrade: 1500 } },
      { rules: { xpPerUpgrade: 500 } },
    ]);
  });

  it('stores only XP, cards and sequence from a room with content', async () => {
    const { world, open, press, $ } = lobbyBench();
    // These two preferences do not apply to a room with content. They must still be in the store
    // afterwards, ready for a room without any.
    world.rules = { missionsMode: 'deathmatch', campaignRaceMode: 'world' };
    await open({ content: WORLD });
    const slider = $<HTMLInputElement>('[data-competitive-level]');
    slider.value = '0';
    // Assigning `value` from code fires nothing, so both events of a moved slider are sent by
    // hand: `input` while it moves and `change` when it is let go.
    for (const type of ['input', 'change']) slider.dispatchEvent(new Event(type, { bubbles: true }));
    await press('[data-cards-mode="versus"]');
    expect(world.rules).toMatchObject({
      missionsMode: 'deathmatch',
      campaignRaceMode: 'world',
      xpPerUpgrade: 1500,
      cardsMode: 'versus',
    });
  });

  it('keeps the kind of race for a rematch on a campaign, and for nothing else', async () => {
    const { lobby, open, press } = lobbyBench();
    const campaign: ChallengeContent = { ...WORLD, type: 'campaign', worldCount: 2 };
    const race = () => document.querySelector('[data-campaign-race-mode][aria-pressed="true"]');
    await open({ content: campaign });
    await press('[data-campaign-race-mode="world"]');
    // Starting a game keeps the choice, so reopening with the same campaign finds "world" again.
    lobby.close({ startingGame: true });
    await open({ content: campaign });
    expect(race()?.getAttribute('data-campaign-race-mode')).toBe('world');
    lobby.close();
    // After an ordinary close, a campaign with another id starts from "full". The kind of race
    // chosen for the first one must not spread to it.
    await open({ content: { ...campaign, id: 'another' } });
    expect(race()?.getAttribute('data-campaign-race-mode')).toBe('full');
  });

  it('closes its settings by a key, and leaves an invitation that came meanwhile unanswered', async () => {
    const { world, open, press, sent, $ } = lobbyBench();
    await open();
    for (const button of ['[data-room-view="rules"]', '[data-missions-mode="deathmatch"]'])
      await press(button);
    world.answers.challenges = () => ({ hosted: null, incoming: [invitation()], ignoredIds: [] });
    await pass(11_000);
    expect(document.querySelector('[data-view="invitation"]')).not.toBeNull();
    // Escape belongs to the settings in front. If it went past them to the invitation behind, it
    // would decline a challenge the player may not have noticed.
    for (const key of ['ArrowDown', 'Escape'])
      document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
    await pass();
    expect([$('.vs-duel-popover').hidden, sent('decline').length]).toEqual([true, 0]);
  });

  it('stays with the setting that the host is changing when a guest accepts', async () => {
    const { world, open, press } = lobbyBench();
    world.hosted = hostedRoom();
    await open();
    for (const button of ['[data-room-view="rules"]', '[data-missions-mode="deathmatch"]'])
      await press(button);
    const pressKey = (key: string) =>
      document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
    // This moves the selection to a setting inside the popover. The acceptance below must leave it
    // there: ArrowRight then changes the health to 20,500, and the time stays at 10 minutes.
    pressKey('ArrowDown');
    world.hosted = { ...hostedRoom(), revision: 2, participants: [guest('ana', 'accepted')] };
    await pass(11_000);
    pressKey('ArrowRight');
    expect(world.rules).toMatchObject({ deathmatchHealth: 20_500, deathmatchTimeMinutes: 10 });
  });

  it('steps the competitive level through every preset', async () => {
    const { world, open, press, $ } = lobbyBench();
    // The stored rules fix the starting point below the first preset, so that the first press
    // leads to 10.
    world.rules = {
      xpPerUpgrade: 1500,
      cardsMode: 'mixed',
      sequenceMode: 'independent',
      missionsMode: 'campaign',
    };
    await open();
    await press('[data-room-view="rules"]');
    const slider = $<HTMLInputElement>('[data-competitive-level]');
    // The presets are not evenly spaced, so a fixed step would miss some. Ten presses reach 100,
    // and the eleventh shows that the slider stays there.
    const levels = Array.from({ length: 11 }, () => {
      slider.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }));
      return Number(slider.value);
    });
    expect(levels).toEqual([10, 20, 25, 35, 45, 55, 60, 80, 90, 100, 100]);
  });
});

it('shows a bot’s line only to its target, and only from the match', async () => {
  const { lobby, bridge, world, open } = lobbyBench();
  // `String()` throws on the English entry, whose `toString` is not a function. The lobby has to
  // skip it and fall back on "Hola".
  const line = { botId: 'bot:expert', targetId: 'me', text: { es: 'Hola', en: { toString: 1 } } };
  expect(lobby.receiveBotQuickMessage(line)).toBe(false);
  world.hosted = started(
    {},
    { host: guest('me'), participants: [guest('bot:expert', 'ready')], roster: ['me', 'bot:expert'] },
  );
  await open();
  // The first line is meant for another player, and the second comes from a bot that is not in the
  // match. Only the third fits both, and it alone reaches the bridge.
  const lines = [{ ...line, targetId: 'ana' }, { ...line, botId: 'bot:beginner' }, line];
  expect(lines.map(lobby.receiveBotQuickMessage)).toEqual([false, false, true]);
  expect(bridge.onQuickMessage.mock.calls).toMatchObject([[{ text: 'Hola', from: 'bot:expert', round: 1 }]]);
});

it('leaves the message alone that is being typed when the stored ones come back from the service', async () => {
  const { lobby, open, $ } = lobbyBench();
  await open();
  const [first, second] = [0, 1].map((place) => $<HTMLInputElement>(`[data-quick-message="${place}"]`));
  function type(field: HTMLInputElement, text: string): void {
    field.value = text;
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }
  type(first!, 'Hello');
  first!.dispatchEvent(new Event('change', { bubbles: true }));
  const sent = lobby.quickMessages();
  type(second!, 'Wel');
  // These stored messages date from before "Wel" was typed. The second field has had no `change`
  // yet, so it counts as being edited and must be left alone.
  lobby.setQuickMessages(sent);
  expect([first!.value, second!.value]).toEqual(['Hello', 'Wel']);
  // With this event the typing is over, and the next messages from the service may replace both
  // fields.
  second!.dispatchEvent(new Event('change', { bubbles: true }));
  lobby.setQuickMessages(['From', 'afar']);
  expect([first!.value, second!.value]).toEqual(['From', 'afar']);
});

it('says the messages that nobody has written in the language of the day, without being opened again', () => {
  const { lobby, bridge } = lobbyBench();
  // The lobby asks the bridge for the language at each use, so replacing the function on the same
  // object is enough. No screen is opened, and the messages change all the same.
  Object.assign(bridge, { language: () => 'es' });
  lobby.refreshLanguage();
  expect(lobby.quickMessages()[0]).toBe('¡Buena suerte!');
});

it('offers a guest who came past the lobby the messages of the match’s mode', async () => {
  const { lobby, world, open } = lobbyBench();
  world.quickMessages = { versus: ['a', 'b', 'c', 'd'], coop: ['1', '2', '3', '4'] };
  // The mode comes from the running match alone, as the lobby is opened without one. The co-op
  // messages must be offered rather than those of "versus".
  const challenge = started({}, { gameMode: 'coop' });
  world.answers.challenges = () => ({ hosted: null, incoming: [challenge], ignoredIds: [] });
  await open();
  expect(lobby.quickMessages()).toEqual(['1', '2', '3', '4']);
});

it('leaves the keys to the choice of the world, which opens in front of it', async () => {
  const { world, open, $ } = lobbyBench();
  const host = guest('me');
  const participants = [guest('ana', 'ready')];
  world.hosted = invitation({ host, participants });
  await open();
  // The keys begin on a button of the room. When the match starts and "me" has to choose, they
  // must move to a world card, or they would go on working what lies behind the choice.
  $('[data-action="challenge-start"]').focus();
  const choice = { round: 0, phase: 'selecting', chooserId: 'me' } as const;
  world.hosted = started(choice, { revision: 2, host, participants });
  await pass(11_000);
  expect(document.activeElement?.className).toContain('vs-world-card');
});

describe('the host’s piece', () => {
  it('changes with its arrows, and is remembered for the invitation', async () => {
    const { open, act, sent } = lobbyBench([player('ana')]);
    // The chosen piece is remembered in local storage, which later tests would otherwise find
    // filled.
    onTestFinished(() => localStorage.clear());
    await open();
    await act('piece-previous', 'me');
    await act('match-add', 'ana');
    await act('challenge-send');
    expect(sent('create')[0]?.options.body).toMatchObject({ piece: 'rook' });
  });

  it('keeps the keys on its arrow while the room answers, so that the next press cancels nothing', async () => {
    const { world, open, sent, $ } = lobbyBench();
    onTestFinished(() => localStorage.clear());
    world.hosted = hostedRoom();
    await open();
    $('[data-action="piece-next"]').focus();
    // The focus is set once, and the room is drawn anew after the first answer. If the arrow lost
    // its place then, the second Enter could press the button that cancels.
    for (let presses = 0; presses < 2; presses++) {
      document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
      await pass();
    }
    expect([sent('select_piece').length, sent('cancel').length]).toEqual([2, 0]);
  });
});
