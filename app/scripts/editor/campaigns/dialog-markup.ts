/*
 * Builds the campaign dialog as HTML strings and turns them into one detached element. The three
 * steps are constants, the same for each opening; only the panel around them differs between
 * creating and editing. Texts are not written here but named by data-i18n keys, which are
 * translated once the markup has become elements. Ids, classes and attributes such as data-action,
 * data-step and data-world-source are what the dialog's other modules search for, so renaming one
 * here means changing it there too. Only the info step starts visible, and the view shows the
 * others later.
 */
import { translateMountedDom } from '../../i18n/translate-mounted-dom';
import {
  CAMPAIGN_ENDING_MAX_LENGTH,
  WORLD_DESCRIPTION_MAX_LENGTH,
  WORLD_NAME_MAX_LENGTH,
} from '../../rules/worlds/world-limits';
import { buildElement } from '../build-element';
import { editorIcon } from '../panel/icons';

/**
 * Joining puts a link only between pictures: three maps give two links.
 */
const INFO_ART = ['base', 'painting', 'cinema']
  .map((pack) => `<img src="assets/levels/community/${pack}/map.png" alt="" draggable="false">`)
  .join('<span class="campaign-info-link"></span>');

/**
 * One name yields two keys: 'Worlds' reads campaigns.infoWorldsTitle for the heading and
 * campaigns.infoWorlds for the text. The icon goes in as markup, not as text.
 */
const feature = (name: string, icon: string): string => `
  <li>${icon}<h4 data-i18n="campaigns.info${name}Title"></h4><p data-i18n="campaigns.info${name}"></p></li>`;

const INFO_STEP = `
  <section data-step="info" class="campaign-info">
    <div class="campaign-info-art" aria-hidden="true">${INFO_ART}</div>
    <h3 data-i18n="campaigns.infoTitle"></h3>
    <p data-i18n="campaigns.infoIntro"></p>
    <ul class="campaign-features">
      ${feature('Worlds', editorIcon('globe'))}
      ${feature('Details', editorIcon('pencil'))}
      ${feature('Ready', editorIcon('eye'))}
    </ul>
  </section>`;

/**
 * The source is the value kept on the tab, while the text only names its key: 'own' is labelled by
 * campaigns.myWorlds. The community tab is the one selected at the start, and focusStep relies on
 * a selected tab when the search is hidden.
 */
const sourceTab = (source: string, text: string): string => `
  <button type="button" class="ed-btn" role="tab" data-world-source="${source}"
    aria-selected="${source === 'community'}" data-i18n="campaigns.${text}"></button>`;

/**
 * Both lists start empty and are told apart by data-campaign-list. The count is a polite live
 * region, so a screen reader announces a change without interrupting.
 */
const WORLDS_STEP = `
  <section data-step="worlds" class="campaign-picker" hidden>
    <div class="campaign-column">
      <div class="campaign-sources" role="tablist" data-i18n-aria="campaigns.available">
        ${sourceTab('community', 'community')}${sourceTab('own', 'myWorlds')}
      </div>
      <label class="campaign-search" hidden>
        <input id="campaign-world-search" class="ed-input" type="search" autocomplete="off" form=""
          data-gamepad-keyboard="confirm" data-i18n-aria="campaigns.search" data-i18n-ph="campaigns.search">
      </label>
      <div id="campaign-available-worlds" class="campaign-list ed-scroll" role="group"
        data-campaign-list="available" data-i18n-aria="campaigns.available"></div>
    </div>
    <div class="campaign-column">
      <div class="campaign-column-head">
        <h3 class="ed-heading" data-i18n="campaigns.selected"></h3>
        <span class="campaign-count" data-count="selected" role="status" aria-live="polite"></span>
      </div>
      <div id="campaign-selected-worlds" class="campaign-list ed-scroll" role="group"
        data-campaign-list="selected" data-i18n-aria="campaigns.selected"></div>
    </div>
  </section>`;

/**
 * Returns attributes rather than an element, so that an input and a textarea can share them. The
 * maxlength holds back typing but does not shorten a value set by script, which is how a stored
 * campaign's texts get in.
 */
const field = (id: string, maxLength: number): string =>
  `id="${id}" class="ed-input" maxlength="${maxLength}" autocomplete="off" data-gamepad-keyboard="confirm"`;

/**
 * Name and description are marked as required and the ending text is not, which matches what the
 * dialog checks before it saves. The file input stays hidden because the cover button opens it.
 * Its accept list only guides the file chooser; a dropped file bypasses it, so the cover code
 * tests the type itself.
 */
const DETAILS_STEP = `
  <section data-step="details" class="campaign-details" hidden>
    <div class="campaign-summary"><div class="campaign-route-icons"></div><p data-summary></p></div>
    <div class="campaign-column">
      <label class="ed-label" for="campaign-name" data-i18n="campaigns.name"></label>
      <input ${field('campaign-name', WORLD_NAME_MAX_LENGTH)} aria-required="true">
      <label class="ed-label" for="campaign-description" data-i18n="campaigns.description"></label>
      <textarea ${field('campaign-description', WORLD_DESCRIPTION_MAX_LENGTH)} aria-required="true"></textarea>
      <div class="campaign-ending-head">
        <label class="ed-label" for="campaign-ending-text" data-i18n="campaigns.endingText"></label>
        <button type="button" class="campaign-ending-info" data-i18n-aria="campaigns.endingTextInfo"
          aria-describedby="campaign-ending-tooltip">i</button>
        <span id="campaign-ending-tooltip" class="ed-popup" role="tooltip" data-i18n="campaigns.endingTextTooltip"></span>
      </div>
      <textarea ${field('campaign-ending-text', CAMPAIGN_ENDING_MAX_LENGTH)}></textarea>
    </div>
    <div class="campaign-column">
      <span class="ed-label" data-i18n="campaigns.cover"></span>
      <button type="button" class="campaign-cover">
        <img id="campaign-cover-preview" alt="" draggable="false" hidden>
        <span class="campaign-cover-auto" hidden></span>
        <span class="campaign-cover-placeholder">
          <span aria-hidden="true">✧</span>
          <strong data-i18n="campaigns.chooseCover"></strong><small data-i18n="campaigns.dropCover"></small>
        </span>
      </button>
      <input id="campaign-cover-file" type="file" accept="image/png,image/jpeg" hidden>
    </div>
  </section>`;

/**
 * The type keeps a click from submitting the form; the dialog binds each action through
 * data-action instead. Action and text are separate because they can differ: 'keep' is labelled
 * with campaigns.cancel.
 */
const button = (action: string, text: string, look = ''): string =>
  `<button type="button" class="ed-btn ${look}" data-action="${action}" data-i18n="campaigns.${text}"></button>`;

/**
 * The number is the index plus one, so 'worlds' at index 1 shows 2 and takes its label from
 * campaigns.worldsStep.
 */
const stepMark = (step: string, index: number): string =>
  `<li data-step-mark="${step}"><b>${index + 1}</b><span data-i18n="campaigns.${step}Step"></span></li>`;

/**
 * The delete button exists only while editing, and the dialog's binding skips an action without a
 * button. The step marks must keep the order of CAMPAIGN_STEPS, since the view compares them by
 * position. The question about deleting stands outside the steps and the footer, so it stays
 * usable when those are made inert or hidden.
 */
const panel = (editing: boolean): string => `
  <div class="campaign-panel">
    <h2 id="campaign-dialog-title" class="ed-dialog-title" data-i18n="campaigns.${editing ? 'edit' : 'create'}"></h2>
    <form novalidate>
      ${INFO_STEP}${WORLDS_STEP}${DETAILS_STEP}
      <div class="campaign-confirm" hidden>
        <p data-i18n="campaigns.deleteConfirm"></p>
        ${button('keep', 'cancel')}${button('confirm-delete', 'delete', 'danger')}
      </div>
      <p class="campaign-error" role="alert"></p>
      <footer class="campaign-footer">${editing ? button('delete', 'delete', 'small') : ''}</footer>
    </form>
    <div class="campaign-controls">
      <ol class="campaign-steps" data-i18n-aria="campaigns.steps">${['info', 'worlds', 'details'].map(stepMark).join('')}</ol>
      <div class="campaign-actions">
        <button type="button" id="btn-campaign-cancel" class="ed-btn" data-action="back" data-i18n="campaigns.cancel"></button>
        ${button('next', 'next', 'primary')}${button('save', editing ? 'save' : 'create', 'primary')}
      </div>
    </div>
  </div>`;

/** The dialog's element with its texts, not yet in the page. */
export function mountCampaignDialog(
  document: Document,
  t: (key: string) => string,
  editing: boolean,
): HTMLElement {
  // The key handling passes this same id when it asks whether another overlay is open, so that the
  // dialog does not count as one itself.
  const root = buildElement(document, 'div', {
    id: 'editor-campaign-dialog',
    class: 'campaign-dialog active',
    role: 'dialog',
    'aria-modal': 'true',
    'aria-labelledby': 'campaign-dialog-title',
  });
  // Only constants and the editing flag shape this string. The campaign's own texts are later set
  // as field values and never pass through the markup.
  root.innerHTML = panel(editing);
  translateMountedDom(root, t);
  return root;
}
