/*
 * Checks the guide to the controls against a small fake that logs each opening and closing and
 * remembers which mode is shown. The fake starts with a level's own guide open, so the takeover
 * can be seen.
 */
import { expect, test } from 'vitest';
import type { ControlsIntroMode } from '../../input/controls-intro';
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

test("the guide takes the place of a level's, opens once a round, for humans, and closes with the others", () => {
  const seen: string[] = [];
  let shown: ControlsIntroMode | null = 'campaign';
  const { sync } = createVersusControlsGuideController({
    async show({ force, mode = 'campaign' } = {}) {
      seen.push(`show ${mode} ${force}`);
      shown = mode;
      return true;
    },
    close({ synchronized } = {}) {
      seen.push(`close ${shown} ${synchronized}`);
      shown = null;
    },
    active: () => shown !== null,
    mode: () => shown ?? 'campaign',
  });
  // The bot alone doesn't make the guide pending; the repeated third call still answers true but
  // opens nothing.
  expect([preparing(1, false, 'bot:1'), preparing(1, false), preparing(1, false)].map(sync)).toEqual([
    false,
    true,
    true,
  ]);
  // Taking the entries out leaves the log empty for the second half.
  expect(seen.splice(0)).toEqual(['close campaign true', 'show coop true']);
  // The first closed report shuts the guide, the second finds nothing to do, and round 2 forms a
  // new key.
  expect([preparing(1, true), preparing(1, true), preparing(2, false)].map(sync)).toEqual([
    false,
    false,
    true,
  ]);
  expect(seen).toEqual(['close coop true', 'show coop true']);
});
