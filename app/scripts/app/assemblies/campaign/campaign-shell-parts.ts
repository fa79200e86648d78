/*
 * Declares the types on either side of the campaign shell. CampaignShellParts is handed in by the
 * caller. CampaignMapPorts is what the map receives: the shell's own ports together with what the
 * shell has made. CampaignMapRuntime is what the map gives back for the shell to publish. Many
 * members are picked from the shell's assembly type, so a signature changed there carries over to
 * the map.
 */
import type { CampaignSessionState } from '../../../campaign/campaign-session-state';
import type { LegendaryCollectionSession } from '../../../campaign/legendary-collection-session';
import type { EditorAccessRuntime, EditorAccessRuntimeDeps } from '../../../editor/access/access';
import type { EditorTermsStatusDeps, EditorTermsStatusSession } from '../../../editor/terms/status-session';
import type { WorldAssetResolver } from '../../../game/render/world-asset-resolver';
import type { CampaignShellAssembly, CampaignShellAssemblyPorts } from '../../ports/campaign-shell';

/** What the map publishes through the campaign shell, under the same names. */
export type CampaignMapRuntime = Pick<
  CampaignShellAssembly,
  | '_applyMouseGuidePalette'
  | 'activateCampaignPracticePopoverAction'
  | 'applyWorldUiTheme'
  | 'campaignJourneyWorldForGlobalLevel'
  | 'campaignMaxUnlockedGlobalLevel'
  | 'campaignPracticeWorldSwitchDelta'
  | 'campaignTotalLevels'
  | 'campaignWorldForGlobalLevel'
  | 'campaignWorldStartGlobalLevel'
  | 'cancelCampaignDeparture'
  | 'clearCampaignPracticeKeyboardPopover'
  | 'closeCampaignWorldsScreen'
  | 'focusCampaignRouteOnSelected'
  | 'getCampaignJourneyWorlds'
  | 'getCampaignMapWorlds'
  | 'isCampaignPracticeMode'
  | 'isCampaignWorldStartKey'
  | 'levelSketchMarkup'
  | 'markCampaignLevelCompleted'
  | 'markCampaignLevelReached'
  | 'openCampaignWorldsScreen'
  | 'playCampaignHurryUpSound'
  | 'playCampaignPracticeAdvanceSound'
  | 'playMenuConfirmSound'
  | 'preloadCampaignHurryUpSound'
  | 'readCampaignProgress'
  | 'renderCampaignWorldMap'
  | 'resetCampaignWorldsScreenState'
  | 'returnFromPractice'
  | 'scheduleCampaignRouteLayout'
  | 'selectCampaignPracticeLevel'
  | 'selectCampaignPracticeWorld'
  | 'setCampaignPracticePopoverAction'
  | 'startCampaignPracticeLevelByNumberKey'
  | 'startSelectedCampaignWorld'
  | 'toggleCampaignUnlockAllPreview'
  | 'updateCampaignWorldHint'
  | 'updateCampaignWorldTitle'
>;

/** What the shell has made itself and hands to the map beside its own ports. */
export interface CampaignMapOwnPorts
  extends Pick<
      CampaignShellAssembly,
      | '_legendaryCollectibleDefs'
      | '_legendaryCollectionAvailableForCurrentUser'
      | '_legendaryFindInWorldHint'
      | '_legendaryMysteryAsset'
      | '_legendaryTrophyName'
      | '_ownsInventoryLegendaryCard'
      | 'applyI18n'
      | 'localizedWorldText'
      | 't'
    >,
    Pick<
      WorldAssetResolver,
      'getCampaignAssetDir' | 'getCampaignWorldAssetId' | 'getCampaignWorldDef' | 'worldUiAsset'
    > {
  CAMPAIGN_PROGRESS_KEY: string;
  LEVELS_PER_WORLD: number;
  /**
   * The same row count from which the shell works out CAM_H and HH.
   */
  ROWS: number;
  /**
   * The very object that the shell returns, so a change made through the map is seen by the
   * others.
   */
  _campaignSession: CampaignSessionState;
  /**
   * Written out because the resolver has this name without the underscore, and Pick can't rename.
   */
  _isSurvivalWorldRef: WorldAssetResolver['isSurvivalWorldRef'];
  /**
   * A function, not a set: the cards are looked up when the map asks for them.
   */
  _legendaryMapOwnedCards: LegendaryCollectionSession['ownedCards'];
  onlineCellColor: CampaignShellParts['onlineCellColor'];
  /** What the key cap of the back key reads. */
  _navigationBackKeyLabel(): string;
}

/**
 * Where both sides have a name, Omit drops the shell's version and the type declared above counts.
 * A plain intersection would demand both types at once.
 */
export type CampaignMapPorts = CampaignMapOwnPorts &
  Omit<CampaignShellAssemblyPorts, keyof CampaignMapOwnPorts>;

/** What the shell takes from other rooms. */
export interface CampaignShellParts {
  /** The colour of an authored cell in a level's thumbnail; nothing for one that isn't drawn. */
  onlineCellColor(cell: unknown): string | null | undefined;
  /**
   * Called while the shell is being built. The callbacks in deps read ports that may not be there
   * yet, so they can be kept but not called until the build is over. The same holds for the terms
   * session below.
   */
  createEditorAccessRuntime(deps: EditorAccessRuntimeDeps): EditorAccessRuntime;
  createEditorTermsStatusSession(deps: EditorTermsStatusDeps): EditorTermsStatusSession;
}
