/*
 * Creates the run's mode flags with everything off, as one object that is reset in place.
 */
import type { RunMode } from './types';

const DEFAULTS: Omit<RunMode, 'release'> = {
  demo: false,
  practice: false,
  survival: false,
  inferno: false,
  coop: false,
  coopModalBlocked: false,
  versus: false,
  running: false,
  paused: false,
  cardsMode: 'mixed',
  testingLevelSkip: false,
  adminBot: false,
  adminBotLevel: 'expert',
  botSimulationNow: 0,
  demoAudioPendingOnFocus: false,
  demoStartToken: 0,
  videoRecording: false,
  trailerCapture: false,
  trailerPerfectJackpotArmed: false,
  trailerUpgradeShowcaseArmed: false,
};

export function createRunModeState(): RunMode {
  const state: RunMode = {
    ...DEFAULTS,
    // Writes into the same object, so every holder of this state sees the defaults at once and no
    // reference needs replacing.
    release() {
      Object.assign(state, DEFAULTS);
    },
  };
  return state;
}
