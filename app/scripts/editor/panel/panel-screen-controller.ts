/*
 * Mounts the level screen, binds its behaviour and keeps its buttons in step with the editor's
 * state. A visit starts with ensure, which loads the mission tools, mounts the section and then
 * attaches listeners, checking after each wait that the visit still counts. Drags can be made only
 * after that, because they need the loaded tools. The mission wizard has a life of its own:
 * releasePanel ends the visit but leaves the wizard to releaseWizard.
 */
import { EDITOR_MAX_WORLD_LEVELS } from '../document/limits';
import { levelsOf } from '../document/records';
import { createEditorTreeDrag, type EditorTreeDrag, type EditorTreeDragPorts } from '../levels/tree-drag';
import { buttonById } from '../persistence/buttons';
import { type AssetPickerDeps, createAssetPicker } from './asset-picker';
import type { MissionDrag, MissionDragOptions, MissionTools } from './mission-tools';
import { bindPanelControls, type EditorPanelActions } from './panel-controls';
import { mountEditorPanelView, releaseEditorPanelView } from './panel-view';

export interface EditorPanelScreenPorts<WizardDeps> extends AssetPickerDeps {
  isSaving(): boolean;
  isDirty(): boolean;
  syncReadOnlyPopover(): void;
  /** Completes when the import is bound to the mounted screen. */
  initJsonDropImport(): unknown;
  bindKeyboard(): void;
  installActionTooltipListeners(): void;
  applyI18n(): void;
  /** The section has left the page. */
  onPanelReleased(): void;
  loadMissionTools(): Promise<MissionTools<WizardDeps>>;
  wizardDependencies(): WizardDeps;
  actions: EditorPanelActions;
}

export interface EnsurePanelOptions {
  /** Whether the caller's visit is still the current one. */
  isCurrent?(): boolean;
}

/** The level screen's behaviour, for one visit. */
export interface EditorPanelScreenController {
  /** The mounted and bound screen, or null when the visit stopped being current. */
  ensure(options?: EnsurePanelOptions): Promise<HTMLElement | null>;
  /** To be called after each change of the unsaved, read-only or saving state. */
  updateActionButtons(): void;
  /** Without the mission that was being made. */
  closeWizard(): void;
  /**
   * Destroys the wizard and its view, so that the next ensure installs a new one; closeWizard
   * keeps it installed.
   */
  releaseWizard(): void;
  releasePanel(): void;
  createTreeDrag(options: EditorTreeDragPorts): EditorTreeDrag;
  createMissionDrag(options: MissionDragOptions): MissionDrag;
}

/** A section may outlive its controller, and keeps its listeners. */
const boundSections = new WeakSet<HTMLElement>();

export function createEditorPanelScreenController<WizardDeps>(
  ports: EditorPanelScreenPorts<WizardDeps>,
): EditorPanelScreenController {
  const { document } = ports;
  const assetPicker = createAssetPicker(ports);
  let missionTools: MissionTools<WizardDeps> | null = null;
  let wizard: { close(): void; remove(): void } | null = null;
  // Counts the calls of releasePanel, so that an ensure still waiting can tell that its visit has
  // ended.
  let releases = 0;

  function installWizard(tools: MissionTools<WizardDeps>): void {
    tools.mountMissionWizardView(document);
    const { close, destroy } = tools.installMissionWizard(ports.wizardDependencies());
    wizard = {
      close,
      remove() {
        destroy();
        tools.releaseMissionWizardView(document);
      },
    };
  }

  /** Whoever closes the page or the desktop's window is asked whether to leave. */
  function holdUnsavedPage(event: Event): void {
    // Cancelling the event is what makes the browser ask. A read-only world never holds the page,
    // even when it is marked as changed.
    if (ports.isDirty() && !ports.isReadOnly()) event.preventDefault();
  }

  async function ensure({ isCurrent = () => true }: EnsurePanelOptions = {}): Promise<HTMLElement | null> {
    const token = releases;
    // If releasePanel runs during a wait, the counter goes from 0 to 1 while the token stays 0,
    // and ensure gives up with null. The caller's own check can end the visit as well.
    const isStale = () => token !== releases || !isCurrent();
    const tools = await ports.loadMissionTools();
    if (isStale()) return null;
    missionTools = tools;
    // Mounting comes after the first check, so a visit that ended while the tools loaded never
    // touches the page.
    const { section } = mountEditorPanelView(document);
    await ports.initJsonDropImport();
    if (isStale()) return null;

    ports.bindKeyboard();
    ports.installActionTooltipListeners();
    // Has to be worked out before the next lines install and bind, since they make both conditions
    // false. No wait follows, so overlapping calls cannot install the wizard twice.
    const untranslated = !wizard || !boundSections.has(section);
    if (!wizard) installWizard(tools);
    if (!boundSections.has(section)) {
      boundSections.add(section);
      bindPanelControls(section, ports.actions);
      assetPicker.bind(section);
    }
    assetPicker.watchSizes();
    // Passing the same function again adds no second listener, so repeated calls of ensure are
    // harmless here, and releasePanel can remove it by that reference.
    document.defaultView?.addEventListener('beforeunload', holdUnsavedPage);
    if (untranslated) ports.applyI18n();
    return section;
  }

  function updateActionButtons(): void {
    assetPicker.sync();
    for (const id of ['btn-editor-save', 'btn-editor-discard']) {
      const button = buttonById(document, id);
      if (button) button.disabled = ports.isSaving() || ports.isReadOnly() || !ports.isDirty();
    }
    const add = buttonById(document, 'btn-add-level');
    if (add) {
      // At the limit itself no further level fits. The title then explains why, and it is removed
      // again once there is room.
      const full = levelsOf(ports.currentWorld()).length >= EDITOR_MAX_WORLD_LEVELS;
      add.disabled = full || ports.isReadOnly();
      if (full) add.title = ports.translate('editor.maxWorldLevels');
      else add.removeAttribute('title');
    }
    const approve = buttonById(document, 'btn-cw-approve');
    // A hidden approve button is left as it is. A visible one waits until the changes are saved.
    if (approve && !approve.hidden) approve.disabled = ports.isDirty();
    ports.syncReadOnlyPopover();
  }

  function loadedTools(): MissionTools<WizardDeps> {
    // Reached when a drag is requested before ensure has loaded the tools or after releasePanel
    // has dropped them.
    if (!missionTools) throw new Error('Editor drag modules are not ready');
    return missionTools;
  }

  return {
    ensure,
    updateActionButtons,
    closeWizard: () => wizard?.close(),
    releaseWizard() {
      wizard?.remove();
      wizard = null;
    },
    releasePanel() {
      // Raised first, so that any ensure still waiting is already out of date when the screen is
      // taken down.
      releases += 1;
      assetPicker.release();
      document.defaultView?.removeEventListener('beforeunload', holdUnsavedPage);
      releaseEditorPanelView(() => ports.onPanelReleased(), document);
      missionTools = null;
    },
    createTreeDrag(options) {
      // Called only for its check: the tree drag needs none of the tools, but may not start before
      // the screen is ready either.
      loadedTools();
      return createEditorTreeDrag(options);
    },
    createMissionDrag: (options) => loadedTools().createEditorMissionDrag(options),
  };
}
