/** What the world picker shows and offers for a snapshot. */
import type { Challenge, ChallengeContent, Match } from '../../rules/wire/challenge';
import { contentOfWorld } from '../challenges/challenge-rules';
import type { ChallengeWorld } from '../challenges/challenge-types';
import type { VersusWorldsBridge } from '../challenges/collaborators';
import { pickerTexts } from './picker-texts';

export type PickerMode = 'choose' | 'watch' | 'preparing' | 'countdown';
export type MatchSnapshot = Challenge & { match: Match };
export type WorldOption = ChallengeWorld;
type WorldSources = Pick<VersusWorldsBridge, 'language' | 'worlds' | 'contentName' | 'contentImage'>;

/**
 * Community worlds count from 1, so 0 can't be one of them.
 */
const RANDOM_LEVELS_ID = 0;
export const VERSUS_ACCENT = '#b86dff';

export const hasMatch = (challenge: Challenge): challenge is MatchSnapshot => Boolean(challenge.match?.world);

/**
 * Names one round of one match, such as `abc:2`. The set of launched rounds and the overlay's
 * countdown both go by it.
 */
export const roundKey = ({ id, match }: MatchSnapshot): string => `${id}:${match.world.round}`;

/**
 * Rounds up, so 2100 ms left reads as 3 and 0 appears only once the time has come. A time gone by
 * gives 0 as well.
 */
export const secondsUntil = (time: number, now: number): number =>
  Math.max(0, Math.ceil((time - now) / 1000));

export const isStillPlaying = ({ state, match }: MatchSnapshot, playerId: string | undefined): boolean =>
  state === 'started' && match.players.some(({ id, status }) => id === playerId && status === 'alive');

/** The wait for the opening choice, the first launch and community launches are the challenge notice's. */
export function pickerMode(
  snapshot: MatchSnapshot,
  playerId: string | undefined,
  launched: ReadonlySet<string>,
): PickerMode | null {
  // A player who is out, or a match that isn't running, has no picker in any phase.
  if (!isStillPlaying(snapshot, playerId)) return null;
  const { phase, round, chooserId } = snapshot.match.world;
  if (phase === 'selecting') {
    // Tested before the round, so the chooser gets the picker in the opening round too, when the
    // others see nothing.
    if (chooserId === playerId) return 'choose';
    return round === 0 ? null : 'watch';
  }
  // From round 2 on, a launch shows until its round is in `launched`; after that the picker stays
  // away although the phase is still `playing`.
  if (snapshot.content || round <= 1 || launched.has(roundKey(snapshot))) return null;
  if (phase === 'preparing') return 'preparing';
  return phase === 'playing' ? 'countdown' : null;
}

/**
 * Random levels posing as a world, so that the carousel and the launch view can treat them like
 * the others.
 */
export function randomLevelsOption(snapshot: Challenge, language: string): WorldOption {
  const t = pickerTexts(snapshot, language);
  return {
    id: RANDOM_LEVELS_ID,
    name: t('randomLevels'),
    description: t('randomLevelsHint'),
    image: 'assets/random_map.png',
    levelCount: 1,
    accent: VERSUS_ACCENT,
  };
}

/** Community worlds go by their place in the content, from 1. */
function contentWorlds(content: ChallengeContent, sources: WorldSources): WorldOption[] {
  return content.worlds.map((world, index) => {
    // The lookups for name and image take a content, so each world is wrapped in one of its own.
    const alone = contentOfWorld(world);
    // The new id comes after the spread and so replaces one that the world may carry.
    return { ...world, id: index + 1, name: sources.contentName(alone), image: sources.contentImage(alone) };
  });
}

/**
 * Community content wins over the rules and offers its own worlds alone. A campaign race by world
 * leaves random levels out; otherwise they come last.
 */
export function worldOptions(snapshot: Challenge, sources: WorldSources): readonly WorldOption[] {
  if (snapshot.content) return contentWorlds(snapshot.content, sources);
  if (snapshot.rules?.campaignRaceMode === 'world') return sources.worlds();
  return [...sources.worlds(), randomLevelsOption(snapshot, sources.language())];
}

export function defaultVersusWorldSelection(snapshot: Challenge, options: readonly WorldOption[]): number {
  // True before the first round, and also when there is no match yet. Later rounds start on random
  // levels, even if those aren't among the options.
  const opensCampaign =
    snapshot.gameMode !== 'coop' &&
    snapshot.rules?.missionsMode === 'campaign' &&
    !snapshot.match?.world.round;
  if (!opensCampaign) return RANDOM_LEVELS_ID;
  // Prefers the world with id 1, then the first in the list, and falls back to 0 when the list is
  // empty.
  return (options.find(({ id }) => id === 1) ?? options[0])?.id ?? RANDOM_LEVELS_ID;
}

export function randomWorldId(
  options: readonly WorldOption[],
  completed: readonly number[],
  crypto: Crypto,
): number | undefined {
  const candidates = options.filter(({ id }) => !completed.includes(id));
  // A draw of 7 with three candidates takes index 1, the second. With none left, the remainder by
  // zero is NaN, which finds no entry, and the result is undefined.
  return candidates[crypto.getRandomValues(new Uint32Array(1))[0]! % candidates.length]?.id;
}
