/*
 * Takes a won boss fight through reward, gem, score screen and record to the last pages, or back
 * to the map in practice. Each step hands the next one on as a callback and checks active() first,
 * so a reset or a change of mode ends the chain silently. A resumed victory skips the reward and
 * enters at the record, or at the pages if the record is done.
 */
import type { WonCampaign } from '../../game/engine/types';
import { BOSS_GEM_ART } from '../boss-frames';
import { collectEndingData, sampleEndingData } from './ending-data';
import { fetchEndingRanking, NO_RANKING } from './ending-ranking';
import type { EndingRanking } from './ending-types';
import type { InfernoVictoryDeps, InfernoVictoryFlow } from './victory-types';

const REWARD_POINTS = 1_000_000;
/** The same in every language. */
const REWARD_TEXT = '+1.000.000';
const REWARD_NOTICE = { x: 0, y: 4.2, kind: 'item inferno-gem-reward', lifetimeMs: 2200 } as const;

/** Leads from the boss's end over his gem, the score and the record to the last pages. */
export function createInfernoVictoryFlow(deps: InfernoVictoryDeps): InfernoVictoryFlow {
  let started = false;
  let recordStarted = false;
  // Tells the caller that the record is settled, so that a later begin can pass recorded.
  let noteRecorded: (() => void) | undefined;

  const active = (): boolean => started && deps.isInferno();

  async function fetchRanking(): Promise<EndingRanking> {
    if (deps.isPractice() || deps.isAdmin() || !deps.isOnline()) return NO_RANKING;
    // The place is that of the points that were entered.
    return fetchEndingRanking({ ...deps, score: () => bestRecord().score });
  }

  async function showEndgame(): Promise<void> {
    if (!active()) return;
    // Reported before the ranking is awaited, so an interruption during that wait does not bring
    // the record back.
    noteRecorded?.();
    const ranking = await fetchRanking();
    // The player may have left while the ranking was loading.
    if (!active()) return;
    deps.playEndgameMusic();
    deps.view.showEndgame(() => deps.showStartScreen(), collectEndingData(deps, ranking));
  }

  function recordData(): WonCampaign['record'] {
    const { world, level } = deps.activeLevel();
    return {
      world,
      level,
      cause: null,
      causeLabel: null,
      durationSeconds: deps.durationSeconds(),
      worldId: 'campaign',
    };
  }

  /** A campaign is entered once: with its levels' points or with the boss's, whichever are more. */
  function bestRecord(): WonCampaign {
    const won = deps.wonCampaign();
    const score = deps.score();
    // At equal points the boss's score is entered.
    return won && won.score > score ? won : { score, record: recordData() };
  }

  async function register(): Promise<void> {
    if (!active() || recordStarted) return;
    recordStarted = true;
    const goOn = deps.isPractice()
      ? () => deps.returnFromPractice('inferno_completed')
      : () => void showEndgame();
    const { transition } = deps;
    const token = transition.begin();
    // Set before the check, because a prompt continues through this callback when it closes.
    transition.setAfterClose(goOn);

    let promptShown = false;
    try {
      const { score, record } = bestRecord();
      promptShown = await deps.checkHighscore(score, record, {
        signal: transition.signal,
        isCurrent: () => transition.isCurrent(token),
      });
    } catch (error) {
      // A failed check counts as no prompt, so the flow still goes on.
      if (transition.isCurrent(token)) console.warn('Inferno victory record flow failed; continuing', error);
    }
    // An open prompt leads on when it closes.
    if (promptShown || !transition.isCurrent(token)) return;
    // Removed before going on, so that a later close cannot run the same step twice.
    transition.setAfterClose(null);
    goOn();
  }

  function showScore(): void {
    if (!active()) return;
    deps.showGameoverImage(deps.score(), () => {
      deps.hideGameoverImage();
      void register();
    });
  }

  function reward(gemImage: HTMLElement | null | undefined): void {
    deps.awardScore(REWARD_POINTS, { ignoreMultiplier: true });
    // Must come before the new notice, which it would otherwise clear as well.
    deps.clearFloatingTexts();
    const sourceRect = gemImage ? deps.view.captureGem(gemImage) : false;
    const { x, y, kind, lifetimeMs } = REWARD_NOTICE;
    deps.showFloatingText(REWARD_TEXT, x, y, kind, 0, lifetimeMs, {
      pickup: { src: BOSS_GEM_ART, playSound: false, ...(sourceRect && { sourceRect }) },
      onDone({ cancelled }) {
        // A notice that was cleared away does not open the gem.
        if (!cancelled && active()) deps.view.showGem(showScore);
      },
    });
    const icon = deps.rewardIcon();
    if (icon) deps.view.flyGemToReward(icon);
  }

  return {
    begin(gemImage, { resumed = false, recorded = false, onRecorded } = {}) {
      if (started && !resumed) return;
      started = true;
      // With recorded set, a later register() does nothing.
      recordStarted = recorded;
      noteRecorded = onRecorded;
      if (!resumed) {
        deps.recordGameFinished();
        // The card is given once, and neither in practice nor to an admin.
        if (!deps.isPractice() && !deps.isAdmin() && !deps.ownsZirarozCard()) deps.awardZirarozCard();
      }
      deps.stopGameplay();
      deps.playVictoryMusic();
      if (!deps.isPractice() && !resumed) {
        reward(gemImage);
        return;
      }
      deps.clearFloatingTexts();
      deps.view.release();
      void (recorded ? showEndgame() : register());
    },

    reset() {
      started = false;
      recordStarted = false;
    },

    active,
    register,
    showEndgame,
    fetchRanking,
    endgameData: (ranking) => collectEndingData(deps, ranking),

    preview(onClose, { useLiveData = false } = {}) {
      deps.playEndgameMusic();
      const data = collectEndingData(deps, NO_RANKING);
      // Sample figures are made from the collected data unless live ones are asked for.
      deps.view.showEndgame(onClose, useLiveData ? data : sampleEndingData(data));
    },
  };
}
