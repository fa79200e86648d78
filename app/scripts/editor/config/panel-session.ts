/*
 * Keeps the controllers of the configuration tab and hands them out through live, read-only
 * properties. The modules come in as arguments and are imported here for their types alone.
 * Mounting has two stages, the base controllers and then those for the specials, and release has
 * two as well: first whatever is still interacting, then everything else. The state sits in a
 * private record, and the frozen session only reads from it.
 */
import type * as actions from './actions';
import type * as clipboard from './clipboard';
import type * as listeners from './listeners';
import type * as reader from './panel-reader';
import type * as view from './panel-view';
import type * as sliders from './sliders';
import type * as percent from './specials/percent-controls';
import type * as repeats from './specials/percent-repeats';
import type * as drag from './specials/tile-pointer-drag';
import type * as tiles from './specials/tiles-view';

export interface ConfigBaseModules {
  listeners: typeof listeners;
  repeats: typeof repeats;
  drag: typeof drag;
  view: typeof view;
  reader: typeof reader;
  clipboard: typeof clipboard;
}

export interface ConfigBaseDeps {
  listeners: listeners.EditorConfigListenersDeps;
  repeats: repeats.SpecialPercentRepeatsPorts;
  drag: drag.SpecialTilePointerDragPorts;
  view: view.EditorConfigPanelViewDeps;
  reader: reader.EditorConfigPanelReaderDeps;
  clipboard: clipboard.EditorConfigClipboardDeps;
}

export interface ConfigSpecialsModules {
  percent: typeof percent;
  tiles: typeof tiles;
  sliders: typeof sliders;
  actions: typeof actions;
}

/** Each is null until it is mounted. */
export interface ConfigPanelMembers {
  listeners: listeners.EditorConfigListeners | null;
  specialPercentRepeats: repeats.SpecialPercentRepeats | null;
  specialTilePointerDrag: drag.SpecialTilePointerDrag | null;
  panelView: view.EditorConfigPanelView | null;
  panelReader: reader.EditorConfigPanelReader | null;
  clipboard: clipboard.EditorConfigClipboard | null;
  specialPercentControls: percent.SpecialPercentControls | null;
  renderSpecialTiles: typeof tiles.renderEditorSpecialTiles | null;
  bindSliders: typeof sliders.bindEditorConfigSliders | null;
  bindActions: typeof actions.bindEditorConfigActions | null;
}

/** Holds the controllers of the configuration tab for one visit. Mounting again keeps those that exist. */
export interface EditorConfigPanelSession extends Readonly<ConfigPanelMembers> {
  mountBase(modules: ConfigBaseModules, deps: ConfigBaseDeps): void;
  mountSpecials(modules: ConfigSpecialsModules, deps: { percent: percent.SpecialPercentControlsPorts }): void;
  /** Ends all that listens or ticks. The view stays, for the last render of the visit. */
  releaseInteraction(): void;
  release(): void;
}

/**
 * Kept apart from the other members because releaseInteraction clears just these, while the view,
 * reader and clipboard stay until the full release.
 */
const NO_SPECIALS = {
  specialPercentControls: null,
  renderSpecialTiles: null,
  bindSliders: null,
  bindActions: null,
};

const NO_MEMBERS: Readonly<ConfigPanelMembers> = {
  ...NO_SPECIALS,
  listeners: null,
  specialPercentRepeats: null,
  specialTilePointerDrag: null,
  panelView: null,
  panelReader: null,
  clipboard: null,
};

export function createEditorConfigPanelSession(): EditorConfigPanelSession {
  const held: ConfigPanelMembers = { ...NO_MEMBERS };
  // Set by mountBase alone, so releaseInteraction does nothing before the first mount or when
  // called a second time.
  let interacting = false;

  function releaseInteraction(): void {
    if (!interacting) return;
    interacting = false;
    // Cleared before the calls below, so whatever those set off already finds the specials gone.
    Object.assign(held, NO_SPECIALS);
    held.listeners?.releaseGlobal();
    held.specialPercentRepeats?.clear();
    held.specialTilePointerDrag?.release();
  }

  const session: EditorConfigPanelSession = {
    ...NO_MEMBERS,
    mountBase(modules, deps) {
      interacting = true;
      // Each `??=` creates a controller only when none is held. On a repeated mount the new deps
      // are therefore ignored for those that exist, and no second set of listeners is created.
      held.listeners ??= modules.listeners.createEditorConfigListeners(deps.listeners);
      held.specialPercentRepeats ??= modules.repeats.createSpecialPercentRepeats(deps.repeats);
      held.specialTilePointerDrag ??= modules.drag.createSpecialTilePointerDrag(deps.drag);
      held.panelView ??= modules.view.createEditorConfigPanelView(deps.view);
      held.panelReader ??= modules.reader.createEditorConfigPanelReader(deps.reader);
      held.clipboard ??= modules.clipboard.createEditorConfigClipboard(deps.clipboard);
    },
    mountSpecials(modules, deps) {
      held.specialPercentControls ??= modules.percent.createSpecialPercentControls(deps.percent);
      // These three are plain functions without state of their own, so assigning them again is
      // harmless; only the percent controls above must survive a second mount.
      held.renderSpecialTiles = modules.tiles.renderEditorSpecialTiles;
      held.bindSliders = modules.sliders.bindEditorConfigSliders;
      held.bindActions = modules.actions.bindEditorConfigActions;
    },
    releaseInteraction,
    release() {
      // Goes first, since it needs the controllers that the next line drops. In the other order
      // the optional calls would find null, and timers or listeners would live on.
      releaseInteraction();
      Object.assign(held, NO_MEMBERS);
    },
  };
  // Replaces the copied nulls with getters, so a reader of the session sees what is held now and
  // not what was held at creation. This relies on NO_MEMBERS listing every name.
  for (const name of Object.keys(held) as (keyof ConfigPanelMembers)[]) {
    Object.defineProperty(session, name, { get: () => held[name] });
  }
  // Freezing stops outside code from replacing a member. The getters go on following the private
  // record, which is not frozen.
  return Object.freeze(session);
}
