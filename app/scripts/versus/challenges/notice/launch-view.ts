/** The world that is about to be played: while everybody prepares it, and counting down to its start. */
import type { Challenge } from '../../../rules/wire/challenge';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import { contentOfWorld } from '../challenge-rules';
import type { ChallengeContext } from '../challenge-state';
import { textLanguage } from '../challenge-text';
import type { NoticeParts } from './notice-parts';

const VERSUS_ACCENT = '#b86dff';
const COOP_ACCENT = '#54e6c1';
const DEATHMATCH_HERO = { name: 'Death match', image: 'assets/levels/deathmatch/map.png', accent: '#ef405d' };
/**
 * How long a replaced number stays in the row, marked `is-leaving`, before it is taken out.
 */
const NUMBER_LEAVES_MS = 760;

const SPOKEN_COUNTDOWN = {
  en: (seconds: number) => `Game starting in ${seconds} ${seconds === 1 ? 'second' : 'seconds'}`,
  es: (seconds: number) => `La partida empieza en ${seconds} ${seconds === 1 ? 'segundo' : 'segundos'}`,
  zh: (seconds: number) => `游戏将在 ${seconds} 秒后开始`,
};

interface Hero {
  name: string;
  image: string;
  accent?: string;
}

export interface LaunchView {
  preparation(challenge: Challenge): HTMLElement[];
  countdown(challenge: Challenge): HTMLElement[];
  /** Moves the countdown on where it stands; false when it must be built first. */
  updateCountdown(challenge: Challenge): boolean;
  /** The countdown is no longer on screen. */
  clear(): void;
}

/**
 * Another round or another world gives another key, so a countdown built for the former one is
 * never continued. Without a match, id "abc" gives "abc:0:0".
 */
const countdownKey = ({ id, match }: Challenge) =>
  [id, match?.world.round ?? 0, match?.world.id ?? 0].join(':');

export function createLaunchView(
  context: ChallengeContext,
  parts: NoticeParts,
  notice: HTMLElement,
): LaunchView {
  const { bridge, t } = context;
  const { environment } = bridge;
  const { box, text } = parts;
  // The countdown elements built last. `seconds` is the number drawn at present, and null until
  // the first one is drawn.
  let shown: { key: string; clock: HTMLElement; numbers: HTMLElement; seconds: number | null } | null = null;
  let leaveTimer: TimerHandle | null = null;

  // With content, the world being played is looked up among the content's worlds, and the content
  // as a whole stands in when none matches. Without content, the mode is asked before the id. The
  // result is undefined when the bridge knows no world of that id, and `frame` then leaves the
  // picture out.
  function heroOf({ content, gameMode, match }: Challenge): Hero | undefined {
    const world = match?.world;
    if (content) {
      const chosen = content.worlds.find(({ worldId }) => worldId === world?.communityWorldId);
      const played = chosen ? contentOfWorld(chosen) : content;
      const accent = gameMode === 'coop' ? COOP_ACCENT : VERSUS_ACCENT;
      return { name: bridge.contentName(played), image: bridge.contentImage(played), accent };
    }
    if (world?.mode === 'deathmatch' || world?.id === 'deathmatch') return DEATHMATCH_HERO;
    if (world?.mode === 'random')
      return { name: t('randomLevels'), image: 'assets/random_map.png', accent: VERSUS_ACCENT };
    return bridge.worlds().find(({ id }) => id === world?.id);
  }

  function frame(challenge: Challenge, title: string, below: HTMLElement): HTMLElement[] {
    const hero = heroOf(challenge);
    // The accent is set on the notice itself and not on the returned elements, so it stays until
    // the next frame overwrites it or `clear` removes it.
    notice.style.setProperty('--challenge-accent', hero?.accent ?? VERSUS_ACCENT);
    const heading = box(
      'challenge-heading',
      text('challenge-mode', t('mode')),
      text('challenge-title', title),
    );
    if (!hero) return [heading, below];
    return [
      heading,
      box('challenge-hero', parts.picture('', hero.image), text('challenge-hero-name', hero.name)),
      below,
    ];
  }

  /** The world may load for a while, and a 0 would stand still until it has. */
  function showLoading(clock: HTMLElement): void {
    // Role and label belong to a running number. Once they are gone, the status line put in below
    // says what is happening.
    for (const name of ['role', 'aria-label']) clock.removeAttribute(name);
    clock.replaceChildren(box('challenge-spinner'), parts.status(t('preparingWorld')));
  }

  // Works on the elements that `countdown` built, so only a challenge with the same key can be
  // moved on. It may be called as often as needed, since nothing is touched while the whole second
  // stays the same.
  function updateCountdown(challenge: Challenge): boolean {
    if (shown?.key !== countdownKey(challenge)) return false;
    const { clock, numbers } = shown;
    // Rounded up, so 2100 ms left shows 3, 2000 ms shows 2, and 0 comes only when `launchAt` is
    // reached. A start that has already passed is held at 0.
    const seconds = Math.max(0, Math.ceil(((challenge.launchAt ?? 0) - context.serverNow()) / 1000));
    if (seconds === shown.seconds) return true;
    shown.seconds = seconds;
    if (seconds === 0) {
      showLoading(clock);
      return true;
    }
    clock.setAttribute('aria-label', SPOKEN_COUNTDOWN[textLanguage(bridge.language())](seconds));
    // The row holds two numbers at most, the one going and the new one. One still leaving from the
    // step before must go first, or `firstElementChild` would find it again instead of the number
    // that is to leave now.
    numbers.querySelector('.is-leaving')?.remove();
    const leaving = numbers.firstElementChild;
    leaving?.classList.add('is-leaving');
    // One handle is enough because only one number leaves at a time. For the first number nothing
    // leaves, and the handle becomes null.
    environment.cancelTimeout(leaveTimer);
    leaveTimer = leaving && environment.startTimeout(() => leaving.remove(), NUMBER_LEAVES_MS);
    numbers.append(text('challenge-number', String(seconds)));
    return true;
  }

  return {
    updateCountdown,
    preparation(challenge) {
      // Both figures count living players only: with three alive and two of them in `readyIds`,
      // the line ends in 2/3. Without a match it ends in 0/0.
      const alive = challenge.match?.players.filter(({ status }) => status === 'alive') ?? [];
      const ready = alive.filter(({ id }) => challenge.match?.world.readyIds.includes(id));
      const progress = parts.status(`${t('preparingWorld')} ${ready.length}/${alive.length}`);
      return frame(
        challenge,
        t('preparingWorld'),
        box('challenge-clock', box('challenge-spinner'), progress),
      );
    },
    countdown(challenge) {
      const numbers = box('challenge-numbers');
      // The bare digits are kept from screen readers, because the label on the clock carries the
      // whole sentence.
      numbers.setAttribute('aria-hidden', 'true');
      const clock = box('challenge-clock', text('challenge-status', t('beginsIn')), numbers);
      clock.setAttribute('role', 'timer');
      // Must be set before the call below, which refuses any key but this one. The null makes that
      // call draw the first number, or the loading state if the start has already come.
      shown = { key: countdownKey(challenge), clock, numbers, seconds: null };
      updateCountdown(challenge);
      return frame(challenge, t('startingTitle'), clock);
    },
    clear() {
      // From here on `updateCountdown` returns false until `countdown` has built new elements.
      shown = null;
      environment.cancelTimeout(leaveTimer);
      notice.style.removeProperty('--challenge-accent');
    },
  };
}
