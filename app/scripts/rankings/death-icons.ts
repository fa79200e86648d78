/*
 * Turns the cause of a game's end into a piece of HTML. The helpers are taken once, and the
 * function that comes back picks by cause between an image, an emoji sign and a group of block
 * tiles. Paths and labels pass through escHtml on their way into the markup; class names and the
 * attributes string go in as they are, so they have to stay fixed text of this code.
 */
import type { BlockDef } from '../rules/block-table';

export interface DeathIconDeps {
  translate(key: string): string;
  escHtml(text: string): string;
  configuredStandardTypes(count: number): readonly number[];
  blockDefs: readonly BlockDef[];
  blockAssetUrl(def: BlockDef): string;
  blockBaseAsset: string;
}

const GEM = 'assets/levels/campaign/inferno/demon/gem.png';
const SKULL = 'assets/blocks/special/skull.png';
const OVERFLOW_SYMBOLS = 4;

const sign = (name: string, symbol: string): string =>
  `<span class="ranking-cause is-${name}" aria-hidden="true">${symbol}</span>`;

/** How a game ended, as a picture. */
export function createDeathIcons(
  deps: DeathIconDeps,
): (cause: unknown, completedCampaign: boolean) => string {
  // The attributes replace the default as a whole: the victory picture gets loading="lazy" but no
  // width or height.
  const picture = (name: string, src: string, label = '', attributes = 'width="36" height="36"') =>
    `<img class="ranking-cause is-${name}" src="${deps.escHtml(src)}" alt="${deps.escHtml(label)}" ${attributes} draggable="false">`;

  function overflow(): string {
    const tiles = deps.configuredStandardTypes(OVERFLOW_SYMBOLS).map((type, index) => {
      const src = deps.escHtml(deps.blockAssetUrl(deps.blockDefs[type]!));
      return `<span class="ranking-overflow-tile is-tile-${index + 1}"><img src="${src}" alt="" draggable="false"></span>`;
    });
    // The tiles have an empty alt, so this label on the outer span names the group once.
    const label = deps.escHtml(deps.translate('gameover.reason.overflow'));
    return `<span class="ranking-cause is-overflow" role="img" aria-label="${label}">${tiles.join('')}</span>`;
  }

  return (cause, completedCampaign) => {
    // A cause goes before completedCampaign: 'skull' shows the skull even when the campaign was
    // completed.
    if (!cause && completedCampaign) {
      return picture('victory', GEM, deps.translate('gameover.completeMsg'), 'loading="lazy"');
    }
    if (cause === 'skull') return picture('skull', SKULL);
    if (cause === 'survived' || cause === 'complete') return sign('survived', '🏆');
    if (cause === 'timeout') return sign('timeout', '⏳');
    if (cause === 'overflow') return overflow();
    return picture('other', deps.blockBaseAsset);
  };
}
