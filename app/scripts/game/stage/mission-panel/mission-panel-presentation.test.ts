import { expect, it, test } from 'vitest';
import { en } from '../../../i18n/en';
import { es } from '../../../i18n/es';
import { BLOCK_DEFS, blockIdToIndex } from '../../../rules/block-table';
import {
  missionComboTargetLabel,
  missionTeamComboTargetLabel,
  normalizeMissionComboSize,
} from './mission-panel-labels';
import { createMissionPresentation } from './mission-panel-presentation';
import type { MissionPlayerCard, PanelMission } from './mission-panel-types';

function presentation(texts: Record<string, string> = en, card: MissionPlayerCard | null = null) {
  // A key without a text comes back as itself, so a missing translation shows up in the compared
  // label.
  const t = (key: string) => texts[key] ?? key;
  return createMissionPresentation({
    document: {} as Document,
    t,
    // Fixed whatever the texts are, so the score case can expect a comma in 45,000.
    localeForLang: () => 'en-US',
    BLOCK_DEFS,
    blockIdToIndex,
    tLabel: ({ id }) => t(`block.${id}.label`),
    blockPreviewURLs: {},
    _normalizeMissionAssignee: (value) => (value === 'host' || value === 'guest' ? value : ''),
    _missionComboTargetLabel: (size) => missionComboTargetLabel(t, size),
    _missionTeamComboTargetLabel: (size) => missionTeamComboTargetLabel(t, size),
    _coopMissionRoleCard: () => card,
    _cacheCoopMissionPlayerCards: () => {},
  });
}

const mission = (kind: PanelMission['kind'], more: Partial<PanelMission> = {}): PanelMission => ({
  kind,
  count: 5,
  completed: 2,
  ...more,
});

// The air pair has team set and still reads without the team wording, because "air" isn't in
// TEAM_LINKS. The block "0" is a number in a string and is used as an index, while "nothing" finds
// no block and gets the general label.
test.each<[PanelMission, string, string]>([
  [mission('simple'), 'PAIR', 'PAREJA'],
  [mission('simple', { team: true }), 'TEAM PAIR', 'PAREJA EN EQUIPO'],
  [mission('air', { team: true }), 'AIR PAIR', 'PAREJA AÉREA'],
  [mission('block', { blockIdx: 'heart', linkSize: 'double' }), 'TRIO Heart', 'TRÍO Corazón'],
  [mission('block', { blockIdx: '0' }), 'PAIR Circle', 'PAREJA Círculo'],
  [mission('block', { blockIdx: 'nothing', team: true }), 'PAIR', 'PAREJA'],
  [mission('combo', { comboSize: 3 }), 'COMBO x3+', 'COMBO x3+'],
  [mission('combo', { comboSize: 3, team: true }), 'TEAM COMBO x3+', 'COMBO EN EQUIPO x3+'],
  [mission('score'), 'POINTS', 'PUNTOS'],
])('calls %o %s, or %s in Spanish', (asked, english, spanish) => {
  expect([presentation().pairLabel(asked), presentation(es).pairLabel(asked)]).toEqual([english, spanish]);
});

test.each([
  [undefined, 2],
  [1, 2],
  [11, 2],
  ['abc', 2],
  ['7', 7],
  [10, 10],
])('a combo of %s asks for %i links', (size, links) => {
  expect(normalizeMissionComboSize(size)).toBe(links);
});

// Progress beyond the goal stops at 0 left, and half a point is rounded down to none, so all
// 45,000 remain. Health is a share instead: 13,000 of 20,000 is 65%.
test.each<[PanelMission, string]>([
  [mission('simple'), '3'],
  [mission('simple', { completed: 9 }), '0'],
  [mission('score', { count: 45_000, completed: 0.5 }), '45,000'],
  [mission('deathmatch_health', { count: 20_000, completed: 13_000 }), '65%'],
  [mission('deathmatch_health', { count: 0, completed: 0 }), '—'],
])('counts down to nothing: %o reads %s', (asked, text) => {
  expect(presentation().progressText(asked)).toBe(text);
});

it('draws the cells of a link in the colours of whoever must make it', () => {
  // The inner group holds the bare owner and is undefined for a cell that has none.
  const owners = (asked: PanelMission) =>
    [
      ...presentation()
        .pictogramSvg(asked)
        .matchAll(/mission-pictogram-cell( mission-owner-(\w+))?/g),
    ].map(([, , owner]) => owner);
  expect(owners(mission('double'))).toEqual([undefined, undefined, undefined]);
  expect(owners(mission('triple', { assignee: 'host' }))).toEqual(['host', 'host', 'host', 'host']);
  // Neither team nor an assignee is set here: being in the air is enough to split the cells
  // between both players.
  expect(owners(mission('air'))).toEqual(['guest', 'host']);
});

it('lets no value out of the drawing', () => {
  // Kind, _uid and picture address each carry a quote that would end an attribute if it were
  // written as it stands.
  const svg = presentation().pictogramSvg(
    mission('"><script>' as 'simple', { team: true, _uid: '"x' as unknown as number }),
    '"onload="alert(1)',
  );
  expect(svg).not.toMatch(/<script|"onload|fill-"/);
  // Without a comboSize the number falls back to 2.
  expect(presentation().pictogramSvg(mission('duel_combo'))).toContain('×2<');
});

// Outer and doubled spaces don't count, and a third name is left out.
test.each<[MissionPlayerCard | null, string]>([
  [null, 'A'],
  [{ name: ' ana  maría lópez ' }, 'AM'],
  [{ name: '龙' }, '龙'],
])('the badge of a host with the card %o shows %s', (card, initials) => {
  expect(presentation(es, card).assigneeBadgeState('host').initials).toBe(initials);
});
