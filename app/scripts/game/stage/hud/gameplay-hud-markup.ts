/** The art that stands in the panels until a world brings its own. */
const FIRST_ART = 'assets/levels/campaign/forest';

/**
 * The file name is given without folder or extension: "score" becomes
 * assets/levels/campaign/forest/score.png. A className passed in replaces the default instead of
 * joining it, so the map thumbnail carries level-map-thumb and not hud-panel-art. The empty alt
 * marks the picture as decoration, which screen readers skip, and draggable="false" keeps the
 * browser from starting an image drag. The id ends up in the page as given, so it has to be unique
 * across both columns.
 */
const art = (id: string, file: string, className = 'hud-panel-art'): string =>
  `<img id="${id}" class="${className}" src="${FIRST_ART}/${file}.png" alt="" draggable="false">`;

/**
 * The text is the English wording that stands in the markup from the start, and the key stays
 * beside it in data-i18n so that the element can be matched to its translation. Change the two
 * together: "hud.score" goes with "Score". As with the art, a className replaces hud-label, which
 * is how the missions and items headings get a class of their own. Both values are inserted
 * unescaped, so they have to be plain text that is valid in HTML.
 */
const label = (key: string, text: string, className = 'hud-label'): string =>
  `<span class="${className}" data-i18n="${key}">${text}</span>`;

/**
 * Unlike the two helpers above, the name is added to the shared hud-panel class: "time-img-panel"
 * gives a section with both. The attributes string is placed directly after the closing quote of
 * the class, so it must bring its own leading space, as ' id="timer-panel"' does, and it may hold
 * several attributes. The content is markup and goes in untouched. These helpers run while the
 * module loads, because the two exported columns are built as constants, so they must stay defined
 * above them.
 */
const panel = (name: string, content: string, attributes = ''): string =>
  `<section class="hud-panel ${name}"${attributes}>${content}</section>`;

/** The sand's full height is what the clock scales: 50 units in either bulb. */
const HOURGLASS = `
<svg class="hourglass" viewBox="0 0 120 170" aria-hidden="true" focusable="false">
  <defs>
    <linearGradient id="hourglass-gold" x1="0" y1="0" x2="0" y2="1">
      <stop offset="0" stop-color="#fff0b0"/><stop offset=".45" stop-color="#e8ac35"/><stop offset="1" stop-color="#8a4d12"/>
    </linearGradient>
    <linearGradient id="hourglass-glass" x1="0" y1="0" x2="1" y2="0">
      <stop offset="0" stop-color="#e9f6ff" stop-opacity=".34"/><stop offset=".4" stop-color="#b9dcf5" stop-opacity=".08"/>
      <stop offset="1" stop-color="#d8eeff" stop-opacity=".24"/>
    </linearGradient>
    <clipPath id="hourglass-upper"><path d="M30 32H90C90 58 66 66 62 82H58C54 66 30 58 30 32Z"/></clipPath>
    <clipPath id="hourglass-lower"><path d="M58 88H62C66 104 90 112 90 138H30C30 112 54 104 58 88Z"/></clipPath>
  </defs>
  <path class="hourglass-cap" d="M24 18H96M24 152H96"/>
  <path class="hourglass-post" d="M22 30V40M98 30V40M22 130V140M98 130V140"/>
  <path class="hourglass-glass" d="M28 30H92C92 62 68 68 64 85C68 102 92 108 92 140H28C28 108 52 102 56 85C52 68 28 62 28 30Z"/>
  <g clip-path="url(#hourglass-upper)"><rect id="top-sand" class="sand" x="30" y="32" width="60" height="50"/></g>
  <g clip-path="url(#hourglass-lower)"><rect id="bottom-sand" class="sand" x="30" y="138" width="60" height="0"/></g>
  <path class="sand-stream" d="M60 83V126"/>
  <circle class="sand-glow" cx="60" cy="86" r="3"/>
  <circle class="grain g1" cx="59" cy="88" r="1.8"/>
  <circle class="grain g2" cx="61" cy="88" r="1.6"/>
  <circle class="grain g3" cx="60" cy="88" r="2"/>
  <circle class="grain g4" cx="61" cy="88" r="1.5"/>
  <path class="hourglass-shine" d="M36 38C37 54 48 62 53 72M36 134C37 120 44 114 50 106"/>
  <rect class="hourglass-plate" x="16" y="8" width="88" height="22" rx="8"/>
  <rect class="hourglass-plate" x="16" y="140" width="88" height="22" rx="8"/>
</svg>`;

/** The column at the left edge: score, level, next pieces, clock, experience. */
export const SIDEBAR_MARKUP = `<div class="hud"><div id="sidebar">${[
  panel(
    'score-img-panel',
    `${art('score-panel-img', 'score')}<div class="hud-panel-text">
      ${label('hud.score', 'Score')}
      <span id="score-display" class="score-img-value">0</span>
      <span id="rank-display" class="rank-display"></span>
    </div>`,
  ),
  panel(
    'level-img-panel',
    `<span id="current-world-icon" aria-hidden="true" hidden></span>
    ${art('level-panel-img', 'level')}<div class="hud-panel-text">
      ${art('level-map-img', 'map', 'level-map-thumb')}
      <div class="level-img-text">
        ${label('hud.level', 'Level')}
        <span id="level-display">1</span>
      </div>
      <span id="world-display">World 1</span>
    </div>`,
  ),
  panel(
    'next-img-panel',
    `${art('next-panel-img', 'next')}<div class="hud-panel-text">
      ${label('hud.next', 'Next')}
      <div id="next-queue"></div>
    </div>`,
  ),
  panel(
    'time-img-panel',
    `${art('time-panel-img', 'time')}<div class="hud-panel-text">
      ${HOURGLASS}
      <div class="time-img-text">
        ${label('hud.time', 'Time')}
        <span id="time-display">03:00</span>
      </div>
    </div>`,
    ' id="timer-panel"',
  ),
  panel(
    'exp-img-panel',
    `${art('exp-panel-img', 'exp')}<div class="hud-panel-text">
      <span id="xp-label" class="xp-label">XP</span>
      <div class="xp-bar-wrap"><div id="xp-fill"></div></div>
      <span id="xp-value">0 / 1500</span>
    </div>`,
    ' id="xp-panel"',
  ),
].join('')}</div></div>`;

/** The column on the other side of the board: missions and items. */
export const MAP_PANEL_MARKUP = `<aside id="world-map" aria-label="World map" data-i18n-aria="map.title">${[
  panel(
    'missions-img-panel',
    `${art('missions-panel-img', 'missions')}
    ${label('missions.title', 'Missions', 'missions-img-label')}
    <div id="mission-list" class="mission-list"></div>`,
    ' aria-label="Missions" data-i18n-aria="missions.title"',
  ),
  panel(
    'inventory-img-panel',
    `${art('inventory-panel-img', 'inventory')}
    ${label('hud.items', 'Items', 'inventory-img-label')}
    <span id="inventory-reveal-hint" aria-hidden="true" hidden
      ><kbd class="keyboard-hint">F</kbd><kbd class="gamepad-hint">L1</kbd></span>
    <span id="items-queue-badge" aria-hidden="true"></span>
    <div id="items-zone-slots"></div>`,
    ' id="items-zone"',
  ),
].join('')}</aside>`;
