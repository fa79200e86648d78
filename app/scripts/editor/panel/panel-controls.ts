/*
 * Binds the buttons of the level screen to the editor's actions. Two tables map element ids to
 * clicks, one for the tools and one for the tutorial; tabs, save and discard, the read-only button
 * and the tutorial's bubble have bindings of their own. The code keeps no state: each handler asks
 * the actions for the world, level or tutorial step when it is pressed. A listener on the section
 * comes before them all and holds presses back during a playtest.
 */
import { consumeKey } from '../../runtime/dialog-keys';
import type { EditorId, EditorLevelSelection, EditorWorld } from '../document/types';

/** What the level screen's controls ask of the editor. */
export interface EditorPanelActions {
  markDirty(): void;
  /** Repaints the background and the map in the head. */
  refreshWorldAppearance(): void;
  switchTab(name: string): void;
  isAdminSupervision(): boolean;
  setModerationEditing(value: boolean): void;
  setReadOnly(value: boolean, options?: { preserveDirty?: boolean }): void;
  withdrawWorld(button: HTMLButtonElement): unknown;
  closeEditor(): unknown;
  currentWorld(): EditorWorld | null;
  currentLevel(): EditorLevelSelection | null;
  openWorldSettings(world: EditorWorld): unknown;
  playLevel(worldId: EditorId | null, levelId: EditorId): unknown;
  /** Also while its game is only on the way. */
  isPlaytest(): boolean;
  showTutorial(options: { force: boolean }): unknown;
  closeTutorial(options: { markSeen: boolean }): unknown;
  tutorial(): { stepIndex: number; stepCount: number } | null | undefined;
  setTutorialStep(index: number, options: { focus: 'previous' | 'next' }): unknown;
  cycleLanguage(): unknown;
  cycleEditScope(): unknown;
  toggleSecretMode(): unknown;
  undo(): unknown;
  redo(): unknown;
  clearBoard(): unknown;
  /** Deletes the selected cells if there are any, else asks about the level. */
  deleteLevel(): unknown;
  /** Moves the selected cells if there are any, else the whole board. */
  moveBoard(rows: number, columns: number): unknown;
  addLevel(): unknown;
  footerAction(event: Event, action: () => unknown): void;
  save(): unknown;
  discard(): unknown;
}

type ClickTable = Record<string, () => unknown>;

/**
 * Builds closures only; nothing is asked of the actions until a click. The moves are given as
 * rows, then columns, so up is -1, 0 and left is 0, -1.
 */
const toolClicks = (actions: EditorPanelActions): ClickTable => ({
  'btn-editor-volver': () => actions.closeEditor(),
  'btn-world-settings'() {
    const world = actions.currentWorld();
    if (world) actions.openWorldSettings(world);
  },
  'btn-editor-play-world'() {
    // Playing needs both a selected level and an open world; lacking either, the click does
    // nothing.
    const selected = actions.currentLevel();
    if (selected && actions.currentWorld()) actions.playLevel(selected.worldId, selected.levelId);
  },
  'btn-editor-tutorial': () => actions.showTutorial({ force: true }),
  'btn-editor-campaign-lang': () => actions.cycleLanguage(),
  'btn-editor-edit-scope': () => actions.cycleEditScope(),
  'btn-editor-secret-mode': () => actions.toggleSecretMode(),
  'btn-editor-undo': () => actions.undo(),
  'btn-editor-redo': () => actions.redo(),
  'btn-editor-clear': () => actions.clearBoard(),
  'btn-editor-delete-level': () => actions.deleteLevel(),
  'btn-add-level': () => actions.addLevel(),
  'btn-editor-move-up': () => actions.moveBoard(-1, 0),
  'btn-editor-move-down': () => actions.moveBoard(1, 0),
  'btn-editor-move-left': () => actions.moveBoard(0, -1),
  'btn-editor-move-right': () => actions.moveBoard(0, 1),
});

const tutorialClicks = (actions: EditorPanelActions): ClickTable => ({
  'editor-tutorial-close': () => actions.closeTutorial({ markSeen: true }),
  'editor-tutorial-dismiss': () => actions.closeTutorial({ markSeen: true }),
  'editor-tutorial-previous'() {
    // Without a tutorial the step counts as 0, and so does nothing, just as on the first step.
    const step = actions.tutorial()?.stepIndex ?? 0;
    if (step > 0) actions.setTutorialStep(step - 1, { focus: 'previous' });
  },
  'editor-tutorial-next'() {
    // With four steps, index 2 moves on to 3, and at index 3 the test 3 < 3 fails and the tutorial
    // closes as seen. Without a tutorial 0 < -1 fails too, so it also closes.
    const { stepIndex = 0, stepCount = 0 } = actions.tutorial() ?? {};
    if (stepIndex < stepCount - 1) actions.setTutorialStep(stepIndex + 1, { focus: 'next' });
    else actions.closeTutorial({ markSeen: true });
  },
});

/** The one button of the read-only row: it starts or ends a moderation, or retires the world. */
function pressReadOnlyAction(button: HTMLButtonElement, actions: EditorPanelActions): void {
  // The button's data attribute counts only under admin supervision. For anyone else, and for any
  // value other than the two below, the press withdraws the world.
  const moderation = actions.isAdminSupervision() ? button.dataset.readonlyAction : undefined;
  if (moderation === 'edit') {
    // In both branches the moderation flag changes before the read-only state, so setReadOnly
    // already runs under the new flag.
    actions.setModerationEditing(true);
    actions.setReadOnly(false);
  } else if (moderation === 'readonly') {
    actions.setModerationEditing(false);
    actions.setReadOnly(true, { preserveDirty: true });
  } else {
    actions.withdrawWorld(button);
  }
}

/** The listeners live and go with the section. */
export function bindPanelControls(section: HTMLElement, actions: EditorPanelActions): void {
  const control = (id: string) => section.querySelector<HTMLButtonElement>(`#${id}`);

  // Whoever left the screen now would leave the game without a way back.
  for (const press of ['pointerdown', 'pointerup', 'click']) {
    // The capture phase brings the event here before it reaches the buttons inside, whose own
    // listeners are bound further down.
    section.addEventListener(press, (event) => actions.isPlaytest() && consumeKey(event), true);
  }
  // An id that is not in the section is skipped, so a table may name controls that a given screen
  // lacks.
  for (const [id, run] of Object.entries({ ...toolClicks(actions), ...tutorialClicks(actions) })) {
    control(id)?.addEventListener('click', run);
  }
  for (const tab of section.querySelectorAll<HTMLElement>('.editor-tab')) {
    tab.addEventListener('click', () => actions.switchTab(tab.dataset.tab ?? ''));
  }
  // Each name is used twice, as the end of the button's id and as the action to call, so the two
  // must stay the same.
  for (const name of ['save', 'discard'] as const) {
    const activate = (event: Event) => actions.footerAction(event, () => actions[name]());
    const button = control(`btn-editor-${name}`);
    button?.addEventListener('click', activate);
    // One press of the main button, number 0, can bring both a pointerup and a click. Both go to
    // footerAction with their event, and it is footerAction that decides when the action runs.
    button?.addEventListener('pointerup', (event) => {
      if (!event.button) activate(event);
    });
  }

  const wayOut = control('btn-editor-withdraw-world');
  wayOut?.addEventListener('click', (event) => {
    // Keeps the click from its default effect and from listeners further out before the button's
    // meaning is worked out.
    event.preventDefault();
    event.stopPropagation();
    pressReadOnlyAction(wayOut, actions);
  });

  const bubble = control('editor-tutorial-bubble');
  // Unlike focus, focusin bubbles, so one listener covers all buttons in the bubble. The mark goes
  // to the button that has the focus and leaves the others; if something else in the bubble takes
  // it, no button is marked.
  bubble?.addEventListener('focusin', ({ target }) => {
    for (const button of bubble.querySelectorAll('.editor-dialog-btn')) {
      button.classList.toggle('is-selected', button === target);
    }
  });
}
