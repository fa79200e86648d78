// @vitest-environment happy-dom
import { describe, expect, it } from 'vitest';
import type { ChallengeContent, ParticipantStatus } from '../../../rules/wire/challenge';
import type { Player } from '../../../rules/wire/social';
import { guest, invitation } from '../../challenges/challenges.fixture';
import { lobbyBench, pass, player } from '../lobby.fixture';
import { all } from '../screen/screen-parts';
import { COOP_COPY, normalize } from './lobby-texts';

/** Answers whether the lobby took the key. */
function key(name: string, init: KeyboardEventInit = {}): boolean {
  // The event must be cancelable, because dispatchEvent answers false only after preventDefault,
  // and the negation turns that into "taken". It has to bubble to reach a listener above the
  // focused element.
  const event = new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true, ...init });
  return !(document.activeElement ?? document.body).dispatchEvent(event);
}

/**
 * The lobby's own mark, which can differ from the browser's focus.
 */
const marked = () => document.querySelector<HTMLElement>('.vs-focus');

describe('the texts', () => {
  it('compare names without accents, capitals and spare blanks', () => {
    expect([normalize(' José  Núñez '), normalize(undefined)]).toEqual(['jose nunez', '']);
  });

  it('keep their placeholders in every language', () => {
    // Texts are compared by position, and one without placeholders gives null. The tables must
    // therefore list their keys in the same order, and a translation must keep its placeholders in
    // the order of the English text.
    const placeholders = (table: object) => Object.values(table).map((text) => text.match(/\{\w+\}/g));
    expect(placeholders(COOP_COPY.es)).toEqual(placeholders(COOP_COPY.en));
    expect(placeholders(COOP_COPY.zh)).toEqual(placeholders(COOP_COPY.en));
  });
});

describe('a row', () => {
  // Each row gives the friendship, the open view and the expected contents of the actions cell,
  // joined by bars. The same friendship offers different things by view: an incoming request has
  // match-add in the public view but not among the requests.
  it.each([
    ['none', 'public', 'ELO 300|request|match-add'],
    ['incoming', 'public', 'Request received|ELO 300|accept|decline|match-add'],
    ['incoming', 'requests', 'ELO 300|accept|decline'],
    ['accepted', 'public', 'ELO 300|Already a friend|match-add'],
    ['accepted', 'friends', 'ELO 300|remove|match-add'],
    ['outgoing', 'public', 'ELO 300|Friend request pending|match-add'],
    ['outgoing', 'requests', 'ELO 300|cancel-request'],
  ] as const)(
    'of a player whose friendship is %s offers, in the view %s: %s',
    async (friendship, view, offer) => {
      const { world, host, open } = lobbyBench([player('ana', { friendship, relationshipId: 'r' })]);
      // The friendship is set on the player and in the relationships too. "none" has no entry
      // there.
      if (friendship !== 'none') world.social.relationships = { ana: { status: friendship, id: 'r' } };
      await open({ view });
      const parts = all(host, '.vs-player[data-uid="ana"] .vs-actions > *');
      expect(
        parts
          .map((node) => node.dataset.action ?? node.getAttribute('aria-label') ?? node.textContent)
          .join('|'),
      ).toBe(offer);
    },
  );

  it.each<[Partial<Player>, string]>([
    [{ status: 'offline' }, 'Must be online to join the match'],
    [{ invitationPolicy: 'never' }, 'Does not accept invitations'],
    [{ status: 'playing', invitationPolicy: 'idle' }, 'Does not accept invitations while playing'],
  ])('stays selectable to say why %o cannot be invited', async (changes, tooltip) => {
    const { $, open } = lobbyBench([player('ana', { name: '<b>Ana</b>', ...changes })]);
    await open();
    const button = $<HTMLButtonElement>('.vs-match-button[data-uid="ana"]');
    // The button isn't natively disabled, which would keep it from being selected; a data
    // attribute marks it and the tooltip gives the reason.
    expect([button.disabled, button.dataset.navDisabled, button.dataset.tooltip]).toEqual([
      false,
      'true',
      tooltip,
    ]);
    // The name must arrive as text. Had it been parsed as markup, textContent would read just
    // "Ana".
    expect($('[data-uid="ana"] .vs-name').textContent).toBe('<b>Ana</b>');
  });
});

describe('the room', () => {
  // Columns are preflight, the replies, whether the match can start, and the head count. In
  // preflight an accepted guest is enough beside one who declined, and the count is the host plus
  // one, 2. After preflight "accepted" no longer suffices next to "ready", though both still
  // count, giving 3.
  it.each<[boolean, ParticipantStatus[], boolean, string]>([
    [true, ['accepted', 'declined'], true, '2'],
    [false, ['accepted', 'ready'], false, '3'],
    [false, ['ready', 'left'], true, '2'],
    [true, ['accepted', 'pending'], false, '3'],
    [true, ['declined', 'left'], false, '1'],
  ])('in preflight %s with the replies %j can start: %s', async (preflight, replies, starts, count) => {
    const { world, $, open } = lobbyBench();
    const participants = replies.map((status, index) => guest(`p${index}`, status));
    world.hosted = invitation({ host: guest('me'), participants, preflight });
    await open();
    // The attribute holds a string and says the opposite of "can start", hence the negation and
    // String().
    expect($('[data-action="challenge-start"]').dataset.navDisabled).toBe(String(!starts));
    expect($('.vs-room-count-value').textContent).toBe(count);
    const label = count === '1' ? '1 player' : `${count} players`;
    expect($('.vs-room-count').getAttribute('aria-label')).toBe(label);
    // The rules can be changed in preflight only, so the card choice is disabled once it is over.
    expect($<HTMLButtonElement>('[data-cards-mode="mixed"]').disabled).toBe(!preflight);
  });

  it('has one place for a partner and no rules in co-op', async () => {
    const { lobby, host, $, open, press } = lobbyBench();
    await open();
    // The rules panel is opened first, so that reopening in co-op has to leave it for the guests
    // instead of just starting there.
    await press('[data-room-view="rules"]');
    lobby.close();
    await open({ mode: 'coop' });
    expect([$('[data-room-view="rules"]').hidden, $('[data-room-panel="guests"]').hidden]).toEqual([
      true,
      false,
    ]);
    expect(all(host, '.vs-slot-empty').map((slot) => slot.textContent)).toEqual(['Player 2']);
  });

  it.each(['world', 'campaign'] as const)('names a community %s in place of the mode', async (type) => {
    const { $, open } = lobbyBench();
    const content: ChallengeContent = {
      type,
      id: 'Isles',
      name: '',
      imageKey: '',
      worldCount: 1,
      levelCount: 3,
      worlds: [],
    };
    await open({ content });
    // The label names the kind of content, and the usual group of mission choices is hidden.
    expect($('[data-rule-label="missions"]').textContent?.toLowerCase()).toBe(type);
    expect([$('.vs-rule-content-name').textContent, $('[data-rule-group="missions"]').hidden]).toEqual([
      'Isles',
      true,
    ]);
    // The campaign race row is for campaigns; a single world hides it.
    expect($('[data-campaign-race-row]').hidden).toBe(type === 'world');
  });
});

describe('the keys', () => {
  it('stay in a column of the list, and cross between the tabs of both sides', async () => {
    const { $, open } = lobbyBench([player('ana'), player('ben')]);
    await open();
    $('.vs-match-button[data-uid="ana"]').focus();
    // The selection goes from one match button to the next, because a control with the same action
    // is preferred in the neighbouring row.
    key('ArrowDown');
    expect(marked()).toBe($('.vs-match-button[data-uid="ben"]'));

    // PageUp wraps from the first tab round to the last. That is why ArrowRight then has no tab
    // beside it and crosses to the room.
    key('PageUp');
    await pass();
    expect(marked()).toBe($('[data-view="requests"][aria-pressed="true"]'));
    key('ArrowRight');
    expect(marked()).toBe($('[data-room-view="guests"]'));
    key('ArrowLeft');
    expect(marked()).toBe($('[data-view="requests"]'));
  });

  it('belong to a field that is typed in, but for Escape, and never to a lobby under a game', async () => {
    const { bridge, $, open, isOpen } = lobbyBench();
    await open();
    $('.vs-search input').focus();
    // False means the lobby left the key to the field. The final true shows that Backspace didn't
    // close the lobby.
    expect([key('Backspace'), key('ArrowLeft'), key(' '), isOpen()]).toEqual([false, false, false, true]);
    // With a game running even Escape is left alone; once it is over, the same key closes the
    // lobby.
    Object.assign(bridge, { gameplayActive: () => true });
    expect([key('Escape'), isOpen()]).toEqual([false, true]);
    Object.assign(bridge, { gameplayActive: () => false });
    expect([key('Escape'), isOpen()]).toEqual([true, false]);
  });

  it('walk the email dialog by rows, and close it before the lobby', async () => {
    const { $, open, act, isOpen } = lobbyBench();
    await open();
    await act('email');
    await pass(50);
    // Each entry is the element marked after the key, or false if the lobby didn't take it. Down
    // goes from the field to the last footer button, right wraps to the first, and two ups lead
    // through the field to the mode in use.
    const walked = ['ArrowDown', 'ArrowRight', 'ArrowUp', 'ArrowUp'].map((name) => key(name) && marked());
    const stops = ['.vs-accept', '[data-action="cancel"]', '.vs-email-input', '[data-email-mode="friend"]'];
    // Each element becomes its place among the stops, so 0 to 3 in order proves the route; a wrong
    // stop would show as -1.
    expect(walked.map((node) => stops.findIndex((stop) => node === $(stop)))).toEqual([0, 1, 2, 3]);
    // One press closes the dialog and leaves the lobby open.
    key('Backspace');
    expect([$('.vs-email-layer').hidden, isOpen()]).toEqual([true, true]);
  });

  it('move the sliders of the popover, and return to its button', async () => {
    const { world, $, open, press } = lobbyBench();
    await open();
    await press('[data-room-view="rules"]');
    await press('[data-missions-mode="deathmatch"]');
    // End takes the time to the slider's maximum, 20. ArrowDown moves on to the health, which
    // ArrowLeft lowers by one step to 19500. Two Tabs pass on to the upper speed bound, where Home
    // leaves 30.
    for (const name of ['End', 'ArrowDown', 'ArrowLeft', 'Tab', 'Tab', 'Home']) key(name);
    expect(world.rules).toMatchObject({
      deathmatchTimeMinutes: 20,
      deathmatchHealth: 19500,
      deathmatchMaxSpeed: 30,
    });
    // Still held from the press that opened it.
    key('Enter', { repeat: true });
    expect($('.vs-duel-popover').hidden).toBe(false);
    key('Enter');
    expect($('.vs-duel-popover').hidden).toBe(true);
    // Closing by key hands the selection back to the button that opened the popover.
    expect(marked()).toBe($('[data-missions-mode="deathmatch"]'));
  });
});
