/*
 * Asks in a modal dialog whether a saved solo game goes on, or tells that it can't be read. Both
 * questions lead to `open`, which shuts off the page, puts up the dialog and returns a promise
 * that the dialog's `close` settles; while another dialog is open, the answer is null at once. The
 * open one is kept per document in `openDialogs`, where the key handler and `release` find it,
 * even if another view opened it. Keys, pointing and clicks so act on one session, and `close`
 * undoes everything before it gives the answer.
 */
import { setKeyedText } from '../../../i18n/keyed-text';
import { onPointed } from '../../../runtime/hidden-pointer';
import { pagePointsText } from '../../effects/points-text';
import type { WorldFrameView } from '../../stage/world-frame-view';
import {
  createSavedBoardFrame,
  createSavedBoardPreview,
  type SoloResumePreviewDeps,
} from './solo-resume-preview';
import type { SoloResumeChoice } from './solo-resume-session';
import type { SoloMode, SoloSave } from './types';

export interface SoloResumeViewDeps extends SoloResumePreviewDeps {
  translate(key: string): string;
  /** A text of the campaign's data in the player's language; empty for none. */
  localizedText(content: unknown): string;
  frameAsset: WorldFrameView['frameAsset'];
  loadFrameSlices: WorldFrameView['loadSlices'];
  playConfirm(): void;
}

/** Asks whether an interrupted game goes on. One dialog at a time. */
export interface SoloResumeView {
  /** Null when the dialog was closed, or when another one is open. */
  show(save: SoloSave): Promise<SoloResumeChoice>;
  /** Tells that the mode's saved game can't be read. Null when the notice was closed, by whomever. */
  tellUnreadable(mode: SoloMode): Promise<SoloResumeChoice>;
  /** Closes an open dialog without a choice. */
  release(): void;
}

/**
 * What keys, pointing and clicks can do to the open dialog. It stands in `openDialogs` from the
 * opening until `close`.
 */
interface OpenDialog {
  /** The chosen button, in their order. */
  index: number;
  select(index: number): void;
  choose(): void;
  close(choice: SoloResumeChoice): void;
}

const openDialogs = new WeakMap<Document, OpenDialog>();

const TOGGLE_KEYS: ReadonlySet<string> = new Set(['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'Tab']);
const CHOOSE_KEYS: ReadonlySet<string> = new Set(['Enter', ' ', 'Spacebar']);

/** Gives a key to the dialog, if there is one. While it is open, no key goes anywhere else. */
export function handleSoloResumeKey(event: KeyboardEvent, document: Document): boolean {
  const dialog = openDialogs.get(document);
  if (!dialog) return false;
  event.preventDefault();
  event.stopImmediatePropagation();
  // With two buttons `1 - index` swaps 0 and 1; with one it gives 1, which `select` brings back to
  // 0. A repeated Enter is swallowed but chooses nothing, so a key still held down from before
  // can't answer the question.
  if (event.key === 'Escape') dialog.close(null);
  else if (TOGGLE_KEYS.has(event.key)) dialog.select(1 - dialog.index);
  else if (CHOOSE_KEYS.has(event.key) && !event.repeat) dialog.choose();
  return true;
}

/** A friend's invitation lies over every dialog, and can be answered there. */
const STAYS_REACHABLE = 'script, style, link, #versus-challenge-backdrop, #versus-challenge-notice';

/** Shuts off the page behind a dialog. The answer opens it again, as it was. */
function isolatePage(document: Document): () => void {
  const focused = document.activeElement as HTMLElement | null;
  // Each element's earlier state is kept beside it, since one that was inert before the dialog
  // must stay so after it.
  const states = [...document.body.children]
    .filter((element): element is HTMLElement => !element.matches(STAYS_REACHABLE))
    .map((element) => ({ element, inert: element.inert }));
  for (const { element } of states) element.inert = true;
  return () => {
    for (const { element, inert } of states) element.inert = inert;
    // This comes after the page is opened, as an inert element can't take the focus. The element
    // may also have left the page in the meantime.
    if (focused?.isConnected) focused.focus({ preventScroll: true });
  };
}

export function createSoloResumeView(deps: SoloResumeViewDeps): SoloResumeView {
  const { document, translate } = deps;

  function make<Tag extends keyof HTMLElementTagNameMap>(
    tag: Tag,
    name: string,
    text = '',
  ): HTMLElementTagNameMap[Tag] {
    const element = document.createElement(tag);
    element.className = name;
    element.textContent = text;
    return element;
  }

  function worded<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, name: string, key: string) {
    const element = make(tag, name);
    setKeyedText(element, key, translate);
    return element;
  }

  function withId<Part extends HTMLElement>(element: Part, id: string): Part {
    element.id = id;
    return element;
  }

  function previewColumn(save: SoloSave): HTMLElement {
    const { mode, board, state, worldRef } = save;
    const column = make('div', 'solo-resume-preview');
    column.setAttribute('role', 'img');
    column.dataset.i18nAria = 'resume.preview';
    column.setAttribute('aria-label', translate('resume.preview'));

    const icon = make('img', 'solo-resume-mode-icon');
    icon.alt = '';
    icon.draggable = false;
    icon.addEventListener('error', () => icon.remove());
    icon.src = `assets/mainmenu/play_${mode}.png`;

    const preview = createSavedBoardPreview(board, state.boardEffects?.holes, deps);
    const address = deps.frameAsset(worldRef);
    const frame = createSavedBoardFrame(document, preview, board, address);
    deps.loadFrameSlices(address).then(
      (slices) => {
        // The slices may come when the dialog is already closed. They can't come too early: `show`
        // puts the column on the page in the same turn, before a promise callback can run.
        if (column.isConnected) frame.setSlices(slices);
      },
      () => {}, // The whole picture stays.
    );
    column.append(icon, frame.element);

    // A world without a text falls back on the name saved with the level. That one is of unknown
    // type, hence the check for a string below.
    const savedName = (state.activeLevelConfig as { worldName?: unknown } | null | undefined)?.worldName;
    const worldName = deps.localizedText(worldRef.name) || savedName;
    if (mode === 'campaign' && typeof worldName === 'string' && worldName) {
      // An official world is called what the texts call it, in whatever language.
      const officialName = `world.${worldRef.key}.name`;
      // For the key 'forest' the text of 'world.forest.name' is compared. If it matches, the name
      // is keyed and follows the language; another name stays as it is written.
      column.append(
        translate(officialName) === worldName
          ? worded('p', 'solo-resume-world', officialName)
          : make('p', 'solo-resume-world', worldName),
      );
    }
    // The number stands beside the keyed word, not in it, so that translating the word anew leaves
    // the number alone.
    const level = make('span', 'solo-resume-level');
    level.append(worded('span', '', 'hud.level'), ` ${state.level}`);
    const score = make('span', 'solo-resume-score');
    // A fraction is dropped before the formatting: 1234.7 points count as 1234.
    score.append(
      `${pagePointsText(Math.floor(state.score), document)} `,
      worded('span', '', 'resume.points'),
    );
    const stats = make('p', 'solo-resume-stats');
    stats.append(level, score);
    column.append(stats);
    return column;
  }

  function open(
    mode: SoloMode,
    question: string,
    actions: readonly ('new' | 'continue')[],
    preview?: HTMLElement,
  ): Promise<SoloResumeChoice> {
    if (openDialogs.has(document)) return Promise.resolve(null);
    const dialog = withId(make('div', 'active'), 'solo-resume-dialog');
    dialog.setAttribute('role', 'dialog');
    dialog.setAttribute('aria-modal', 'true');
    dialog.setAttribute('aria-labelledby', 'solo-resume-title');
    dialog.setAttribute('aria-describedby', 'solo-resume-question');

    const buttons = actions.map((action) => {
      const button = worded('button', 'solo-resume-action', `resume.${action}`);
      button.type = 'button';
      button.dataset.action = action;
      return button;
    });
    const row = make('div', 'solo-resume-actions');
    row.append(...buttons);
    const copy = make('div', 'solo-resume-copy');
    copy.append(
      worded('p', 'solo-resume-eyebrow', 'resume.savedGame'),
      withId(worded('h2', 'solo-resume-title', `resume.${mode}Title`), 'solo-resume-title'),
      withId(worded('p', 'solo-resume-question', question), 'solo-resume-question'),
      row,
    );
    const closeButton = make('button', 'solo-resume-close', '×');
    closeButton.type = 'button';
    closeButton.dataset.i18nAria = 'resume.close';
    closeButton.setAttribute('aria-label', translate('resume.close'));
    const panel = make('div', 'solo-resume-window');
    panel.classList.toggle('is-survival', mode === 'survival');
    panel.classList.toggle('is-notice', !preview);
    if (preview) panel.append(preview);
    panel.append(copy, closeButton);
    dialog.append(panel);

    return new Promise((resolve) => {
      // This must come before the dialog joins the body, or the dialog would be made inert with
      // the rest.
      const reopenPage = isolatePage(document);
      const session: OpenDialog = {
        index: 0,
        select(index) {
          session.index = Math.min(index, buttons.length - 1);
          for (const [at, button] of buttons.entries())
            button.classList.toggle('selected', at === session.index);
          buttons[session.index].focus({ preventScroll: true });
        },
        choose() {
          deps.playConfirm();
          session.close(actions[session.index]);
        },
        close(choice) {
          // A session closes once. A second call finds no entry, or that of a later dialog, and
          // leaves it alone.
          if (openDialogs.get(document) !== session) return;
          openDialogs.delete(document);
          dialog.remove();
          reopenPage();
          resolve(choice);
        },
      };
      buttons.forEach((button, index) => {
        onPointed(button, () => session.select(index));
        // A click needn't follow a pointing, as on a touch screen, so it selects first: `choose`
        // goes by the index.
        button.addEventListener('click', () => {
          session.select(index);
          session.choose();
        });
      });
      closeButton.addEventListener('click', () => session.close(null));
      openDialogs.set(document, session);
      document.body.append(dialog);
      // The last button is 'continue' in both dialogs, so Enter goes on unless the player moves.
      // The selecting waits for the append, since only an element on the page can take the focus.
      session.select(buttons.length - 1);
    });
  }

  return {
    // `open` would refuse as well, but asking here first saves building a preview and loading its
    // frame in vain.
    show: async (save) =>
      openDialogs.has(document)
        ? null
        : open(save.mode, 'resume.question', ['new', 'continue'], previewColumn(save)),
    tellUnreadable: (mode) => open(mode, 'resume.unreadable', ['continue']),
    release: () => openDialogs.get(document)?.close(null),
  };
}
