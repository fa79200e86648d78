/** The players as chess pieces: one drawing per piece, in nine stones. */
import { PIECE_COLOURS, type PieceColour, type PieceKind, piece } from '../kit/pieces';
import { createSheet } from '../kit/svg';

const PIECES: PieceKind[] = ['pawn', 'knight', 'bishop', 'rook', 'queen', 'king'];

/**
 * Pairs every kind with every colour, and each pair gives one file. Object.keys returns plain
 * strings, hence the cast. A new stone in PIECE_COLOURS gets its pictures without a change here.
 */
export const pictures = Object.fromEntries(
  PIECES.flatMap((kind) =>
    (Object.keys(PIECE_COLOURS) as PieceColour[]).map((colour) => [
      `player_${kind}_${colour}.png`,
      {
        width: 256,
        height: 384,
        svg: () => {
          const sheet = createSheet(256, 384);
          sheet.add(piece(sheet, kind, colour));
          return sheet.toString();
        },
      },
    ]),
  ),
);
