/*
 * Writes the player's standing into the element with the id rank-display, as a medal where the
 * place has one and as text otherwise. The element is looked up anew on each call, so it may be
 * mounted, replaced or missing between renders. An unavailable rank wins over a versus placement,
 * and that over the ordinary rank.
 */
import { rankMedalForRank } from '../../../rules/rank-medal';

export interface RankHudViewDeps {
  document: Document;
  translate(key: string): string;
  localeForLang(): string;
}

export interface ShownRank {
  /** The game is played for no rank. */
  unavailable: boolean;
  versusMode: boolean;
  /** Absent until all rivals have told where they stand. */
  versusPlacement: { place: number } | null;
  score: number;
  /**
   * In an ordinary game null and 0 both lead to the unranked text, and so does a score of 0
   * whatever the rank.
   */
  rank: number | null;
}

/** The line under the score that tells where it would stand. */
export interface RankHudView {
  exists(): boolean;
  render(shown: ShownRank): void;
}

export function createRankHudView({ document, translate, localeForLang }: RankHudViewDeps): RankHudView {
  const find = () => document.getElementById('rank-display');
  const rankText = (rank: number) => `${translate('hud.rank')} #${rank.toLocaleString(localeForLang())}`;

  function showPlace(element: HTMLElement, place: number): void {
    const medal = rankMedalForRank(place);
    if (!medal) {
      element.textContent = rankText(place);
      return;
    }
    const sign = document.createElement('span');
    sign.className = 'rank-medal';
    sign.dataset.rank = String(place);
    sign.setAttribute('aria-hidden', 'true');
    sign.textContent = medal;
    // Takes the place of earlier text or an earlier medal, so repeated renders don't pile up.
    element.replaceChildren(sign);
  }

  return {
    exists: () => find() !== null,
    render({ unavailable, versusMode, versusPlacement, score, rank }) {
      const element = find();
      if (!element) return;
      // Only the versus branch sets a label, so one from an earlier render must not outlive it.
      element.removeAttribute('aria-label');
      element.hidden = unavailable;
      if (unavailable) element.textContent = '';
      else if (versusMode) {
        // Emptied before the placement is checked, or an old place would stay while the rivals'
        // standings are awaited.
        element.textContent = '';
        if (!versusPlacement) return;
        // The medal is hidden from screen readers, so the label has to carry the place.
        element.setAttribute('aria-label', rankText(versusPlacement.place));
        showPlace(element, versusPlacement.place);
      } else if (score > 0 && rank) showPlace(element, rank);
      else element.textContent = translate('hud.unranked');
    },
  };
}
