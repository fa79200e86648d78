/*
 * Runs the walk on a fake document whose state is the head of a list: once something was clicked,
 * each wait drops one state, and the last one stays.
 */
import { expect, test } from 'vitest';
import { walkMenuToCampaign } from './menu-walk';

test.each([
  ['arrives once the map is drawn', ['', 'open', 'open', 'drawn'], true],
  ['ends as soon as somebody leaves the map', ['', 'open', 'open', '', 'open', 'drawn'], false],
])('the walk %s', async (_, course, arrives) => {
  const states = [...course];
  let isClicked = false;
  const entry = {
    click() {
      isClicked = true;
    },
  };
  const menu = { querySelector: () => entry, classList: { contains: () => false } };
  const document = {
    getElementById: () => menu,
    querySelector: (selector: string) =>
      states[0] === 'drawn' || (states[0] === 'open' && !selector.includes('world-card')) ? {} : null,
  };
  const context = {
    isCurrent: () => true,
    timeout: () => 0,
    async wait() {
      // Before the first click the list stands still, so the opening pause costs no state.
      if (isClicked && states.length > 1) states.shift();
    },
  };
  expect(await walkMenuToCampaign(document as unknown as Document, context)).toBe(arrives);
});
