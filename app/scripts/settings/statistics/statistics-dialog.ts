/*
 * Shows the signed-in player's statistics in a modal dialog and redraws them while it stays open.
 * Opening draws at once from what is already known; a refresh then loads the profile and the score
 * boards and draws again. `current` holds the open dialog, and late work compares it, and the
 * signed-in owner, with those it started for before it draws. One AbortController per dialog ends
 * its listeners, its subscription and its score requests when it closes.
 */
import { getAchievementRuntime } from '../../achievements/achievement-service';
import type { PlayerRecord } from '../../auth/identity-types';
import type { PersonalScoreMode } from '../../auth/player-activity';
import type { ProfileState } from '../../auth/profile-state';
import { followLanguage } from '../../i18n/follow-language';
import { translateMountedDom } from '../../i18n/translate-mounted-dom';
import { PERSONAL_SCORE_MODES, readPersonalBests, rememberPersonalBest } from '../../rankings/personal-bests';
import type { ScoreRow } from '../../rankings/record-types';
import { onBackdropClick } from '../../runtime/backdrop-click';
import { consumeKey, isConfirmKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment, RuntimeWindow } from '../../runtime/runtime-environment-types';
import { buildPlayerStatistics, type ModeScores, type PlayerStatisticsInputs } from './player-statistics';
import { createStatisticsView, type StatisticsView } from './statistics-view';

export interface StatisticsDialogDeps {
  document: Document;
  window: RuntimeWindow;
  persistentStore?: RuntimeEnvironment['persistentStore'];
  translate(key: string): string;
  getLanguage(): string;
  getUser(): PlayerRecord | null;
  getProfile(): ProfileState | null;
  getWorlds(): NonNullable<PlayerStatisticsInputs['worlds']>;
  /** Played, but not confirmed by the backend yet. */
  pendingSeconds(): number;
  playSound(): void;
  /** The boards as they were last seen. */
  readScores(): ModeScores;
  /** Never fails. */
  refreshProfile(): Promise<unknown>;
  loadScores(mode: PersonalScoreMode, signal: AbortSignal): Promise<readonly ScoreRow[]>;
}

/** What the signed-in player has done in the game so far. */
export interface StatisticsDialog {
  open(): void;
  close(options?: { returnFocus?: boolean }): void;
  isOpen(): boolean;
}

interface OpenDialog {
  /**
   * The user's `sub` at the time of opening, compared later to notice that someone else has signed
   * in.
   */
  owner: string;
  view: StatisticsView;
  scores: ModeScores;
  screen: HTMLElement | null;
  wasInert: boolean;
  listeners: AbortController;
}

export function createStatisticsDialog(deps: StatisticsDialogDeps): StatisticsDialog {
  const { document, window } = deps;
  const achievements = getAchievementRuntime(window);
  // Looked up at each use, so a store that is put into `deps` later is still found.
  const storage = () => deps.persistentStore ?? window.localStorage;
  let current: OpenDialog | null = null;

  const currentOwner = () => deps.getUser()?.sub ?? '';

  function render(dialog: OpenDialog): void {
    const { owner, view, scores } = dialog;
    // Achievements, a language change and the refresh can all ask for a draw late. A closed dialog
    // or another player's session gets none, so one player's bests aren't stored under another's
    // name.
    if (current !== dialog || currentOwner() !== owner) return;
    const statistics = buildPlayerStatistics({
      profile: deps.getProfile(),
      owner,
      worlds: deps.getWorlds(),
      achievements: achievements.snapshot(),
      pendingSeconds: deps.pendingSeconds(),
      personalBests: readPersonalBests(storage(), owner),
      scores,
    });
    view.render(statistics);
    // The bests just drawn go back under the same owner into the store that the next draw reads
    // them from.
    for (const mode of PERSONAL_SCORE_MODES) {
      rememberPersonalBest(storage(), owner, mode, statistics.bests[mode]);
    }
  }

  function close({ returnFocus = true } = {}): void {
    if (!current) return;
    const { view, screen, wasInert, listeners } = current;
    // Cleared before the abort, so that whatever the abort sets off finds no open dialog, and a
    // second close() returns at once.
    current = null;
    listeners.abort();
    view.dialog.remove();
    // Puts back the state found at opening: a screen that was inert before stays inert.
    screen?.toggleAttribute('inert', wasInert);
    // Comes after the attribute is restored, because nothing inside an inert subtree can take the
    // focus.
    if (returnFocus) document.getElementById('settings-session-btn')?.focus({ preventScroll: true });
  }

  /** No key gets past the dialog. */
  function pressKey(event: KeyboardEvent): void {
    consumeKey(event);
    // Escape, Alt+Left and the confirm keys close. Tab puts the focus back on the close button, so
    // it can't wander to the page behind.
    const isBack = event.key === 'Escape' || (event.altKey && event.key === 'ArrowLeft');
    // The key that has opened the dialog may still be down.
    if ((isBack || isConfirmKey(event)) && !event.repeat) close();
    else if (event.key === 'Tab') current?.view.closeButton.focus({ preventScroll: true });
  }

  async function refresh(dialog: OpenDialog): Promise<void> {
    const { owner, view, listeners } = dialog;
    const isCurrent = () => current === dialog && currentOwner() === owner;
    // One failed load doesn't throw away the others. If coop fails, its rows from opening stay,
    // the other modes show their new ones, and the status line says that the figures are cached.
    const results = await Promise.allSettled([
      deps.refreshProfile(),
      ...PERSONAL_SCORE_MODES.map(async (mode) => {
        const rows = await deps.loadScores(mode, listeners.signal);
        // Spreads the scores as they are now, not as they were when the load began, so boards that
        // arrive in any order keep each other's rows.
        if (isCurrent()) dialog.scores = { ...dialog.scores, [mode]: rows };
      }),
    ]);
    // Another dialog may be open by now, with a refresh of its own, so this one leaves it alone. A
    // changed owner under the same dialog closes it instead.
    if (current !== dialog) return;
    if (!isCurrent()) {
      close({ returnFocus: false });
      return;
    }
    render(dialog);
    const isStale = results.some(({ status }) => status === 'rejected');
    view.showStatus(isStale ? 'settings.statsCached' : '');
    view.dialog.setAttribute('aria-busy', 'false');
  }

  function open(): void {
    // Stands before the check for an owner, so a call without a signed-in player still takes down
    // a dialog left open.
    close({ returnFocus: false });
    const owner = currentOwner();
    if (!owner) return;
    deps.playSound();
    const view = createStatisticsView(deps);
    translateMountedDom(view.dialog, deps.translate);
    view.showStatus('settings.statsLoading');
    document.body.append(view.dialog);
    const screen = document.getElementById('settings-screen');
    const listeners = new AbortController();
    const dialog: OpenDialog = {
      owner,
      view,
      scores: deps.readScores(),
      screen,
      wasInert: screen?.hasAttribute('inert') ?? false,
      listeners,
    };
    // Has to be set before the first draw, since render() ignores a dialog that isn't `current`.
    current = dialog;
    const { signal } = listeners;
    // subscribe() runs right here; the function it returns becomes the abort listener, so closing
    // also ends the subscription.
    signal.addEventListener(
      'abort',
      achievements.subscribe(() => render(dialog)),
    );
    followLanguage(deps, () => render(dialog), signal);
    screen?.toggleAttribute('inert', true);
    view.closeButton.addEventListener('click', () => close(), { signal });
    onBackdropClick(view.dialog, () => close(), signal);
    // The capture phase on the window comes before the handlers of elements further down, so the
    // dialog gets each key ahead of them.
    window.addEventListener('keydown', pressKey, { signal, capture: true });
    view.closeButton.focus({ preventScroll: true });
    render(dialog);
    void refresh(dialog);
  }

  return { open, close, isOpen: () => current !== null };
}
