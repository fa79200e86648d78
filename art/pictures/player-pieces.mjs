/** The players as chess pieces: one drawing per piece, in nine stones. */
import { PIECE_COLOURS, piece } from '../kit/pieces.mjs';
import { createSheet } from '../kit/svg.mjs';

const PIECES = ['pawn', 'knight', 'bishop', 'rook', 'queen', 'king'];

export const pictures = Object.fromEntries(
  PIECES.flatMap((kind) =>
    Object.keys(PIECE_COLOURS).map((colour) => [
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
