/*
 * Lets the player pick a file through the desktop bridge with mouse, keys or controller, and hands
 * it to the caller as a `File`. Opening asks for the roots and lists a first folder; tiles then
 * lead to other folders, show previews or choose a file. All steps share one state object, and two
 * counters in it mark late answers as stale: one for folders and reads, one for previews. Whoever
 * adds an await has to check the matching counter after it.
 */
import { isOverlayOpen } from '../../input/overlay-presence';
import {
  _controllerFileBrowserRootLabel,
  fileBadge,
  fileKindFacts,
  isWithinRoot,
  rootOfFolder,
} from './file-browser-rules';
import type {
  ControllerFileBrowser,
  ControllerFileBrowserDeps,
  ControllerFileKind,
  DesktopFiles,
  FileBrowserEntry,
  FileBrowserState,
  FilePreview,
} from './file-browser-types';
import {
  drawMapRules,
  drawPreview,
  entryTile,
  type FileBrowserParts,
  fileBrowserParts,
  mountControllerFileBrowserView,
  releaseControllerFileBrowserView,
  rootButton,
} from './file-browser-view';

const CACHED_PREVIEWS = 12;

const OPERATIONS = ['getRoots', 'list', 'preview', 'read'] as const satisfies readonly (keyof DesktopFiles)[];

/** The dialogs of the editor that ask for files. */
const ASKING_DIALOGS = ['editor-campaign-dialog', 'create-world-modal'] as const;

/**
 * `atob` gives one character for each byte, so the character codes are the bytes: 'QUI=' becomes
 * 'AB' and then 65, 66.
 */
const fileFrom = ({ name, type, base64 }: { name?: string; type?: string; base64: string }): File =>
  new File([Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0))], name || 'file', {
    type: type || 'application/octet-stream',
  });

export function createControllerFileBrowser(deps: ControllerFileBrowserDeps): ControllerFileBrowser {
  const { window, document, t } = deps;
  const state: FileBrowserState = {
    active: false,
    kind: '',
    roots: [],
    directory: '',
    parent: null,
    onFile: null,
    origin: null,
    requestSequence: 0,
    previewSequence: 0,
    previewCache: new Map(),
    preferredDirectories: new Map(),
  };
  /** Of the open dialog. */
  let parts: FileBrowserParts | null = null;

  // Gives the bridge only when all four operations are there, so callers need a single null check
  // and no partial bridge is used.
  function api(): DesktopFiles | null {
    const files = window.QuorravelDesktop?.fileBrowser;
    return files && OPERATIONS.every((name) => typeof files[name] === 'function') ? files : null;
  }

  // Opening, listing, choosing and closing each raise the number, so an answer that was overtaken
  // by any of them is dropped.
  const isCurrent = (request: number): boolean => state.active && request === state.requestSequence;

  function showStatus(key: string, isError = false): void {
    if (!parts) return;
    parts.status.textContent = key && t(key);
    parts.status.hidden = !key;
    parts.status.classList.toggle('error', isError);
  }

  const showLoading = () => showStatus('fileBrowser.loading');
  const showFailure = () => showStatus('fileBrowser.error', true);

  function clearPreview(folder?: FileBrowserEntry): void {
    // Raised even though nothing is requested: a preview still under way must not draw over the
    // cleared panel.
    state.previewSequence += 1;
    if (!parts) return;
    drawPreview(parts, {
      placeholder: folder ? 'DIR' : '—',
      name: folder?.name ?? t('fileBrowser.previewEmpty'),
      meta: folder && t('fileBrowser.folder'),
    });
    drawMapRules(parts, undefined);
  }

  function showPreview(entry: FileBrowserEntry, answer: FilePreview): void {
    if (!parts) return;
    const { width = 0, height = 0 } = answer;
    drawPreview(parts, {
      picture: answer.kind === 'image' ? answer.dataUrl : undefined,
      placeholder: answer.kind === 'json' ? 'JSON' : fileBadge(entry) || '—',
      name: answer.name || entry.name || t('fileBrowser.previewEmpty'),
      meta: width > 0 && height > 0 ? `${width} × ${height}` : '',
    });
    drawMapRules(parts, answer.mapValidation);
  }

  // The kind is part of the key because the bridge is asked for a preview by path and kind, and
  // the answers may differ.
  const cacheKey = (kind: string, { path }: FileBrowserEntry): string => `${kind}:${path}`;

  function cachePreview(key: string, answer: FilePreview): void {
    state.previewCache.set(key, answer);
    if (state.previewCache.size > CACHED_PREVIEWS) {
      // A Map keeps the order of insertion, so its first key is the oldest: the 13th preview
      // pushes out the first. Reading an entry doesn't renew its place.
      state.previewCache.delete(state.previewCache.keys().next().value!);
    }
  }

  async function preview(entry: FileBrowserEntry | null | undefined): Promise<FilePreview | null> {
    const { active, kind } = state;
    if (!active || !kind || !entry) return null;
    if (entry.type === 'directory') {
      clearPreview(entry);
      return null;
    }
    const files = api();
    if (!files || !parts) return null;
    state.previewSequence += 1;
    const sequence = state.previewSequence;
    const isShown = () => state.active && sequence === state.previewSequence;
    const key = cacheKey(kind, entry);
    const cached = state.previewCache.get(key);
    if (cached) {
      showPreview(entry, cached);
      return cached;
    }
    drawPreview(parts, { placeholder: '…', name: entry.name, meta: t('fileBrowser.loading') });
    drawMapRules(parts, undefined);
    let answer: FilePreview;
    try {
      answer = await files.preview(entry.path, kind);
      if (isShown()) cachePreview(key, answer);
    } catch {
      // A failed preview becomes a bare answer without picture or map check. It isn't cached, so
      // the next hover or focus asks again.
      const isJson = entry.extension === '.json';
      answer = { kind: isJson ? 'json' : 'image', name: entry.name, size: entry.size };
    }
    if (isShown()) showPreview(entry, answer);
    // Returned even when another tile has taken the panel meanwhile, because `isAcceptable` needs
    // the answer and not the drawing.
    return answer;
  }

  /** A map has to keep the rules; what nobody could measure passes here. */
  async function isAcceptable(entry: FileBrowserEntry, kind: ControllerFileKind): Promise<boolean> {
    if (kind !== 'map') return true;
    // Taken before the wait. Previews don't raise this number, so passing over other tiles while a
    // map is checked doesn't cancel the choice; opening a folder or closing does.
    const request = state.requestSequence;
    const answer = state.previewCache.get(cacheKey(kind, entry)) ?? (await preview(entry));
    if (!answer || !isCurrent(request)) return false;
    // Only an explicit `false` refuses the map. An answer without a check, as after a failed
    // preview, lets it through.
    if (answer.mapValidation?.valid !== false) return true;
    // Makes a pending preview of another tile stale, so that the reasons for the refusal stay on
    // the panel.
    state.previewSequence += 1;
    showPreview(entry, answer);
    showStatus('fileBrowser.mapInvalid', true);
    return false;
  }

  async function choose(entry: FileBrowserEntry): Promise<void> {
    // `onFile` is read now because `close` clears it from the state before it is called.
    const { active, kind, onFile } = state;
    const files = api();
    if (!active || !kind || !files || !(await isAcceptable(entry, kind))) return;
    // A second choice during the read makes the first one stale, so only the later file reaches
    // `onFile`.
    state.requestSequence += 1;
    const request = state.requestSequence;
    showLoading();
    let file: File;
    try {
      file = fileFrom(await files.read(entry.path, kind));
    } catch {
      if (isCurrent(request)) showFailure();
      return;
    }
    if (!isCurrent(request)) return;
    // The browser closes first, so the focus is already back at its origin when `onFile` starts. A
    // failed read never gets here and leaves the browser open.
    close();
    await onFile?.(file);
  }

  function drawRoots(): void {
    const current = rootOfFolder(state.roots, state.directory);
    const buttons = state.roots.map((root) => {
      const label = _controllerFileBrowserRootLabel(root, t);
      const button = rootButton(document, label, root.path, root === current);
      button.addEventListener('click', () => void list(root.path));
      return button;
    });
    parts?.roots.replaceChildren(...buttons);
  }

  function drawEntries(entries: readonly FileBrowserEntry[]): void {
    const tiles = entries.map((entry) => {
      const tile = entryTile(document, entry, t('fileBrowser.folder'));
      tile.addEventListener('click', () => {
        void (entry.type === 'directory' ? list(entry.path) : choose(entry));
      });
      for (const type of ['pointerenter', 'focus']) tile.addEventListener(type, () => void preview(entry));
      return tile;
    });
    parts?.list.replaceChildren(...tiles);
  }

  /** Gives keys and controllers the first thing that they can choose. */
  function focusFirstControl({ list: tiles, roots, up }: FileBrowserParts): void {
    const source = deps.getControlInputSource();
    // A mouse needs no starting point, and moving the focus would set off a preview that nobody
    // pointed at.
    if (source === 'mouse') return;
    const first = tiles.firstElementChild ?? roots.firstElementChild ?? up;
    deps.setGamepadModalFocus(first, { focusDom: source === 'keyboard' });
  }

  async function list(directory: string): Promise<void> {
    const { active, kind } = state;
    const files = api();
    if (!files || !active || !kind || !directory) return;
    state.requestSequence += 1;
    const request = state.requestSequence;
    showLoading();
    clearPreview();
    // The old tiles go at once, so nothing from the former folder can be chosen while the new one
    // loads.
    parts?.list.replaceChildren();
    try {
      const folder = await files.list(directory, kind);
      if (!isCurrent(request) || !parts) return;
      // The folder that the bridge reports wins over the one asked for, and becomes the remembered
      // one for this kind.
      state.directory = folder.directory || directory;
      state.parent = folder.parent || null;
      state.preferredDirectories.set(kind, state.directory);
      parts.path.textContent = state.directory;
      parts.path.title = state.directory;
      // Without a parent the button is off, while `back` closes the browser in the same situation.
      parts.up.disabled = state.parent === null;
      drawEntries(folder.entries);
      drawRoots();
      showStatus(folder.entries.length === 0 ? 'fileBrowser.empty' : '');
      focusFirstControl(parts);
    } catch {
      if (isCurrent(request)) showFailure();
    }
  }

  function firstDirectory(kind: ControllerFileKind): string | undefined {
    const { roots } = state;
    const preferred = state.preferredDirectories.get(kind);
    // The remembered folder is used only while it lies within one of the present roots. Otherwise
    // the kind's own first root is taken, then the first of the list, and undefined when there are
    // no roots.
    if (preferred && roots.some(({ path }) => isWithinRoot(preferred, path))) return preferred;
    return (roots.find(({ id }) => id === fileKindFacts(kind).firstRoot) ?? roots[0])?.path;
  }

  function bindView(root: HTMLElement): void {
    const actions = { close, cancel: close, up: back };
    for (const [name, act] of Object.entries(actions)) {
      // `act` is called without the click event, so `close` keeps its default and gives the focus
      // back.
      root.querySelector(`#btn-controller-file-browser-${name}`)!.addEventListener('click', () => void act());
    }
  }

  function showKind({ title, filter, mapRules }: FileBrowserParts, kind: ControllerFileKind): void {
    const facts = fileKindFacts(kind);
    title.dataset.i18n = facts.title;
    title.textContent = t(facts.title);
    filter.dataset.i18n = facts.filter;
    filter.textContent = t(facts.filter);
    mapRules.hidden = kind !== 'map';
  }

  // The answer is false only when the bridge is missing. It is true even if the roots can't be
  // read or the browser was closed meanwhile, since it did open.
  const open: ControllerFileBrowser['open'] = async (kind, onFile, origin = null) => {
    const files = api();
    if (!files) return false;
    const { root, fresh } = mountControllerFileBrowserView(document);
    parts = fileBrowserParts(root);
    // A view mounted before already has its listeners; binding again would run each action twice.
    if (fresh) {
      bindView(root);
      deps.applyI18n();
    }
    state.requestSequence += 1;
    const request = state.requestSequence;
    Object.assign(state, {
      active: true,
      kind,
      roots: [],
      directory: '',
      parent: null,
      onFile,
      origin: origin ?? document.activeElement,
    });
    root.classList.add('active');
    showKind(parts, kind);
    clearPreview();
    parts.roots.replaceChildren();
    parts.list.replaceChildren();
    parts.path.textContent = '';
    parts.up.disabled = true;
    showLoading();
    deps.setGamepadModal(root, null);

    try {
      const roots = await files.getRoots(kind);
      if (!isCurrent(request)) return true;
      state.roots = Array.isArray(roots) ? roots : [];
      drawRoots();
      const directory = firstDirectory(kind);
      // `list` takes a request number of its own and reports its own failures, so nothing has to
      // be checked after it.
      if (directory) await list(directory);
      else showFailure();
    } catch {
      if (isCurrent(request)) showFailure();
    }
    return true;
  };

  function restoreFocus(origin: Element): void {
    // An asking dialog that is still open becomes the controller's modal again. Without one, the
    // editor's controller focus is used if that is active, and the page's own focus in the
    // remaining cases.
    const asking = ASKING_DIALOGS.find((id) => isOverlayOpen(document, id));
    if (asking) deps.setGamepadModal(document.getElementById(asking), origin);
    // Only a controller stands there without the page's own focus, and under a mark that keys and mouse never move.
    if (asking && deps.getControlInputSource() === 'gamepad')
      deps.setGamepadModalFocus(origin, { focusDom: false });
    else if (!asking && deps.isEditorGamepadOpen()) deps.setEditorGamepadFocus(origin);
    else (origin as HTMLElement).focus?.({ preventScroll: true });
  }

  function close({ restoreFocus: isFocusRestored = true } = {}): void {
    if (!state.active) return;
    // Read before the reset below, which clears it.
    const { origin } = state;
    state.requestSequence += 1;
    state.previewSequence += 1;
    // Previews last for one opening only, while the preferred folders stay in the state for the
    // next one.
    state.previewCache.clear();
    Object.assign(state, {
      active: false,
      kind: '',
      roots: [],
      directory: '',
      parent: null,
      onFile: null,
      origin: null,
    });
    deps.setGamepadModal(null);
    parts = null;
    releaseControllerFileBrowserView(document);
    // The origin may have left the page while the browser was open, and then there is nothing to
    // go back to.
    if (isFocusRestored && origin?.isConnected) restoreFocus(origin);
  }

  // Tells whether the step back was used up here. It goes to the parent folder or, at a root or
  // before the first listing has arrived, closes the browser.
  function back(): boolean {
    if (!state.active) return false;
    if (state.parent) void list(state.parent);
    else close();
    return true;
  }

  return { state, api, preview, open, close, back };
}
