import { cssImage } from '../../game/stage/css-image';
import { CAMPAIGN_COVER_BACKGROUND } from '../../rules/worlds/campaign-cover';
import { buildElement } from '../build-element';
import { type CampaignDialog, createCampaignDialog } from './dialog';
import { partsOf } from './elements';
import type { CampaignWorld, EditorCampaignsDeps, UserCampaign } from './types';

export type { EditorCampaignsDeps };

/** A designer's campaigns on the worlds screen. */
export interface EditorCampaignsController extends Pick<CampaignDialog, 'close' | 'isBusy'> {
  /** Draws the cards, and keeps the worlds that a campaign may be made of. Not enabled: there are none. */
  sync(campaigns: readonly UserCampaign[], ownWorlds: readonly CampaignWorld[], enabled: boolean): void;
  /** Without a campaign, a new one. */
  open(campaign?: UserCampaign | null): void;
}

export function createEditorCampaignsController(deps: EditorCampaignsDeps): EditorCampaignsController {
  const { document } = deps;
  const dialog = createCampaignDialog(deps);
  let usableWorlds: readonly CampaignWorld[] = [];

  const open = (campaign?: UserCampaign | null) => dialog.open(campaign, usableWorlds);

  function buildCard(campaign: UserCampaign): HTMLElement {
    const worlds = campaign.worldIds?.length ?? 0;
    const count = deps
      .translate(worlds === 1 ? 'campaigns.worldCountOne' : 'campaigns.worldCount')
      .replace('{n}', String(worlds));
    const card = buildElement(
      document,
      'button',
      { type: 'button', class: 'world-card campaign-card', 'data-campaign-id': campaign.campaignId },
      buildElement(
        document,
        'span',
        { class: 'world-card-info' },
        buildElement(document, 'span', { class: 'world-card-name' }, deps.worldName(campaign.name)),
        buildElement(document, 'span', { class: 'campaign-card-count' }, count),
      ),
    );
    card.style.backgroundImage = cssImage(
      campaign.coverKey ? deps.assetUrl(campaign.coverKey) : CAMPAIGN_COVER_BACKGROUND,
    );
    card.addEventListener('click', () => open(campaign));
    card.addEventListener('focus', () => {
      for (const other of partsOf(document, '#editor-worlds-screen .keyboard-selected'))
        other.classList.remove('keyboard-selected');
      card.classList.add('keyboard-selected');
    });
    return card;
  }

  return {
    open,
    close: dialog.close,
    isBusy: dialog.isBusy,

    sync(campaigns, ownWorlds, enabled) {
      usableWorlds = enabled
        ? ownWorlds.filter((world) => world.approved === true && world.isPublic === true)
        : [];
      const cards = enabled ? campaigns.map(buildCard) : [];
      const createButton = document.querySelector<HTMLButtonElement>('#btn-create-campaign');
      if (createButton) {
        createButton.hidden = !enabled;
        createButton.disabled = false;
        createButton.removeAttribute('title');
      }
      for (const part of partsOf(document, '#worlds-collections-section, [data-worlds-heading]'))
        part.hidden = !cards.length;
      document.getElementById('worlds-collections-grid')?.replaceChildren(...cards);
    },
  };
}
