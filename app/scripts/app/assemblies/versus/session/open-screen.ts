import type { CampaignMapOpenOptions } from '../../../../campaign/map/types';
import { type ChildScreen, findStartScreen, isStartScreenShown } from '../../../../menu/child-screens';
import type { VersusSessionAssemblyPorts } from '../../../ports/versus-session';

function mapAgain(api: VersusSessionAssemblyPorts): (() => unknown) | null {
  const { _campaignSession: session, _worldRunContent: content } = api;
  // Between two levels, the map belongs to the run.
  if (session.autoContinue) return null;
  const { communityCampaign } = content;
  const isPractice = session.worldMode === 'practice';
  const options: CampaignMapOpenOptions = {
    mode: session.worldMode,
    selectedWorldId: session.selectedWorldId,
    selectedGlobalLevel: isPractice ? session.practiceSelectedGlobalLevel : session.selectedGlobalLevel,
    selectionKind: session.practiceSelectionKind,
    centerOnOpen: true,
    allowBackToMain: session.allowBack,
    title: session.communityTitle,
    onStart: session.startOverride,
    onBack: session.returnAction,
  };
  return () => {
    content.communityCampaign = communityCampaign;
    return api.openCampaignWorldsScreen(options);
  };
}

const CLOSED_BY_A_GAME: Partial<
  Record<ChildScreen, (api: VersusSessionAssemblyPorts) => (() => unknown) | null>
> = {
  'campaign-worlds-open': mapAgain,
  // Those of a paused game go with it.
  'settings-open': (api) =>
    api._settingsSlot.current?.screen.returnTarget === 'pause' ? null : () => api.openSettings(),
  // Those of the idle menu belong to its show, and the board of a community's world leads back to the world's page.
  'rankings-open': (api) =>
    api._menuAttractor.fromRankings || api._communitySlot.detailState ? null : () => api.openRankings(),
  'inventory-open': (api) => () => api.openInventoryScreen(),
};

/**
 * What opens the menu's present screen again, if it is one that the way out of a game closes. The others stay open
 * behind a match.
 */
export function openScreenAgain(api: VersusSessionAssemblyPorts): (() => unknown) | null {
  const startScreen = findStartScreen(api.document);
  if (!isStartScreenShown(startScreen)) return null;
  const shows = (screen: ChildScreen) => startScreen.classList.contains(screen);
  const found = Object.entries(CLOSED_BY_A_GAME).find(([screen]) => shows(screen as ChildScreen));
  return found?.[1](api) ?? null;
}
