/*
 * Tests the presentation assembly through ports that imitate the order in which the game comes up.
 * While the assembly is being built, reading a port outside the early set throws, so each test
 * also proves that nothing is fetched too soon. Then the later ports are put in place and the
 * returned methods are tried: the start after a level intro, the drawing of editor items, the
 * statue's rest and the timing of preview animations.
 */
import { expect, it, vi } from 'vitest';
import { isHourglassType, POTION_TYPE } from '../../../rules/block-table';
import { seededRandom } from '../../../rules/seeded-random';
import type { BoardPresentationAssemblyPorts } from '../../ports/board-presentation';
import { createBoardPresentationAssembly } from './board-presentation-assembly';

/** All that there is when the presentation is built: hardly anything is built before it. */
const early = {
  document: {},
  window: {},
  performance: { now: () => 0 },
  startTimeout() {},
  cancelTimeout() {},
  requestFrame() {},
  cancelFrame() {},
  _isBackActionKey: () => false,
  _hasSeenHelper: () => false,
  _applyCoopHelperClose() {},
  t: (key: string) => key,
  escHtml: (text: string) => text,
  isHiddenRewardContainerCell: () => false,
  syncBrickRewardOverlay() {},
  refreshNextDisplay() {},
};

function present(later: Partial<Record<keyof BoardPresentationAssemblyPorts, unknown>> = {}) {
  let ports: object = early;
  // Answers from whatever ports holds at that moment. The identity check marks the building phase;
  // once it is over, a missing name gives undefined instead of an error.
  const api = new Proxy({} as BoardPresentationAssemblyPorts, {
    get(_, name: string) {
      if (ports === early && !(name in early)) throw new Error(`Not there: ${name}`);
      return ports[name as keyof typeof ports];
    },
  });
  const assembly = createBoardPresentationAssembly(api);
  // A new object even when later is empty, which is what ends the strict phase. Names given in
  // later replace the early ones.
  ports = { ...early, ...later };
  return assembly;
}

it('shows a lone player the hints that are due, and asks no mission', () => {
  const startAfterHelpers = vi.fn();
  const assembly = present({ _runMode: { coop: false }, _levelIntroSequence: { startAfterHelpers } });
  const start = () => {};
  assembly._startAfterLevelIntro(start);
  expect(startAfterHelpers.mock.calls).toEqual([[start]]);
});

it('shows both players of a co-op game the missions that need both, unless they are known', () => {
  const startIntro = vi.fn();
  // The simple and the score mission add nothing to the expected list. The combo stands here twice
  // and is expected twice, so repeats are not merged.
  const currentMissions = [
    { kind: 'simple' },
    { kind: 'combo', team: true },
    { kind: 'air' },
    { kind: 'block', blockIdx: 'heart', linkSize: 'air' },
    { kind: 'combo', team: true },
    { kind: 'any', team: true },
    { kind: 'triple', team: true },
    { kind: 'score', team: true },
  ];
  const assembly = present({
    _runMode: { coop: true },
    _missionState: { currentMissions },
    _coopModal: { startIntro },
    _hasSeenHelper: (key: string, version: number) => key === 'missionIntro:any:team' && version === 2,
    _missionTeamComboTargetLabel: () => '',
  });
  // Marking counts by version. The triple is marked at version 2 and drops out, while air is
  // marked at version 1 only and is still shown.
  assembly._markGameplayHelperPresented('missionIntro:triple:team', 2);
  assembly._markGameplayHelperPresented('missionIntro:air', 1);
  const start = () => {};
  assembly._startAfterLevelIntro(start);
  const combo = 'missionIntro:combo:2:team';
  expect(startIntro.mock.calls).toEqual([
    [[combo, 'missionIntro:air', 'missionIntro:block:heart:air', combo], start],
  ]);
});

it('draws no item that the level has no use for', () => {
  const assembly = present({
    _runProgress: { activeLevelConfig: { timeMs: null } },
    _isPotionAvailable: () => false,
  });
  // A fixed seed makes the 500 draws the same on every run, so a failure can be repeated.
  const random = seededRandom(5);
  const drawn = Array.from({ length: 500 }, () => assembly.randomEditorItemType({ random }));
  expect(drawn.filter((type) => type === POTION_TYPE || isHourglassType(type))).toEqual([]);
  // Without this, an assembly that drew one harmless type over and over would pass the check
  // above.
  expect(new Set(drawn).size).toBeGreaterThan(5);
});

it('lets a statue rest 5 seconds longer for every card', () => {
  const rest = (cursedStatueDelay: number) =>
    present({ _cardState: { cursedStatueDelay } })._cursedStatueCurseIntervalMs();
  // The rest is 30000 ms plus 5000 for each card, so 2 cards give 40000. A count below zero adds
  // nothing and does not shorten it.
  expect([rest(0), rest(2), rest(-1)]).toEqual([30000, 40000, 30000]);
});

it('puts the moving previews of obstacles in step', () => {
  // Both animations start at 812, but only the one with the gear cycle's name may be moved; hover
  // sits on the same element and has to keep its time.
  const cycle = { animationName: 'inventorySteampunkGearCycle', startTime: 812 };
  const other = { animationName: 'hover', startTime: 812 };
  const root = {
    querySelectorAll: (selector: string) =>
      selector === '.inventory-steampunk-gear-preview' ? [{ getAnimations: () => [cycle, other] }] : [],
  } as unknown as ParentNode;
  const assembly = present();
  assembly._syncInventoryObstacleAnimations(root);
  expect(cycle.startTime).toBe(812);
  // Changes the document object that the assembly already has. Before this there is no timeline
  // and the start time stays 812; with one, the cycle is set to 0. The change remains in early for
  // any test added after this one.
  Object.assign(early.document, { timeline: { currentTime: 900 } });
  assembly._syncInventoryObstacleAnimations(root);
  expect([cycle.startTime, other.startTime]).toEqual([0, 812]);
});
