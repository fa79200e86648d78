/** How a player's game can end. The last two are losses of the connection, and reach a player from a partner. */
export type DeathCause = 'overflow' | 'timeout' | 'skull' | 'deathmatch' | 'disconnect' | 'abandon';

/** A match can also end a player's game by points. */
export type EliminationCause = DeathCause | 'score';

/** Causes that are announced over the board before anything follows. */
export type AnnouncedCause = 'overflow' | 'timeout' | 'skull' | 'disconnect' | 'abandon';

const ANNOUNCED: ReadonlySet<string> = new Set<AnnouncedCause>([
  'overflow',
  'timeout',
  'skull',
  'disconnect',
  'abandon',
]);
const FINISHING: ReadonlySet<string> = new Set<DeathCause>(['overflow', 'timeout', 'skull', 'deathmatch']);
const TRANSPORT_LOSSES: ReadonlySet<string> = new Set<DeathCause>(['disconnect', 'abandon']);
const MULTIPLAYER: ReadonlySet<string> = new Set<EliminationCause>([
  'skull',
  'timeout',
  'overflow',
  'deathmatch',
  'score',
  'abandon',
]);

export const isAnnouncedCause = (cause: string): cause is AnnouncedCause => ANNOUNCED.has(cause);

/** Whether a game that ended like this was played to its end. */
export const isFinishingCause = (cause: string): boolean => FINISHING.has(cause);

export const isTransportLoss = (cause: string): boolean => TRANSPORT_LOSSES.has(cause);

/** The cause behind a reason that came over the network: without a known one, the player just went missing. */
export const multiplayerDeathCause = (reason: unknown): EliminationCause =>
  typeof reason === 'string' && MULTIPLAYER.has(reason) ? (reason as EliminationCause) : 'disconnect';
