// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { createPlayerPieceSelector, reconcilePlayerPieceSelectors } from './piece-selector';

it('keeps one image through redraws, and ends on the later of two quick changes', async () => {
  // Each stubbed animation leaves its resolver here, so the test decides when it ends.
  const finishers: (() => void)[] = [];
  function draw(piece: string) {
    const challenge = { host: { id: 'a:1' } };
    const selector = createPlayerPieceSelector(document, {
      challenge,
      playerId: 'a:1',
      piece,
      editable: true,
    });
    const animate = () => ({ cancel() {}, finished: new Promise<void>((finish) => finishers.push(finish)) });
    Object.assign(selector.querySelector('img')!, { animate });
    // Reconciling has to come before the replacement, while the old image is still in the page.
    reconcilePlayerPieceSelectors(document.body, [selector]);
    document.body.replaceChildren(selector);
    return selector.querySelector('img')!;
  }
  const image = draw('pawn');
  expect(draw('pawn')).toBe(image);
  expect(finishers).toHaveLength(1);
  draw('knight');
  draw('bishop');
  // Both changes have only begun to shrink the pawn, so its source still stands. Once all promises
  // resolve, the knight's callback finds a newer animation and does nothing; the bishop's swaps
  // the image.
  expect(image.getAttribute('src')).toBe('assets/player_pawn_blue.png');
  for (const finish of finishers) finish();
  await Promise.resolve();
  expect([image.getAttribute('src'), image.alt]).toEqual(['assets/player_bishop_blue.png', 'Bishop']);
});
