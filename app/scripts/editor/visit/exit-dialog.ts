import { consumeKey, isConfirmKey } from '../../runtime/dialog-keys';

export type ExitAction = () => unknown;

export interface EditorExitDialogPorts {
  document: Document;
  /** What follows the choice when the dialog was opened for nothing else. */
  defaultAction: ExitAction;
  /** False when the save failed or was refused. */
  save(): Promise<boolean>;
  isSaving(): boolean;
  isDirty(): boolean;
  setDirty(dirty: boolean): void;
  /** Another number once the visit has ended, or a match or the lobby has taken the screen. */
  visit(): number;
}

/** Asks what is to become of unsaved changes before an action that would drop them. */
export interface EditorExitDialogController {
  /** Refused while a save is under way. */
  open(action?: ExitAction | null): boolean;
  /** Without running the action. */
  close(): void;
  discard(): void;
  /** Runs the action only when nothing is left unsaved, and the designer is still there. */
  saveAndExit(): Promise<void>;
  handleKeydown(event: KeyboardEvent): void;
}

const DISCARD = 'btn-exit-discard';
const SAVE = 'btn-exit-save';
const SELECTED_MARK = 'editor-exit-kb-selected';
const MOVES_SLIDER = /^(Arrow|Home|End|Page)/;

export function createEditorExitDialogController(ports: EditorExitDialogPorts): EditorExitDialogController {
  const { document } = ports;
  let pending: ExitAction | null = null;
  let selected: string | null = null;

  const marks = () => document.getElementById('editor-exit-dialog')?.classList;

  function select(buttonId: string | null): void {
    selected = buttonId;
    for (const id of [DISCARD, SAVE])
      document.getElementById(id)?.classList.toggle(SELECTED_MARK, id === selected);
  }

  function close(): void {
    marks()?.remove('open');
    pending = null;
    select(null);
  }

  function closeAndTakeAction(): ExitAction {
    const action = pending ?? ports.defaultAction;
    close();
    return action;
  }

  return {
    open(action) {
      if (ports.isSaving()) return false;
      pending = action ?? ports.defaultAction;
      marks()?.add('open');
      select(SAVE);
      return true;
    },

    close,

    discard() {
      const action = closeAndTakeAction();
      ports.setDirty(false);
      action();
    },

    async saveAndExit() {
      const action = closeAndTakeAction();
      const visit = ports.visit();
      if ((await ports.save()) && !ports.isDirty() && ports.visit() === visit) action();
    },

    handleKeydown(event) {
      if (!marks()?.contains('open')) return;
      const toggles = ['ArrowLeft', 'ArrowRight', 'Tab'].includes(event.key);
      if (!toggles && !isConfirmKey(event)) {
        // The control behind has kept the focus.
        if (MOVES_SLIDER.test(event.key)) event.preventDefault();
        return;
      }
      consumeKey(event);
      if (toggles) select(selected === SAVE ? DISCARD : SAVE);
      else if (selected) document.getElementById(selected)?.click();
    },
  };
}
