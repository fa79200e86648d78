/*
 * Fills the campaign session when the map opens and clears it when the visit ends. Opening turns
 * loosely given options into usable values; for the practice map it also works out which world or
 * level is selected, with the journey lookup telling what is unlocked. Both steps write to the
 * session object they are handed and return nothing.
 */
import type { CampaignProgress } from '../campaign-progress';
import type { CampaignSessionState } from '../campaign-session-state';
import type { CampaignMapOpenOptions, WorldForLevel } from './types';

export interface JourneyLookup {
  getWorlds(): Parameters<CampaignProgress['worldStartGlobalLevel']>[0];
  worldStartLevel: CampaignProgress['worldStartGlobalLevel'];
  worldForGlobalLevel: WorldForLevel;
  maxUnlockedLevel(): number;
}

/**
 * Converts nothing: the string '5' is refused, as are NaN and Infinity.
 */
const finite = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value);

/** The world and the selection with which the practice map opens. */
function selectPractice(
  session: CampaignSessionState,
  options: CampaignMapOpenOptions,
  journey: JourneyLookup,
): void {
  const { selectedGlobalLevel: level, selectionKind } = options;
  // At least 1, so the range used below stays valid when no level is unlocked.
  const highest = Math.max(1, journey.maxUnlockedLevel());
  // Without a usable level or a wish for a world, the highest level wins, and its world replaces
  // the one asked for. A level given without the kind 'level' ends in the world branch, where its
  // number is ignored.
  const opensOnHighest = !finite(level) && selectionKind !== 'world';
  if (opensOnHighest) {
    session.selectedWorldId = journey.worldForGlobalLevel(highest).world?.id ?? session.selectedWorldId;
  }
  if (opensOnHighest || selectionKind === 'level') {
    session.practiceSelectionKind = 'level';
    // With 7 levels unlocked, a request for 12 gives 7 and a request for 0 gives 1.
    session.practiceSelectedGlobalLevel = finite(level) ? Math.min(highest, Math.max(1, level)) : highest;
  } else {
    session.practiceSelectionKind = 'world';
    session.practiceSelectedGlobalLevel = journey.worldStartLevel(
      journey.getWorlds(),
      session.selectedWorldId,
    );
  }
}

/** Sets the session for a visit, by what its opener asks for. */
export function beginMapVisit(
  session: CampaignSessionState,
  options: CampaignMapOpenOptions,
  journey: JourneyLookup,
): void {
  const practice = options.mode === 'practice';
  const advances = !practice && finite(options.transitionToGlobalLevel);
  const onStart = typeof options.onStart === 'function' ? options.onStart : null;
  const worldId = Number(options.selectedWorldId ?? 1);

  session.worldMode = practice ? 'practice' : 'campaign';
  session.selectedWorldId = Number.isFinite(worldId) ? worldId : 1;
  session.selectedGlobalLevel =
    !practice && finite(options.selectedGlobalLevel) ? options.selectedGlobalLevel : null;
  // Has to follow the assignment of the world, which it reads and may replace.
  if (practice) selectPractice(session, options, journey);
  session.practicePopoverActionIdx = session.practiceLastPopoverActionIdx;
  // Stays up until the advance has landed; the transition takes it down.
  session.selecting = advances;
  session.autoContinue = Boolean(options.autoContinue) || (advances && onStart !== null);
  session.startOverride = onStart;
  session.returnAction = typeof options.onBack === 'function' ? options.onBack : null;
  session.communityTitle = typeof options.title === 'string' ? options.title : '';
  if (session.communityTitle) session.unlockAllPreview = false;
  session.allowBack = Boolean(options.allowBackToMain);
}

/** What the next visit finds: the selected world, the preview and the last practice action stay. */
export function endMapVisit(session: CampaignSessionState): void {
  session.selecting = false;
  session.autoContinue = false;
  session.startOverride = null;
  session.returnAction = null;
  session.communityTitle = '';
  session.allowBack = false;
  session.worldMode = 'campaign';
  session.selectedGlobalLevel = null;
  session.practiceSelectedGlobalLevel = 1;
  session.practiceSelectionKind = 'world';
  session.practicePopoverActionIdx = session.practiceLastPopoverActionIdx;
}
