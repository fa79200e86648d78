/*
 * Carries out what the selected menu item stands for. Activation first passes a row of guards,
 * then gives up whatever was still opening, and finally either runs the item's action from a table
 * or, for the two lobby modes without an accepted account, starts a launch that waits for one. A
 * counter shared by launches and cancellations lets a late account answer be recognised and
 * dropped. The selection, the layer behind PLAY and the screens belong to others and are reached
 * through the dependencies.
 */
import type { PlayerRecord } from '../auth/identity-types';
import type { ChallengeGameMode } from '../rules/wire/challenge';
import { publishedLobby } from '../runtime/lobby-window';
import type { MenuAction } from './main-menu-items';
import type { MenuSelection } from './menu-selection';
import type { PlayLayer } from './play-layer';
import type { LazyClassicScreen, StartCarouselDeps } from './title/start-carousel-types';

export interface MenuActionsDeps
  extends Pick<
    StartCarouselDeps,
    | 'window'
    | 'document'
    | '_isMainMenuItemDisabled'
    | '_isOnlineFeatureAvailable'
    | '_isVersusOnlineAuthenticated'
    | '_authenticateVersusSession'
    | '_isGoogleCredentialUsable'
    | '_isCampaignEditor'
    | '_googleUser'
    | '_editorAccessState'
    | '_cancelPendingCommunityOpen'
    | 'openAuthModal'
    | 'showImageModerationDialog'
    | 'openWorldsScreen'
    | 'openCampaignWorldsScreen'
    | 'startSurvivalMode'
    | 'openOnlineScreen'
    | 'openInventoryScreen'
    | 'openRankings'
    | 'openSettings'
    | 'getAudioCtx'
    | 'playMenuConfirmSound'
  > {
  selection: MenuSelection;
  playLayer: PlayLayer;
  classicScreen: LazyClassicScreen;
  achievementsScreen: { open(): void };
}

/** What the menu's items do. */
export interface MenuActions {
  /** An online game waits for the player's account. */
  readonly isLaunching: boolean;
  activateSelected(): void;
  /** Nothing opens any more when the account answers. */
  abandonLaunch(): void;
}

const TRAILER_CLASS = 'trailer-capture-mode';
const ONLINE_ACTIONS: ReadonlySet<string | undefined> = new Set<MenuAction>(['online', 'editor']);

/**
 * Only an explicit false bars the player; a missing state or field doesn't.
 */
const isBarredFromEditor = (access: unknown): boolean =>
  (access as { canAccessEditor?: unknown } | null | undefined)?.canAccessEditor === false;

export function createMenuActions(deps: MenuActionsDeps): MenuActions {
  const { window, document, selection, playLayer } = deps;
  let isLaunching = false;
  /** Rises with every launch and whenever one is given up. */
  let launchEpoch = 0;

  const isTrailer = () => document.body.classList.contains(TRAILER_CLASS);
  // A remembered user counts only while the credential is usable.
  const signedInPlayer = (): PlayerRecord | null =>
    deps._isGoogleCredentialUsable() ? deps._googleUser : null;

  // Raising the counter is what cancels: the request itself runs on, but its answer no longer
  // fits. If a launch noted 4 and this makes it 5, the launch ends after its wait without touching
  // the lobby.
  function abandonLaunch(): void {
    launchEpoch += 1;
    isLaunching = false;
  }

  /** Shows the lobby at once and lets the player in when the account has been accepted. */
  async function launchOnline(mode: ChallengeGameMode): Promise<void> {
    if (!deps._isOnlineFeatureAvailable()) return;
    deps.playMenuConfirmSound();
    deps.getAudioCtx();
    // A guest's sign-in may stand in a window of its own, which can get lost behind this one.
    isLaunching = signedInPlayer() !== null;
    // Noted before the wait and compared after it.
    const epoch = launchEpoch;
    // Without a published lobby, or one that can't open early, this is false and the lobby opens
    // only after the account is accepted.
    const isPreparing = publishedLobby(window)?.openPreparing?.({ mode }) === true;
    // A failed sign-in is treated like a refused one.
    const isAccepted = await deps._authenticateVersusSession(selection.selected).catch(() => false);
    // Comes before isLaunching is reset, because by now the flag may belong to a newer launch.
    if (epoch !== launchEpoch) return;
    isLaunching = false;
    // Looked up again, as the published lobby may have changed during the wait.
    const lobby = publishedLobby(window);
    // A lobby already on show is told of a refusal too; one that isn't simply stays closed.
    if (isPreparing) lobby?.completePreparation?.(isAccepted);
    else if (isAccepted) lobby?.open?.({ mode });
  }

  async function openLevelEditor(): Promise<void> {
    if (isBarredFromEditor(deps._editorAccessState)) {
      deps.showImageModerationDialog(deps._editorAccessState, { blockedOnly: true });
      return;
    }
    // A signed-in player skips the dialog. Otherwise the dialog must succeed and leave a user
    // behind.
    if (signedInPlayer() || ((await deps.openAuthModal(selection.selected)) && deps._googleUser)) {
      deps.openWorldsScreen(false);
    }
  }

  async function openCampaignEditor(): Promise<void> {
    if (!deps._isCampaignEditor()) await deps.openAuthModal(selection.selected);
    // Asked again after the dialog, whose answer isn't used: signing in alone doesn't make someone
    // a campaign editor.
    if (deps._isCampaignEditor()) deps.openWorldsScreen(true);
  }

  // Gives back the action instead of running it, so the lobby is looked up at each activation and
  // not when the table is built.
  const openLobby = (mode: ChallengeGameMode) => () => {
    deps.getAudioCtx();
    publishedLobby(window)?.open?.({ mode });
  };

  const campaignEntry = { selectedWorldId: 1, centerOnOpen: true, allowBackToMain: true };

  const actions: Readonly<Record<MenuAction, () => unknown>> = {
    play: () => playLayer.setOpen(!playLayer.isOpen),
    comenzar() {
      deps.getAudioCtx();
      return deps.openCampaignWorldsScreen({
        ...campaignEntry,
        ...(isTrailer() && { captureGlobalLevel: 1 }),
      });
    },
    survival() {
      deps.getAudioCtx();
      return deps.startSurvivalMode();
    },
    practice() {
      deps.getAudioCtx();
      return deps.openCampaignWorldsScreen({ ...campaignEntry, mode: 'practice' });
    },
    coop: openLobby('coop'),
    versus: openLobby('versus'),
    online: () => deps.openOnlineScreen(),
    classic: () => deps.classicScreen.open(),
    inventario: () => deps.openInventoryScreen(),
    logros: () => deps.achievementsScreen.open(),
    clasificaciones: () => deps.openRankings(),
    ajustes: () => deps.openSettings('menu'),
    editor: openLevelEditor,
    'editor-campaign': openCampaignEditor,
  };

  // True means the activation has been dealt with. It is asked only for 'versus', and before the
  // account checks, so the tour's lobby needs no sign-in here.
  function openTrailerLobby(): boolean {
    const tour = window.QuorravelTrailerTour;
    if (!isTrailer() || !tour) return false;
    deps.playMenuConfirmSound();
    tour.openLobby();
    return true;
  }

  return {
    get isLaunching() {
      return isLaunching;
    },
    abandonLaunch,

    activateSelected() {
      const item = selection.selected;
      // While a signed-in player's launch is waiting, further activations are ignored. A guest's
      // launch leaves isLaunching false, so the menu stays usable and another choice replaces that
      // launch.
      if (playLayer.isAnimating || isLaunching || !item || deps._isMainMenuItemDisabled(item)) return;
      const action = item.dataset.action as MenuAction | undefined;
      if (!action || (action === 'versus' && openTrailerLobby())) return;
      if (ONLINE_ACTIONS.has(action) && !deps._isOnlineFeatureAvailable()) return;
      // Must run before launchOnline notes the counter, or the new launch would cancel itself.
      abandonLaunch();
      // Choosing the same screen again leaves its pending opening alone; any other choice that
      // gets this far cancels it. The next line does so for CLASSIC.
      if (action !== 'online') deps._cancelPendingCommunityOpen();
      if (action !== 'classic') deps.classicScreen.cancelOpening();
      if ((action === 'versus' || action === 'coop') && !deps._isVersusOnlineAuthenticated()) {
        // Returns before the sound below, since launchOnline plays its own.
        void launchOnline(action);
        return;
      }
      deps.playMenuConfirmSound();
      actions[action]();
    },
  };
}
