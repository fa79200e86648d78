import { expect, test, vi } from 'vitest';
import type { Challenge } from '../../rules/wire/challenge';
import { createVersusControlsGuideController } from './controls-guide';

const preparing = (round: number, closed: boolean, id = 'ana') =>
  ({
    id: 'c',
    gameMode: 'coop',
    match: {
      players: [{ id, status: 'alive' }],
      world: { round, phase: 'preparing' },
      controlsGuide: { required: true, closed },
    },
  }) as Challenge;

test('the guide opens once a round, for humans, and closes with the others', () => {
  const [show, close] = [vi.fn(async () => true), vi.fn()];
  const { sync } = createVersusControlsGuideController({
    show,
    close,
    active: () => true,
    mode: () => 'coop',
  });
  expect([preparing(1, false, 'bot:1'), preparing(1, false), preparing(1, false)].map(sync)).toEqual([
    false,
    true,
    true,
  ]);
  expect(show).toHaveBeenCalledExactlyOnceWith({ force: true, mode: 'coop' });
  expect([preparing(1, true), preparing(1, true), preparing(2, false)].map(sync)).toEqual([
    false,
    false,
    true,
  ]);
  expect(close).toHaveBeenCalledExactlyOnceWith({ synchronized: true });
  expect(show).toHaveBeenCalledTimes(2);
});
