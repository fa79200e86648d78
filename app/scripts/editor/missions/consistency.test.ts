// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { normalizeLevelMissions } from '../../game/outcome/missions/mission-records';
import type { AuthoredMission } from '../../game/outcome/types';
import { BLOCK_DEFS, blockIdToIndex, blockIndexToId } from '../../rules/block-table';
import type { DesignMode, EditorLevel } from '../document/types';
import { createEditorMissionConsistency } from './consistency';
import { createEditorConsistencyController } from './consistency-controller';
import { availabilityOf, find, translate } from './missions.fixture';

const block = (blockIdx: string | number): AuthoredMission => ({ kind: 'block', blockIdx });
/**
 * Lays the ids out from column 0, so two of them get the keys 13,0 and 13,1. The portal is always
 * the reward and never in the pattern unless asked for, which shows that rewards demand nothing.
 */
const secret = (...ids: string[]) => ({
  pattern: Object.fromEntries(ids.map((id, col) => [`13,${col}`, id])),
  rewards: { 0: 'portal' },
});

beforeEach(() => document.body.replaceChildren());

describe('availability', () => {
  it('holds the variety and the specials that missions and secret need', () => {
    document.body.innerHTML = '<input id="cfg-max-types" type="range" min="2" max="21" value="4">';
    const rules = availabilityOf({
      id: 1,
      missions: [block('circle'), block('22')],
      secret: secret('crown', 'brick'),
    });
    rules.refreshConstraints();
    // Counts the missions alone: circle is the third standard type, and 22 is the bomb, a special.
    expect(rules.requiredStandardTypeCount()).toBe(3);
    // The crown in the secret raises the bound to 19, and the thumb, which stood at 4, is carried
    // along.
    expect(find('#cfg-max-types')).toMatchObject({ min: '19', value: '19' });
    // The bomb is needed by a mission and the brick by the pattern, so both get the smallest
    // chance; the portal is only a reward and stays at 0.
    expect(['bomb', 'brick', 'portal'].map((id) => rules.minimumSpecialMissionProbability(id))).toEqual([
      0.1, 0.1, 0,
    ]);
  });

  it('fills the variety slider up to its thumb when a secret moves its lower bound', () => {
    document.body.innerHTML = '<input id="cfg-max-types" type="range" min="2" max="21" value="5">';
    const drawnFrom: string[] = [];
    const level = { id: 1, missions: [], secret: secret('emerald') };
    // Notes the bound at the moment of drawing. The value 5 stays valid, so 4 shows that the bound
    // was written first and that the slider is redrawn even when its thumb doesn't move.
    const rules = availabilityOf(level, 'single', 'single', ({ min }) => drawnFrom.push(min));
    rules.enforceVarietyMinimum();
    expect(drawnFrom).toEqual(['4']);
  });

  // The mode is single in both cases, so the hook of the co-op list counts through the scope
  // alone.
  it('counts the hidden list only while both variants are edited', () => {
    const level = { id: 1, missions: [], coopMissions: [block('hook')] };
    expect(availabilityOf(level, 'all').specialRequired('hook')).toBe(true);
    expect(availabilityOf(level, 'single').specialRequired('hook')).toBe(false);
  });

  // Each special stands for one rule. The skull is allowed by the level, but its tile says 0; the
  // bomb is known only from an active tile; the hook's tile lies outside the active group; the
  // portal has no tile, so the level's 1 percent counts. Ice is active and still not offered, in
  // line with the checks below, which reject it as a mission.
  it('offers what falls, believing the tiles before the level', () => {
    document.body.innerHTML = `<div id="cfg-specials-list"><div id="cfg-specials-active">
      <i data-special-id="skull" data-spawn-percent="0.0"></i><i data-special-id="bomb" data-spawn-percent="2.0"></i>
      <i data-special-id="ice" data-spawn-percent="2.0"></i></div><i data-special-id="hook" data-spawn-percent="2.0"></i></div>`;
    const allowedSpecials = { skull: true, portal: true };
    const rules = availabilityOf({
      id: 1,
      maxTypes: 3,
      allowedSpecials,
      specialSpawnPercents: { skull: 5, portal: 1 },
    });
    expect(rules.availableBlockDefs().map(({ id }) => id)).toEqual([
      'diamond',
      'cross',
      'circle',
      'bomb',
      'portal',
    ]);
  });

  it('agrees with the game on a block that is stored as digits', () => {
    const table = { blockDefs: BLOCK_DEFS, blockIdToIndex, nextUid: () => 1 };
    expect(normalizeLevelMissions([block('22')], table)).toMatchObject([
      { blockIdx: blockIdToIndex('bomb') },
    ]);
  });
});

describe('consistency', () => {
  // Made around an empty level, because the checks pass along the variant to be judged with each
  // question.
  const checks = createEditorMissionConsistency({
    specialState: availabilityOf({ id: 0 }, 'coop').specialMissionState,
    blockLabel: ({ id }) => id,
    recentBlockLabel: blockIndexToId,
  });

  // The word constructor makes sure that an id is not looked up among the members that plain
  // objects inherit.
  it.each<[AuthoredMission, DesignMode, string | null]>([
    [block('drop'), 'single', null],
    [block('heart'), 'single', 'StandardBlock'],
    [block('ice'), 'single', 'UnknownBlock'],
    [block('constructor'), 'single', 'UnknownBlock'],
    [block('bomb'), 'single', 'SpecialInactive'],
    [block('hook'), 'single', 'SpecialProbability'],
    [{ kind: 'air' }, 'single', 'CoopMission'],
    [{ kind: 'any', assignee: 'host' }, 'single', 'CoopMission'],
    [{ kind: 'any', assignee: 'host' }, 'coop', null],
    [{ kind: 'any', assignee: 'host', team: true }, 'coop', 'CoopMission'],
  ])('judges %j in %s', (mission, mode, issue) => {
    // Five types are too few for heart, which needs seven. The hook is allowed but has no
    // percentage, so it is active with no chance to fall, while the bomb is not active in the
    // first place.
    const level = { id: 1, maxTypes: 5, allowedSpecials: { hook: true }, missions: [mission] };
    expect(checks.levelMissionIssues(level, 0, mode).map(({ key }) => key)).toEqual(
      issue ? [`editor.inconsistent${issue}`] : [],
    );
  });

  // The first level has no co-op list, so co-op is judged on the single one, with its own variety
  // of 5; the single variant sets no variety and passes. The second has an empty co-op list, which
  // is not replaced by the single one, and its two skulls give one line.
  it('tells the issues of every variant in world order', () => {
    const levels: EditorLevel[] = [
      { id: 'a', missions: [block('heart')], coopConfig: { maxTypes: 5 } },
      {
        id: 'b',
        missions: [{ kind: 'any' }],
        coopMissions: [],
        coopConfig: { secret: secret('skull', 'skull') },
      },
    ];
    const showOverlay = vi.fn();
    const controller = createEditorConsistencyController({
      ...checks,
      isCampaign: () => true,
      currentWorld: () => ({ levels }),
      officialLevelName: (_world, _level, index) => `1-${index + 1}`,
      // A campaign must take the official name, so this empty one would show up in the lines
      // below.
      levelName: () => '',
      translate,
      showOverlay,
      hideOverlay() {},
      afterPaint() {},
      focusOverlayButton() {},
    });
    expect(controller.showIssues([])).toBe(false);
    expect(controller.showIssues(controller.worldIssues())).toBe(true);
    expect(showOverlay.mock.calls.map((call) => call[1].split('\n'))).toEqual([
      [
        '• 1-1: The heart mission requires at least 7 standard block types, but this level only enables 5.',
        '• 1-2: There are no missions to complete.',
        '• 1-2: The secret requires skull to be active with a spawn probability above 0%.',
      ],
    ]);
  });
});
