/** Shows one world of a campaign's route on the world's own page, with a way back to the campaign. */
import { node } from '../runtime/node';
import { CAMPAIGN_ACCENT } from './campaigns/campaign-card';
import { cssUrl, levelTotalText } from './card-parts';
import type { CommunityDetailState, PublicCampaign, PublicWorld } from './catalog-types';
import type { CommunityRuntimePorts } from './visit-ports';

export interface CampaignWorldOpenerDeps
  extends Pick<
    CommunityRuntimePorts,
    'document' | 'translate' | 'localizedContentText' | 'communityBackgroundUrl'
  > {
  getDetailState(): CommunityDetailState | null;
  openDetail(
    grid: HTMLElement,
    card: HTMLElement,
    world: PublicWorld,
    ratingHtml: string,
    context: { campaign: PublicCampaign },
  ): Promise<void>;
}

export type OpenCampaignWorld = (
  world: PublicWorld,
  onBack: () => void,
  campaign: PublicCampaign,
) => Promise<void>;

/**
 * The opener keeps no state of its own: each call builds a new card, and the way back is stored on
 * the detail page's state.
 */
export function createCampaignWorldOpener(deps: CampaignWorldOpenerDeps): OpenCampaignWorld {
  const element = (className: string, ...content: (Node | string)[]): HTMLElement => {
    const made = node(deps.document, 'div', className);
    made.append(...content);
    return made;
  };

  /** It stands in no grid: the page shows a copy of it. */
  function cardOf(world: PublicWorld, { campaignId }: PublicCampaign): HTMLElement {
    // A world without levels or creator still gets a card, with a total of 0 and an empty name.
    const { worldId, levels = [], creatorName = '' } = world;
    const worldName = deps.localizedContentText(world.name);
    const background = element('owc-bg');
    background.style.backgroundImage = cssUrl(deps.communityBackgroundUrl(world));
    const summary = `${levelTotalText(deps.translate, levels.length)} · ${creatorName}`;
    const body = element('owc-body', element('owc-name', worldName), element('owc-levels', summary));
    const card = element('online-world-card assets-ready', background, body);
    // The campaign is part of the instance id, so one world in two campaigns gets two ids:
    // campaign `a` and world `b` give `campaign-world:a:b`.
    Object.assign(card.dataset, {
      worldId,
      worldName,
      instanceId: `campaign-world:${campaignId}:${worldId}`,
    });
    card.style.setProperty('--wc', CAMPAIGN_ACCENT.glow);
    return card;
  }

  // The detail state is read right after `openDetail` returns its promise, not after it settles,
  // so the way back is in place while the page is still loading. Redrawing calls this function
  // again, which reads the texts anew and sets both callbacks on the state of that opening.
  const open: OpenCampaignWorld = (world, onBack, campaign) => {
    const card = cardOf(world, campaign);
    // A route's worlds are complete, so the page stands before the opening first waits.
    const opening = deps.openDetail(card, card, world, '', { campaign });
    const detail = deps.getDetailState();
    // The state may be null or belong to another world, and then it must not receive this world's
    // callbacks.
    if (detail?.worldId === world.worldId)
      Object.assign(detail, { returnToDetail: onBack, redraw: () => void open(world, onBack, campaign) });
    // Handing back the promise lets the caller wait for the opening and learn of its failure.
    return opening;
  };
  return open;
}
