/*
 * Fills a frame with one element for each piece: standard symbols, special blocks, then brick,
 * steel and lava. Each piece carries a function that puts its picture into a holder, either as an
 * image element or as ready markup. The place in the list becomes a delay, which spreads the
 * pieces along a loop that the styles animate.
 */
import type { BlockType } from '../../game/board/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import type { BlockDef } from '../../rules/block-table';

export interface CreditsPieceRingDeps
  extends Pick<
    BlockPreviewMarkup,
    'blockAssetUrl' | 'blockPreviewMarkup' | 'brickPreviewMarkup' | 'steelPreviewMarkup' | 'lavaPreviewMarkup'
  > {
  document: Document;
  translate(key: string): string;
  blockDefinitions: readonly BlockDef[];
  normalBlockCount: number;
  /** The standard symbols in the order in which levels bring them in. */
  configuredStandardTypes(count: number): readonly BlockType[];
  blockLabel: BlockPreviewMarkup['tLabel'];
}

const LOOP_SECONDS = 24;
const PIECE_PX = 56;

/** The first symbols, the special blocks among them, the other symbols. */
const SYMBOLS_BEFORE_SPECIALS = 12;
/**
 * The order here is the order on the loop. An id without a definition is left out.
 */
const SPECIAL_IDS = [
  'skull',
  'ice',
  'potion',
  'goldbag',
  'hourglass_bronze',
  'hourglass_silver',
  'hourglass_gold',
  'bomb',
  'portal',
  'hook',
];

interface Piece {
  id: string;
  fill(holder: HTMLElement): void;
}

/** Sends one of each block around, evenly spread along one loop. Replaces what the frame held. */
export function fillCreditsPieceRing(frame: HTMLElement, deps: CreditsPieceRingDeps): void {
  const { document, blockDefinitions, blockLabel, translate } = deps;

  // The preview is built by the caller at once; only its parsing waits until the piece is filled.
  const markup = (id: string, preview: string): Piece => ({
    id,
    fill(holder) {
      holder.innerHTML = preview;
    },
  });

  const symbol = (def: BlockDef): Piece => ({
    id: def.id,
    fill(holder) {
      const image = document.createElement('img');
      image.className = 'block-preview-img credits-gem-only';
      image.src = deps.blockAssetUrl(def);
      image.alt = blockLabel(def);
      image.draggable = false;
      holder.append(image);
    },
  });

  // A type serves as an index into the block definitions, and types without an entry drop out.
  const symbols = deps
    .configuredStandardTypes(deps.normalBlockCount)
    .map((type) => blockDefinitions[type])
    .filter((def) => def !== undefined)
    .map(symbol);
  const specials = SPECIAL_IDS.map((id) => blockDefinitions.find((def) => def.id === id))
    .filter((def) => def !== undefined)
    .map((def) => markup(def.id, deps.blockPreviewMarkup(def, blockLabel(def), { active: true })));
  // With 12 symbols or fewer the second slice is empty, and the specials simply follow the
  // symbols.
  const pieces: readonly Piece[] = [
    ...symbols.slice(0, SYMBOLS_BEFORE_SPECIALS),
    ...specials,
    ...symbols.slice(SYMBOLS_BEFORE_SPECIALS),
    markup('brick', deps.brickPreviewMarkup(translate('block.brick.label'))),
    markup('steel', deps.steelPreviewMarkup(translate('block.steel.label'))),
    markup('lava', deps.lavaPreviewMarkup(translate('block.lava.label'))),
  ];

  const elements = pieces.map(({ id, fill }, index) => {
    const piece = document.createElement('div');
    piece.className = 'credits-orbit-piece';
    piece.dataset.piece = id;
    piece.style.setProperty('--orbit-duration', `${LOOP_SECONDS}s`);
    piece.style.setProperty('--orbit-size', `${PIECE_PX}px`);
    // A negative delay starts an animation partway through. Of 48 pieces, the one at index 12 gets
    // -12 * 24 / 48 = -6 s and so begins a quarter of the loop ahead.
    piece.style.setProperty('--orbit-delay', `${(-index * LOOP_SECONDS) / pieces.length}s`);
    const spin = document.createElement('div');
    spin.className = 'credits-piece-spin';
    fill(spin);
    piece.append(spin);
    return piece;
  });
  // The frame changes only once all elements are built, so an error before this leaves its old
  // content in place.
  frame.replaceChildren(...elements);
}
