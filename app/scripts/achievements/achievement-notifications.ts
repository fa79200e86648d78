/*
 * Turns unlocks into notices in the page, one at a time. An unlock enters a queue; a single loop
 * takes from it, drops what isn't for the current player or what Steam shows, looks up the entry
 * and puts up the notice. The loop stops while a notice stands, and its timer, or a change of
 * player, removes it and starts the loop again. For each window one shared instance is kept until
 * it is disposed.
 */
import type { RuntimeEnvironment, RuntimeWindow, TimerHandle } from '../runtime/runtime-environment-types';
import { type AchievementEntry, achievementText, loadAchievementCatalogue } from './achievement-catalogue';
import { showAchievementIcon } from './achievement-icon';
import type { AchievementService, AchievementUnlock } from './achievement-service';
import { findSteamAchievements, isSteamAvailable } from './steam-achievements';

export interface AchievementNotificationTexts {
  /** A function where it may change meanwhile. */
  language?: string | (() => string);
  translate(key: string): string;
}

export interface AchievementNotificationOptions
  extends AchievementNotificationTexts,
    Partial<Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>> {
  document: Document;
  window: RuntimeWindow;
  /**
   * Only these three are needed: scope tells whether an unlock still belongs to whoever plays.
   */
  achievements: Pick<AchievementService, 'onUnlock' | 'subscribe' | 'scope'>;
  loadCatalog?(): Promise<readonly AchievementEntry[]>;
}

/** Tells the player of each new achievement, one after the other. */
export interface AchievementNotifications {
  configure(texts: AchievementNotificationTexts): void;
  dispose(): void;
}

export const ACHIEVEMENT_NOTICE_MS = 5000;

export function createAchievementNotifications(
  options: AchievementNotificationOptions,
): AchievementNotifications {
  const { document, window, achievements } = options;
  const startTimeout = options.startTimeout ?? ((act, delay) => Number(window.setTimeout(act, delay)));
  const cancelTimeout =
    options.cancelTimeout ?? ((timer?: TimerHandle | null) => window.clearTimeout(timer ?? undefined));
  const loadCatalog = options.loadCatalog ?? (() => loadAchievementCatalogue(window));
  let texts: AchievementNotificationTexts = options;
  let queue: AchievementUnlock[] = [];
  // Null while no notice stands; the loop goes on only then.
  let showing: { notice: HTMLElement; owner: string; timer: TimerHandle } | null = null;
  let catalogue: Promise<readonly AchievementEntry[]> | null = null;
  let isRunning = false;
  let isDisposed = false;

  async function getCatalogue(): Promise<readonly AchievementEntry[]> {
    // Keeps the promise, not the result, so callers that come during the load share it.
    catalogue ??= loadCatalog();
    try {
      return await catalogue;
    } catch (error) {
      // A kept rejection would fail every later notice; without it the next call loads afresh.
      catalogue = null;
      throw error;
    }
  }

  function dismiss(): void {
    if (!showing) return;
    cancelTimeout(showing.timer);
    showing.notice.remove();
    showing = null;
  }

  function build(entry: AchievementEntry): HTMLElement {
    const create = (tag: string, text = '', className = '') => {
      const element = document.createElement(tag);
      if (className) element.className = className;
      // Set as text, so markup in a name or a translation is shown and not interpreted.
      element.textContent = text;
      return element;
    };
    // Looked up for each notice, so a change of language shows from the next one on.
    const { language = 'en' } = texts;
    const { name, description } = achievementText(
      entry,
      typeof language === 'string' ? language : language(),
    );
    const notice = create('div', '', 'achievement-notice');
    notice.setAttribute('role', 'status');
    notice.setAttribute('aria-live', 'polite');
    notice.setAttribute('aria-atomic', 'true');
    const icon = document.createElement('img');
    // Empty because the words beside the picture already say what it is.
    icon.alt = '';
    showAchievementIcon(icon, entry, true);
    const words = create('div', '', 'achievement-notice-text');
    words.append(
      create('span', texts.translate('achievements.newUnlock'), 'achievement-notice-label'),
      create('h2', name),
      create('p', description),
    );
    notice.append(icon, words);
    return notice;
  }

  function show(entry: AchievementEntry, owner: string): void {
    const notice = build(entry);
    document.body.append(notice);
    const timer = startTimeout(() => {
      // Dismissing comes first: run does nothing while showing is set.
      dismiss();
      void run();
    }, ACHIEVEMENT_NOTICE_MS);
    showing = { notice, owner, timer };
  }

  async function present({ id, owner }: AchievementUnlock): Promise<void> {
    // Asked before and again after the waiting, since the player may change or dispose may be
    // called in the meantime.
    const isTheirs = () => !isDisposed && owner === achievements.scope();
    // Steam shows its own.
    if (!isTheirs() || (await isSteamAvailable(findSteamAchievements(window)))) return;
    const entries = await getCatalogue();
    const entry = entries.find((candidate) => candidate.id === id);
    if (entry && isTheirs()) show(entry, owner);
  }

  async function run(): Promise<void> {
    // Unlocks can arrive while the loop waits. A second loop could put up two notices at once; the
    // running one finds the new entry in the queue anyway.
    if (isRunning) return;
    isRunning = true;
    try {
      while (!showing && queue.length > 0) await present(queue.shift()!);
    } catch {
      // A notice that can't be shown is lost; the achievement isn't.
    } finally {
      isRunning = false;
    }
  }

  function followOwner(): void {
    // A notice of the player who is still there stays up for its full time.
    if (!showing || showing.owner === achievements.scope()) return;
    dismiss();
    void run();
  }

  const endings = [
    achievements.onUnlock((unlock) => {
      queue.push(unlock);
      // An unlock may come before the change of player has been told, so the old player's notice
      // goes now.
      followOwner();
      void run();
    }),
    achievements.subscribe(followOwner),
  ];
  // Loads ahead of the first unlock. A failure is swallowed here, and the next notice tries again.
  void getCatalogue().catch(() => {});

  return Object.freeze({
    configure({ language, translate }: AchievementNotificationTexts) {
      // Replaces both: without a language the notices return to English.
      texts = { language, translate };
    },
    dispose() {
      // Set first, so a present that is still waiting puts nothing into the page afterwards.
      isDisposed = true;
      for (const end of endings) end();
      dismiss();
      queue = [];
    },
  });
}

const installed = new WeakMap<RuntimeWindow, AchievementNotifications>();

/** One for each window; whoever comes later only brings new texts. */
export function installAchievementNotifications(
  options: AchievementNotificationOptions,
): AchievementNotifications {
  const notifications = installed.get(options.window);
  if (notifications) {
    notifications.configure(options);
    return notifications;
  }
  const created = createAchievementNotifications(options);
  const shared = Object.freeze({
    ...created,
    dispose() {
      // Without this a later install would get the disposed instance back.
      installed.delete(options.window);
      created.dispose();
    },
  });
  installed.set(options.window, shared);
  return shared;
}
