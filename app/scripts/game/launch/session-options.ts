import type { OnlineWorldRun } from '../stage/world-run-content';
import type { GameplayStartOptions } from './start-options';

/** What kind of game a start asks for, and the player's place in it. */
export interface GameplaySession {
  demo: boolean;
  practice: boolean;
  survival: boolean;
  inferno: boolean;
  versus: boolean;
  coop: boolean;
  /** A later round of the same match. */
  versusContinuation: boolean;
  /** Places among the two players; 0 when unknown. */
  coopPlayerIndex: number;
  coopHostPlayerIndex: number;
  /** Empty without a partner. */
  coopPeerId: string;
}

export function resolveGameplaySession(
  options: GameplayStartOptions = {},
  userId?: string | number | null,
): GameplaySession {
  const { coop, coopRoster } = options;
  const roster = coop && Array.isArray(coopRoster) ? coopRoster.map(String) : [];
  const playerId = String(userId ?? '');
  const hostId = String(options.coopHostId || roster[0] || '');
  return {
    demo: Boolean(options.demo),
    practice: Boolean(options.practice),
    survival: Boolean(options.survival),
    inferno: Boolean(options.inferno),
    versus: Boolean(options.versus),
    coop: Boolean(coop),
    versusContinuation: Boolean(options.versus && options.versusContinuation),
    coopPlayerIndex: Math.max(0, roster.indexOf(playerId)),
    coopHostPlayerIndex: Math.max(0, roster.indexOf(hostId)),
    coopPeerId: roster.find((id) => id !== playerId) ?? '',
  };
}

export interface CampaignProgressContext {
  adminMode: boolean;
  versus: boolean;
  inferno: boolean;
  survival: boolean;
  demo: boolean;
  practice: boolean;
  editorPlay: boolean;
  onlineWorld: OnlineWorldRun | null;
  /** "campaign" or "practice". */
  campaignWorldMode: string;
  /** The campaign map shows every level as open. */
  unlockAllPreview: boolean;
  trailerCapture: boolean;
  videoRecording: boolean;
  globalLevel: number;
  unlockedGlobalLevel: number;
}

/** Whether a run may count towards the player's way through the campaign. */
export function canTrackCampaignProgress(run: CampaignProgressContext): boolean {
  const isOutsideCampaign =
    run.adminMode ||
    run.versus ||
    run.survival ||
    run.inferno ||
    run.demo ||
    run.practice ||
    run.editorPlay ||
    run.onlineWorld ||
    run.unlockAllPreview ||
    run.trailerCapture ||
    run.videoRecording ||
    run.campaignWorldMode === 'practice';
  return !isOutsideCampaign && Number(run.globalLevel) <= run.unlockedGlobalLevel;
}
