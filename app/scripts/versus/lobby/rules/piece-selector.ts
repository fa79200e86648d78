/** A player's chess piece in a row, and for its owner the arrows that change it. */
import '../../../../styles/versus/piece-selector.css';
import {
  normalizePlayerPiece,
  type PlayerRoster,
  playerPieceAsset,
} from '../../../rules/versus/player-pieces';
import { node } from '../../../runtime/node';
import { lineIcon } from '../../challenges/challenge-icons';
import { textLanguage } from '../../challenges/challenge-text';

const TEXTS = {
  en: {
    pawn: 'Pawn',
    knight: 'Knight',
    bishop: 'Bishop',
    rook: 'Rook',
    queen: 'Queen',
    king: 'King',
    previous: 'Previous piece',
    next: 'Next piece',
  },
  es: {
    pawn: 'Peón',
    knight: 'Caballo',
    bishop: 'Alfil',
    rook: 'Torre',
    queen: 'Reina',
    king: 'Rey',
    previous: 'Pieza anterior',
    next: 'Pieza siguiente',
  },
  zh: {
    pawn: '兵',
    knight: '马',
    bishop: '象',
    rook: '车',
    queen: '后',
    king: '王',
    previous: '上一个棋子',
    next: '下一个棋子',
  },
} as const;

/**
 * The keys also complete the action names piece-previous and piece-next and pick the label from
 * TEXTS, so renaming one means changing all three places.
 */
const CHEVRONS = { previous: 'm15 5-7 7 7 7', next: 'm9 5 7 7-7 7' } as const;
const SELECTOR_CLASS = 'vs-piece-selector';
const ZOOM_MS = 150;

export interface PieceSelectorOptions {
  challenge: PlayerRoster | null | undefined;
  playerId: string;
  piece?: unknown;
  language?: string;
  editable?: boolean;
  disabled?: boolean;
}

/**
 * Builds a detached selector for one player. Arrows exist only when it is editable; disabled keeps
 * them visible but out of use. The piece may be any value, since it is normalized before it picks
 * a text and an image.
 */
export function createPlayerPieceSelector(
  document: Document,
  { challenge, playerId, piece, language = 'en', editable = false, disabled = false }: PieceSelectorOptions,
): HTMLElement {
  const texts = TEXTS[textLanguage(language)];
  const shown = normalizePlayerPiece(piece);

  function arrow(side: keyof typeof CHEVRONS): HTMLButtonElement {
    const button = node(document, 'button', 'vs-piece-arrow');
    button.type = 'button';
    button.dataset.action = `piece-${side}`;
    button.dataset.uid = playerId;
    button.disabled = disabled;
    button.setAttribute('aria-label', `${texts[side]}: ${texts[shown]}`);
    button.append(lineIcon(document, CHEVRONS[side]));
    return button;
  }

  const image = node(document, 'img');
  image.src = playerPieceAsset(challenge, playerId, shown);
  image.alt = texts[shown];
  image.draggable = false;
  const selector = node(document, 'span', SELECTOR_CLASS);
  // The key by which a redraw finds this player's earlier image.
  selector.dataset.piecePlayer = playerId;
  selector.append(...(editable ? [arrow('previous'), image, arrow('next')] : [image]));
  return selector;
}

interface Transition {
  /** What the image shows, or is on its way to. */
  address: string;
  alt: string;
  /**
   * Goes up with each new address, so that the end of an older change can tell it has been
   * overtaken.
   */
  generation: number;
  animation?: Animation;
}

/**
 * Kept per image element, which outlives the selectors around it. The weak keys let the state go
 * together with a discarded image.
 */
const transitions = new WeakMap<HTMLImageElement, Transition>();

/**
 * Reads the attribute as written; the src property would give the resolved address instead.
 */
const addressOf = (image: HTMLImageElement) => image.getAttribute('src') ?? '';

function transitionOf(image: HTMLImageElement): Transition {
  const transition = transitions.get(image) ?? { address: addressOf(image), alt: image.alt, generation: 0 };
  transitions.set(image, transition);
  return transition;
}

/**
 * Runs one animation per image, replacing the one under way. Cancelling rejects the old finished
 * promise, hence the empty handler, and the identity check keeps a replaced animation from running
 * its follow-up.
 */
function play(
  image: HTMLImageElement,
  transforms: [string, string],
  options: KeyframeAnimationOptions,
  then: () => void,
): void {
  const transition = transitionOf(image);
  transition.animation?.cancel();
  const animation = image.animate({ transform: transforms }, { duration: ZOOM_MS, ...options });
  transition.animation = animation;
  animation.finished.then(
    () => transition.animation === animation && then(),
    () => {},
  );
}

const canAnimate = (image: HTMLImageElement) => typeof image.animate === 'function';

/**
 * Grows the image from nothing. At the end the animation is cancelled and forgotten, which hands
 * the size back to the stylesheet.
 */
function zoomIn(image: HTMLImageElement): void {
  if (!canAnimate(image)) return;
  play(image, ['scale(0)', 'scale(1)'], { easing: 'ease-out' }, () => {
    const transition = transitionOf(image);
    transition.animation?.cancel();
    transition.animation = undefined;
  });
}

/**
 * Shrinks the image, swaps source and text at zero size, then grows it again. Without animation
 * support the swap happens at once.
 */
function turnInto(image: HTMLImageElement, wanted: HTMLImageElement): void {
  const transition = transitionOf(image);
  transition.alt = wanted.alt;
  // Same picture as shown or already on its way: only the text can differ, for instance after a
  // change of language, and a running animation goes on undisturbed.
  if (transition.address === addressOf(wanted)) {
    image.alt = wanted.alt;
    return;
  }
  transition.address = addressOf(wanted);
  const generation = ++transition.generation;
  const show = () => Object.assign(image, { src: transition.address, alt: transition.alt });
  if (!canAnimate(image)) {
    show();
    return;
  }
  // Read before play cancels the running animation, so that an image caught at half size shrinks
  // from there instead of jumping to full size first.
  const current = image.ownerDocument.defaultView?.getComputedStyle(image).transform;
  const from = current && current !== 'none' ? current : 'scale(1)';
  // The forwards fill holds the image at zero until zoomIn takes over; otherwise the old piece
  // would flash back at full size.
  play(image, [from, 'scale(0)'], { easing: 'ease-in', fill: 'forwards' }, () => {
    if (transition.generation === generation && image.isConnected) zoomIn(show());
  });
}

/**
 * Looks at the root itself as well as below it, because a redraw may pass the selector directly as
 * one of its new nodes.
 */
function* piecesIn(root: Element): Generator<[string | undefined, HTMLImageElement]> {
  const selectors = root.matches(`.${SELECTOR_CLASS}`) ? [root] : root.querySelectorAll(`.${SELECTOR_CLASS}`);
  for (const selector of selectors) {
    const image = selector.querySelector('img');
    if (image) yield [selector.getAttribute('data-piece-player') ?? undefined, image];
  }
}

/** Call before a redraw: the images on screen move into the new nodes, so they neither reload nor start over. */
export function reconcilePlayerPieceSelectors(previousRoot: Element, nextNodes: Iterable<Element>): void {
  // Collected in full before any image moves. If a player appears twice, the later image is the
  // one kept.
  const shown = new Map(piecesIn(previousRoot));
  for (const root of nextNodes) {
    for (const [playerId, image] of piecesIn(root)) {
      const kept = shown.get(playerId);
      // An element can stand in only one place, so each old image is handed out once; a second
      // selector for the same player zooms in as new.
      shown.delete(playerId);
      if (!kept) zoomIn(image);
      else if (kept !== image) {
        // While it is still in the page, where its present size can be read.
        turnInto(kept, image);
        image.replaceWith(kept);
      }
    }
  }
}
