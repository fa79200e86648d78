/*
 * Shows a designer's campaigns as cards and opens the campaign dialog for a card or for a new
 * campaign. sync takes the campaigns and worlds, rebuilds the cards and keeps the usable worlds,
 * which open later hands to the dialog. Opening before the first sync therefore offers no own
 * worlds. The cards stay paired with their campaigns, so that a change of language can rewrite the
 * texts without building them again.
 */
import { cssImage } from '../../game/stage/css-image';
import { CAMPAIGN_COVER_BACKGROUND } from '../../rules/worlds/campaign-cover';
import { buildElement } from '../build-element';
import { type CampaignDialog, createCampaignDialog } from './dialog';
import { partOf, partsOf } from './elements';
import type { CampaignWorld, EditorCampaignsDeps, UserCampaign } from './types';

export type { EditorCampaignsDeps };

/** A designer's campaigns on the worlds screen. */
export interface EditorCampaignsController
  extends Pick<CampaignDialog, 'close' | 'isBusy' | 'postpone' | 'awaitedLoad'> {
  /** Draws the cards, and keeps the worlds that a campaign may be made of. Not enabled: there are none. */
  sync(campaigns: readonly UserCampaign[], ownWorlds: readonly CampaignWorld[], enabled: boolean): void;
  /** The cards, in the current language. */
  reword(): void;
  /** Without a campaign, a new one. */
  open(campaign?: UserCampaign | null): void;
}

export function createEditorCampaignsController(deps: EditorCampaignsDeps): EditorCampaignsController {
  const { document } = deps;
  const dialog = createCampaignDialog(deps);
  // Replaced by sync and read at the moment of opening, so a card's click handler gets the latest
  // list and not that of its creation.
  let usableWorlds: readonly CampaignWorld[] = [];
  let shown: { card: HTMLElement; campaign: UserCampaign }[] = [];

  const open = (campaign?: UserCampaign | null) => dialog.open(campaign, usableWorlds);

  function writeTexts(card: HTMLElement, campaign: UserCampaign): void {
    // A campaign without a list counts as 0 worlds and takes the plural text; exactly 1 takes the
    // singular.
    const worlds = campaign.worldIds?.length ?? 0;
    partOf(card, '.world-card-name').textContent = deps.worldName(campaign.name);
    partOf(card, '.campaign-card-count').textContent = deps
      .translate(worlds === 1 ? 'campaigns.worldCountOne' : 'campaigns.worldCount')
      .replace('{n}', String(worlds));
  }

  function buildCard(campaign: UserCampaign): HTMLElement {
    const card = buildElement(
      document,
      'button',
      { type: 'button', class: 'world-card campaign-card', 'data-campaign-id': campaign.campaignId },
      buildElement(
        document,
        'span',
        { class: 'world-card-info' },
        buildElement(document, 'span', { class: 'world-card-name' }),
        buildElement(document, 'span', { class: 'campaign-card-count' }),
      ),
    );
    // The texts are written by the same function that reword uses, so both give the same wording.
    writeTexts(card, campaign);
    card.style.backgroundImage = cssImage(
      campaign.coverKey ? deps.assetUrl(campaign.coverKey) : CAMPAIGN_COVER_BACKGROUND,
    );
    card.addEventListener('click', () => open(campaign));
    // Takes the keyboard mark away from whatever else on the worlds screen has it, so that the
    // focused card is the one marked.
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
    postpone: dialog.postpone,
    awaitedLoad: dialog.awaitedLoad,

    sync(campaigns, ownWorlds, enabled) {
      // Both flags must be exactly true: a world whose approval or publicity is undefined is left
      // out.
      usableWorlds = enabled
        ? ownWorlds.filter((world) => world.approved === true && world.isPublic === true)
        : [];
      // Cards are built anew at each sync. When not enabled the list is empty, which also hides
      // the section and its headings below.
      shown = enabled ? campaigns.map((campaign) => ({ card: buildCard(campaign), campaign })) : [];
      const createButton = document.querySelector<HTMLButtonElement>('#btn-create-campaign');
      if (createButton) {
        createButton.hidden = !enabled;
        // Clears a disabled state and a title that the button may carry from before.
        createButton.disabled = false;
        createButton.removeAttribute('title');
      }
      for (const part of partsOf(document, '#worlds-collections-section, [data-worlds-heading]'))
        part.hidden = !shown.length;
      // Replaces the former cards in one step; with an empty list it empties the grid.
      document.getElementById('worlds-collections-grid')?.replaceChildren(...shown.map(({ card }) => card));
    },

    reword() {
      for (const { card, campaign } of shown) writeTexts(card, campaign);
    },
  };
}
