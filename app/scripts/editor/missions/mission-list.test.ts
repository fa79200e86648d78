// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { AuthoredMission } from '../../game/outcome/types';
import { writeMissions } from '../config/level-writes';
import type { EditorLevel } from '../document/types';
import { LEVEL_SCREEN_MARKUP } from '../panel/panel-markup';
import { createEditorMissionDrag } from './chip-drag';
import { missionFromChip, missionList, missionsOfList } from './chip-record';
import { createMissionChipView, type MissionChipView } from './chip-view';
import { find, pointer, translate } from './missions.fixture';
import { createEditorMissionModeController } from './mode-controller';
import type { OpenMissionWizard } from './wizard/dialog';

const nothing = () => {};
/**
 * Reads the chips in the page, so the tests compare what the list really holds and not what was
 * passed in.
 */
const shown = () => missionsOfList(missionList(document));

beforeEach(() => {
  document.body.innerHTML = LEVEL_SCREEN_MARKUP;
});

/**
 * Joins the real drag with the real chip view and fakes only what surrounds them. The missions
 * enter through add, so the limit of the list applies to them too.
 */
function showChips(...missions: AuthoredMission[]) {
  const markDirty = vi.fn();
  const openMissionWizard = vi.fn<OpenMissionWizard>();
  const shared = { document, markDirty, isReadOnly: () => false };
  const drag = createEditorMissionDrag({
    ...shared,
    window,
    // Page and body coordinates are taken as equal, with no scaling in between.
    rectToRenderedBodyRect: (rect) => rect,
    clientToRenderedBodyPoint: (x, y) => ({ x, y }),
    // Without layout, the pointer is always above the first chip.
    dragInsertBeforeElement: (list, selector) => list.querySelector(selector),
    setDragBoxSize: nothing,
    // The drag and the view need each other. This names chips only when it is called, by which
    // time the constant below has been set.
    syncMissionChip: (chip, mission) => chips.sync(chip, mission),
    missionFromChip,
  });
  const chips: MissionChipView = createMissionChipView({
    ...shared,
    translate,
    openMissionWizard,
    missionLabel: ({ kind }) => kind,
    blockPreviewUrls: {},
    refreshAvailability: nothing,
    onAvailabilityChanged: nothing,
    dragSource: drag.source,
    clearDropMarkers: drag.clearDropMarkers,
    moveDragImage: drag.moveImage,
    updateDragPlaceholder: drag.updatePlaceholder,
    moveDragPlaceholder: drag.movePlaceholder,
    commitDrag: drag.commit,
    startPointerDrag: drag.start,
  });
  for (const mission of missions) chips.add(mission);
  return { markDirty, openMissionWizard };
}

describe('chips', () => {
  // Six missions go in and the last one, triple, is dropped without an error.
  it('reads five missions back in their stored form', () => {
    showChips(
      { kind: 'simple', assignee: 'guest' },
      { count: 0, team: true, comboSize: 12, kind: 'combo' },
      { kind: 'block', blockIdx: 22, linkSize: 'air', count: 2 },
      { kind: 'any' },
      { kind: 'double' },
      { kind: 'triple' },
    );
    expect(shown()).toHaveLength(5);
    // Compared as text, so the order of the keys counts too: kind comes first and count last,
    // whatever the order given. A missing count becomes 3 and a count of 0 becomes 1, combo size
    // 12 comes back as 2, and the number 22 turns into digits.
    expect(JSON.stringify(shown().slice(0, 3))).toBe(
      JSON.stringify([
        { kind: 'simple', assignee: 'guest', count: 3 },
        { kind: 'combo', comboSize: 2, team: true, count: 1 },
        { kind: 'block', blockIdx: '22', linkSize: 'air', count: 2 },
      ]),
    );
    // The mission carries no team flag; its air link alone makes it a team mission.
    expect(find('[data-kind="block"] .chip-assignee').title).toBe('Team mission');
    expect(find('#cfg-add-mission').disabled).toBe(true);
    // Removes the first chip, which leaves four and opens the button again.
    find('.chip-remove').click();
    expect(find('#cfg-add-mission').disabled).toBe(false);
  });

  it('edits a chip in its place, against the other missions', () => {
    const { openMissionWizard, markDirty } = showChips({ kind: 'simple' }, { kind: 'any' });
    find('.chip-edit').click();
    const [onConfirm, , options] = openMissionWizard.mock.calls[0] ?? [];
    // Only the other mission is listed, in its stored form with the count filled in.
    expect(options).toEqual({ existingMissions: [{ kind: 'any', count: 3 }] });
    // Confirms by hand what the mocked wizard would report. The new mission takes the first place,
    // where the edited chip stood.
    onConfirm?.({ kind: 'triple', count: 1 });
    expect(shown().map(({ kind }) => kind)).toEqual(['triple', 'any']);
    // The two chips were added without marking anything, so the one call comes from the confirmed
    // edit.
    expect(markDirty).toHaveBeenCalledOnce();
  });

  // The number tells how often the level must have been marked dirty by the end.
  it.each([
    ['pointerup', 1],
    ['pointercancel', 0],
  ])('ends a drag on %s and leaves no trace', (end, changes) => {
    const { markDirty } = showChips({ kind: 'simple' }, { kind: 'double' }, { kind: 'triple' });
    pointer(find('[data-kind="triple"] .chip-handle'), 'pointerdown');
    // Another pointer is lifted during the drag and must not end it; if it did, the move that
    // follows would have no effect.
    pointer(document.body, 'pointerup', { pointerId: 2 });
    // Puts the dragged chip before the first one, which turns simple, double, triple into triple,
    // simple, double.
    pointer(document.body, 'pointermove');
    pointer(document.body, end);
    expect(shown().map(({ kind }) => kind)).toEqual(['triple', 'simple', 'double']);
    expect(markDirty).toHaveBeenCalledTimes(changes);
    // Neither the floating image nor the class on the dragged chip may outlive the gesture.
    expect(document.querySelector('.chip-drag-image, .chip-dragging')).toBeNull();
  });
});

describe('mission modes', () => {
  function createModes(campaign: boolean) {
    const readUnder: string[] = [];
    const modes = createEditorMissionModeController({
      document,
      translate,
      isCampaignMode: () => campaign,
      isLevelOpen: () => true,
      // Notes the scope in force at the moment of reading. If the scope changed first, the values
      // still in the panel would be read for the wrong variant.
      readConfigPanel: (): void => void readUnder.push(modes.editScope),
      renderConfigPanel: nothing,
      getConfigLevel: () => null,
      renderGrid: nothing,
      syncPotionTile: nothing,
      updateBoardToolbar: nothing,
    });
    return { modes, readUnder };
  }

  // Two steps lead from single through coop to all. The panel is read once per step, under single
  // and then coop, and the mode tab stays on coop because that was the last single scope.
  it('reads the panel under the old scope, and keeps the mode on entering "all"', () => {
    const { modes, readUnder } = createModes(true);
    modes.cycleEditScope();
    modes.cycleEditScope();
    expect(readUnder).toEqual(['single', 'coop']);
    expect(find('#btn-editor-edit-scope').textContent).toBe('1P + 2P');
    expect(find('#cfg-mission-mode-tabs').hidden).toBe(false);
    expect(find('#cfg-mission-mode-coop').getAttribute('aria-selected')).toBe('true');
  });

  // Tells whether the co-op list follows a write to the single one. Outside a campaign a missing
  // list ends as triple like the single one, while a list of its own keeps air. In a campaign the
  // co-op list holds the any mission from before the write.
  it.each([
    [false, undefined, 'triple'],
    [false, [{ kind: 'air' }], 'air'],
    [true, undefined, 'any'],
  ])('in campaign %s, a co-op list %j ends as %s', (campaign, coopMissions, kind) => {
    const { modes } = createModes(campaign);
    const level: EditorLevel = { id: 1, missions: [{ kind: 'any' }], coopMissions };
    // Has to run before the write, so that a list filled in here starts from any and not from
    // triple.
    modes.ensureWorldMissionModes({ levels: [level] });
    writeMissions(level, modes.missionField(), [{ kind: 'triple' }], { campaign });
    expect(level).toMatchObject({ missions: [{ kind: 'triple' }], coopMissions: [{ kind }] });
  });
});
