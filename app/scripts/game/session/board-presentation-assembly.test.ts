/*
 * Builds the board presentation around fake parts and checks what it adds itself: the hints before
 * a level, the draw of editor items, the statue's interval and the timing of obstacle previews.
 * The ports sit behind a proxy that throws for a name it doesn't hold, at first with the early set
 * and later with what a test adds. A port that is read too early, or that a test didn't expect,
 * therefore fails the test by name.
 */
import { expect, it, vi } from 'vitest';
import type { BoardPresentationAssemblyPorts } from '../../app/ports/board-presentation';
import { isHourglassType, POTION_TYPE } from '../board/block-table';
import { seededRandom } from '../board/seeded-random';
import type { Mission } from '../outcome/types';
import { createBoardPresentationAssembly } from './board-presentation-assembly';
import type { BoardPresentationParts } from './board-presentation-assembly-parts';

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
  t: (key: string) => key,
  escHtml: (text: string) => text,
  isHiddenRewardContainerCell: () => false,
  syncBrickRewardOverlay() {},
  refreshNextDisplay() {},
};

function present(later: Partial<Record<keyof BoardPresentationAssemblyPorts, unknown>> = {}) {
  let ports: object = early;
  // Looks up the current set at each access, so the swap below also reaches an assembly that
  // already holds the proxy.
  const api = new Proxy({} as BoardPresentationAssemblyPorts, {
    get(_, name: string) {
      if (!(name in ports)) throw new Error(`Not there: ${name}`);
      return ports[name as keyof typeof ports];
    },
  });
  const seen = new Set<string>();
  const intros = { _missionIntroHelperKey: ({ kind }: Mission) => (kind === 'any' ? '' : `intro:${kind}`) };
  const parts = {
    createGameplayHelperSession: () => ({
      hasShown: (key: string, version: number) => seen.has(`${key} at version ${version}`),
    }),
    createSpecialIntroSession: () => ({ active: false }),
    createGameplayIntroComposition: () => intros,
  };
  const assembly = createBoardPresentationAssembly(api, parts as unknown as BoardPresentationParts);
  // The late ports exist from here on. Reading one of them while the assembly was being built
  // would have thrown above.
  ports = { ...early, ...later };
  return { assembly, seen };
}

it('shows a lone player the hints that are due, and asks no mission', () => {
  const startAfterHelpers = vi.fn();
  // No _missionState is given, so a look at the missions would throw.
  const { assembly } = present({ _runMode: { coop: false }, _levelIntroSequence: { startAfterHelpers } });
  const start = () => {};
  assembly._startAfterLevelIntro(start);
  expect(startAfterHelpers.mock.calls).toEqual([[start]]);
});

it('shows both players of a co-op game the missions that need both, unless they are known', () => {
  const startIntro = vi.fn();
  const currentMissions = [
    { kind: 'block' },
    { kind: 'combo', team: true },
    { kind: 'air' },
    { kind: 'simple', linkSize: 'air' },
    { kind: 'combo', team: true },
    { kind: 'any', team: true },
    { kind: 'score', team: true },
  ];
  const { assembly, seen } = present({
    _runMode: { coop: true },
    _missionState: { currentMissions },
    _coopModal: { startIntro },
  });
  // Only the score intro counts as known, as it was seen at version 2; air was seen at version 1
  // and is due again. A block mission has neither the team mark nor air, "simple" gets in through
  // its link size, and the empty key of "any" is dropped. Combo comes twice because repeats aren't
  // merged here.
  seen.add('intro:score at version 2').add('intro:air at version 1');
  const start = () => {};
  assembly._startAfterLevelIntro(start);
  expect(startIntro.mock.calls).toEqual([
    [['intro:combo', 'intro:air', 'intro:simple', 'intro:combo'], start],
  ]);
});

it('draws no item that the level has no use for', () => {
  const { assembly } = present({
    _runProgress: { activeLevelConfig: { timeMs: null } },
    _isPotionAvailable: () => false,
  });
  const random = seededRandom(5);
  const drawn = Array.from({ length: 500 }, () => assembly.randomEditorItemType({ random }));
  expect(drawn.filter((type) => type === POTION_TYPE || isHourglassType(type))).toEqual([]);
  // Without this, a generator stuck on a few types would pass too.
  expect(new Set(drawn).size).toBeGreaterThan(5);
});

it('lets a statue rest 5 seconds longer for every card', () => {
  const rest = (cursedStatueDelay: number) =>
    present({ _cardState: { cursedStatueDelay } }).assembly._cursedStatueCurseIntervalMs();
  // 30000 is the floor: two cards give 30000 + 2 × 5000 = 40000, and −1 counts like 0.
  expect([rest(0), rest(2), rest(-1)]).toEqual([30000, 40000, 30000]);
});

it('puts the moving previews of obstacles in step', () => {
  const cycle = { animationName: 'inventorySteampunkGearCycle', startTime: 812 };
  const other = { animationName: 'hover', startTime: 812 };
  const root = {
    querySelectorAll: (selector: string) =>
      selector === '.inventory-steampunk-gear-preview' ? [{ getAnimations: () => [cycle, other] }] : [],
  } as unknown as ParentNode;
  const { assembly } = present();
  assembly._syncInventoryObstacleAnimations(root);
  expect(cycle.startTime).toBe(812);
  // Until now the document had no timeline, so the first call left 812 alone. With one, the gear
  // cycle starts at 0, not at 900, which gives previews mounted at different times the same phase.
  Object.assign(early.document, { timeline: { currentTime: 900 } });
  assembly._syncInventoryObstacleAnimations(root);
  expect([cycle.startTime, other.startTime]).toEqual([0, 812]);
});
