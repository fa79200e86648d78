/*
 * Builds a bench inside the page around the credits, the question before quitting and the file
 * browser. createNavigationBench() hands each of them callbacks, and most of these write a line
 * into one shared list instead of doing anything. Where a callback has to answer, several read the
 * answers object, which a test may change at any time. Files come from an invented folder tree,
 * and take() returns the list and empties it. The function is put on window, where a test finds it
 * once the bundle has been injected.
 */
import { TRANSLATIONS, type TranslationKey } from '../app/scripts/i18n/tables';
import { translateMountedDom } from '../app/scripts/i18n/translate-mounted-dom';
import { createCreditsLogoCycle } from '../app/scripts/menu/credits/credits-logo-cycle';
import { installCredits } from '../app/scripts/menu/credits/credits-screen';
import { createDesktopQuitController } from '../app/scripts/menu/desktop-quit-controller';
import { createControllerFileBrowser } from '../app/scripts/menu/file-browser/controller-file-browser';
import type {
  DesktopFiles,
  FileBrowserEntry,
  FilePreview,
} from '../app/scripts/menu/file-browser/file-browser-types';
import { BLOCK_DEFS, configuredStandardTypes, NORMAL_BLOCK_COUNT } from '../app/scripts/rules/block-table';
import type { RuntimeWindow } from '../app/scripts/runtime/runtime-environment-types';

/**
 * A map that keeps every rule. preview() overrides entries for one that doesn't, and valid has to
 * go false together with the broken rule.
 */
const MAP_RULES = { square: true, minSize: true, transparency: true, valid: true };

/** The player's files. A map called "wide" isn't square, and nobody can open "locked". */
function createFiles(calls: string[]): DesktopFiles {
  // A name that ends in a slash is a folder, and it can be listed only if its path is a key here.
  // The folder locked has no key, so opening it fails.
  const folders: Record<string, readonly string[]> = {
    '/home/ana/Pictures': ['Maps/', 'wide.png', 'isle.png'],
    '/home/ana/Pictures/Maps': ['locked/', ...Array.from({ length: 13 }, (_, index) => `${index}.png`)],
    '/home/ana/Downloads': [],
  };
  const parentOf = (path: string) => path.slice(0, path.lastIndexOf('/'));
  // "Maps/" in Pictures loses its slash and gets the path /home/ana/Pictures/Maps, which is again
  // a key of the tree.
  const entry = (directory: string, name: string): FileBrowserEntry =>
    name.endsWith('/')
      ? { type: 'directory', name: name.slice(0, -1), path: `${directory}/${name.slice(0, -1)}`, size: 0 }
      : { type: 'file', name, path: `${directory}/${name}`, extension: '.png', size: 2048 };

  return {
    // Downloads stands first, so a browser that simply took the first root would not start a map
    // in Pictures.
    getRoots: async () => [
      { id: 'downloads', label: '', path: '/home/ana/Downloads' },
      { id: 'pictures', label: '', path: '/home/ana/Pictures' },
    ],
    async list(directory) {
      const names = folders[directory];
      if (!names) throw new Error('Path not found');
      const parent = parentOf(directory);
      // A parent outside the tree becomes null, which marks the top. Maps has Pictures above it,
      // but above Pictures is /home/ana, which is no key.
      return {
        directory,
        parent: parent in folders ? parent : null,
        entries: names.map((name) => entry(directory, name)),
      };
    },
    async preview(path): Promise<FilePreview> {
      calls.push(`preview ${path}`);
      const isWide = path.includes('wide');
      // For wide.png this gives 900 by 600 with square and valid false. Other paths get 600 by 600
      // and unchanged rules, since spreading false adds nothing.
      return {
        kind: 'image',
        name: path.slice(path.lastIndexOf('/') + 1),
        size: 2048,
        width: isWide ? 900 : 600,
        height: 600,
        mapValidation: { ...MAP_RULES, ...(isWide && { square: false, valid: false }) },
      };
    },
    // The same file comes whatever path is asked for. Its content "map" has three bytes, in line
    // with the size.
    read: async () => ({ name: 'isle.png', type: 'image/png', size: 3, base64: btoa('map') }),
  };
}

/** Runs in the page: the screens around the main menu. What they ask of the game is written down. */
function createNavigationBench() {
  const page = window as unknown as RuntimeWindow;
  // createFiles() writes into this array too. take() empties it in place, since a new array would
  // leave the callbacks writing into the old one.
  const calls: string[] = [];
  const answers = {
    isEligible: true,
    isAudioActive: true,
    isMusicPending: false,
    inputSource: 'gamepad' as 'gamepad' | 'keyboard' | 'mouse',
  };
  const note =
    (name: string) =>
    (...values: unknown[]): void => {
      // Functions, elements and other objects are dropped. An empty string is kept and leaves a
      // blank at the end, as in "light ".
      const shown = values.filter((value) => typeof value === 'string' || typeof value === 'number');
      calls.push([name, ...shown].join(' '));
    };
  // A key without an English text comes back as it is.
  const translate = (key: string) => TRANSLATIONS.en[key as TranslationKey] ?? key;
  const applyI18n = () => translateMountedDom(document, translate);
  const isEscape = ({ key }: KeyboardEvent) => key === 'Escape';
  const preview = () => '<i></i>';
  // Bound to the window, because browsers throw when this function is called as a method of
  // another object.
  const requestFrame = requestAnimationFrame.bind(window);

  page._focusMainMenuAfterReturn = note('focus menu');
  const credits = installCredits({
    window: page,
    document,
    language: () => 'en',
    translate,
    blockDefinitions: BLOCK_DEFS,
    normalBlockCount: NORMAL_BLOCK_COUNT,
    configuredStandardTypes,
    blockAssetUrl: () => 'data:,',
    blockLabel: (def) => def?.label ?? '',
    blockPreviewMarkup: preview,
    brickPreviewMarkup: preview,
    steelPreviewMarkup: preview,
    lavaPreviewMarkup: preview,
    attractorStop: note('stop attractor'),
    syncVersionLabels() {},
    isBackActionKey: isEscape,
  });

  const quit = createDesktopQuitController({
    document,
    requestFrame,
    // Asked anew on every call, so a test can change the answer on a bench that is already built.
    isEligible: () => answers.isEligible,
    isAttractorEligible: () => true,
    stopAttractor: note('stop attractor'),
    scheduleAttractor: note('schedule attractor'),
    attractorIdleMs: 5000,
    attractorTick() {},
    hasMusicTimer: () => answers.isMusicPending,
    clearMainMenuMusicTimer: note('clear theme'),
    playMainMenuMusic: note('play theme'),
    isAppAudioActive: () => answers.isAudioActive,
    getAudioCtx() {},
    pauseMusic: note('pause music'),
    resumeMusic: note('resume music'),
    applyI18n,
    isEscapeBackKey: isEscape,
    quitApp: note('quit'),
    focusMenuAfterReturn: note('focus menu'),
  });

  // The file browser gets no files among its options, just the window, so they are hung there
  // before it is created.
  page.QuorravelDesktop = { fileBrowser: createFiles(calls) };
  const files = createControllerFileBrowser({
    window: page,
    document,
    t: translate,
    applyI18n,
    getControlInputSource: () => answers.inputSource,
    setGamepadModal: (root) => note('walk')(root?.id ?? 'nothing'),
    // A folder's name and kind run together in its text, as in "light MapsFolder". Returning true
    // reports that the focus was taken.
    setGamepadModalFocus(element) {
      note('light')(element?.textContent ?? element?.id ?? '');
      return true;
    },
    isEditorGamepadOpen: () => false,
    setEditorGamepadFocus() {},
  });

  return {
    answers,
    credits,
    quit,
    files,
    async openFiles(kind: 'map' | 'json') {
      // Reading the text as well shows that the content came through base64 whole.
      return files.open(kind, async (file) =>
        calls.push(`file ${file.name} ${file.type} ${await file.text()}`),
      );
    },
    /** Two pictures that take turns with these. */
    showLogos(sources: readonly string[]) {
      const images = [new Image(), new Image()] as const;
      // The pictures have to be in the document for a test to find the current one.
      document.body.append(...images);
      createCreditsLogoCycle(page, sources).start(images);
    },
    /** What has happened since the last time. */
    take: () => calls.splice(0),
  };
}

export type NavigationBench = ReturnType<typeof createNavigationBench>;

Object.assign(window, { createNavigationBench });
