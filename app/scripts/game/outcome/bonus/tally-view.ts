/*
 * Writes the progress of the bonus count into the level-complete banner and lays a bar over each
 * counted row. Elements are looked up by id at the moment of use, and a missing one is skipped. A
 * start method reveals its line at 0, the setters then write running totals, and bars come singly
 * or all at once.
 */
import { pagePointsText } from '../../effects/points-text';
import type { RowBarStyle } from './row-bar';
import { type BonusTallyView, POINTS_PER_ROW } from './tally';

export interface BonusTallyViewDeps {
  document: Document;
  /** Null where there is no row to light. */
  rowBarStyle(row: number): RowBarStyle | null;
  /** Shows the experience that the wait for the others has brought so far. */
  renderVersusXP(): void;
}

export function createLevelCompleteBonusView({
  document,
  rowBarStyle,
  renderVersusXP,
}: BonusTallyViewDeps): Readonly<BonusTallyView> {
  const find = (id: string) => document.getElementById(id);

  function setText(id: string, text: string): void {
    const element = find(id);
    if (element) element.textContent = text;
  }

  function reveal(id: string): void {
    const element = find(id);
    if (element) element.hidden = false;
  }

  function appendRowBar(row: number): void {
    const overlay = find('bonus-rows-overlay');
    // Falsy when the overlay is missing as well as when the row has no place, so one check covers
    // both.
    const style = overlay && rowBarStyle(row);
    if (!style) return;
    const bar = document.createElement('div');
    bar.className = 'bonus-row-bar';
    bar.textContent = `+${POINTS_PER_ROW}`;
    Object.assign(bar.style, style);
    overlay.append(bar);
  }

  return Object.freeze<BonusTallyView>({
    appendRowBar,
    drawAllRowBars(rows) {
      // Emptying the text also removes the bars drawn so far, so rows already counted do not get a
      // second one.
      setText('bonus-rows-overlay', '');
      for (const row of rows) appendRowBar(row);
    },
    startRows() {
      reveal('lc-bonus-rows');
      reveal('lc-bonuses-sep');
      setText('lc-bonus-rows-count', '0');
    },
    setRowsCount: (points) => setText('lc-bonus-rows-count', pagePointsText(points, document)),
    setTimeCount: (points) => setText('lc-bonus-time-count', pagePointsText(points, document)),
    startTime(isVersus) {
      reveal('lc-bonus-time');
      setText('lc-bonus-time-count', '0');
      const experience = find('lc-bonus-time-xp');
      if (!experience) return;
      if (isVersus) {
        renderVersusXP();
        return;
      }
      experience.textContent = '';
      experience.hidden = true;
    },
  });
}
