/** Asks whether the player liked a world or campaign: when told to, or after a game once they know it well enough. */
import type { OnlineWorldRun } from '../../game/stage/world-run-content';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import { withinTime } from '../../runtime/time-limit';
import type { CommunityDetailState } from '../catalog-types';
import { createRatingClient, isRateable, isVote, type RatingClientDeps } from './rating-client';
import type { CommunityRating, PendingRating, Vote } from './rating-types';
import { fillRatingView, mountRatingView, releaseRatingView } from './rating-view';

const DEFAULT_ACCENT = '#A050FF';
/** A stranger chose the accent: only a colour may reach the style. */
const COLOUR = /^#(?:[\da-f]{3}){1,2}$/i;
/**
 * One limit for both requests of the check: reporting the game and reading the vote.
 */
const CHECK_LIMIT_MS = 3500;
const FADE_MS = 300;
/** Either is enough to have an opinion. */
const ENOUGH_LEVELS = 2;
const ENOUGH_GAMES = 3;

export interface CommunityRatingDeps
  extends RatingClientDeps,
    Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout' | 'requestFrame'> {
  t(key: string): string;
  applyI18n(): void;
  localizedContentText(text: unknown): string;
  attractorStop(): void;
  attractorReset(): void;
  getOnlineWorld(): OnlineWorldRun | null;
  getOnlineDetailState(): CommunityDetailState | null;
  getLevelsCompletedThisRun(): number;
}

/** The editor also plays worlds that the catalogue doesn't hold, and nobody can rate those. */
const isUnlisted = ({ data }: OnlineWorldRun): boolean =>
  data?.worlds.some((world) => world.isPublic === false || world.approved === false) ?? false;

/**
 * A question passes from savePending through open and show to close, which forgets it and runs
 * what was to follow. `pending` is the prompt, `continuation` the step after it, and `modal` the
 * element, which outlives both by the length of the fade.
 */
export function createCommunityRating(deps: CommunityRatingDeps): CommunityRating {
  const { document } = deps;
  const client = createRatingClient(deps);
  /** An automatic one carries the check whether the player is still to be asked. */
  let pending: (PendingRating & { check?: Promise<boolean> }) | null = null;
  let continuation: (() => void) | undefined;
  let modal: HTMLElement | null = null;
  let releaseTimer: TimerHandle | null = null;

  // Null when the page shows another world, so that a late answer refreshes nothing unrelated.
  function openPageOf(worldId: string): CommunityDetailState | null {
    const page = deps.getOnlineDetailState();
    return page?.worldId === worldId ? page : null;
  }

  /** The way out of the game waits for this: without an answer in time, nobody is asked. */
  const hasYetToVote = (worldId: string): Promise<boolean> =>
    withinTime(deps, CHECK_LIMIT_MS, async (signal) => {
      // The game is reported first, so the play count that is read next can include it. A report
      // that was only queued gives false as well, and nobody is asked.
      if (!(await client.markPlayed(worldId))) return false;
      // Without `force` this would return at once, since markPlayed has just set `played`, and the
      // vote would stay unknown.
      await client.fetchEligibility(worldId, { force: true, signal });
      // Only null means that there is no vote. After a failed read it can still be undefined,
      // which must not count as permission to ask.
      return client.standing(worldId).vote === null;
    }).catch(() => false);

  const knowsEnoughOf = (worldId: string): boolean =>
    deps.getLevelsCompletedThisRun() >= ENOUGH_LEVELS || client.standing(worldId).playCount >= ENOUGH_GAMES;

  const savePending: CommunityRating['savePending'] = (
    worldId,
    worldName,
    creatorName = '',
    mapUrl = '',
    colour = '',
    { automatic = false } = {},
  ) => {
    if (!isRateable(worldId)) return;
    // "#abc" and "#A050FF" pass; a name such as "red" or a url() falls back to the default.
    const accent = COLOUR.test(colour) ? colour : DEFAULT_ACCENT;
    pending = { worldId, worldName, creatorName, mapUrl, accent, automatic };
    // The check starts here rather than in open, so the answer may already be there when the game
    // ends.
    if (automatic) pending.check = hasYetToVote(worldId);
    openPageOf(worldId)?.refreshRatingEligibility?.();
  };

  function prepareAutomatic(): boolean {
    const run = deps.getOnlineWorld();
    // Any other run also drops the prompt that an earlier one left behind.
    if (run?.isCommunity !== true || isUnlisted(run)) {
      pending = null;
      return false;
    }
    const name = deps.localizedContentText(run.name);
    savePending(String(run.worldId ?? ''), name, run.creatorName ?? '', run.mapUrl ?? '', run.accent ?? '', {
      automatic: true,
    });
    return true;
  }

  function bindClicks(mounted: HTMLElement): void {
    for (const button of mounted.querySelectorAll<HTMLElement>('.rating-choice')) {
      const { vote } = button.dataset;
      if (isVote(vote)) button.addEventListener('click', () => void submit(vote));
    }
    mounted.querySelector('#btn-rating-skip')?.addEventListener('click', close);
    // A click beside the answers leaves the focus on the marked one: Enter would give the first one instead.
    mounted.addEventListener('mousedown', (event) => {
      if (!(event.target as Element).closest('button')) event.preventDefault();
    });
  }

  function show(prompt: PendingRating, next?: () => void): void {
    continuation = next;
    deps.attractorStop();
    // Reopened during the fade, the modal is still mounted; the old timer would take it away from
    // under the player.
    deps.cancelTimeout(releaseTimer);
    const shown = mountRatingView(document);
    // An element that was kept still has its listeners, so each one is bound once.
    if (shown !== modal) bindClicks(shown);
    modal = shown;
    fillRatingView(shown, prompt, deps.t);
    deps.applyI18n();
    shown.classList.add('active');
    // The question may be closed again before the frame comes, and then the focus must stay where
    // it is.
    deps.requestFrame(() => {
      if (shown.classList.contains('active'))
        document.getElementById('rating-choice-up')?.focus({ preventScroll: true });
    });
  }

  // Without a prompt `next` runs at once. A prompt the player asked for is shown at once, and an
  // automatic one waits for its check, then is shown or dropped in favour of `next`.
  function open(next?: () => void): void {
    const prompt = pending;
    if (!prompt) next?.();
    else if (!prompt.check) show(prompt, next);
    void prompt?.check?.then((mayAsk) => {
      // The prompt was cleared or replaced during the wait, so neither the question nor its `next`
      // belongs to the present run.
      if (pending !== prompt) return;
      if (mayAsk && knowsEnoughOf(prompt.worldId)) return show(prompt, next);
      pending = null;
      next?.();
    });
  }

  function clear(): void {
    pending = null;
    continuation = undefined;
  }

  function close(): void {
    modal?.querySelector<HTMLElement>(':focus')?.blur();
    modal?.classList.remove('active');
    deps.cancelTimeout(releaseTimer);
    // The element stays for the fade; show cancels this timer when the question returns sooner.
    releaseTimer = deps.startTimeout(() => {
      if (modal?.isConnected) releaseRatingView(document);
      modal = null;
    }, FADE_MS);
    deps.attractorReset();
    // Taken out before clear forgets it, and run after clear, so that a new question prepared by
    // `next` isn't wiped.
    const next = continuation;
    clear();
    next?.();
  }

  async function submit(vote: Vote): Promise<void> {
    if (!pending || !isVote(vote)) return;
    // Closing forgets the prompt.
    const { worldId } = pending;
    // Play goes on before the vote is sent, so a slow backend holds nobody up.
    close();
    if (!(await client.sendVote(worldId, vote))) return;
    // Looked up only now, because the player may have opened another page while the vote was on
    // its way.
    const page = openPageOf(worldId);
    try {
      await page?.refreshRatingSummary?.();
      await page?.refreshRatingEligibility?.();
    } catch {
      // The vote counts, whether or not the page shows it.
    }
  }

  return {
    // A getter, so that callers see the present prompt and not the one from creation.
    get pending() {
      return pending;
    },
    clear,
    hasPlayed: (worldId) => client.standing(worldId).played,
    hasRated: (worldId) => isVote(client.standing(worldId).vote),
    isCurrentWorld: () => deps.getOnlineWorld()?.isCommunity === true,
    markPlayed: client.markPlayed,
    fetchEligibility: client.fetchEligibility,
    savePending,
    prepareAutomatic,
    open,
    close,
    reword() {
      // During the fade the modal is still there but the prompt is gone, and nothing is filled in.
      if (modal && pending) fillRatingView(modal, pending, deps.t);
    },
    submit,
  };
}
