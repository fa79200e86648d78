/*
 * Builds one runtime in a single pass over a shared `game` object. A step either publishes a
 * provider, whose members become getters on `game`, or hands a finished assembly to the `take…`
 * function that `defer` answered for it. Assemblies get a view from `ports`, which reads `game`
 * live: what they read while being built must already stand, while what they read in later calls
 * may come from below. At the end the boot starts, and a frozen handle with the page, the bot flag
 * and the disposer goes to the caller.
 */
import { createDirectAccessState } from '../auth/direct-access-state';
import { createDemoBoardEvaluation } from '../game/bot/demo-board-evaluation';
import { createCoopHelperMailbox } from '../game/coop/dialogs/helper-mailbox';
import { createCoopMissionPlayerCards } from '../game/coop/mission-player-cards';
import { createCoopRuntimeState } from '../game/coop/runtime-state';
import { createPlayGate } from '../game/engine/play-gate';
import { createRunModeState } from '../game/engine/run-mode-state';
import type { SoloResumeRuntime } from '../game/outcome/solo-save/solo-resume-runtime';
import { createSpawnRuntimeComposition } from '../game/piece/spawn/spawn-runtime-composition';
import { mountMainMenuView } from '../menu/main-menu-view';
import { mountSplashPromptView } from '../menu/title/splash-prompt-view';
import { createFallbackLevelConfigs } from '../rules/worlds/level-configs';
import { installDesktopApiFetchBridge } from '../runtime/desktop-requests';
import { createEditorModeState } from '../runtime/editor-mode-state';
import { QUORRAVEL_HOST_WINDOW, resolveRuntimeEnvironment } from '../runtime/runtime-environment';
import { API_ORIGIN } from '../runtime/service-origins';
import { createBotRuntimeHost } from '../versus/bots/runtime/bot-runtime-host';
import { createAdminRuntimeComposition } from './admin/admin-runtime-composition';
import { createBlockVisualRuntimeShell } from './assemblies/board/block-visual-runtime-shell';
import { createBoardPresentationAssembly } from './assemblies/board/board-presentation-assembly';
import { createBoardSessionAssembly } from './assemblies/board/board-session-assembly';
import { createMatchResolutionAssembly } from './assemblies/board/match-resolution-assembly';
import { createRenderRuntimeComposition } from './assemblies/board/render-runtime-composition';
import { createCampaignDataAssembly } from './assemblies/campaign/campaign-data-assembly';
import { createCampaignShellAssembly } from './assemblies/campaign/campaign-shell-assembly';
import { createInfernoRuntimeShell } from './assemblies/campaign/inferno-runtime-shell';
import { createEditorSessionAssembly } from './assemblies/editor/session-assembly';
import { createGameplayControlAssembly } from './assemblies/engine/gameplay-control-assembly';
import { createGameplayEngineAssembly } from './assemblies/engine/gameplay-engine-assembly';
import { createPlayerSessionAssembly } from './assemblies/engine/player-session-assembly';
import { createDeathmatchMissionRuntimeShell } from './assemblies/flow/deathmatch-mission-shell';
import { createGameplayHudComposition } from './assemblies/flow/gameplay-hud-composition';
import { createSoloResumeComposition } from './assemblies/flow/solo-resume-composition';
import { createUserSessionRuntimeShell } from './assemblies/identity/user-session-runtime-shell';
import { createNavigationRuntimeAssembly } from './assemblies/menu/navigation-runtime-assembly';
import { createRewardSystemAssembly } from './assemblies/rewards/reward-system-assembly';
import { createCoopRuntimeComposition } from './assemblies/versus/coop-runtime-composition';
import { createVersusInteractionAssembly } from './assemblies/versus/interaction-assembly';
import { createVersusSessionAssembly } from './assemblies/versus/session/session-assembly';
import { createGameBindings } from './game-bindings';
import type { ComposeRuntime } from './page-runtime';
import * as admin from './ports/admin-runtime';
import * as blockVisual from './ports/block-visual-runtime';
import * as boardPresentation from './ports/board-presentation';
import * as boardSession from './ports/board-session';
import * as campaignData from './ports/campaign-data';
import * as campaignShell from './ports/campaign-shell';
import * as coop from './ports/coop-runtime';
import * as deathmatch from './ports/deathmatch-mission-runtime';
import * as editor from './ports/editor-session';
import * as control from './ports/gameplay-control';
import * as engine from './ports/gameplay-engine';
import * as hud from './ports/gameplay-hud';
import * as inferno from './ports/inferno-runtime';
import * as match from './ports/match-resolution';
import * as navigation from './ports/navigation-runtime';
import * as player from './ports/player-session';
import * as render from './ports/render-runtime';
import * as reward from './ports/reward-system';
import * as spawn from './ports/spawn-runtime';
import * as user from './ports/user-session';
import * as versusInteraction from './ports/versus-interaction';
import * as versusSession from './ports/versus-session';
import { createRuntimePlatform } from './runtime-platform';
import { createRuntimeShell } from './runtime-shell';
import {
  CAMPAIGN_DATA_PARTS,
  CAMPAIGN_SHELL_PARTS,
  ENGINE_PARTS,
  HUD_PARTS,
  PLAYER_SESSION_PARTS,
  rewardParts,
} from './wiring/assembly-parts';
import { bindPageGuards, createBoot } from './wiring/boot';
import { createDialogPorts, createGameplayModePorts, createKeyboardPorts } from './wiring/dialogs';
import { createDisposer } from './wiring/disposer';
import { createEditorGuidePorts } from './wiring/editor-guides';
import { installErrorContext } from './wiring/error-context';
import { createInventoryScreenPorts } from './wiring/inventory-screen';
import { createLanguagePorts, loadInitialTexts } from './wiring/language';
import { createClassicReward, createStartCubesPorts, installSplash } from './wiring/menu';
import { createPagePorts, SURFACE } from './wiring/page-ports';
import {
  createBoardKeySession,
  createMysteryPorts,
  createOvertimePorts,
  createPieceRain,
  createPlayerSurvivalEffects,
} from './wiring/play';
import { createSavedGamePorts, menuWithSavedGames } from './wiring/saved-games';
import { createSettingsPorts } from './wiring/settings';
import { createMusicPorts, createSoundPorts } from './wiring/sound';
import { createTrailerPorts } from './wiring/trailer';
import { createBoardGridPorts, createWorldPorts } from './wiring/worlds';

/**
 * Builds one instance of the game: the player's own, or a bot's. The order is a contract: a step may use at once
 * only what stands above it, and reaches everything else when it runs.
 */
export const createQuorravelRuntimeComposition: ComposeRuntime = async (
  overrides,
  createQuorravelRuntime,
  version,
  title = null,
) => {
  // The two names below shadow the browser's globals, so this function works on the page of the
  // resolved environment. The host's own window is passed separately where a step needs it.
  const environment = resolveRuntimeEnvironment(overrides, QUORRAVEL_HOST_WINDOW);
  const { window, document } = environment;
  // Runs before any port exists, and so can take only the environment. From here to `boot.start()`
  // there is no further await: the wiring runs in one go, and no timer or promise callback can
  // meet a half-built `game`.
  await loadInitialTexts(environment);
  // Only own enumerable members of a provider become ports, so methods on a class prototype would
  // not. When a name is published twice, the later provider answers, also for those who read it
  // through a port list made earlier.
  const { game, publish, defer, ports, portsFor } = createGameBindings();

  // The operations of the assemblies, for those who hold them before the assembly stands.
  const takeAdmin = defer<admin.AdminRuntimeComposition>(admin.adminCallsNames);
  // The forwarders stand on `game` from here on. Holding one is fine at any time; calling one
  // throws until the matching `take…` has run. Taking an assembly checks that every listed name is
  // a function, throws with the missing ones otherwise, and then publishes the assembly's own
  // members over the forwarders. A forwarder that was picked up earlier goes on working and
  // reaches the same assembly.
  const takeBlockVisual = defer<blockVisual.BlockVisualRuntimeShell>(blockVisual.blockVisualCallsNames);
  const takeBoardPresentation = defer<boardPresentation.BoardPresentationAssembly>(
    boardPresentation.presentationCallsNames,
  );
  const takeBoardSession = defer<boardSession.BoardSessionAssembly>(boardSession.boardCallsNames);
  const takeCampaignData = defer<campaignData.CampaignDataAssembly>(campaignData.campaignDataCallsNames);
  const takeCampaignShell = defer<campaignShell.CampaignShellAssembly>(campaignShell.campaignCallsNames);
  const takeControl = defer<control.GameplayControlAssembly>(control.controlCallsNames);
  const takeCoop = defer<coop.CoopRuntimeComposition>(coop.coopCallsNames);
  const takeDeathmatch = defer<deathmatch.DeathmatchMissionRuntimeShell>(
    deathmatch.deathmatchMissionCallsNames,
  );
  const takeEditor = defer<editor.EditorSessionAssembly>(editor.editorCallsNames);
  const takeEngine = defer<engine.GameplayEngineAssembly>(engine.gameplayCallsNames);
  const takeHud = defer<hud.GameplayHudComposition>(hud.hudCallsNames);
  const takeMatch = defer<match.MatchResolutionAssembly>(match.matchCallsNames);
  const takeNavigation = defer<navigation.NavigationRuntimeAssembly>(navigation.navigationCallsNames);
  const takePlayer = defer<player.PlayerSessionAssembly>(player.playerCallsNames);
  const takeRender = defer<render.RenderRuntimeComposition>(render.renderCallsNames);
  const takeReward = defer<reward.RewardSystemAssembly>(reward.rewardCallsNames);
  const takeSpawn = defer<spawn.SpawnRuntimeComposition>(spawn.spawnCallsNames);
  const takeUser = defer<user.UserSessionRuntimeShell>(user.userCallsNames);
  const takeVersusInteraction = defer<versusInteraction.VersusInteractionAssembly>(
    versusInteraction.versusCallsNames,
  );

  // The page, and what surrounds the game on it.
  publish(createPagePorts(environment, QUORRAVEL_HOST_WINDOW));
  publish(SURFACE);
  // `hasTitle` is false both when the caller leaves the title out and when it passes null, as the
  // default turns undefined into null. The title itself goes on to the board presentation, the
  // start cubes and the boot.
  const shell = createRuntimeShell({
    document,
    window,
    hasTitle: title !== null,
    createRunModeState,
    createEditorModeState,
    mountMainMenuView,
    mountSplashPromptView,
  });
  // The getters read this literal, whose values are copied now: changes inside `shell.runMode` are
  // seen, a replacement of that member would not be. `IS_MOBILE_CLIENT` is likewise settled once,
  // so the class has to be on the root element before this line.
  publish({
    _runtimeShell: shell,
    _runMode: shell.runMode,
    _editorMode: shell.editorMode,
    _cssAssetUrl: shell.cssAssetUrl,
    _directAccess: createDirectAccessState(),
    IS_MOBILE_CLIENT: document.documentElement.classList.contains('is-mobile'),
  });
  publish({ _playGate: createPlayGate(game) });
  publish(createKeyboardPorts(game));
  publish(createTrailerPorts(game));
  const platform = createRuntimePlatform({
    window,
    parent: environment.parent,
    location: environment.location,
    document,
    hostWindow: QUORRAVEL_HOST_WINDOW,
    createRuntime: createQuorravelRuntime,
    apiOrigin: API_ORIGIN,
    createBotRuntimeHost,
    installDesktopApiFetchBridge,
  });
  const { buildInfo, isDirect } = platform.distribution;
  publish({
    _botRuntimeHost: platform.botHost,
    _botRunnerMode: platform.botHost.runnerMode,
    IS_QUORRAVEL_DIRECT: isDirect,
  });

  // Language, campaign and the rules of every mode.
  publish({ _classicUnlock: createClassicReward(game) });
  publish(createDialogPorts(game));
  publish(createGameplayModePorts(game));
  publish(createLanguagePorts(game, version));
  // The first assembly to be taken. Its list gives it accessors of its own, and the rest of `game`
  // stays reachable behind them. It can already hold, say, the reward operations, although the
  // rewards are built much later.
  takeCampaignShell(
    createCampaignShellAssembly(
      ports(campaignShell.sharedRuntimePortsForCampaignShellAssembly),
      CAMPAIGN_SHELL_PARTS,
    ),
  );
  // `LEVELS_PER_WORLD` is read on this line and not later, so its provider must stand above;
  // otherwise the read throws and the whole build fails.
  publish({ LEVEL_CONFIGS: createFallbackLevelConfigs(game.LEVELS_PER_WORLD) });
  takeDeathmatch(
    createDeathmatchMissionRuntimeShell(ports(deathmatch.sharedRuntimePortsForDeathmatchMissionRuntimeShell)),
  );
  publish({ _versusPieceRain: createPieceRain(game) });
  // There is no `defer` for this shell, so its members don't come with forwarders. Steps above may
  // use them when they run, but can't pick them up while they are being built.
  publish(createInfernoRuntimeShell(ports(inferno.sharedRuntimePortsForInfernoRuntimeShell)));

  // What is seen and heard.
  takeBoardPresentation(
    createBoardPresentationAssembly(
      ports(boardPresentation.sharedRuntimePortsForBoardPresentationAssembly),
      title?.textureCaches,
    ),
  );
  // Lifts one function out of the cache, which must therefore be published by now. Called as a
  // port it no longer has the cache as `this`.
  publish({ _preloadDecodedAssets: game._decodedImageCache.preloadAssets });
  publish(createInventoryScreenPorts(game));
  publish(createStartCubesPorts(game, title));
  publish({
    _coopSessionState: createCoopRuntimeState(),
    _coopMissionPlayerCards: createCoopMissionPlayerCards(),
    _coopHelperMailbox: createCoopHelperMailbox(environment),
  });
  takeRender(createRenderRuntimeComposition(ports(render.sharedRuntimePortsForRenderRuntimeComposition)));
  // `_gameplayLayout` is read at once here too, so this can't move above the step that provides
  // it.
  publish({ _layoutVersusBoards: game._gameplayLayout.layoutVersusBoards });
  takeVersusInteraction(
    createVersusInteractionAssembly(ports(versusInteraction.sharedRuntimePortsForVersusInteractionAssembly)),
  );
  publish(createBoardGridPorts(game));
  publish(createWorldPorts(game, buildInfo));
  takeBlockVisual(
    createBlockVisualRuntimeShell(ports(blockVisual.sharedRuntimePortsForBlockVisualRuntimeShell)),
  );
  publish(createSoundPorts(game));

  // The game itself.
  publish({ survivalEffects: createPlayerSurvivalEffects(game) });
  takePlayer(
    createPlayerSessionAssembly(
      ports(player.sharedRuntimePortsForPlayerSessionAssembly),
      PLAYER_SESSION_PARTS,
    ),
  );
  publish(createOvertimePorts(game));
  publish(createEditorGuidePorts(game));
  takeSpawn(createSpawnRuntimeComposition(ports(spawn.sharedRuntimePortsForSpawnRuntimeComposition)));
  publish(createMusicPorts(game));
  publish(createMysteryPorts(game));
  takeCampaignData(
    createCampaignDataAssembly(
      ports(campaignData.sharedRuntimePortsForCampaignDataAssembly),
      CAMPAIGN_DATA_PARTS,
    ),
  );
  takeBoardSession(createBoardSessionAssembly(ports(boardSession.sharedRuntimePortsForBoardSessionAssembly)));
  takeCoop(createCoopRuntimeComposition(ports(coop.sharedRuntimePortsForCoopRuntimeComposition)));
  publish({
    _demoBoardEvaluation: createDemoBoardEvaluation({
      // Both members look things up at each call. A grid taken here would remain the one of this
      // moment, even after the board had been given another.
      getGrid: () => game._gameBoard.grid,
      isMatchableCell: (row, col) => game.isMatchableCell(row, col),
    }),
  });
  takeEngine(
    createGameplayEngineAssembly(ports(engine.sharedRuntimePortsForGameplayEngineAssembly), ENGINE_PARTS),
  );
  // Where other assemblies take parts, these are constants. The reward parts are made for each
  // runtime, because they depend on the environment's persistent store.
  takeReward(
    createRewardSystemAssembly(
      ports(reward.sharedRuntimePortsForRewardSystemAssembly),
      rewardParts(environment.persistentStore),
    ),
  );
  // `soloResume` is a const declared further down, so it is passed as a function. Calling that
  // function before the declaration has run would throw a ReferenceError; the saved games may
  // therefore ask for it only in later calls, not while their ports are made.
  publish(createSavedGamePorts(game, () => soloResume));
  takeMatch(createMatchResolutionAssembly(ports(match.sharedRuntimePortsForMatchResolutionAssembly)));
  takeHud(createGameplayHudComposition(ports(hud.sharedRuntimePortsForGameplayHudComposition), HUD_PARTS));

  // The player's hands, and the screens around the game.
  publish(createSettingsPorts(game));
  publish({ _horizontalInputSession: createBoardKeySession(game) });
  takeNavigation(
    createNavigationRuntimeAssembly(ports(navigation.sharedRuntimePortsForNavigationRuntimeAssembly)),
  );
  takeControl(createGameplayControlAssembly(ports(control.sharedRuntimePortsForGameplayControlAssembly)));
  // The splash is kept as a local value. The boot and the disposer receive it by hand, which is
  // why it must be installed before either is made.
  const splash = installSplash(game);
  takeEditor(createEditorSessionAssembly(ports(editor.sharedRuntimePortsForEditorSessionAssembly)));
  // These members go in front of the game for the user session alone. They aren't published, so
  // the other assemblies don't get them from here. `soloResume` is again reached through a
  // function, as it still isn't there.
  const savedGameMenu = menuWithSavedGames(game, () => soloResume);
  takeUser(
    createUserSessionRuntimeShell(portsFor(savedGameMenu, user.sharedRuntimePortsForUserSessionRuntimeShell)),
  );
  if (!game._botRunnerMode) installErrorContext(game);
  publish(createVersusSessionAssembly(ports(versusSession.sharedRuntimePortsForVersusSessionAssembly)));
  const soloResume: SoloResumeRuntime = createSoloResumeComposition(game);
  // Installing runs at once, so what it reads must be bound by now. The admin operations are still
  // forwarders at this point and would throw when called.
  soloResume.session.install();

  // The start, and the end.
  const pageGuards = bindPageGuards(game);
  // Makes the boot without starting it, so that the next lines can still publish its state and
  // hand it to the disposer.
  const boot = createBoot(game, title, splash);
  publish({ _bootPreloadIsActive: boot.isPreloadActive });
  // With this the last `take…` function has been called, so no forwarder lacks its assembly once
  // the boot starts.
  takeAdmin(createAdminRuntimeComposition(ports(admin.sharedRuntimePortsForAdminRuntimeComposition)));
  const dispose = createDisposer(game, { overrides, platform, boot, splash, soloResume, pageGuards });
  // The browser tests look into their game. No other build has this.
  if (import.meta.env.QUORRAVEL_TEST_BUILD) {
    // Set before the start is awaited, so a test can reach the game while it is still booting. A
    // second runtime on the same window would replace the entry.
    window.QuorravelTest = { game, dispose, createRuntime: createQuorravelRuntime };
  }

  await boot.start();
  // `game` isn't part of the handle. The freeze is shallow: it fixes these four fields, not the
  // window or the document behind them.
  return Object.freeze({ window, document, botRunner: game._botRunnerMode, dispose });
};
