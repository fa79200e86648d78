/*
 * Fills a list element with rows for the symbols, special pieces and hazards that are in play in a
 * survival run. The factory returns the drawing function, which asks for the state anew on each
 * call and turns every entry into a picture address and a title. A shared helper builds the HTML
 * of a row from these, and the finished rows replace what the list held before.
 */
import type { BlockDef } from '../../rules/block-table';
import type { CardDefinition } from '../cards/types';
import type { UnlockedSurvivalHazard } from './survival-hazard-session';

export interface SurvivalStatsViewDeps {
  getState(): {
    /** The symbols in play, in their order of appearance. */
    standardDefs: readonly BlockDef[];
    specialIds: readonly string[];
    hazards: readonly Pick<UnlockedSurvivalHazard, 'cardId' | 'chancePercent'>[];
  };
  getBlockDef(id: string): BlockDef | undefined;
  getCardDef(id: string): CardDefinition | undefined;
  /** Both empty without a picture. */
  getBlockPreviewUrl(def: BlockDef): string;
  /**
   * Asked only when the preview address is empty.
   */
  getBlockAssetUrl(def: BlockDef): string;
  getSpriteUrl(id: string): string;
  translateLabel(def: Pick<BlockDef, 'id' | 'label'> | CardDefinition): string;
  translate(key: string): string;
  escapeAttr(text: unknown): string;
  localeForLang(): string;
}

interface Chip {
  /**
   * Without an address the entry gets no icon, but it still counts in the number of its row.
   */
  src: string | undefined;
  title: string;
}

/** Shows what the present survival level puts into play, in place of the missions. */
export function createSurvivalStatsView(deps: SurvivalStatsViewDeps): (list: HTMLElement) => void {
  const { escapeAttr, translate } = deps;

  /** Obstacles have a name, but no place in the table of blocks. */
  const specialLabel = (id: string): string =>
    deps.translateLabel(deps.getBlockDef(id) ?? { id, label: id.replaceAll('_', ' ') });

  // The count comes separately from the chips, because chips without a picture are dropped: five
  // entries with four pictures show four icons and the number 5.
  function row(kind: string, labelKey: string, count: number, chips: readonly Chip[]): string {
    // The result is parsed as HTML, so texts from outside go through escapeAttr before they enter
    // the markup. The kind goes in as it is and must stay a plain word.
    const label = escapeAttr(translate(labelKey));
    const value = escapeAttr(count.toLocaleString(deps.localeForLang()));
    const chipClass = `survival-stat-chip${kind === 'hazard' ? ' is-hazard-card' : ''}`;
    const icons = chips
      .filter(({ src }) => src)
      .map(({ src, title }) => {
        return `<span class="${chipClass}" title="${escapeAttr(title)}"><img src="${escapeAttr(src)}" alt="" draggable="false"></span>`;
      });
    // The icons are hidden from screen readers, which get the label and the number from aria-label
    // instead.
    return `<div class="survival-stat-row is-${kind}" role="group" aria-label="${label}: ${value}">
      <div class="survival-stat-main">
        <span class="survival-stat-label">${label}</span>
        <span class="survival-stat-icons" aria-hidden="true">${icons.join('')}</span>
      </div>
      <span class="survival-stat-value">${value}</span>
    </div>`;
  }

  return (list) => {
    const { standardDefs, specialIds, hazards } = deps.getState();
    // An empty string means no picture, so this needs || where ?? would keep the empty string.
    const standards = standardDefs.map((def) => ({
      src: deps.getBlockPreviewUrl(def) || deps.getBlockAssetUrl(def),
      title: deps.translateLabel(def),
    }));
    // An id without a block definition gets a label made from itself: black_hole is passed on as
    // "black hole".
    const specials = specialIds.map((id) => ({ src: deps.getSpriteUrl(id), title: specialLabel(id) }));
    // A hazard whose card is unknown shows its id as the label and has no icon; a blank
    // translation falls back to the id too.
    const events = hazards.map(({ cardId, chancePercent }) => {
      const card = deps.getCardDef(cardId);
      const label = (card && deps.translateLabel(card)) || cardId;
      return { src: card?.asset, title: `${label} · ${chancePercent}%` };
    });

    const rows = [
      row('standard', 'survival.standardTypes', standardDefs.length, standards),
      row('special', 'survival.specialTypes', specialIds.length, specials),
    ];
    // Without hazards this row is left out, while the other two also appear with a count of 0.
    if (hazards.length > 0) rows.push(row('hazard', 'survival.hazards', hazards.length, events));
    // Replaces all children, so listeners and references to the old rows don't survive a redraw.
    list.innerHTML = rows.join('');
  };
}
