import { MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../../rules/board-tuning';
import { clamp } from '../../../rules/numbers';
import { OPPONENT_MARKUP, PLAYER_GLOW_MARKUP } from './opponent-markup';

interface MountedView {
  playerGlow: HTMLElement;
  opponent: HTMLElement;
}

/** Every game has a document of its own, a bot's too. */
const views = new WeakMap<Document, MountedView>();

const findOpponent = (document: Document) => document.getElementById('versus-opponent');

/** The miniature's drawing surface, while the view is mounted. */
export const findOpponentCanvas = (document: Document): HTMLCanvasElement | null =>
  findOpponent(document)?.querySelector('canvas') ?? null;

function insertIntoStage(document: Document, markup: string, beforeId: string): HTMLElement {
  const holder = document.createElement('div');
  holder.innerHTML = markup;
  const element = holder.firstElementChild as HTMLElement;
  const stage = document.getElementById('stage');
  const next = document.getElementById(beforeId);
  stage?.insertBefore(element, next?.parentNode === stage ? next : null);
  return element;
}

/** A `fresh` view has still to be translated. */
export function mountVersusOpponentView(document: Document): { opponent: HTMLElement; fresh: boolean } {
  const mounted = views.get(document);
  if (mounted?.opponent.isConnected) return { opponent: mounted.opponent, fresh: false };

  releaseVersusOpponentView(document);
  const playerGlow = insertIntoStage(document, PLAYER_GLOW_MARKUP, 'game-canvas');
  const opponent = insertIntoStage(document, OPPONENT_MARKUP, 'game-frame');
  views.set(document, { playerGlow, opponent });
  return { opponent, fresh: true };
}

export function releaseVersusOpponentView(document: Document): void {
  const view = views.get(document);
  if (!view) return;
  // Gives the pixels back now, whoever still holds the elements.
  const canvas = view.opponent.querySelector('canvas');
  if (canvas) {
    canvas.width = 0;
    canvas.height = 0;
  }
  view.opponent.querySelector('.versus-opponent-stats-img')?.removeAttribute('src');
  view.playerGlow.remove();
  view.opponent.remove();
  views.delete(document);
}

export interface OpponentSlot {
  document: Document;
  levelCols: number | null | undefined;
  fallbackCols: number;
}

/** The columns that the layout keeps for the rival's board. */
export const opponentSlotCols = ({ document, levelCols, fallbackCols }: OpponentSlot): number =>
  clamp(
    Number(findOpponent(document)?.dataset.slotCols) || levelCols || fallbackCols,
    MIN_BOARD_COLS,
    MAX_BOARD_COLS,
  );

export interface OpponentFrameSize extends OpponentSlot {
  /** Fractional while the board narrows. */
  displayedCols: number | null | undefined;
  cameraHeight: number;
}

/** Closes the frame around the columns shown. False while the view is absent or not laid out. */
export function resizeVersusOpponentFrame(size: OpponentFrameSize): boolean {
  const opponent = findOpponent(size.document);
  const canvas = findOpponentCanvas(size.document);
  const frame = opponent?.querySelector<HTMLElement>('.versus-opponent-frame');
  if (!opponent || !canvas || !frame) return false;

  // The lengths that the layout wrote: measuring them would cost a reflow in every frame.
  const cell = Number.parseFloat(canvas.style.height) / size.cameraHeight;
  const slotWidth = Number.parseFloat(opponent.style.width);
  if (!(cell > 0 && slotWidth > 0)) return false;

  const slotCols = opponentSlotCols(size);
  const shownCols = clamp(size.displayedCols || slotCols, MIN_BOARD_COLS, slotCols);
  for (const layer of [frame, opponent.querySelector<HTMLElement>('.versus-invasion-glow-layer')]) {
    layer?.style.setProperty('width', `${slotWidth - (slotCols - shownCols) * cell}px`);
    layer?.style.setProperty('--game-frame-center-w', `${shownCols * cell}px`);
  }
  return true;
}
