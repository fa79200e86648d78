/*
 * Fills the configuration panel from a level. A render first ends running interactions, then
 * normalizes the variant for the shown design mode and passes it to the sliders, tiles and
 * missions. The panel reader later compares the controls with that same normalized form, which is
 * why showing a level does not by itself count as changing its values. With no level, only the
 * empty message and the hidden fields are set.
 */
import type { AuthoredMission } from '../../game/outcome/types';
import { fallMsToSpeedValue } from '../../game/piece/fall/fall-speed';
import { clampEditorCols } from '../../rules/authored-cell-rules';
import type { EditorLevel, EditorWorld } from '../document/types';
import { missionList } from '../missions/chip-record';
import { type ConfigSliderName, configSlider, showSpeedValue, showTimeValue } from './controls';
import { type ConfigParams, type EditorConfigModel, MIN_BLOCK_VARIETY } from './model';
import type { ShownSpecials } from './specials/tiles-view';

export interface EditorConfigPanelViewDeps {
  document: Document;
  model: Pick<EditorConfigModel, 'normalizeParams' | 'normalizeSpecials'>;
  /** In the design mode that is shown. */
  levelVariant(level: EditorLevel): EditorLevel;
  ensureWorldMissionModes(world: EditorWorld): unknown;
  /** Of the current mission mode. */
  missionArray(level: EditorLevel): readonly AuthoredMission[];
  syncMissionModeTabs(): void;
  syncEditScope(): void;
  setSliderVisual(slider: HTMLInputElement): void;
  updateSliderWarnings(): void;
  updateVarietyLabel(): void;
  setVisibleCols(cols: number): void;
  applyReadOnlyState(): void;
  syncClipboardButtons(): void;
  clearPercentRepeats(): void;
  releaseTileDrag(): void;
  renderSpecialTiles(shown: ShownSpecials): void;
  addMissionRow(mission: AuthoredMission): void;
  refreshMissionAvailability(): void;
  updateAddMissionButton(): void;
}

export interface EditorConfigPanelView {
  /** Puts the level's design variant into the controls. */
  render(level: EditorLevel | null): void;
}

export function createEditorConfigPanelView(deps: EditorConfigPanelViewDeps): EditorConfigPanelView {
  const { document, model } = deps;

  function display(id: string, shown: boolean): void {
    const element = document.getElementById(id);
    if (element) element.style.display = shown ? '' : 'none';
  }

  // A range input clamps each value it is given to its limits, so the minimum has to be reset
  // first. With the minimum still at 7 from another level's missions, a variety of 2 would turn
  // into 7.
  function setSlider(name: ConfigSliderName, value: number): void {
    const slider = configSlider(document, name);
    if (!slider) return;
    // The missions of the level shown before may have raised it.
    if (name === 'variety') slider.min = String(MIN_BLOCK_VARIETY);
    slider.value = String(value);
    // A finger that turns out to scroll the panel puts this back.
    slider.defaultValue = slider.value;
    deps.setSliderVisual(slider);
  }

  function renderSliders({ fallMs, timeMs, maxTypes }: ConfigParams): void {
    const speed = fallMsToSpeedValue(fallMs);
    setSlider('speed', speed);
    showSpeedValue(document, speed);
    // The level stores milliseconds, while the slider and its label take seconds: 15 000 becomes
    // 15.
    setSlider('time', timeMs / 1000);
    showTimeValue(document, timeMs / 1000);
    setSlider('variety', maxTypes);
    deps.updateSliderWarnings();
  }

  function renderSpecials(variant: EditorLevel): void {
    const list = document.getElementById('cfg-specials-list');
    // Both maps hold every special, so inactive ones are passed on too, with `false` and their
    // rounded percentage.
    const { allowedSpecials: allowed, specialSpawnPercents: percents } = model.normalizeSpecials(variant);
    if (list) deps.renderSpecialTiles({ list, allowed, percents });
  }

  function renderMissions(missions: readonly AuthoredMission[]): void {
    // The list holds one mission mode at a time and must be emptied, or the rows of the level
    // shown before would be read back into this one.
    missionList(document)?.replaceChildren();
    for (const mission of missions) deps.addMissionRow(mission);
    // Runs once after all rows are in place, because the limits depend on the missions together.
    deps.refreshMissionAvailability();
    deps.updateAddMissionButton();
  }

  return {
    render(level) {
      // Ends repeats and drags of the old content before anything is replaced, so they cannot go
      // on acting on the next level.
      deps.clearPercentRepeats();
      deps.releaseTileDrag();
      deps.syncEditScope();
      display('cfg-empty-msg', !level);
      // The hidden state is more than looks: the reader takes a display of 'none' as a blank panel
      // and then writes nothing.
      display('cfg-fields', Boolean(level));
      if (!level) return;

      const variant = deps.levelVariant(level);
      // Takes a world, so the single level is wrapped in one. It runs before missionArray is asked
      // for the list.
      deps.ensureWorldMissionModes({ levels: [level] });
      renderSliders(model.normalizeParams(variant));
      deps.setVisibleCols(clampEditorCols(variant.cols));
      deps.syncMissionModeTabs();
      deps.syncClipboardButtons();
      renderSpecials(variant);
      deps.updateVarietyLabel();
      renderMissions(deps.missionArray(level));
      // Comes last so that it also reaches the tiles and mission rows that were just built.
      deps.applyReadOnlyState();
    },
  };
}
