/** Starts the game in a published world or campaign. */
import type { OnlineWorldRun, WorldRunContent } from '../../game/stage/world-run-content';
import { CAMPAIGN_COVER_BACKGROUND } from '../../rules/worlds/campaign-cover';
import type { PublicCampaign, PublicWorld } from '../catalog-types';
import type { CommunityRuntimePorts } from '../visit-ports';
import { buildCommunityCampaignRun, communityRunData, type LocalizeText } from './campaign-run';

type LaunchPorts = Pick<CommunityRuntimePorts, 'launchGameplay'> & { getAudioCtx(): unknown };
/**
 * Derived from the launch port's own parameter, so these options change along with what the port
 * accepts.
 */
type StartOptions = Parameters<LaunchPorts['launchGameplay']>[0]['options'];

export interface CommunityWorldLauncherDeps
  extends LaunchPorts,
    Pick<CommunityRuntimePorts, 'translate' | 'reportError'> {
  mapUrl(world: PublicWorld): string;
}

export interface CommunityWorldLauncher {
  /** Never fails. */
  start(world: PublicWorld, worldName: string, startLevel?: number, options?: StartOptions): Promise<void>;
}

export interface CommunityCampaignLauncherDeps extends LaunchPorts {
  document: Document;
  worldRunContent: Pick<WorldRunContent, 'communityCampaign'>;
  openMap: CommunityRuntimePorts['openCampaignMap'];
  localizedText: LocalizeText;
  assetUrl?(key: string): string;
}

export interface CommunityCampaignLauncher {
  /** Settles once the map is open. `onBack` follows when the player leaves it, or when it fails to open. */
  start(campaign: PublicCampaign, onBack: () => void): Promise<void>;
  /** `levelNumber` counts within the world. */
  startPractice(
    campaign: PublicCampaign,
    world: PublicWorld,
    levelNumber: number,
    options?: StartOptions,
  ): Promise<unknown>;
}

/**
 * An empty key falls back to the default cover as well as a missing one.
 */
export const campaignCoverKey = ({ coverKey }: PublicCampaign): string =>
  coverKey || CAMPAIGN_COVER_BACKGROUND;

/**
 * The run is built inside the `try` too, so an error from `mapUrl` or `communityRunData` is
 * reported just like a failed launch, and the returned promise still resolves.
 */
export function createCommunityWorldLauncher(deps: CommunityWorldLauncherDeps): CommunityWorldLauncher {
  return {
    async start(world, name, startLevel = 1, options = {}) {
      try {
        const onlineWorld: OnlineWorldRun = {
          worldId: world.worldId,
          name,
          creatorName: world.creatorName || deps.translate('community.anonymous'),
          mapUrl: deps.mapUrl(world),
          accent: world.accent,
          isCommunity: true,
          data: communityRunData([world]),
        };
        // Called before the first `await`, while a click that led here still counts as a user
        // gesture. Browsers may keep audio suspended when it is first asked for later.
        deps.getAudioCtx();
        await deps.launchGameplay({ worldRef: world, onlineWorld, startLevel, options });
      } catch (error) {
        deps.reportError('Community world launch failed', error);
      }
    },
  };
}

export function createCommunityCampaignLauncher(
  deps: CommunityCampaignLauncherDeps,
): CommunityCampaignLauncher {
  // Without an `assetUrl`, the cover key itself serves as the map's URL.
  const { worldRunContent, launchGameplay, assetUrl = (key) => key } = deps;

  // Builds a new run on each call. `mapUrl` comes after the spread, so the campaign's cover wins
  // over any URL the built run carries.
  const runOf = (campaign: PublicCampaign): OnlineWorldRun => ({
    ...buildCommunityCampaignRun(campaign, deps.localizedText),
    mapUrl: assetUrl(campaignCoverKey(campaign)),
  });

  return {
    async start(campaign, onBack) {
      const onlineWorld = runOf(campaign);
      // Shared by the map's back action and the failure path. The campaign is cleared first, so
      // `onBack` already finds it gone.
      const leave = () => {
        worldRunContent.communityCampaign = null;
        onBack();
      };
      // Set before the map opens and cleared only by `leave`. Starting a level from the map
      // doesn't clear it.
      worldRunContent.communityCampaign = onlineWorld;
      deps.document.getElementById('start-screen')?.classList.remove('online-open');
      try {
        deps.getAudioCtx();
        await deps.openMap({
          selectedWorldId: 1,
          selectedGlobalLevel: 1,
          centerOnOpen: true,
          allowBackToMain: true,
          title: onlineWorld.name,
          onBack: leave,
          // Whatever the map has selected, a run begins at the beginning.
          onStart: (_level, transition) =>
            launchGameplay({
              worldRef: onlineWorld.data?.worlds[0],
              onlineWorld,
              startLevel: 1,
              options: { mapRevealGate: transition?.revealGate },
            }),
        });
      } catch (error) {
        // The caller gets both signals on failure: `onBack` runs, then the promise rejects.
        leave();
        throw error;
      }
    },

    // Not an `async` method, so an invalid level throws at once instead of giving a rejected
    // promise.
    startPractice(campaign, { worldId, userId }, levelNumber, options) {
      const onlineWorld = runOf(campaign);
      const worlds = onlineWorld.data?.worlds ?? [];
      // Both ids must match, so a world with the same id from another user isn't taken. No match
      // gives -1, which the check below turns into the error.
      const index = worlds.findIndex((world) => world.worldId === worldId && world.userId === userId);
      if (!Number.isInteger(levelNumber) || !worlds[index]?.levels?.[levelNumber - 1])
        throw new Error('Invalid campaign practice level');
      deps.getAudioCtx();
      // The launch wants a level number counted across the campaign: with 5 levels in the first
      // world, level 2 of the second becomes 5 + 2 = 7. `practice` comes last so that the passed
      // options can't switch it off.
      return launchGameplay({
        worldRef: worlds[index],
        onlineWorld,
        startLevel: worlds.slice(0, index).flatMap(({ levels = [] }) => levels).length + levelNumber,
        options: { ...options, practice: true },
      });
    },
  };
}
