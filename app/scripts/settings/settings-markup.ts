/** A button of a row in which the player picks one of several. */
interface Option {
  /**
   * The click actions are looked up by this id, and for a text that isn't a key its last two
   * characters also give the language.
   */
  id: string;
  /** The key of its text, or the text itself where that is the same in every language. */
  label: string;
  /**
   * A translation key, not a text. The session panel reads it back from `data-i18n-tooltip` to
   * restore the tooltip after sign-in.
   */
  tooltip?: string;
}

/**
 * The prefix alone decides: 'settings.fullscreen' is a key, 'English' is shown as it is. A key
 * from another group would be taken for a text.
 */
const isKey = (label: string): boolean => label.startsWith('settings.');

/**
 * A key leaves the button empty, with `data-i18n` for the translation to fill. A fixed text gets a
 * `lang` instead, cut from the id: 'lang-btn-es' gives 'es'. Chinese is the exception, since its
 * id ends in 'zh' but the language is 'zh-CN'. The values are inserted unescaped, so they must not
 * contain quotes or tags.
 */
const optionMarkup = ({ id, label, tooltip }: Option): string =>
  `<button type="button" class="settings-option" id="${id}"${
    tooltip ? ` data-i18n-tooltip="${tooltip}"` : ''
  }${isKey(label) ? ` data-i18n="${label}">` : ` lang="${id === 'lang-btn-zh' ? 'zh-CN' : id.slice(-2)}">${label}`}</button>`;

/**
 * The navigation finds rows by the class `settings-row`, and the session panel finds the online
 * rows by the class made from `name`. Only the session label gets an id, because its title changes
 * with the sign-in.
 */
const row = (name: string, label: string, controls: string): string => `
<div class="settings-row settings-row-${name}">
  <span class="settings-label"${name === 'session' ? ' id="settings-session-label"' : ''} data-i18n="${label}"></span>
  <div class="settings-controls">${controls}</div>
</div>`;

/**
 * `more` stands outside the group of options but inside the row, so the arrow keys reach it after
 * the last option.
 */
const options = (name: string, label: string, choices: readonly Option[], more = ''): string =>
  row(name, label, `<div class="settings-options">${choices.map(optionMarkup).join('')}</div>${more}`);

/**
 * The class `settings-slider` makes the arrow keys change the value instead of the selected
 * control; with a step of 1, one press takes 25 to 26. Slider and output start from the same
 * `value`, and both volume rows share the class `settings-row-volume`.
 */
const volume = (name: 'music' | 'fx', value: number): string =>
  row(
    'volume',
    `settings.${name}`,
    `<input type="range" class="settings-slider" id="vol-${name}" min="0" max="100" step="1" value="${value}"
      data-i18n-aria="settings.${name}"><output id="vol-${name}-val" for="vol-${name}">${value}</output>`,
  );

/**
 * Hidden from screen readers: the buttons around the icons get their names from an `aria-label` or
 * a translated `data-i18n-aria`.
 */
const icon = (path: string): string =>
  `<svg viewBox="0 0 24 24" aria-hidden="true"><path d="${path}"/></svg>`;

const PENCIL = icon('M4 20l1-5L16.5 3.5a2 2 0 0 1 3 0l1 1a2 2 0 0 1 0 3L9 19l-5 1M14 6l4 4');
const CHECK = icon('M4 13l5 5L20 6');
const CROSS = icon('M5 5l14 14M19 5L5 19');
const RESET = icon('M4 5v5h5M4.6 10a8 8 0 1 1-.6 4');
const POWER = icon('M12 3v9M6.5 6.5a8 8 0 1 0 11 0');

/**
 * Starts as for a player who isn't signed in: only the connect button shows until the panel is
 * first updated. Apart from the avatar and the error text, each id here is one the panel requires;
 * without it the panel isn't drawn. The order of the buttons is also the order in which left and
 * right go through those displayed.
 */
const SESSION = `
<div class="settings-session-panel">
  <div id="settings-session-user" class="settings-session-user">
    <span class="settings-session-portrait">
      <img id="settings-session-avatar" alt="" draggable="false" hidden>
      <span id="settings-session-initials"></span>
    </span>
    <span id="settings-session-name" class="settings-session-name"></span>
    <button type="button" id="settings-public-name-info" class="settings-icon-button" hidden>${PENCIL}</button>
    <span id="settings-public-name-error" class="settings-name-error" role="alert"></span>
  </div>
  <div class="settings-session-actions">
    <button type="button" id="settings-session-btn" class="settings-action" data-i18n="settings.connect"></button>
    <button type="button" id="settings-signout-btn" class="settings-icon-button" hidden>${POWER}</button>
    <button type="button" id="settings-public-name-confirm" class="settings-icon-button is-confirm" hidden>${CHECK}</button>
    <button type="button" id="settings-public-name-cancel" class="settings-icon-button" hidden>${CROSS}</button>
  </div>
</div>`;

/**
 * Not a `settings-option`, so a click on it doesn't play the selection sound that the options
 * share.
 */
const RESET_HINTS = `<button type="button" id="tips-reset-btn" class="settings-icon-button"
  data-i18n-aria="settings.resetHints" data-i18n-tooltip="settings.resetHints">${RESET}</button>`;

/** The inside of the settings screen. The rows are those of the keyboard's way through it, in order. */
export const SETTINGS_MARKUP = `
<div class="settings-panel">
  <h1 class="settings-title" data-i18n="settings.title"></h1>
  <button type="button" id="btn-ajustes-volver" data-i18n="nav.back" hidden></button>
  <div class="settings-rows">
  ${options('language', 'settings.language', [
    { id: 'lang-btn-en', label: 'English' },
    { id: 'lang-btn-es', label: 'Español' },
    { id: 'lang-btn-zh', label: '简体中文' },
  ])}
  ${options('display', 'settings.display', [
    { id: 'display-btn-fullscreen', label: 'settings.fullscreen' },
    { id: 'display-btn-window', label: 'settings.windowMode' },
  ])}
  ${volume('music', 25)}
  ${volume('fx', 50)}
  ${row('session', 'settings.session', SESSION)}
  ${options('visibility', 'settings.onlineVisibility', [
    { id: 'visibility-btn-everyone', label: 'settings.visibilityEveryone' },
    { id: 'visibility-btn-friends', label: 'settings.visibilityFriends' },
    {
      id: 'visibility-btn-invisible',
      label: 'settings.visibilityInvisible',
      tooltip: 'settings.visibilityInvisibleHint',
    },
  ])}
  ${options('invitations', 'settings.invitations', [
    {
      id: 'invitations-btn-always',
      label: 'settings.invitationsAlways',
      tooltip: 'settings.invitationPauseHint',
    },
    {
      id: 'invitations-btn-idle',
      label: 'settings.invitationsIdle',
      tooltip: 'settings.invitationResumeHint',
    },
    {
      id: 'invitations-btn-never',
      label: 'settings.invitationsNever',
      tooltip: 'settings.invitationNeverHint',
    },
  ])}
  ${options(
    'hints',
    'settings.hints',
    [
      { id: 'tips-btn-on', label: 'settings.enable' },
      { id: 'tips-btn-off', label: 'settings.disable', tooltip: 'settings.disableHintsHint' },
    ],
    RESET_HINTS,
  )}
  <div class="settings-row settings-row-footer">
    <button type="button" id="btn-settings-credits" data-i18n-aria="settings.viewCredits" data-i18n-title="settings.viewCredits">
      <img src="assets/mainmenu/credits.png" alt="" draggable="false">
      <span data-i18n="settings.viewCredits"></span>
    </button>
    <span class="settings-version" data-version-label></span>
  </div>
  </div>
</div>
<p class="settings-back-hint" data-i18n-html="nav.esc"></p>`;
