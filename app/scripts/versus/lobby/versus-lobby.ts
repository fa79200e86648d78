/*
 * Builds the lobby from its parts and hands the caller one object with their public methods. The
 * parts share `state`, `draft` and the context `lobby`, through which they reach each other, the
 * texts and the request client; requests end in the bridge. The context comes first and its
 * getters answer once the parts exist, so the order of creation matters. Upkeep and the first
 * language refresh come last, and `release` takes everything down once.
 */
import type { ChallengeGameMode } from '../../rules/wire/challenge';
import { textLanguage } from '../challenges/challenge-text';
import { createLobbySocialRequestClient } from '../match/social-request-client';
import { connectBanner, connectChallenges, connectSocket, connectStream } from './lobby-connections';
import type { LobbyContext } from './lobby-context';
import { createLobbySession } from './lobby-session';
import { createLobbyState, isCoop } from './lobby-state';
import type { VersusLobby, VersusLobbyBridge } from './lobby-types';
import { startLobbyUpkeep } from './lobby-upkeep';
import { createEmailDialog } from './players/email-dialog';
import { createFriendStatuses } from './players/friend-statuses';
import { createPlayerDirectory } from './players/player-directory';
import { createPlayerList } from './players/player-list';
import { createVersusLobbyDraft } from './room/lobby-draft';
import { createQuickMessages } from './room/quick-messages';
import { createRoomSelection } from './room/room-selection';
import { createRuleSync } from './room/rule-sync';
import { createRulesDraft } from './room/rules-draft';
import { createRulesPopover } from './room/rules-popover';
import { createExitConfirmation } from './screen/exit-confirmation';
import { createLobbyFocus } from './screen/lobby-focus';
import { renderFixedTexts, renderLobby } from './screen/lobby-render';
import { createLobbyShell } from './screen/lobby-shell';
import { createLobbyToast } from './screen/lobby-toast';
import { createLobbyTooltip } from './screen/lobby-tooltip';
import { createVideoCapture } from './video-capture';
import { COOP_COPY, COPY, el, icon } from './view/lobby-texts';

/** The service's snapshots are the truth about players, friendships and challenges; the socket only hurries them. */
export function createVersusLobby(bridge: VersusLobbyBridge): VersusLobby {
  const { environment } = bridge;
  const state = createLobbyState();
  const draft = createVersusLobbyDraft(bridge.rulePreferences());

  // The callbacks name `session` and `shell`, which are declared further down. They may run only
  // after those lines; an earlier call would throw a ReferenceError.
  const client = createLobbySocialRequestClient({
    send: (path, options) => bridge.request(path, options),
    accountEpoch: () => state.accountEpoch,
    accountSignal: () => session.accountSignal(),
    onAuthRejected() {
      session.requireAuth();
      bridge.onAuthRejected();
      shell.close();
    },
    startTimeout: environment.startTimeout,
    cancelTimeout: environment.cancelTimeout,
    performance: environment.performance,
  });

  // Mode and language are looked up at each call, so a change of either shows with the next
  // drawing. A key without a text is returned as it is.
  function t(key: string): string {
    const tables = isCoop(state) ? COOP_COPY : COPY;
    const table: Readonly<Record<string, string>> = tables[textLanguage(bridge.language())];
    return table[key] ?? key;
  }

  // Anything but "coop", undefined included, means "versus". Setting the same mode again changes
  // nothing. The new mode is stored first, because `isCoop`, the quick messages and the texts all
  // read it from the state.
  function setExperienceMode(mode: ChallengeGameMode | undefined): void {
    const next = mode === 'coop' ? 'coop' : 'versus';
    if (next === state.experienceMode) return;
    state.experienceMode = next;
    // Co-op does not stay on the rules view, and its selection is narrowed using the cached
    // players.
    if (isCoop(state)) {
      if (state.roomView === 'rules') state.roomView = 'guests';
      draft.limitForCoop(state.cache);
    }
    quick.reload();
    if (state.screen) renderFixedTexts(lobby, state.screen);
  }

  // Challenges, banner and quick messages follow the language even without a screen. The rest
  // draws into the screen and is skipped while there is none.
  function refreshLanguage(): void {
    challenges.refreshLanguage();
    banner?.refreshLanguage();
    quick.refreshLanguage();
    if (!state.screen) return;
    renderFixedTexts(lobby, state.screen);
    exit.render();
    renderLobby(lobby);
    shell.renderPreparation();
  }

  // biome-ignore format: a table
  const lobby: LobbyContext = {
    bridge, state, draft, t, icon, setExperienceMode, refreshLanguage,
    request: client.request,
    clearRateLimits: client.clearRateLimits,
    // During a video capture its player takes the place of the signed-in user for all who ask
    // here.
    user: () => state.capturePlayer ?? bridge.user(),
    createElement: (tag, className, text) => el(environment.document, tag, className, text),
    render: () => renderLobby(lobby),
    // Getters, because the parts below are created with this object and do not exist yet. Plain
    // properties would read the constants too early and throw. For the same reason a part may not
    // use a later one while it is being created.
    get challenges() { return challenges; },
    get stream() { return stream; },
    get socket() { return socket; },
    get banner() { return banner; },
    get session() { return session; },
    get statuses() { return statuses; },
    get players() { return players; },
    get list() { return list; },
    get email() { return email; },
    get room() { return room; },
    get rules() { return rules; },
    get ruleSync() { return ruleSync; },
    get popover() { return popover; },
    get quick() { return quick; },
    get shell() { return shell; },
    get exit() { return exit; },
    get focus() { return focus; },
    get tooltip() { return tooltip; },
    get toast() { return toast; },
    get capture() { return capture; },
  };

  const session = createLobbySession(lobby);
  const statuses = createFriendStatuses(lobby);
  const players = createPlayerDirectory(lobby);
  const list = createPlayerList(lobby);
  const email = createEmailDialog(lobby);
  const room = createRoomSelection(lobby);
  const rules = createRulesDraft(lobby);
  // The challenges are connected further down, so they are passed as a function and fetched when
  // needed.
  const ruleSync = createRuleSync({ environment, challenges: () => challenges });
  const popover = createRulesPopover(lobby);
  const quick = createQuickMessages(lobby);
  const shell = createLobbyShell(lobby);
  const exit = createExitConfirmation(lobby);
  const focus = createLobbyFocus(lobby);
  const tooltip = createLobbyTooltip(lobby);
  const toast = createLobbyToast(lobby);
  const capture = createVideoCapture(lobby);
  const stream = connectStream(lobby);
  const challenges = connectChallenges(lobby);
  const socket = connectSocket(lobby);
  const banner = connectBanner(lobby);
  const stopUpkeep = startLobbyUpkeep(lobby);
  // This has to stay below the parts it calls, `banner` among them.
  refreshLanguage();

  // The flag makes a second call harmless. Upkeep and the parts stop before the cache, the pending
  // entries and the selection are emptied, so they do not work on cleared state.
  function release(): void {
    if (state.released) return;
    state.released = true;
    stopUpkeep();
    ruleSync.discard();
    statuses.release();
    session.release();
    socket.stop();
    stream.reset();
    banner?.release();
    challenges.release();
    shell.release();
    state.cache.clear();
    state.pending.clear();
    draft.resetSelection();
  }

  // The methods are taken from their parts once and handed on without them, so they must not rely
  // on `this`. Changing values such as the mode are given as functions that read the state anew.
  return {
    challenges,
    stream,
    openVideoCapture: capture.open,
    addVideoCaptureBot: capture.addBot,
    endVideoCapture: capture.end,
    release,
    mode: () => state.experienceMode,
    sendRealtime: socket.send,
    realtimeConnected: socket.connected,
    connected: socket.connected,
    onlineFriendsVisible: () => banner?.visible() ?? false,
    preparing: () => state.preparation === 'waiting',
    setPreparationFailureReason: shell.setPreparationFailureReason,
    quickMessages: quick.quickMessages,
    sendQuickMessage: quick.sendQuickMessage,
    receiveBotQuickMessage: quick.receiveBotQuickMessage,
    openPreparing: shell.openPreparing,
    completePreparation: shell.completePreparation,
    open: shell.open,
    close: shell.close,
    syncSession: session.syncSession,
    withdraw: session.withdraw,
    setRulePreferences: rules.setRulePreferences,
    setQuickMessages: quick.setQuickMessages,
    refreshLanguage,
  };
}
