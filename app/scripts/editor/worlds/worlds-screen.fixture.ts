/*
 * Sets up the worlds screen for tests: an empty start screen, the real view mounted in it, and the
 * real controller and card renderer on top. Services around them are replaced by stubs that do
 * nothing or give back their input, so texts appear as their translation keys. A test overrides
 * the controller's dependencies through own and those of the cards through cards; both are spread
 * last and therefore win.
 */
import type { EditorWorld } from '../document/types';
import { createEditorWorldsScreenController, type EditorWorldsScreenDeps } from './screen-controller';
import { renderEditorWorldCards, type WorldCardsRequest } from './world-cards-view';
import { mountEditorWorldsView } from './worlds-view';

/**
 * The id doubles as the name unless more replaces it.
 */
export const world = (worldId: string, more: Partial<EditorWorld> = {}): EditorWorld => ({
  worldId,
  userId: 'ana',
  name: worldId,
  ...more,
});

/** The screen's controller over the real view and cards. Texts are their keys. */
export function openWorldsList(
  document: Document,
  own: Partial<EditorWorldsScreenDeps>,
  cards: Partial<WorldCardsRequest> = {},
) {
  // Replacing the body disconnects the section of an earlier test, so the mount below builds a new
  // one instead of reusing it.
  document.body.innerHTML = '<div id="start-screen" class="editor-open worlds-open"></div>';
  mountEditorWorldsView(document);
  const nothing = () => {};
  const translate = own.translate ?? ((key: string) => key);
  return createEditorWorldsScreenController({
    document,
    translate,
    AbortSource: AbortController,
    apiUrl: '/editor/worlds',
    fetchWorlds: async () => Response.json({}),
    assetUrl: String,
    mapUrl: () => '',
    worldName: String,
    clientToBodyPoint: (x, y) => ({ x, y }),
    // A test that opens a campaign has to bring its own client, or it fails here.
    createPublicWorldsClient() {
      throw new Error('This fixture has no catalogue');
    },
    campaignMode: () => false,
    isSteamSessionActive: () => false,
    isSignInUsable: () => true,
    openAuthModal: async () => false,
    showBlocked: nothing,
    applyTermsStatus: nothing,
    showTermsDialog: nothing,
    endCardDrag: nothing,
    awardAchievement: nothing,
    refreshModerationBadge: nothing,
    playAdvanceSound: nothing,
    // A renderWorldCards passed in own replaces this function, and then cards has no effect.
    renderWorldCards: (worlds, containerId, campaignMode, { moderation = false } = {}) =>
      renderEditorWorldCards({
        document,
        worlds,
        containerId,
        campaignMode,
        moderation,
        translate,
        campaignWorldDef: () => null,
        localizedEditorWorldName: ({ name }) => String(name),
        localizedWorldText: ({ name }) => String(name),
        localizedContentText: String,
        confirmSound: nothing,
        openWorld: nothing,
        initDrag: nothing,
        campaignBiomeAsset: () => '',
        communityBackgroundUrl: () => '',
        communityDefaultBackgroundUrl: '',
        ...cards,
      }),
    ...own,
  });
}
