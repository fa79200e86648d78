/**
 * Builds the HTML of the rival's view as strings, once, when the module loads. Small builders and
 * tables make the repeated parts, which OPPONENT_MARKUP joins into one section; the player's glow
 * is a string of its own because it goes to another place in the stage. The English words are
 * starting texts, and the data-i18n attributes carry the keys for translating them. Other code
 * finds the parts by id, class and data attribute, so renaming one here breaks its lookup.
 */
const SEATS = ['center', 'left', 'right'] as const;
type Seat = (typeof SEATS)[number];

/**
 * Only the centre seat starts visible and pressed; the side seats stay hidden until something
 * shows them.
 */
const portrait = (seat: Seat): string =>
  `<button type="button" class="versus-opponent-stats-avatar is-${seat}"
    ${seat === 'center' ? 'aria-pressed="true"' : 'aria-pressed="false" hidden'}></button>`;

/**
 * Unlike the portraits, the badges start hidden for all seats, the centre too.
 */
const badge = (seat: Seat): string =>
  `<span class="versus-opponent-placement-badge is-${seat}" hidden></span>`;

/**
 * `direction` ends up in data-direction as −1 or 1, the step to the previous or next rival. Both
 * the key and the gamepad hint are always in the markup.
 */
const SWITCHES = [
  { side: 'prev', direction: -1, label: 'Previous opponent', text: 'previousOpponent', key: 'Q', pad: 'L2' },
  { side: 'next', direction: 1, label: 'Next opponent', text: 'nextOpponent', key: 'E', pad: 'R2' },
].map(
  ({ side, direction, label, text, key, pad }) =>
    `<button type="button" class="versus-opponent-switch is-${side}" data-direction="${direction}"
      aria-label="${label}" data-i18n-aria="versus.${text}" hidden>
      <span class="keyboard-hint">${key}</span><span class="gamepad-hint">${pad}</span>
    </button>`,
);

/**
 * Kept apart from the rows below: it has a place for the location, starts at 0 instead of a dash,
 * and its bar has no progressbar role.
 */
const SCORE_ROW = `
  <div class="versus-opponent-stat is-score" data-stat="score">
    <span class="versus-opponent-stat-label" data-i18n="stats.points">POINTS</span>
    <span class="versus-opponent-stat-value">0</span>
    <span class="versus-opponent-stats-location" hidden></span>
    <div class="versus-opponent-stat-bar"><div class="versus-opponent-stat-fill"></div></div>
  </div>`;

/** The rows with a text key belong to some kinds of match only, and start hidden. */
const PROGRESS_ROWS = [
  { stat: 'xp', label: 'XP' },
  { stat: 'points-progress', label: 'POINTS', text: 'stats.points' },
  { stat: 'combo-progress', label: 'COMBO', text: 'stats.combo' },
  { stat: 'missions', label: 'MISSIONS', text: 'stats.missions' },
  { stat: 'health', label: 'LIFE', text: 'deathmatch.life', fill: ' versus-opponent-health-fill' },
  { stat: 'time', label: 'TIME', text: 'stats.time' },
].map(
  ({ stat, label, text, fill = '' }) => `
  <div class="versus-opponent-stat" data-stat="${stat}" ${text ? 'hidden' : ''}>
    <span class="versus-opponent-stat-label" ${text ? `data-i18n="${text}"` : ''}>${label}</span>
    <span class="versus-opponent-stat-value">—</span>
    <div class="versus-opponent-stat-bar" role="progressbar" aria-valuemin="0" aria-valuemax="100"
      aria-valuenow="0" aria-label="${label}" ${text ? `data-i18n-aria="${text}"` : ''}>
      <div class="versus-opponent-stat-fill${fill}"></div>
    </div>
  </div>`,
);

const FRAME_PIECES = ['left', 'center-top', 'center-bottom', 'right'].map(
  (piece) => `<div class="game-frame-piece game-frame-${piece}"></div>`,
);

/**
 * Mounting takes only the first element of a string, so this one and OPPONENT_MARKUP each need a
 * single root element.
 */
export const PLAYER_GLOW_MARKUP =
  '<div id="versus-invasion-player-glow" class="versus-invasion-glow-layer" aria-hidden="true"></div>';

/**
 * The canvas lookup takes the first canvas in the section, so another one placed before it would
 * be drawn on instead.
 */
export const OPPONENT_MARKUP = `
<section id="versus-opponent" aria-label="Rival board preview" data-i18n-aria="versus.board">
  <div class="versus-opponent-above">
    <div class="versus-opponent-stats" aria-live="polite" hidden>
      ${SEATS.map(portrait).join('')}
      ${SEATS.map(badge).join('')}
      <img class="versus-opponent-stats-img" src="assets/levels/campaign/forest/stats.png" alt="" draggable="false">
      <div class="versus-opponent-switches">${SWITCHES.join('')}</div>
      <div class="versus-opponent-stats-identity"><span class="versus-opponent-stats-name"></span></div>
      <div class="versus-opponent-stats-list">${SCORE_ROW}${PROGRESS_ROWS.join('')}</div>
    </div>
  </div>
  <div class="versus-invasion-opponent-glow versus-invasion-glow-layer" aria-hidden="true"></div>
  <canvas class="versus-opponent-grid" aria-hidden="true"></canvas>
  <div class="versus-opponent-frame">
    ${FRAME_PIECES.join('')}
    <div id="versus-opponent-active-effects" hidden></div>
  </div>
</section>`;
