/*
 * Translates the game's ports into those that the trailer tour works with: stopping and starting
 * play, staging a deathmatch, handling the inventory, and opening the rankings, community and
 * editor screens. Members wrapped in arrows are looked up on the game at each call, while those
 * passed directly are read once, when the ports are made. The game therefore has to be complete by
 * then.
 */
import { prepareOffered } from '../../../game/rewards/card-choice/card-offer-picks';
import { findStartScreen } from '../../../menu/child-screens';
import type { TrailerTourPorts } from '../../../trailer/tour/tour-ports';
import type { GamePorts } from '../../ports/game-ports';

/**
 * Three minutes played and seven left: 180 s and 420,000 ms make ten minutes together.
 */
const DEATHMATCH = { playedSeconds: 180, lostHealth: 5000, timeLeftMs: 420_000 };
/** In every take, a card carries the same offer. */
const fixedDraw = () => 0.7;

/**
 * Both modules load in parallel, but only the first is used here. Importing the second just has it
 * loaded before the editor opens.
 */
async function preloadEditor(): Promise<void> {
  const [modules] = await Promise.all([
    import('../../../editor/visit/modules'),
    import('../editor/runtime-shell'),
  ]);
  await modules.loadEditorLevelControllerModules();
}

export function tourPorts(game: GamePorts): TrailerTourPorts {
  const itemCount = () => game._inventoryState.visible.length + game._inventoryState.queued.length;

  function freezeGameplay(): void {
    game._runMode.running = false;
    game.clearCurrent();
    game._demoExitInput.release();
    game._setAdminBotMode(false, { announce: false });
  }

  return {
    window: game.window,
    document: game.document,
    environment: game,
    now: () => game.performance.now(),
    randomUUID: () => game.crypto.randomUUID(),
    user: () => game._identity.googleUser,
    selfLabel: () => game.t('versus.you'),

    freezeGameplay,
    showMenu() {
      // Play is stopped first, so that no piece or bot goes on behind the menu.
      freezeGameplay();
      game.showStartScreen({ playMusic: true });
    },
    hideMenu: game.hideStartScreen,
    stopAttractor: game._attractorStop,
    startGame: (globalLevel, options) => game.startGame(null, globalLevel, options),

    async prepareDeathmatchAssets() {
      await game.preloadWorldUiAssets(game.DEATHMATCH_WORLD_REF);
      await game.prepareWorldUiForDisplay(game.DEATHMATCH_WORLD_REF);
    },
    // The run's values are set before the two display updates, which would otherwise show the old
    // ones.
    prepareDeathmatch() {
      game._updateDeathmatchSpeed(DEATHMATCH.playedSeconds);
      game._deathmatchRunState.damage(DEATHMATCH.lostHealth);
      game._gameplayTiming.timeLeftMs = DEATHMATCH.timeLeftMs;
      game.updateMissionUI();
      game.updateTimerUI();
    },
    createBotRunner: game._botRuntimeHost.createRunner,
    prepareVersusBoard: game._trailerCapture.prepareVersusBoard,
    beginBot: () => game._setAdminBotMode(true, { announce: false }),
    renderOpponents: game._renderVersusOpponentAvatars,
    storeRank: game._storeVersusLiveRank,
    attackNotice: game._showVersusOpponentAttackNotice,
    opponentBoard: game._setVersusOpponentBoard,
    opponentIntel: game._setVersusOpponentIntel,
    receiveAttack: game._receiveVersusAttack,
    receiveAttackResult: game._receiveVersusAttackResult,
    captureBoard: game._captureVersusBoard,
    captureIntel: game._captureVersusIntel,
    captureRank: game._captureVersusRank,
    captureSummary: game._captureVersusBotSummary,
    // An item without a definition gives undefined but keeps its place, so positions here match
    // the index that `useItem` takes.
    items: () => game._inventoryState.visible.map((item) => game._inventoryCardDef(item)?.id),
    useItem(index) {
      // Success is judged by the total of visible and queued items, since a queued item may move
      // into the freed place and leave the visible number unchanged. With 3 visible and 2 queued,
      // a drop from 5 to 4 answers true.
      const before = itemCount();
      game._useItem(index);
      return itemCount() < before;
    },
    storeCard(id) {
      const card = game.CARD_DEFS.find((known) => known.id === id);
      // An unknown id stores nothing and raises no error.
      if (card) game._storeInventoryCard(prepareOffered(card, fixedDraw), { silent: true });
    },
    // Rows alternate, starting with steel: a count of 3 gives steel, lava, steel, each as wide as
    // the board.
    wallRows: (count) =>
      Array.from({ length: count }, (_, row) =>
        Array<string>(game._boardDimensions.cols).fill(row % 2 === 0 ? 'steel' : 'lava'),
      ),

    openRankings: () => game.openRankings({ initialMode: 'scores' }),
    stopRankingScroll: () => game._rankingsScreen.stopRankingsAutoScroll(),
    openInventory: game.openInventoryScreen,
    openCommunity() {
      // The screens lie on the start screen, which the match has taken off the page.
      game.showStartScreen({ playMusic: true });
      return game.openOnlineScreen();
    },
    // The query is appended as it stands, so it must bring its own question mark.
    fetchCommunityWorlds: async (query = '') =>
      (await game.fetch(`${game.EDITOR_API}/worlds/public${query}`)).json(),
    communityBackground: game.communityBackgroundUrl,
    communityMap: game.communityMapUrl,

    preloadEditor,
    async openEditor(world) {
      const opened = await game._editorLevelEntry.open(world.worldId, null, null, { previewWorld: world });
      // Thrown before the online screen is closed, so a failed opening leaves that screen in
      // place.
      if (!opened) throw new Error('Trailer editor could not open');
      game.closeOnlineScreen();
    },
    closeEditor() {
      game._editorLevelEntry.close();
      game._editorStyles.release();
      findStartScreen(game.document)?.classList.remove('editor-open', 'worlds-open');
    },
  };
}
