/** What the ending's panel shares with the classic mode's lore. */
export const ENDING_PANEL_ART = 'assets/levels/campaign/endgame_panel.png';

/** The title, drawn: letters of text can't be filled with this gold everywhere. */
export const GOLD_TITLE_MARKUP = `
<svg class="inferno-endgame-title" viewBox="0 0 836 70" aria-hidden="true">
  <defs><linearGradient id="inferno-endgame-gold" x1="0" y1="0" x2="0" y2="1">
    <stop offset="0%" stop-color="#fff4c2"></stop>
    <stop offset="30%" stop-color="#f3d675"></stop>
    <stop offset="49%" stop-color="#d4a23a"></stop>
    <stop offset="52%" stop-color="#a66c1d"></stop>
    <stop offset="78%" stop-color="#e8bd52"></stop>
    <stop offset="100%" stop-color="#fff0a3"></stop>
  </linearGradient></defs>
  <text x="418" y="55" text-anchor="middle" fill="url(#inferno-endgame-gold)"></text>
</svg>`;
