import type { SoloResumeRuntime } from '../../game/outcome/solo-save/solo-resume-runtime';
import type { GamePorts } from '../ports/game-ports';

export interface SavedGamePorts {
  /** Nothing is chosen. */
  _closeSoloResumeDialog(): void;
  _discardSoloSave(): void;
  /** A saved game is on its way back, up to GO. */
  _isSoloGameReturning(): boolean;
  _markAdminUsedForRun(): void;
  _saveSoloRunBeforeAbandon(): void;
}

/** What others do to the saved solo game. Its keeper is built last and looked up at the call. */
export const createSavedGamePorts = (
  game: GamePorts,
  soloResume: () => SoloResumeRuntime,
): SavedGamePorts => ({
  _closeSoloResumeDialog: () => soloResume().view.release(),
  _discardSoloSave: () => soloResume().session.forgetEndedGame(),
  _isSoloGameReturning: () => soloResume().session.restoring,
  _saveSoloRunBeforeAbandon: () => void soloResume().session.save(),
  _markAdminUsedForRun() {
    if (game.document.getElementById('start-screen')?.style.display !== 'none') return;
    game._runProgress.adminUsed = true;
    soloResume().session.markRecordInvalid();
  },
});

/** The menu's two solo modes first ask whether an interrupted game goes on. Practice never does. */
export const menuWithSavedGames = (game: GamePorts, soloResume: () => SoloResumeRuntime) => ({
  openCampaignWorldsScreen(options?: Parameters<GamePorts['openCampaignWorldsScreen']>[0]) {
    if (options?.mode === 'practice') return game.openCampaignWorldsScreen(options);
    return soloResume().session.request('campaign', () => game.openCampaignWorldsScreen(options));
  },
  startSurvivalMode: () => soloResume().session.request('survival', () => game.startSurvivalMode()),
});
