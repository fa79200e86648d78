/*
 * Builds the level screen's whole HTML as one string, put together once when the module loads.
 * Small helpers turn ids and translation keys into repeated controls, the region constants insert
 * them, and LEVEL_SCREEN_MARKUP joins the regions for mountEditorPanelView to assign to innerHTML.
 * Each constant is evaluated where it stands, so a helper or fragment has to come before the
 * template that uses it. The helpers escape nothing, so their arguments must be fixed text that is
 * valid inside an attribute. Scripts find the elements by id, class and data attribute, so
 * renaming one here means changing its users too.
 */
import { type EditorIconName, editorIcon } from './icons';

/** For controls whose tooltip the editor draws: a title would bring up the browser's own over it. */
const named = (key: string): string => `data-i18n-aria="${key}"`;
/**
 * Takes the accessible name and the browser's tooltip from one key: titled('editor.copyParams')
 * gives data-i18n-aria and data-i18n-title the same value. It suits only controls without a
 * tooltip drawn by the editor, as otherwise two would show at once.
 */
const titled = (key: string): string => `${named(key)} data-i18n-title="${key}"`;

/**
 * The id gets a prefix, so tool('undo', 'undo', 'editor.toolUndo') yields btn-editor-undo, and
 * that full form is what a lookup needs. The button shows an icon and no text, which leaves the
 * translated aria label as its name for screen readers.
 */
const tool = (id: string, icon: EditorIconName, key: string): string =>
  `<button id="btn-editor-${id}" class="ed-btn icon ed-board-tool-btn" type="button" ${named(key)}>${editorIcon(icon)}</button>`;

/**
 * The details element opens and closes its menu without a script, while the hidden attribute keeps
 * the whole picker out of sight until code removes it. The packs container starts empty and
 * receives its option buttons later. The status paragraph starts hidden because it is shown only
 * when a search matches none of those options.
 */
const ASSET_PICKER = `
  <details id="editor-asset-picker" hidden>
    <summary class="ed-btn" role="button" data-i18n-aria="createWorld.assets">
      ${editorIcon('picture')}<span id="editor-asset-pack-name" data-i18n="assetPack.base"></span>
    </summary>
    <div class="editor-asset-menu ed-popup">
      <input id="editor-asset-search" class="ed-input" type="search" autocomplete="off" spellcheck="false"
        data-i18n-ph="createWorld.searchAssets" data-i18n-aria="createWorld.searchAssets">
      <div id="editor-asset-packs" class="ed-scroll" role="group" data-i18n-aria="createWorld.assets"></div>
      <p class="editor-asset-empty" role="status" data-i18n="community.searchEmpty" hidden></p>
    </div>
  </details>`;

/**
 * The language, scope and secret mode buttons start hidden and appear only when code reveals them.
 * The first two have no key for their text, so a script has to write their captions. The file
 * input is hidden as well, which means that code must open it on the user's behalf. On the page
 * the tools follow the order written here.
 */
const TOOLBAR = `
  <div id="editor-board-toolbar">
    <input id="editor-json-file-input" type="file" accept=".json,application/json" hidden>
    ${tool('tutorial', 'help', 'editor.toolTutorial')}
    <button id="btn-editor-campaign-lang" class="ed-btn ed-board-tool-btn" type="button" hidden></button>
    <button id="btn-editor-secret-mode" class="ed-btn icon ed-board-tool-btn editor-level-action-tooltip" type="button" aria-pressed="false"
      ${named('editor.secretMode')} disabled hidden>${editorIcon('eye')}${editorIcon('pencil')}</button>
    <button id="btn-editor-edit-scope" class="ed-btn ed-board-tool-btn" type="button"
      ${named('editor.editScope')} hidden></button>
    <button id="btn-editor-play-world" class="ed-btn primary ed-board-tool-btn play" type="button"
      data-i18n="editor.worldPlay" data-i18n-aria="editor.toolPlay"></button>
    ${ASSET_PICKER}
    ${tool('undo', 'undo', 'editor.toolUndo')}
    ${tool('redo', 'redo', 'editor.toolRedo')}
    ${tool('move-up', 'up', 'editor.toolMoveUp')}
    ${tool('move-down', 'down', 'editor.toolMoveDown')}
    ${tool('move-left', 'left', 'editor.toolMoveLeft')}
    ${tool('move-right', 'right', 'editor.toolMoveRight')}
    ${tool('clear', 'eraser', 'editor.toolClear')}
    ${tool('delete-level', 'bin', 'editor.deleteLevelTitle')}
    ${tool('import-json', 'import', 'editor.jsonImportButton')}
  </div>`;

/**
 * Inserts TOOLBAR between the world's name and the logo, so it has to stand after that constant.
 * The heading and the map title carry no translation key: their text must be written by code, and
 * a change of language has no key by which to replace it.
 */
const HEAD = `
  <header class="editor-head">
    <div class="editor-head-world">
      <button id="btn-editor-volver" class="ed-btn icon editor-back-tooltip" type="button"
        data-i18n-aria="editor.backTooltip">${editorIcon('back')}</button>
      <div id="editor-world-map-stage" aria-hidden="true">
        <img id="editor-world-map-emblem" alt="" draggable="false">
        <span id="editor-world-map-world-title" hidden></span>
      </div>
      <h1 id="editor-world-title"></h1>
      <button id="btn-world-settings" class="ed-btn icon ed-world-settings-icon" type="button"
        ${named('editor.editWorldTitle')}>${editorIcon('editGlobe')}</button>
    </div>
    ${TOOLBAR}
    <div id="editor-level-logo" data-i18n="start.levelEditor"></div>
  </header>`;

/**
 * Save and Discard start disabled because a newly built screen has nothing to save yet. The
 * controller's updateActionButtons enables them once the world has changes, can be written and is
 * not being saved.
 */
const LEVEL_LIST = `
  <aside class="editor-tree-panel ed-panel">
    <div class="editor-tree-head">
      <h2 class="ed-heading" data-i18n="editor.levels"></h2>
      <button id="btn-add-level" class="ed-btn small" type="button" data-i18n="editor.addLevel"></button>
    </div>
    <div id="editor-tree" class="editor-tree-scroll ed-scroll"></div>
    <div id="editor-tree-actions">
      <button id="btn-editor-save" class="ed-btn primary" type="button" data-i18n="editor.save" disabled></button>
      <button id="btn-editor-discard" class="ed-btn" type="button" data-i18n="editor.discard" disabled></button>
    </div>
  </aside>`;

/**
 * Both sides are on the page at once, so the handles share a class instead of having an id, and
 * data-cols-side tells them apart. Besides the accessible name, each has a second key for a longer
 * tooltip.
 */
const columnHandle = (side: 'left' | 'right'): string =>
  `<button class="editor-cols-handle" type="button" data-cols-side="${side}" ${named('editor.adjustColumns')}
    data-i18n-tooltip="editor.adjustColumnsController">${editorIcon('columns')}</button>`;

/**
 * The row and column labels are hidden from screen readers. The read-only badge is a span, which
 * takes no keyboard focus by itself, hence its tabindex of 0. The button in its popover does not
 * have one fixed effect: a data-readonly-action set on it later, such as edit or readonly, selects
 * what a press does.
 */
const BOARD_STAGE = `
  <div id="editor-grid-wrap" class="editor-stage">
    <div class="editor-board-frame">
      ${columnHandle('left')}
      ${columnHandle('right')}
      <div id="editor-row-labels" aria-hidden="true"></div>
      <div id="editor-row-labels-right" aria-hidden="true"></div>
      <div class="editor-secret-rewards-label" data-i18n="editor.secretRewards"></div>
      <div id="editor-secret-mode-badge" data-i18n="editor.secretMode" hidden></div>
      <div id="editor-grid-level-title"></div>
      <div class="editor-readonly-row">
        <span id="editor-readonly-badge" tabindex="0" data-i18n="editor.readOnly"></span>
        <div id="editor-readonly-popover" class="editor-readonly-popover ed-popup" role="dialog" data-i18n-aria="editor.readOnly">
          <p id="editor-readonly-reason" data-i18n="editor.readOnlyReason"></p>
          <button id="btn-editor-withdraw-world" class="ed-btn primary" type="button" data-i18n="worlds.hide"></button>
        </div>
      </div>
      <div id="editor-grid"></div>
      <div id="editor-col-labels" aria-hidden="true"></div>
    </div>
  </div>`;

/**
 * The subject becomes part of both ids, so 'missions' gives cfg-copy-missions and
 * cfg-paste-missions. Paste starts disabled, since nothing has been copied when the screen is
 * built, and code has to enable it.
 */
const copyAndPaste = (subject: string, copyKey: string, pasteKey: string): string => `
  <button id="cfg-copy-${subject}" class="ed-btn icon small cfg-copy-btn" type="button" ${titled(copyKey)}>${editorIcon('copy')}</button>
  <button id="cfg-paste-${subject}" class="ed-btn icon small cfg-copy-btn" type="button" ${titled(pasteKey)} disabled>${editorIcon('paste')}</button>`;

/**
 * One id produces the linked names: 'cfg-fall-ms' gives the input that id, the readout
 * cfg-fall-ms-val and the wrapper cfg-fall-ms-field. The label's for attribute relies on the same
 * id. The range argument is inserted as raw attributes, and fieldId replaces the wrapper's name
 * where it does not follow the pattern. The readout stays empty until a script writes the value.
 */
const slider = (id: string, key: string, range: string, fieldId = `${id}-field`): string => `
  <div id="${fieldId}" class="cfg-field">
    <label class="ed-label" for="${id}" data-i18n="${key}"></label>
    <div class="cfg-slider-row">
      <input id="${id}" class="cfg-slider" type="range" ${range}>
      <span id="${id}-val" class="cfg-slider-val"></span>
    </div>
  </div>`;

/**
 * The browser keeps a slider on its steps counted from min, so limits and start values have to
 * agree. Time runs from 0 to 600 by 15 and starts at 180, which is step 12; a script that set 100
 * would get 105, the nearest step. Variety starts at its maximum of 21. The cooperative tab and
 * its single counterpart are hidden together, with single marked as chosen both by class and by
 * aria-selected, which must change as a pair.
 */
const CONFIGURATION = `
  <section id="editor-config-missions" class="cfg-section">
    <div class="cfg-section-head">
      <h3 class="ed-heading" data-i18n="editor.missions"></h3>
      <button id="cfg-add-mission" class="ed-btn small" type="button" data-i18n="editor.addMission"></button>
      ${copyAndPaste('missions', 'editor.copyMissions', 'editor.pasteMissions')}
    </div>
    <div id="cfg-mission-mode-tabs" role="tablist" data-i18n-aria="editor.missionMode" hidden>
      <button id="cfg-mission-mode-single" class="ed-btn small active" type="button" role="tab" aria-selected="true"
        data-mission-mode="single" data-i18n="editor.missionModeSingle"></button>
      <button id="cfg-mission-mode-coop" class="ed-btn small" type="button" role="tab" aria-selected="false"
        data-mission-mode="coop" data-i18n="editor.missionModeCoop"></button>
    </div>
    <div id="cfg-missions-list"></div>
  </section>
  <section id="editor-config-params" class="cfg-section">
    <div class="cfg-section-head">
      <h3 class="ed-heading" data-i18n="editor.levelParams"></h3>
      ${copyAndPaste('params', 'editor.copyParams', 'editor.pasteParams')}
    </div>
    ${slider('cfg-fall-ms', 'editor.fallSpeed', 'min="1" max="100" step="1" value="50"')}
    ${slider('cfg-max-types', 'editor.variety', 'min="2" max="21" step="1" value="21"')}
    ${slider('cfg-time-sec', 'editor.maxTime', 'min="0" max="600" step="15" value="180"', 'cfg-time-field')}
  </section>
  <section id="editor-config-specials" class="cfg-section">
    <div id="editor-config-specials-header" class="cfg-section-head">
      <h3 class="ed-heading"><span data-i18n="editor.specials"></span>
        <span id="cfg-special-total-value">0%</span></h3>
      ${copyAndPaste('specials', 'editor.copySpecials', 'editor.pasteSpecials')}
    </div>
    <div id="cfg-specials-list"></div>
  </section>`;

/**
 * The palette is the opening tab, and two places say so: the active class on its button and the
 * hidden class on the other pane. The data-tab value matches the end of the pane's id, as in
 * config and editor-tab-config. The fields are concealed by an inline display style, so removing a
 * class or a hidden attribute would not reveal them.
 */
const SIDE_PANEL = `
  <aside class="editor-side-panel ed-panel">
    <div class="editor-panel-tabs">
      <button class="editor-tab active" type="button" data-tab="palette" data-i18n="editor.tabPalette"></button>
      <button class="editor-tab" type="button" data-tab="config" data-i18n="editor.tabConfig"></button>
    </div>
    <div id="editor-tab-palette" class="editor-tab-pane">
      <div id="editor-palette" class="editor-palette-scroll ed-scroll"></div>
    </div>
    <div id="editor-tab-config" class="editor-tab-pane hidden">
      <div id="cfg-scroll" class="cfg-scroll ed-scroll">
        <p id="cfg-empty-msg" data-i18n-html="editor.selectLevel"></p>
        <div id="cfg-fields" style="display: none">${CONFIGURATION}</div>
      </div>
    </div>
  </aside>`;

/**
 * The subject sits in the middle of three ids: 'speed' gives editor-speed-tooltip,
 * editor-speed-tooltip-label and editor-speed-tooltip-value. It is passed straight to map, whose
 * extra index and array arguments it ignores.
 */
const guide = (subject: string): string => `
  <div id="editor-${subject}-tooltip" class="editor-guide-tooltip" role="tooltip" hidden>
    <div id="editor-${subject}-tooltip-label" class="editor-guide-label"></div>
    <div id="editor-${subject}-tooltip-value" class="editor-guide-value"></div>
  </div>`;

/**
 * These layers are placed after the editor body, outside its scrolling panes. The guides are
 * joined with an empty separator because an array put into a template directly would leave commas
 * between them. The tutorial dialog takes its accessible name from editor-tutorial-title, so that
 * id must not change alone.
 */
const FLOATING_LAYERS = `
  <div id="editor-block-tooltip" role="tooltip" hidden>
    <div id="editor-block-tooltip-preview"></div>
    <div id="editor-block-tooltip-tag"></div>
    <h3 id="editor-block-tooltip-name"></h3>
    <p id="editor-block-tooltip-desc"></p>
    <div id="editor-block-tooltip-hideable" hidden>
      <p id="editor-block-tooltip-hideable-note"></p>
      <div id="editor-block-tooltip-compatible-label"></div>
      <div id="editor-block-tooltip-compatible-icons"></div>
      <div id="editor-block-tooltip-compatible-summary"></div>
    </div>
    <div id="editor-block-tooltip-scores"></div>
  </div>
  ${['speed', 'variety', 'time'].map(guide).join('')}
  <div id="editor-tutorial-layer" hidden>
    <div id="editor-tutorial-focus"></div>
    <div id="editor-tutorial-bubble" role="dialog" aria-modal="true" aria-labelledby="editor-tutorial-title">
      <button id="editor-tutorial-close" class="ed-dialog-close" type="button" data-i18n-aria="editor.tutorial.close">×</button>
      <div id="editor-tutorial-kicker"></div>
      <h2 id="editor-tutorial-title"></h2>
      <div id="editor-tutorial-copy"></div>
      <div id="editor-tutorial-advice"></div>
      <div class="editor-tutorial-footer">
        <button id="editor-tutorial-previous" class="ed-btn" type="button" hidden></button>
        <button id="editor-tutorial-next" class="ed-btn primary" type="button"></button>
        <button id="editor-tutorial-dismiss" class="ed-btn editor-dialog-btn is-selected" type="button" data-i18n="controls.close"></button>
      </div>
    </div>
  </div>`;

/** What the level screen holds. Its regions start empty, and its texts come with the first translation. */
export const LEVEL_SCREEN_MARKUP = `
  <div id="editor-json-drop-overlay">${editorIcon('import')}<span data-i18n="editor.jsonImportDrop"></span></div>
  <div id="editor-biome" aria-hidden="true"><div class="biome-bg"></div></div>
  ${HEAD}
  <div class="editor-body">${LEVEL_LIST}${BOARD_STAGE}${SIDE_PANEL}</div>
  ${FLOATING_LAYERS}`;
