/*
 * Builds the world dialog's HTML as one string when the module loads, with the English text in
 * place and the translation keys beside it as data attributes. Small helpers return fragments: two
 * write keyed text, and the others use them to build a picture picker, a strip with arrows and a
 * footer button. The ids written here are a contract with the code that looks the elements up, so
 * a renamed id has to change on both sides. Values are inserted without escaping, so a quote or
 * angle bracket in a label would alter the markup.
 */
import { WORLD_DESCRIPTION_MAX_LENGTH, WORLD_NAME_MAX_LENGTH } from '../document/limits';
import { editorIcon } from '../panel/icons';
import { DEFAULT_WORLD_ACCENT } from './choices/color-palette';
import { PICKER_IDS, WORLD_MODAL_ID } from './elements';

/** A translation key with its English text. */
type Text = readonly [key: string, english: string];

/**
 * Finishes the opening tag it is placed in: the pair createWorld.map and Map gives the data-i18n
 * attribute, the closing angle bracket and then Map. The caller therefore leaves that bracket out
 * and puts this after all other attributes.
 */
const text = ([key, english]: Text) => `data-i18n="${key}">${english}`;
/**
 * Unlike the text helper, this yields only attributes and leaves the tag open, so it can stand
 * anywhere among the others and the caller still closes the tag.
 */
const aria = ([key, english]: Text) => `data-i18n-aria="${key}" aria-label="${english}"`;

/**
 * The keys must match those of PICKER_IDS, because one kind indexes both tables. The accept lists
 * only steer the browser's file chooser; they do not check a file that arrives by another way,
 * such as a drop.
 */
const PICKERS = {
  background: {
    className: '',
    label: ['createWorld.bg', 'Background'],
    help: ['createWorld.bgAiHelpAria', 'Help for creating the background with AI'],
    hover: ['createWorld.hoverBg', 'Click or drag to change background'],
    placeholder: ['createWorld.bgPh', 'Click or drag your background here'],
    remove: ['createWorld.removeBg', '✕ Remove background'],
    accept: '.svg,.jpg,.jpeg,.png,image/svg+xml,image/jpeg,image/png',
  },
  map: {
    className: 'create-world-map-preview',
    label: ['createWorld.map', 'Map'],
    help: ['createWorld.mapAiHelpAria', 'Help for creating the map with AI'],
    hover: ['createWorld.hoverMap', 'Click or drag to change map'],
    placeholder: ['createWorld.mapPh', 'Transparent PNG 600x600'],
    remove: ['createWorld.removeMap', '✕ Remove map'],
    accept: '.png,image/png',
  },
} as const;

/**
 * The preview is a div that acts as a button, hence its role and tabindex, while the real file
 * input stays hidden. The remove button lies inside the preview, so a click on it also bubbles to
 * the preview unless a handler stops it. The kind is written to data-cw-help, which tells the two
 * help buttons apart.
 */
function picker(kind: keyof typeof PICKERS): string {
  const { className, label, help, hover, placeholder, remove, accept } = PICKERS[kind];
  const ids = PICKER_IDS[kind];
  return `
    <div class="create-world-field">
      <div class="create-world-label-row">
        <span class="ed-label" ${text(label)}</span>
        <button type="button" class="cw-asset-help-btn" data-cw-help="${kind}" ${aria(help)}>i</button>
      </div>
      <div id="${ids.preview}" class="create-world-bg-preview ${className}" role="button" tabindex="0" ${aria(hover)}>
        <div id="${ids.content}" class="cw-preview-content"></div>
        <div class="cw-asset-hover" data-drop-label="Drop to change" ${text(hover)}</div>
        <div id="${ids.placeholder}" class="cw-preview-placeholder" ${text(placeholder)}</div>
        <button type="button" id="${ids.remove}" class="ed-btn small cw-remove-image" ${text(remove)}</button>
      </div>
      <input type="file" id="${ids.input}" accept="${accept}" hidden>
    </div>`;
}

/**
 * Both sides use the same back icon, so only the side class and the label distinguish them. The id
 * cw-music with side left gives cw-music-left, a form that the read-only selector in the mode view
 * relies on.
 */
const arrow = (id: string, side: 'left' | 'right', label: Text) =>
  `<button type="button" id="${id}-${side}" class="cw-strip-arrow ${side}" ${aria(label)}>${editorIcon('back')}</button>`;

/**
 * The strip is ready-made HTML and must bring its own id; the id given here is only the stem for
 * the two arrows.
 */
const carousel = (id: string, strip: string) => `
  <div class="cw-carousel">
    ${arrow(id, 'left', ['nav.previous', 'Previous'])}${strip}${arrow(id, 'right', ['nav.next', 'Next'])}
  </div>`;

/**
 * The name delete gives the id btn-cw-delete. A button not marked as shown starts with an inline
 * display of none, which the mode view later clears or sets again through the same style property,
 * so hiding it by a class instead would break that switch.
 */
const action = (name: string, look: string, label: Text, shown = false) =>
  `<button type="button" id="btn-cw-${name}" class="ed-btn ${look}" ${shown ? '' : 'style="display: none"'} ${text(label)}</button>`;

/**
 * Shared by the visible heading and the listbox's aria-label, so that both carry the same key and
 * text.
 */
const MUSIC: Text = ['createWorld.music', 'Music theme'];
/**
 * Used as a pair for the popover's label and piece by piece for the swatch, whose title needs a
 * different data attribute.
 */
const COLOR: Text = ['createWorld.colorTitle', 'Choose color'];

/**
 * The description limit appears both as maxlength and in the counter, so the two cannot drift
 * apart. Footer buttons that depend on the mode start hidden; Cancel and Create start visible,
 * which fits a new world before any mode is set.
 */
export const WORLD_MODAL_MARKUP = `
<div id="${WORLD_MODAL_ID}" role="dialog" aria-modal="true" ${aria(['createWorld.title', 'New world'])}>
  <div class="ed-dialog create-world-box">
    <button type="button" id="btn-cw-close" class="ed-dialog-close" ${aria(['createWorld.cancel', 'Cancel'])}>×</button>
    <h2 class="ed-dialog-title create-world-title" ${text(['createWorld.title', 'New world'])}</h2>
    <div class="create-world-fields">
      <div class="create-world-field">
        <label class="ed-label" for="cw-name" ${text(['createWorld.name', 'Name'])}</label>
        <input type="text" id="cw-name" class="ed-input" maxlength="${WORLD_NAME_MAX_LENGTH}" autocomplete="off"
          data-i18n-ph="createWorld.namePh" placeholder="World name">
      </div>
      <div class="create-world-field">
        <span class="ed-label" ${text(['createWorld.color', 'Color'])}</span>
        <div class="create-world-color-row">
          <button type="button" id="cw-color-swatch" class="create-world-color-swatch" data-i18n-title="${COLOR[0]}"
            title="${COLOR[1]}" aria-haspopup="dialog" aria-expanded="false" aria-controls="cw-color-popover"></button>
          <input type="hidden" id="cw-accent" value="${DEFAULT_WORLD_ACCENT}">
          <div id="cw-color-popover" role="dialog" ${aria(COLOR)}><div id="cw-color-grid"></div></div>
        </div>
      </div>
      <div class="create-world-field">
        <label class="ed-label" for="cw-description" ${text(['createWorld.description', 'Description'])}</label>
        <textarea id="cw-description" class="ed-input" maxlength="${WORLD_DESCRIPTION_MAX_LENGTH}"
          data-i18n-ph="createWorld.descriptionPh" placeholder="World description"></textarea>
        <span class="cw-counter"><span id="cw-description-count">0</span>/${WORLD_DESCRIPTION_MAX_LENGTH}</span>
      </div>
    </div>
    <div id="cw-asset-pack-field" class="create-world-field">
      <span id="cw-asset-pack-label" class="ed-label" ${text(['createWorld.assets', 'World assets'])}</span>
      ${carousel('cw-assets', '<div id="cw-asset-packs" role="group" aria-labelledby="cw-asset-pack-label"></div>')}
    </div>
    <div class="create-world-pictures">${picker('background')}${picker('map')}</div>
    <div class="create-world-field">
      <span class="ed-label" ${text(MUSIC)}</span>
      ${carousel('cw-music', `<div id="cw-music-grid" role="listbox" ${aria(MUSIC)}></div>`)}
    </div>
    <label id="cw-campaign-row" class="ed-label">
      <input type="checkbox" id="cw-is-campaign">
      <span ${text(['createWorld.isCampaign', 'Campaign world (visible in game)'])}</span>
    </label>
    <div class="ed-dialog-actions create-world-actions">
      ${action('delete', 'danger', ['editor.deleteWorldConfirm', 'Delete'])}
      ${action('cancel', '', ['createWorld.cancel', 'Cancel'], true)}
      ${action('publish', '', ['worlds.publish', 'Publish'])}
      ${action('reject', '', ['worlds.reject', 'Reject'])}
      ${action('approve', 'primary', ['worlds.approve', 'Approve'])}
      ${action('create', 'primary', ['createWorld.create', 'Create world'], true)}
    </div>
  </div>
  <div id="cw-ai-help-tooltip" role="tooltip" aria-hidden="true" hidden>
    <div id="cw-ai-help-tag"></div>
    <div id="cw-ai-help-title"></div>
    <p id="cw-ai-help-desc"></p>
    <div id="cw-ai-help-format-label"></div>
    <p id="cw-ai-help-format-text"></p>
    <div id="cw-ai-help-prompt-label"></div>
    <p id="cw-ai-help-prompt-text"></p>
  </div>
</div>`;
