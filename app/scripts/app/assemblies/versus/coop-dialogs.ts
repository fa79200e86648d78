/*
 * Connects the dialogs that both partners see and passes waiting hints on to be opened. Hints wait
 * in the mailbox until `drainHelperOpens` offers them to the router; when one closes, play resumes
 * if it can and the mailbox is drained again, so the next can follow.
 */
import { createCoopHelperIntroRouter } from '../../../game/coop/dialogs/helper-router';
import { createCoopModalSession } from '../../../game/coop/dialogs/modal';
import type { CoopSend } from '../../../game/coop/wire/packets';
import type { Mission } from '../../../game/outcome/types';
import type { CoopRuntimeCompositionPorts } from '../../ports/coop-runtime';

/** The dialogs that both players see, and the hints that close for both. */
export function wireCoopDialogs(api: CoopRuntimeCompositionPorts, send: CoopSend) {
  const { _coopSessionState: state, _runMode: run, _coopHelperMailbox: mailbox } = api;

  // Gives undefined when none of the current missions has this key, which the intro below must
  // handle.
  const missionOf = (key: string) =>
    api._missionState.currentMissions.find((mission) => api._missionIntroHelperKey(mission) === key);
  const showMissionIntro = (mission: Mission, afterClose: () => void) =>
    api._showMissionIntro(mission, afterClose, { force: true });

  const modal = createCoopModalSession({
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,
    enabled: () => run.coop && !state.gameOverActive,
    playerIndex: () => state.playerIndex,
    hostIndex: () => state.hostPlayerIndex,
    level: () => api._runProgress.level,
    send,
    setBlocked(blocked) {
      run.coopModalBlocked = blocked;
    },
    // Stops the run but nothing here starts it again: unblocking changes only `coopModalBlocked`.
    stop() {
      run.running = false;
    },
    view: () => api._coopRewardView,
    // Calls `closed` at once when the mission is unknown or its intro does not open. Without that
    // the dialog would wait for a closing that never comes.
    showIntro(key, closed) {
      const mission = missionOf(key);
      if (!mission || !showMissionIntro(mission, closed)) closed();
    },
  });

  const helpers = createCoopHelperIntroRouter({
    state,
    mailbox,
    isCoop: () => run.coop,
    creatorHint: () => api._creatorHint,
    controlsIntro: () => api._controlsIntro,
    tip: () => api._specialIntroSession,
    missionOf,
    showMissionIntro,
    // Play resumes before the next hint is opened, and only if the run has stopped; the mailbox is
    // drained in either case.
    resumeAfterHelper() {
      if (run.coop && !run.running) api.resumeGameplayIfNotPaused();
      drainHelperOpens();
    },
  });
  // Reads the mode and the active hint at each call, so the mailbox decides by what is open now.
  const drainHelperOpens = (): boolean => mailbox.drain(run.coop, helpers.activeKey(), helpers.open);

  return { modal, helpers, drainHelperOpens };
}
