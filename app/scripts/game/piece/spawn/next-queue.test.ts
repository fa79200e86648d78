/*
 * Checks the markup of the queue without a browser: the panel is a plain object whose text is read
 * back row by row. With no window there is no animation, so every refresh ends once the text is
 * written.
 */
import { expect, it } from 'vitest';
import { BOMB_TYPE } from '../../../rules/block-table';
import { createNextQueueRuntime } from './next-queue';

/**
 * The modes, the attack and the panel stay changeable after creation, because the runtime reads
 * them anew at each refresh.
 */
function queue() {
  const panel = { innerHTML: '' };
  const page = { panel: panel as typeof panel | null };
  const runMode = { versus: false, survival: false, inferno: false };
  const attackState = { hideNextActive: false };
  const refresh = createNextQueueRuntime({
    document: { getElementById: () => page.panel as HTMLElement | null },
    window: null,
    runMode,
    attackState,
    cardState: {
      centinelCount: 1,
      lookaheadQueue: [BOMB_TYPE, 2],
      lookaheadLuckyQueue: [true, false],
      lookaheadDetailsQueue: [],
    },
    nextChoices: { type: 1, lucky: true, details: {} },
    hiddenAlt: () => 'covered',
    // Prints the options it receives, so that the expected rows show what was passed and not how a
    // block looks.
    blockPreviewMarkupForType: (type, { splitStandard, revealHidden, details }) =>
      `${type} ${splitStandard} ${revealHidden} ${JSON.stringify(details)}`,
  });
  // Cutting at the closing tag leaves an empty last piece, which the filter removes; the rows
  // therefore lack that tag.
  const rows = () => panel.innerHTML.split('</div>').filter(Boolean);
  return { page, runMode, attackState, refresh, rows };
}

it('shows the next piece on the right and the forecast to its left', () => {
  const { refresh, rows } = queue();
  // The lists hold the bomb, then 2, and the next piece is 1, so the row reads 2, bomb, 1. The
  // empty details list must give empty records.
  refresh({ animateAdvance: true });
  expect(rows()).toEqual([
    '<div class="next-piece next-lookahead next-standard">2 false true {}',
    `<div class="next-piece next-lookahead next-flat lucky">${BOMB_TYPE} true true {}`,
    '<div class="next-piece next-immediate next-standard lucky">1 true true {}',
  ]);
});

it('covers every piece while an attack hides them, in the modes that know attacks', () => {
  const { refresh, rows, attackState, runMode } = queue();
  attackState.hideNextActive = true;
  refresh();
  // The attack is on but no mode that knows attacks is, so the pieces stay visible.
  expect(rows()[0]).not.toContain('next-hidden');
  runMode.survival = true;
  refresh();
  expect(rows()).toHaveLength(3);
  for (const row of rows()) expect(row).toMatch(/next-hidden.*block-base-covered\.png" alt="covered"/);
});

it('does nothing without a panel', () => {
  const { page, refresh } = queue();
  page.panel = null;
  expect(refresh).not.toThrow();
});
