const PIECES = 144;
const COLORS = ['#ffd23f', '#ff4f79', '#3ddcff', '#7dff6b', '#b36bff', '#ff8a3d'];

/** At most one per page: a headless game has a page of its own. */
const layers = new WeakMap<Document, HTMLElement>();

function createPiece(document: Document, index: number): HTMLElement {
  const piece = document.createElement('i');
  const speed = 3200 + ((index * 59) % 1600);
  const variables = {
    x: `${(index * 37 + 11) % 100}%`,
    drift: `${((index * 43) % 150) - 75}px`,
    speed: `${speed}ms`,
    // In the past, so that the whole sky is full from the first moment.
    delay: `${-((index * 83) % speed)}ms`,
    color: COLORS[index % COLORS.length]!,
  };
  for (const [name, value] of Object.entries(variables)) piece.style.setProperty(`--confetti-${name}`, value);
  return piece;
}

/** Lets it rain until `stopVictoryConfetti`. A layer that already falls goes on falling. */
export function showVictoryConfetti(document: Document): HTMLElement {
  const present = layers.get(document);
  if (present?.isConnected) return present;
  const layer = document.createElement('div');
  layer.className = 'death-announcement-confetti';
  layer.setAttribute('aria-hidden', 'true');
  layer.append(...Array.from({ length: PIECES }, (_, index) => createPiece(document, index)));
  document.body.append(layer);
  layers.set(document, layer);
  return layer;
}

export function stopVictoryConfetti(document: Document): void {
  layers.get(document)?.remove();
  layers.delete(document);
}
