/**
 * Holds the stage's markup and puts it into the page or takes it out, keeping at most one stage by
 * looking for its id first.
 */
const STAGE_MARKUP = `
<div id="demo-play-prompt" data-i18n="demo.playPrompt">PRESS ANY KEY TO PLAY</div>
<section id="stage" data-phase="1" data-phase-level="1" aria-label="World 1: Enchanted Forest, level 1">
  <img class="game-logo" src="assets/logo.png" alt="Quorravel" draggable="false">
  <div class="biome-bg"></div>
  <canvas id="game-canvas"></canvas>
  <div id="game-frame">
    <div class="game-frame-piece game-frame-left" aria-hidden="true"></div>
    <div class="game-frame-piece game-frame-center-top" aria-hidden="true"></div>
    <div class="game-frame-piece game-frame-center-bottom" aria-hidden="true"></div>
    <div class="game-frame-piece game-frame-right" aria-hidden="true"></div>
    <div id="game-active-effects" hidden></div>
  </div>
</section>`;

/** Puts the stage into the page, in the place that the page keeps for it, and answers it. */
export function mountGameplayView(document: Document): HTMLElement {
  const present = document.getElementById('stage');
  if (present) return present;
  const holder = document.createElement('div');
  holder.innerHTML = STAGE_MARKUP;
  // The element list is live and empties as its members move, so it is copied first. It holds the
  // prompt and the stage, without the whitespace between them.
  const parts = [...holder.children];
  const placeholder = document.getElementById('game-ui-placeholder');
  if (placeholder) placeholder.replaceWith(...parts);
  else document.body.append(...parts);
  return document.getElementById('stage')!;
}

export function releaseGameplayView(document: Document): void {
  // The placeholder used up by the first mount isn't put back, so a later mount appends to the end
  // of the body.
  document.getElementById('stage')?.remove();
  document.getElementById('demo-play-prompt')?.remove();
}
