/** The markup of a world's page. */
import { iconMarkup, levelTotalText, watchAvatar } from '../card-parts';
import type { PublicWorld } from '../catalog-types';
import { detailActionsMarkup } from '../detail-parts';
import { escapeMarkup as esc } from '../social-markup';
import type { LevelStatsById } from '../stats';
import type { CommunityCatalogDeps } from './catalog-ports';
import { getDifficultyRating } from './difficulty';
import { onlineLevelSketchMarkup, type PreviewedLevel } from './level-preview';
import { _accessibleOnlineUiAccent, DEFAULT_ACCENT_RGB } from './readable-accent';
import { worldNameOf } from './world-card';

/** Without anything that could be pressed. */
function copyOf(card: HTMLElement): HTMLElement {
  // Cloning copies markup and inline styles but no listeners, so a click on the copy does nothing,
  // and the edits below leave the card in the grid as it was.
  const copy = card.cloneNode(true) as HTMLElement;
  copy.classList.remove('selected', 'kb-selected');
  for (const attribute of ['data-instance-id', 'tabindex']) copy.removeAttribute(attribute);
  // The query returns a fixed list, so taking buttons out while looping skips none of them.
  for (const button of copy.querySelectorAll('.owc-ranking-chip, .owc-favorite-btn')) button.remove();
  // Nothing that watched the original's avatar came along with the clone, so the copy's has to be
  // watched anew.
  watchAvatar(copy);
  return copy;
}

/** Its list of levels is still empty. */
export function createWorldPage(
  deps: CommunityCatalogDeps,
  world: PublicWorld,
  card: HTMLElement,
): HTMLElement {
  const { translate } = deps;
  const { worldId, levels = [] } = world;
  // Trimmed so that a description of mere spaces becomes an empty string, which leaves the
  // paragraph out of the template below.
  const description = deps.localizedContentText(world.description).trim();
  const actions = detailActionsMarkup({
    translate,
    playLabel: translate('community.play'),
    rateLabel: translate('community.rateWorld'),
    favorite: { worldId },
    isFavorite: deps.favorites.order().includes(worldId),
  });
  const page = Object.assign(deps.document.createElement('section'), { className: 'online-detail' });
  // Reads the card's inline style and not the computed one. A property that was never set gives an
  // empty string, and then the default is taken.
  const accent = card.style.getPropertyValue('--wc').trim() || DEFAULT_ACCENT_RGB;
  page.style.setProperty('--wc', accent);
  page.style.setProperty('--wc-action', _accessibleOnlineUiAccent(accent));
  // Names, texts and labels are escaped here one by one, while the actions go in as finished
  // markup.
  page.innerHTML = `
<div class="online-detail-left"><div class="online-detail-card-slot"></div>${actions}</div>
<div class="online-detail-separator"></div>
<div class="online-detail-right">
  <h2 class="online-detail-world">${esc(worldNameOf(deps, world))}</h2>
  ${description && `<p class="online-detail-desc">${esc(description)}</p>`}
  <div class="online-levels-header">
    <span class="online-levels-title">${esc(levelTotalText(translate, levels.length))}</span>
    <span class="online-levels-difficulty-label">${esc(translate('community.difficultyLabel'))}</span>
  </div>
  <div class="online-level-list"></div>
</div>`;
  // Comes after the markup, because setting innerHTML would throw out a copy appended earlier.
  page.querySelector('.online-detail-card-slot')?.append(copyOf(card));
  return page;
}

/**
 * Builds the rows as one string from the figures and reached levels of this moment. It keeps
 * nothing, so the caller runs it again when either changes.
 */
export function levelRowsMarkup(
  deps: CommunityCatalogDeps,
  world: PublicWorld,
  stats: LevelStatsById,
  reachedIds: ReadonlySet<string>,
): string {
  const practice = esc(deps.translate('campaignWorlds.practice'));
  const locked = esc(deps.translate('community.practiceLocked'));
  const padlock = `<span class="online-level-practice-locked" role="img" title="${locked}" aria-label="${locked}">${iconMarkup('padlock')}</span>`;

  function row(level: PreviewedLevel, index: number): string {
    const number = index + 1;
    const name = esc(deps.levelDisplayName(level, index));
    // Figures are keyed by the id as a string. A level without any is rated as 0 plays and 0
    // completions.
    const figures = stats[`${level.id}`];
    const { id, css } = getDifficultyRating(figures?.timesPlayed || 0, figures?.timesCompleted || 0);
    // The number starts at 1, so index 0 gives "1". The page reads it back from this attribute to
    // find the same button after the rows are rebuilt.
    const button = `<button type="button" class="online-level-practice" data-practice-level="${number}"
  aria-haspopup="dialog" aria-expanded="false" aria-label="${practice} · ${name}"
>${iconMarkup('target')}<span class="gamepad-button online-level-practice-hint" data-gamepad-button="A" aria-hidden="true">A</span><span>${practice}</span></button>`;
    // A level's own flag wins, even when it is false. Without one, the level counts as public
    // unless the world's flag is exactly false, so a world with no flag passes true.
    return `<div class="online-level-row" data-level-number="${number}">
  ${onlineLevelSketchMarkup(deps, world, level, level.isPublic ?? world.isPublic !== false)}
  <span class="online-level-num">${number}</span>
  <span class="online-level-name">${name}</span>
  <span class="online-level-diff ${css}">${esc(deps.translate(`diff.${id}`))}</span>
  ${reachedIds.has(`${level.id}`) ? button : padlock}
</div>`;
  }
  return (world.levels ?? []).map(row).join('');
}
