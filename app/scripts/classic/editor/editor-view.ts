/*
 * Builds the level editor's overlay as one string of markup, puts it into a section element and
 * hands back lookups into that element. The copy goes through one escaping function on its way
 * into the string, while small inner builders make the toolbars, spawn buttons and number fields.
 * Data attributes are the contract with the rest of the editor: tool buttons are found by data-ce,
 * parameter inputs by data-setting, and their steppers carry data-setting-step. No listeners are
 * attached here, and the world, level, board and palette containers start empty.
 */
import { escapeMarkup } from '../../community/social-markup';
import { buildElement } from '../../editor/build-element';
import { CLASSIC_PARAMETER_RANGES } from '../../rules/classic/campaign-file';
import { CLASSIC_COLUMNS, CLASSIC_ROWS } from '../../rules/classic/dos-formats';
import type { ClassicEditorCopy, EditorTextKey } from './editor-copy';

/**
 * The order here is the order of the fields in the panel. Each name is at once the key of its
 * range, the key of its text, part of its input's id and its data-setting, so a new one needs a
 * range and a text too.
 */
export const EDITOR_PARAMETERS = ['timer', 'target', 'pool', 'speed'] as const;

/** Each tool's text, and its icon as lines on a square of 24 units. */
const TOOLS = {
  add: ['add', 'M14 3H5v18h14V8zM14 3v5h5M12 11.5v6M9 14.5h6'],
  up: ['up', 'M12 20V4M6 10l6-6 6 6'],
  down: ['down', 'M12 4v16M6 14l6 6 6-6'],
  restore: ['restore', 'M4 13a8.2 8.2 0 1 0 2-6.5L3.5 9M3.5 4v5h5M12 8v4.5l3 2'],
  discard: ['discardChanges', 'M8 3L3.5 7.5 8 12M3.5 7.5H15a5 5 0 0 1 5 4M13 15l6 6M19 15l-6 6'],
  save: ['save', 'M4 4h13l3 3v13H4zM8 4v5h7V4M8 20v-7h8v7'],
  undo: ['undo', 'M9 4L4 9l5 5M4 9h10.5a5.5 5.5 0 0 1 0 11H10'],
  redo: ['redo', 'M15 4l5 5-5 5M20 9H9.5a5.5 5.5 0 0 0 0 11H14'],
  clear: ['clear', 'M8 20l-5-5L14 4l7 7-9 9zM8 10l7 7M8 20h13'],
  remove: ['remove', 'M4 7h16M9 7V4h6v3M6 7l1 14h10l1-14M10 11v6M14 11v6'],
  import: ['import', 'M12 15V3M7.5 7.5L12 3l4.5 4.5M4 14v6h16v-6'],
  dat: ['export', 'M12 3v12M7.5 10.5L12 15l4.5-4.5M4 14v6h16v-6'],
  play: ['play', 'M7 4l13 8-13 8z'],
} as const satisfies Record<string, [EditorTextKey, string]>;

/**
 * A tool's name need not be its text key: dat is labelled with export, and discard with
 * discardChanges.
 */
type ToolbarTool = keyof typeof TOOLS;
/**
 * Close stands apart because it has no entry in TOOLS; its button sits in the header and shows a
 * plain character instead of an icon.
 */
export type EditorTool = ToolbarTool | 'close';

export interface ClassicEditorView {
  root: HTMLElement;
  /**
   * The selector must match something in the overlay. A miss comes back as null, which the return
   * type doesn't show.
   */
  find<Found extends HTMLElement = HTMLElement>(selector: string): Found;
  findAll<Found extends HTMLElement = HTMLElement>(selector: string): Found[];
  action(name: EditorTool): HTMLButtonElement;
}

export const toolIcon = (name: ToolbarTool): string =>
  `<svg viewBox="0 0 24 24" aria-hidden="true"><path d="${TOOLS[name][1]}"/></svg>`;

/**
 * Pastes the text into the markup just as it gets it, so the caller must pass a function that has
 * already escaped it.
 */
function overlayMarkup(text: (key: EditorTextKey) => string): string {
  // The tip's id is made from the tool's name, so a tool can stand in the overlay once at most, or
  // aria-describedby becomes ambiguous.
  const tool = (name: ToolbarTool) => `
    <span class="ce-tool">
      <button type="button" data-ce="${name}" aria-label="${text(TOOLS[name][0])}"
        aria-describedby="ce-tip-${name}">${toolIcon(name)}</button>
      <span id="ce-tip-${name}" role="tooltip">${text(TOOLS[name][0])}</span>
    </span>`;
  // Dividers go between the groups and not around them: three groups get two.
  const toolbar = (name: EditorTextKey, ...groups: ToolbarTool[][]) => `
    <div class="ce-toolbar" role="group" aria-label="${text(name)}">
      ${groups.map((group) => group.map(tool).join('')).join('<i class="ce-divider" aria-hidden="true"></i>')}
    </div>`;
  // The column counts from 0 in the data attribute and from 1 in the label, so column 0 is read
  // out with the number 1.
  const spawnButton = (column: number) => `
    <button type="button" data-spawn-column="${column}" aria-label="${text('spawn')} ${column + 1}"
      title="${text('spawn')}"></button>`;
  const parameter = (name: (typeof EDITOR_PARAMETERS)[number]) => {
    // These limits do two jobs: the browser validates typed values against them, and stepInput
    // reads them back from the input to clamp its steps.
    const [least, most] = CLASSIC_PARAMETER_RANGES[name];
    const stepper = (step: number, verb: EditorTextKey) =>
      `<button type="button" tabindex="-1" data-setting-step="${step}" aria-label="${text(verb)}: ${text(name)}"></button>`;
    // The steppers must share a parent with their input, because installParameterInputs looks for
    // the buttons there.
    return `
      <div>
        <label for="ce-${name}">${text(name)}</label>
        <div class="ce-number">
          <input id="ce-${name}" type="number" min="${least}" max="${most}" step="1" required data-setting="${name}">
          ${stepper(1, 'increase')}${stepper(-1, 'decrease')}
        </div>
      </div>`;
  };

  return `
    <div class="ce-panel">
      <header>
        <div><small class="ce-eyebrow">QUORRAVEL · CLASSIC</small><h2>${text('title')}</h2></div>
        <button type="button" data-ce="close" aria-label="${text('close')}" title="${text('close')}">✕</button>
      </header>
      <nav class="ce-worlds" aria-label="${text('world')}"></nav>
      <div class="ce-workspace">
        <div class="ce-side">
          ${toolbar('levelActions', ['add', 'up', 'down', 'restore'], ['discard', 'save'])}
          <div class="ce-levels"></div>
        </div>
        <div class="ce-middle">
          ${toolbar('boardActions', ['undo', 'redo', 'clear', 'remove'], ['import', 'dat'], ['play'])}
          <div class="ce-frame">
            <div class="ce-spawn" role="group" aria-label="${text('spawn')}">
              ${Array.from({ length: CLASSIC_COLUMNS }, (_, column) => spawnButton(column)).join('')}
            </div>
            <div class="ce-board" role="group" aria-label="${CLASSIC_COLUMNS} × ${CLASSIC_ROWS}"></div>
          </div>
        </div>
        <div class="ce-side">
          <h3>${text('palette')}</h3>
          <div class="ce-palette"></div>
          <h3>${text('parameters')}</h3>
          <div class="ce-parameters">${EDITOR_PARAMETERS.map(parameter).join('')}</div>
        </div>
      </div>
      <p class="ce-status" role="status" aria-live="polite"></p>
      <input class="ce-import" type="file" accept=".dat,.DAT,.json" hidden>
    </div>`;
}

/** The overlay's fixed frame, not yet in the page. */
export function mountClassicEditor(document: Document, copy: ClassicEditorCopy): ClassicEditorView {
  const root = buildElement(document, 'section', {
    id: 'classic-editor-overlay',
    class: 'active',
    role: 'dialog',
    'aria-modal': 'true',
    'aria-label': copy.title,
    // A click between the controls leaves the keys with the editor.
    tabindex: '-1',
  });
  root.innerHTML = overlayMarkup((key) => escapeMarkup(copy[key]));
  const find = <Found extends HTMLElement>(selector: string) => root.querySelector<Found>(selector)!;
  return {
    root,
    find,
    // Makes a new array at each call, so elements that are drawn later appear only in a later
    // call.
    findAll: <Found extends HTMLElement>(selector: string) => [...root.querySelectorAll<Found>(selector)],
    action: (name) => find(`[data-ce="${name}"]`),
  };
}
