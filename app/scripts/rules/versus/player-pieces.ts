/** How players are drawn: each in a colour of their own, as the chess piece that they chose. */

export const PLAYER_PIECES = ['pawn', 'knight', 'bishop', 'rook', 'queen', 'king'] as const;
export type PlayerPiece = (typeof PLAYER_PIECES)[number];

/** In the order of the roster, before the last six are shuffled. */
export const PLAYER_COLORS = [
  'blue',
  'red',
  'crystal',
  'green',
  'obsidian',
  'orange',
  'pink',
  'yellow',
] as const;
/** Purple is who plays alone. */
export type PlayerColor = (typeof PLAYER_COLORS)[number] | 'purple';

interface RosterPlayer {
  id?: string | number;
  piece?: unknown;
}

export interface PlayerRoster {
  id?: string;
  host?: RosterPlayer | null;
  participants?: readonly (RosterPlayer | null)[];
}

type Roster = PlayerRoster | null | undefined;

const FIXED_PLACES = 2;

const membersOf = (roster: Roster): RosterPlayer[] =>
  [roster?.host, ...(roster?.participants ?? [])].filter((player): player is RosterPlayer =>
    Boolean(player?.id),
  );

const isPlayer = (player: RosterPlayer, playerId: unknown) => String(player.id) === String(playerId);

/** Every client finds the same colours without asking: the challenge's id is the seed. */
function shuffledColors(challengeId: string): PlayerColor[] {
  let seed = 2166136261;
  for (const character of challengeId) seed = Math.imul(seed ^ character.charCodeAt(0), 16777619) >>> 0;
  const colors = PLAYER_COLORS.slice(FIXED_PLACES);
  for (let last = colors.length - 1; last > 0; last--) {
    seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0;
    const other = seed % (last + 1);
    [colors[last], colors[other]] = [colors[other]!, colors[last]!];
  }
  return colors;
}

export function playerColor(roster: Roster, playerId: unknown): PlayerColor {
  const place = membersOf(roster).findIndex((player) => isPlayer(player, playerId));
  if (place < 0) return 'purple';
  if (place < FIXED_PLACES) return PLAYER_COLORS[place]!;
  const colors = shuffledColors(roster?.id ?? '');
  return colors[(place - FIXED_PLACES) % colors.length]!;
}

export const normalizePlayerPiece = (piece: unknown): PlayerPiece =>
  PLAYER_PIECES.find((known) => known === piece) ?? 'pawn';

export const playerPiece = (roster: Roster, playerId: unknown): PlayerPiece =>
  normalizePlayerPiece(membersOf(roster).find((player) => isPlayer(player, playerId))?.piece);

export const playerPieceAsset = (
  roster: Roster,
  playerId: unknown,
  piece: unknown = playerPiece(roster, playerId),
): string => `assets/player_${normalizePlayerPiece(piece)}_${playerColor(roster, playerId)}.png`;
