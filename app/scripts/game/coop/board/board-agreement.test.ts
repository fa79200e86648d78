/*
 * Checks that two players' boards become one again after landings, curses and earthquakes, and
 * that the packets then stop. Each side is a real agreement over a fake board, a single string,
 * and `settle` carries packets between the two outboxes.
 */
import { expect, test } from 'vitest';
import type { CoopPacket } from '../wire/packets';
import { createCoopBoardAgreement } from './board-agreement';

function side(isHost: boolean) {
  const own = { board: 'start', isQuaking: false, outbox: [] as CoopPacket[] };
  const agreement = createCoopBoardAgreement({
    isHost: () => isHost,
    level: () => 1,
    isResting: () => !own.isQuaking,
    isQuaking: () => own.isQuaking,
    describeBoard: () => [{ is: own.board }],
    adoptBoard: ([cell]) => Object.assign(own, { board: (cell as { is: string }).is }),
    // `push` returns the new length, at least 1, so sending always reports success.
    send: (kind, payload) => own.outbox.push({ kind, ...payload }) > 0,
  });
  function rest() {
    for (let frame = 0; frame < 8; frame++) agreement.update();
  }
  function land(board: string) {
    own.board = board;
    agreement.send('coop_land', {});
    rest();
  }
  // Returns `own` itself, not a copy, so a test that sets `board` or `isQuaking` changes what the
  // agreement reads.
  return Object.assign(own, { agreement, rest, land });
}
type Side = ReturnType<typeof side>;

function settle(...sides: [Side, Side]) {
  for (let round = 0; round < 4; round++) {
    // Both outboxes are emptied before either side hears anything, so packets can cross.
    const sent = sides.map(({ outbox }) => outbox.splice(0));
    for (const [index, { agreement, rest }] of sides.entries()) {
      // Delivers each packet twice, so a repeat must do no harm.
      for (const packet of sent[1 - index]) for (const copy of [packet, packet]) agreement.hear(copy);
      rest();
    }
  }
}

test.each<[string, (host: Side, guest: Side) => unknown, string]>([
  ["the guest's landing", (_, guest) => guest.land('guest'), 'guest'],
  ["the host's landing", (host) => host.land('host'), 'host'],
  ['landings that cross', (host, guest) => [host.land('host'), guest.land('guest')], 'host'],
  ["a curse on the guest's board", (_, guest) => Object.assign(guest, { board: 'guest' }), 'guest'],
  [
    'a curse on each',
    (host, guest) => [Object.assign(host, { board: 'host' }), Object.assign(guest, { board: 'guest' })],
    'host',
  ],
  [
    "the guest's earthquake, while the host lands",
    (host, guest) => {
      guest.isQuaking = true;
      host.land('host');
      // Runs while the guest still quakes, so the host's landing reaches a board that isn't
      // resting.
      settle(host, guest);
      Object.assign(guest, { board: 'quaked', isQuaking: false });
    },
    'quaked',
  ],
  [
    "the host's earthquake, while the guest lands",
    (host, guest) => {
      host.isQuaking = true;
      guest.land('guest');
      settle(host, guest);
      Object.assign(host, { board: 'quaked', isQuaking: false });
    },
    'quaked',
  ],
])('after %s both hold one board, and fall silent', (_, change, holds) => {
  const [host, guest] = [side(true), side(false)];
  settle(host, guest);
  change(host, guest);
  settle(host, guest);
  // The outboxes hold only what the last round produced; empty means silence.
  expect([host.board, guest.board, host.outbox, guest.outbox]).toEqual([holds, holds, [], []]);
});
