// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { matchAgainst } from './people.fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const find = (selector: string) => document.querySelector<HTMLButtonElement>(selector);
const seat = (side: string) => find(`.versus-opponent-stats-avatar.is-${side}`);
const seats = () => ['left', 'center', 'right'].map(seat);
const speech = () => find('.versus-quick-bubble');
const notice = () => find('.versus-attack-event-bubble');
/**
 * The id doubles as the attack kind, which the fixture uses as the title, so the title on screen
 * tells which notice is up.
 */
const attack = (id: string) => ({
  id,
  from: 'me',
  targetId: 'a',
  attackKind: id,
  challengeId: 'match',
  round: 1,
});
/**
 * The tag in the text shows whether a message is inserted as text or as markup.
 */
const said = (id: string) => ({ id, from: 'a', text: `<i>${id}`, challengeId: 'match' });

test.each([
  ['a', 'a', '', '-a-'],
  ['ab', 'a', '', '-ab'],
  ['ab', 'b', '', 'ab-'],
  ['abc', 'a', '', 'cab'],
  ['abc', 'a', 'a', 'abc'],
  ['abc', 'c', 'abc', 'bca'],
])('of %s, watching %s with "%s" out, the seats are %s', (rivals, watched, out, expected) => {
  // The expected seats read left, centre, right, with "-" for a hidden one. With a out of abc, b
  // moves to the centre between a and c. With all three out, the watched c stays there between b
  // and a.
  const { state } = matchAgainst(rivals, { watched, out });
  expect(seats().map((each) => (each?.hidden ? '-' : each?.dataset.uid))).toEqual([...expected]);
  expect(state.watched).toBe(expected[1]);
  // The fixture's cards have no picture, so only the skull of an eliminated rival puts an `img`
  // into a seat.
  expect(seats().filter((each) => each?.disabled && each.querySelector('img'))).toHaveLength(out.length);
});

test('initials and places are shown, and an unchanged match is not drawn again', () => {
  const { view, challenge, state, renderStats } = matchAgainst('abc');
  expect(seats().map((each) => each?.textContent)).toEqual(['?', 'AM', '😀']);
  // Place 5 lies outside 1 to 4, so b's badge has to stay hidden.
  state.places.set('a', 2).set('b', 5);
  view.syncPlacementBadges(challenge);
  expect(find('.is-place-2.is-center')?.textContent).toBe('2');
  expect(find('.versus-opponent-placement-badge.is-right')?.hidden).toBe(true);
  view.render(challenge);
  // The one call comes from the fixture's own drawing. The new places don't count as a change for
  // `render`.
  expect(renderStats).toHaveBeenCalledOnce();
});

test('a side portrait chooses its rival, but not during an invasion', () => {
  const { state } = matchAgainst('ab');
  // Set after the drawing, so this holds only if the click handler asks for the lock anew.
  state.locked = true;
  seat('right')?.click();
  expect(state.watched).toBe('a');
  state.locked = false;
  seat('right')?.click();
  expect(seat('center')?.dataset.uid).toBe('b');
});

test.each([
  { id: 'seen' },
  { targetId: 'me', from: 'b' },
  { from: 'a' },
  { from: 'x' },
  { round: 2 },
  { attackKind: '' },
])('a notice with %o is refused', (change) => {
  const { notices } = matchAgainst('ab');
  // The unchanged notice has to be accepted first; otherwise the refusal of the changed one would
  // prove nothing. It also makes the id "seen" a known one.
  expect(notices.show(attack('seen'))).toBe(true);
  expect(notices.show({ ...attack('new'), ...change })).toBe(false);
});

test('of five notices at once the second is dropped', () => {
  const { notices } = matchAgainst('ab');
  // The first goes up at once and the others wait. With the fifth, four are waiting, and the
  // oldest of them, the second, gives way.
  for (const id of '12345') notices.show(attack(id));
  for (const id of '1345') {
    expect(notice()?.title).toBe(`You · ${id}`);
    vi.advanceTimersByTime(1350);
  }
  expect(find('.is-attack-hit')).toBeNull();
});

test('a message waits for a notice, follows its sender, and is shown once', () => {
  const { notices, quick } = matchAgainst('ab');
  notices.show(attack('1'));
  for (const id of ['one', 'one', 'two']) quick.bubbles.show(said(id));
  expect(speech()).toBeNull();
  // Frees the portrait, and the queue starts the first waiting message in the same call.
  notices.clear();
  expect(speech()?.textContent).toBe('<i>one');
  // After 1000 ms the entry animation is over, so the bubble that moves to the left with its
  // sender is marked as restored and doesn't enter again.
  vi.advanceTimersByTime(1000);
  seat('right')?.click();
  expect(find('.is-left > .versus-quick-bubble.is-restored')).toBe(speech());
  // 1000 + 2000 ms reach the moment of hiding, and 340 ms later the second message follows. The
  // repeated "one" never got into the queue.
  vi.advanceTimersByTime(2000);
  expect(speech()?.classList).toContain('is-hiding');
  vi.advanceTimersByTime(340);
  expect(speech()?.textContent).toBe('<i>two');
  quick.clear();
  expect([speech(), vi.getTimerCount()]).toEqual([null, 0]);
});

test('a co-op partner speaks from the falling piece, and from where it was when there is none', () => {
  const { quick, state, partnerPiece } = matchAgainst('a');
  Object.assign(state.mode, { versus: false, coop: true });
  quick.bubbles.show(said('one'));
  const place = find('.coop-partner-place');
  const seen = () => [place?.style.left, place?.style.top, place?.classList.contains('is-high')];
  expect([speech()?.parentElement, ...seen()]).toEqual([place, '100px', '450px', false]);
  // The upper edge is now at y 7, so the top is 700 − 700 = 0, which is under the 80 that a bubble
  // needs.
  Object.assign(partnerPiece, { x: 2, y: 6.5 });
  vi.advanceTimersByTime(100);
  expect(seen()).toEqual(['200px', '0px', true]);
  // The game may end under the last words.
  state.mode.coop = false;
  // 3000 ms shown and 340 ms hiding. The speech keeps the place it opened, so the end of co-op
  // mode doesn't keep it from being removed.
  vi.advanceTimersByTime(3340);
  expect([speech(), find('.coop-partner-place'), vi.getTimerCount()]).toEqual([null, null, 0]);
});
