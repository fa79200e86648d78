/*
 * Connects the configuration tab's copy, paste and add-mission buttons to the clipboard and the
 * mission wizard. Read-only state, clipboard and existing missions are asked for at each click, so
 * one binding stays valid while they change. A confirmed mission is added as a row first and then
 * marks the level dirty.
 */
import type { AuthoredMission } from '../../game/outcome/types';
import { MAX_LEVEL_MISSIONS } from '../../rules/worlds/world-limits';
import { missionList, missionsOfList } from '../missions/chip-record';
import type { EditorConfigClipboard } from './clipboard';

const CLIPBOARD_BUTTONS = [
  ['cfg-copy-specials', 'copySpecials'],
  ['cfg-paste-specials', 'pasteSpecials'],
  ['cfg-copy-params', 'copyParams'],
  ['cfg-paste-params', 'pasteParams'],
  ['cfg-copy-missions', 'copyMissions'],
  ['cfg-paste-missions', 'pasteMissions'],
] as const;

export interface EditorConfigActionsDeps {
  document: Document;
  /** Unbinds the buttons. */
  signal: AbortSignal;
  isReadOnly(): boolean;
  clipboard(): EditorConfigClipboard | null;
  openMissionWizard(
    onConfirm: (mission: AuthoredMission) => void,
    initialMission: null,
    options: { existingMissions: AuthoredMission[] },
  ): void;
  addMissionRow(mission: AuthoredMission): void;
  markDirty(): void;
}

export function bindEditorConfigActions(deps: EditorConfigActionsDeps): void {
  const { document, signal } = deps;

  // The button is looked up once, when binding. One that isn't in the page by then gets no
  // listener.
  function onClick(id: string, action: (button: HTMLButtonElement) => void): void {
    const button = document.querySelector<HTMLButtonElement>(`#${id}`);
    button?.addEventListener('click', () => deps.isReadOnly() || action(button), { signal });
  }

  function addMission(mission: AuthoredMission): void {
    deps.addMissionRow(mission);
    deps.markDirty();
  }

  // The click does nothing while there is no clipboard.
  for (const [id, operation] of CLIPBOARD_BUTTONS) onClick(id, () => deps.clipboard()?.[operation]());

  onClick('cfg-add-mission', (button) => {
    // Counts the missions shown in the panel, so the limit also covers ones not yet written to the
    // level.
    const existingMissions = missionsOfList(missionList(document));
    if (button.disabled || existingMissions.length >= MAX_LEVEL_MISSIONS) return;
    deps.openMissionWizard(addMission, null, { existingMissions });
  });
}
