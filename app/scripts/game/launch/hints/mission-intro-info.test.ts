/*
 * Checks key, name and description of the hint for each listed mission against the real block
 * table and the English texts, and that missions without a hint yield null.
 */
import { expect, test } from 'vitest';
import { en, type TranslationKey } from '../../../i18n/en';
import { BLOCK_DEFS, blockIdToIndex } from '../../../rules/block-table';
import { createBlockTexts } from '../../board/block-info';
import {
  missionComboTargetLabel,
  missionTeamComboTargetLabel,
} from '../../stage/mission-panel/mission-panel-labels';
import { buildMissionIntroInfo } from './mission-intro-info';

/**
 * A key without a translation comes back unchanged, which the check of the description below then
 * notices.
 */
const t = (key: string): string => en[key as TranslationKey] ?? key;
const infoOf = (mission: Parameters<typeof buildMissionIntroInfo>[0]) =>
  buildMissionIntroInfo(mission, {
    t,
    blockIdToIndex,
    blockDefs: BLOCK_DEFS,
    tLabel: createBlockTexts(t).tLabel,
    comboTargetLabel: (size) => missionComboTargetLabel(t, size),
    teamComboTargetLabel: (size) => missionTeamComboTargetLabel(t, size),
  });

/**
 * The table names the heart both by id and by this index; both have to lead to the same key.
 */
const HEART = blockIdToIndex('heart');

test.each([
  [{ kind: 'simple' }, 'simple', 'Pair'],
  [{ kind: 'simple', team: true }, 'simple:team', 'TEAM Pair'],
  [{ kind: 'air', team: true }, 'air', 'AIR PAIR'],
  [{ kind: 'combo' }, 'combo:2:regular', 'COMBO x2+'],
  [{ kind: 'combo', comboSize: 3, team: true }, 'combo:3:team', 'TEAM COMBO x3+'],
  [{ kind: 'block', blockIdx: 'heart', linkSize: 'double' }, 'block:heart:double', 'TRIO with Heart'],
  [{ kind: 'block', blockIdx: HEART, linkSize: 'double' }, 'block:heart:double', 'TRIO with Heart'],
  [{ kind: 'block', blockIdx: HEART }, 'block:heart:simple', 'PAIR with Heart'],
  [
    { kind: 'block', blockIdx: HEART, linkSize: 'air', team: true },
    'block:heart:air:team',
    'TEAM AIR PAIR with Heart',
  ],
] as const)('%o is told about as %s, "%s"', (mission, key, name) => {
  const info = infoOf(mission);
  expect(info).toMatchObject({ key, name });
  // A missing text fails here: a raw key such as `missionIntro.air.desc` begins with a small
  // letter and has no full stop at its end.
  expect(info!.desc).toMatch(/^[A-Z].+\.$/);
});

test.each([null, { kind: 'score' }, { kind: 'duel_combo' }, { kind: 'block', blockIdx: 'nothing' }] as const)(
  '%o needs no hint',
  (mission) => {
    expect(infoOf(mission)).toBeNull();
  },
);
