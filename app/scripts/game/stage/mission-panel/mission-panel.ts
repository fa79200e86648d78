/*
 * Keeps the mission list on the page in step with the mode being played. render hands the list to
 * survival, deathmatch, Inferno or the ordinary missions, in that order of preference. An ordinary
 * mission that is complete is marked _removing, its row shows a tick, and a timer later takes the
 * row out; Inferno swaps its rows at once. The timers are the shared state here: cancel has to run
 * before the list is rebuilt or given to another mode.
 */
import type { RuntimeWindow, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { Mission } from '../../outcome/types';
import { missionFillPercent } from './mission-panel-presentation';

/** How long a completed row shows its tick. */
const TICK_MS = 520;
const SLIDE: KeyframeAnimationOptions = { duration: 320, easing: 'cubic-bezier(.22, 1, .36, 1)' };

export interface MissionPanelDeps {
  document: Document;
  window: Pick<RuntimeWindow, 'setTimeout' | 'clearTimeout'>;
  translate(key: string): string;
  getMissions(): Mission[];
  isSurvival(): boolean;
  isDeathmatch(): boolean;
  isInferno?(): boolean;
  /** Refreshes the rank badge in the score panel. */
  updateRank(): void;
  /**
   * Passed bare to map, so it must work without "this" and ignore the index and array that come
   * after the mission.
   */
  buildMissionElement(mission: Mission): HTMLElement;
  missionProgressText(mission: Mission): string;
  missionLabel(mission: Mission): string;
  syncAssigneeBadges(): void;
  renderSurvival(list: HTMLElement): void;
  renderDeathmatch(list: HTMLElement): void;
  playMissionCompleteSound(): void;
}

export interface MissionPanelController {
  render(): void;
  /** Leaves completed rows that still show their tick where they are. */
  cancel(): void;
}

const isComplete = ({ completed, count }: Mission): boolean => completed >= count;

export function createMissionPanelController(deps: MissionPanelDeps): MissionPanelController {
  const { document, window } = deps;
  const pending = new Set<TimerHandle>();
  // Goes up with each cancel. A tick remembers the number it began with and does nothing if that
  // has changed.
  let generation = 0;

  // Whatever another mode left in the list counts as a row without a mission.
  const rowsOf = (list: HTMLElement): HTMLElement[] => [...list.children] as HTMLElement[];

  const rowsByUid = (list: HTMLElement): Map<string | undefined, HTMLElement> =>
    new Map(rowsOf(list).map((row) => [row.dataset.uid, row]));

  function cancel(): void {
    generation++;
    for (const timer of pending) window.clearTimeout(timer);
    pending.clear();
  }

  function writeHeading(): void {
    const key = deps.isSurvival() ? 'survival.statsTitle' : 'missions.title';
    const text = deps.translate(key);
    const panel = document.querySelector<HTMLElement>('.missions-img-panel');
    panel?.setAttribute('aria-label', text);
    // The key is stored beside the text, here and on the title, because it differs between
    // survival and the other modes.
    panel?.setAttribute('data-i18n-aria', key);
    const title = panel?.querySelector<HTMLElement>('.missions-img-label');
    if (!title) return;
    title.textContent = text;
    title.dataset.i18n = key;
  }

  function writeRow(row: HTMLElement, mission: Mission, count: string): void {
    const fill = row.querySelector<HTMLElement>('.mission-fill');
    if (fill) fill.style.width = `${missionFillPercent(mission)}%`;
    row.querySelector('.mission-count')!.textContent = count;
    row.querySelector('.mission-label')!.textContent = deps.missionLabel(mission);
  }

  /** Takes the row out and lets those below slide up. */
  function closeGap(list: HTMLElement, row: HTMLElement): void {
    // Other rows that show their tick are left out: they don't slide, and their own timers take
    // them away.
    const staying = rowsOf(list).filter((other) => !other.classList.contains('mission-done'));
    // Offsets don't know of slides under way or of the scaled stage.
    const before = staying.map((other) => other.offsetTop);
    row.remove();
    staying.forEach((other, index) => {
      // A row that stood at 160 and now stands at 80 starts 80 lower and slides to its place. Rows
      // above the gap haven't moved and are skipped.
      const shift = before[index]! - other.offsetTop;
      if (Math.abs(shift) < 1) return;
      other.animate?.([{ transform: `translateY(${shift}px)` }, { transform: 'none' }], SLIDE);
    });
  }

  function complete(list: HTMLElement, row: HTMLElement): void {
    row.querySelector('.mission-count')!.textContent = '✓';
    row.classList.add('complete', 'mission-done');
    const started = generation;
    const timer = window.setTimeout(() => {
      pending.delete(timer);
      // The list may have left the page during the wait, and then there is nothing to close up.
      if (generation === started && list.isConnected) closeGap(list, row);
    }, TICK_MS);
    pending.add(timer);
  }

  function renderMissions(list: HTMLElement): void {
    const missions = deps.getMissions();
    const open = missions.filter((mission) => !mission._removing);
    const present = rowsByUid(list);
    // One open mission without a row is enough to build the whole list anew, as at the start of a
    // level. Ticks still showing go with the old rows, so their timers are cancelled first.
    if (open.some(({ _uid }) => !present.has(String(_uid)))) {
      cancel();
      list.replaceChildren(...open.map(deps.buildMissionElement));
    }
    // Read again, because the rows may just have been replaced.
    const rows = rowsByUid(list);
    let isAnyDone = false;
    for (const mission of open) {
      if (!isComplete(mission)) continue;
      // Set before the row is looked up, so a mission is completed once even if it has no row.
      // Later renders no longer count it as open.
      mission._removing = true;
      const row = rows.get(String(mission._uid));
      if (!row) continue;
      complete(list, row);
      isAnyDone = true;
    }
    // Several chimes at once would only be a louder one.
    if (isAnyDone) deps.playMissionCompleteSound();
    // Made from all missions, including those being removed; otherwise this would take their rows
    // out before the tick has been seen.
    const current = new Set(missions.map(({ _uid }) => String(_uid)));
    for (const row of rowsOf(list)) if (!current.has(row.dataset.uid ?? '')) row.remove();
    for (const mission of missions) {
      // Skipping these keeps the progress text from overwriting the tick.
      const row = mission._removing ? undefined : rows.get(String(mission._uid));
      if (row) writeRow(row, mission, deps.missionProgressText(mission));
    }
    deps.syncAssigneeBadges();
  }

  /** The boss sets new missions as the old ones are done: each takes its place at once. */
  function renderInferno(list: HTMLElement): void {
    cancel();
    const missions = deps.getMissions();
    const present = rowsByUid(list);
    const isNew = ({ _uid }: Mission): boolean => !present.has(String(_uid));
    // On the first render the list is empty and every mission is new, but none replaces another,
    // so there is no chime.
    const replaced = present.size > 0 && missions.some(isNew);
    const rows = missions.map(
      (mission) => present.get(String(mission._uid)) ?? deps.buildMissionElement(mission),
    );
    // Rows follow the order of the missions. Those already there are used again, and those whose
    // mission is gone drop out.
    list.replaceChildren(...rows);
    if (replaced) deps.playMissionCompleteSound();
    missions.forEach((mission, index) => {
      writeRow(rows[index]!, mission, isComplete(mission) ? '✓' : deps.missionProgressText(mission));
    });
    deps.syncAssigneeBadges();
  }

  function render(): void {
    // Comes before the check for the list, so the rank is refreshed even on a page without one.
    deps.updateRank();
    const list = document.getElementById('mission-list');
    if (!list) return;
    writeHeading();
    if (deps.isSurvival()) {
      cancel();
      deps.renderSurvival(list);
    } else if (deps.isDeathmatch()) {
      cancel();
      deps.renderDeathmatch(list);
    } else if (deps.isInferno?.()) renderInferno(list);
    else renderMissions(list);
  }

  return { render, cancel };
}
