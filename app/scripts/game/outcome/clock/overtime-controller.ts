import type { MatchEffectsComposition } from '../../../app/assemblies/board/match-effects-types';
import { isUnlimitedTimeMs } from '../../launch/unlimited-time';
import {
  createLevelOvertimeSession,
  isCampaignOvertimeEligible,
  type LevelOvertimeSession,
  type OvertimeContext,
} from './overtime';

export interface CampaignOvertimeDeps {
  /** The game as it is now. */
  context(): OvertimeContext;
  /** The active level's time; 0 or null without a clock. */
  officialTimeMs(): number | null;
  showNotice: MatchEffectsComposition['showFloatingText'];
  playSound(): unknown;
  /** Fetches the recording, so that it doesn't come late. */
  preloadSound(): unknown;
  setMusicOvertime(active: boolean): void;
}

export interface CampaignOvertimeController extends Omit<LevelOvertimeSession, 'reset'> {
  /** Whether the game under way has overtime at all. */
  eligible(): boolean;
  /** At the start of every level, once its time is set. */
  reset(): void;
}

const NOTICE_TEXT = 'Hurry Up!';
const NOTICE_MS = 2300;
const NOTICE_PICTURE = 'assets/blocks/special/bubble_whale.png';

export function createCampaignOvertimeController(deps: CampaignOvertimeDeps): CampaignOvertimeController {
  const session = createLevelOvertimeSession({
    onStart() {
      deps.showNotice(NOTICE_TEXT, 0, 4.2, 'danger hurry-up', 0, NOTICE_MS, {
        pickup: { src: NOTICE_PICTURE, stationary: true, playSound: false },
      });
      deps.playSound();
      deps.setMusicOvertime(true);
    },
  });
  const eligible = (): boolean => isCampaignOvertimeEligible(deps.context());

  return Object.freeze({
    eligible,
    reset() {
      deps.setMusicOvertime(false);
      const enabled = eligible();
      const timeMs = deps.officialTimeMs();
      session.reset({ timeMs, enabled });
      if (enabled && !isUnlimitedTimeMs(timeMs)) deps.preloadSound();
    },
    tick: session.tick,
    nextTurn: session.nextTurn,
    addExtraTime: session.addExtraTime,
    snapshot: session.snapshot,
    restore(state: unknown) {
      session.restore(state);
      deps.setMusicOvertime(session.overtime);
    },
    get speedFloor() {
      return session.speedFloor;
    },
    get overtime() {
      return session.overtime;
    },
    get timeCardsBlocked() {
      return session.timeCardsBlocked;
    },
  });
}
