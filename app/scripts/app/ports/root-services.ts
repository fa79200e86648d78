/*
 * Describes the ports that the composition root supplies itself, as one interface joined from the
 * port groups of the wiring modules, the editor guide ports and members of its own. The imports
 * are type-only, so none of those modules is loaded from here. The scan in port-names.fixture.ts
 * reads interfaces as text: it finds a member only on a line indented by exactly two spaces, and
 * the closing brace must stand in the first column. The extends list holds no quoted names, so
 * inherited members have to be found where they are declared, or through the keys of SURFACE.
 */
import type { DirectAccessState } from '../../auth/direct-access-state';
import type { ClassicUnlock } from '../../campaign/classic-unlock';
import type { EditorGuideDeps, EditorLevelGuidesSession as EditorGuides } from '../../editor/guides/session';
import type { EditorSliderFeedbackPorts } from '../../editor/guides/slider-feedback';
import type { MysteryCellFactory } from '../../game/blocks/mystery/cell';
import type { DemoBoardEvaluation } from '../../game/bot/demo-board-evaluation';
import type { CoopHelperMailbox } from '../../game/coop/dialogs/helper-mailbox';
import type { CoopMissionPlayerCards } from '../../game/coop/mission-player-cards';
import type { CoopRuntimeState } from '../../game/coop/runtime-state';
import type { PlayGate } from '../../game/engine/play-gate';
import type { RunMode } from '../../game/engine/types';
import type { ObstacleRain } from '../../game/piece/obstacle-rain-types';
import type { HorizontalInputSession } from '../../game/piece/steering/horizontal-key-capture';
import type { GameplayLayoutController } from '../../game/stage/gameplay-layout';
import type { SurvivalEffects } from '../../game/survival/survival-effects';
import type { FallbackLevelConfig } from '../../rules/worlds/level-configs';
import type { DecodedImageCache } from '../../runtime/decoded-image-cache';
import type { EditorMode } from '../../runtime/editor-mode-state';
import type { BotRuntimeHost } from '../../versus/bots/runtime/bot-runtime-host';
import type { BootSequence } from '../boot-sequence';
import type { RuntimeShell } from '../runtime-shell';
import type { DialogPorts, GameplayModePorts, KeyboardPorts } from '../wiring/dialogs';
import type { InventoryScreenPorts } from '../wiring/inventory-screen';
import type { LanguagePorts } from '../wiring/language';
import type { StartCubesPorts } from '../wiring/menu';
import type { PagePorts, SURFACE } from '../wiring/page-ports';
import type { OvertimePorts } from '../wiring/play';
import type { SettingsPorts } from '../wiring/settings';
import type { MusicPorts, SoundPorts } from '../wiring/sound';
import type { TrailerPorts } from '../wiring/trailer';
import type { BoardGridPorts, WorldPorts } from '../wiring/worlds';

/**
 * The alias is needed because an interface can extend a named type but not a typeof expression.
 * Through it, each key of the SURFACE object becomes a port of RootServices with the type it has
 * there, so adding a key adds a port without an edit here.
 */
type Surface = typeof SURFACE;

/** The hints beside the editor's sliders, each under a name of its own. */
export interface EditorGuidePorts {
  /**
   * The whole session, beside single ports for its methods. Speed, time and variety each have a
   * hide, a position and a show port; only variety has a value label as well.
   */
  _editorLevelGuides: EditorGuides;
  _editorSliderFeedbackDeps: EditorSliderFeedbackPorts;
  _editorSpeedGuideDeps: EditorGuideDeps['speed'];
  _editorTimeGuideDeps: EditorGuideDeps['time'];
  _editorVarietyGuideDeps: EditorGuideDeps['variety'];
  _hideEditorSpeedTooltip: EditorGuides['hideSpeed'];
  _hideEditorTimeTooltip: EditorGuides['hideTime'];
  _hideEditorVarietyTooltip: EditorGuides['hideVariety'];
  _positionEditorSpeedTooltip: EditorGuides['positionSpeed'];
  _positionEditorTimeTooltip: EditorGuides['positionTime'];
  _positionEditorVarietyTooltip: EditorGuides['positionVariety'];
  _showEditorSpeedTooltip: EditorGuides['showSpeed'];
  _showEditorTimeTooltip: EditorGuides['showTime'];
  _showEditorVarietyTooltip: EditorGuides['showVariety'];
  /**
   * Written out here, like _updateMaxTypesWarning, instead of being borrowed from EditorGuides, so
   * a change to that session's type does not reach either of them.
   */
  _updateEditorSliderWarnings(): void;
  _updateEditorVarietyValueLabel: EditorGuides['updateVarietyValueLabel'];
  _updateMaxTypesWarning(): void;
}

/** What the composition root makes itself, outside the assemblies. */
export interface RootServices
  extends PagePorts,
    Surface,
    KeyboardPorts,
    DialogPorts,
    GameplayModePorts,
    LanguagePorts,
    InventoryScreenPorts,
    StartCubesPorts,
    BoardGridPorts,
    WorldPorts,
    SoundPorts,
    MusicPorts,
    OvertimePorts,
    SettingsPorts,
    TrailerPorts,
    EditorGuidePorts {
  _bootPreloadIsActive: BootSequence['isPreloadActive'];
  /** This instance plays a bot opponent and shows nothing. */
  _botRunnerMode: boolean;
  _botRuntimeHost: BotRuntimeHost;
  _classicUnlock: ClassicUnlock;
  _coopHelperMailbox: CoopHelperMailbox;
  _coopMissionPlayerCards: CoopMissionPlayerCards;
  _coopSessionState: CoopRuntimeState;
  _cssAssetUrl: RuntimeShell<EditorMode>['cssAssetUrl'];
  _closeSoloResumeDialog(): void;
  _demoBoardEvaluation: DemoBoardEvaluation;
  _directAccess: DirectAccessState;
  /** Forgets the saved game of the run that was just lost. */
  _discardSoloSave(): void;
  _editorMode: EditorMode;
  _horizontalInputSession: HorizontalInputSession;
  IS_MOBILE_CLIENT: boolean;
  IS_QUORRAVEL_DIRECT: boolean;
  /** A saved game is on its way back, up to GO. */
  _isSoloGameReturning(): boolean;
  /**
   * The signature belongs to the controller type that RenderRuntimeComposition gives out as
   * _gameplayLayout, so changing that method's parameters changes this port too.
   */
  _layoutVersusBoards: GameplayLayoutController['layoutVersusBoards'];
  /**
   * The readonly array stops consumers, the reward system among them, from adding or replacing
   * entries at compile time; it does not freeze the array at run time.
   */
  LEVEL_CONFIGS: readonly FallbackLevelConfig[];
  /** A run in which an administrator's powers were used enters no ranking. */
  _markAdminUsedForRun(): void;
  mysteryCellData: MysteryCellFactory['mysteryCellData'];
  _playGate: PlayGate;
  _preloadDecodedAssets: DecodedImageCache['preloadAssets'];
  /**
   * Both the render runtime and the reward system list this port among those they name, so a
   * change to RunMode has to be checked in both.
   */
  _runMode: RunMode;
  _runtimeShell: RuntimeShell<EditorMode>;
  /** Keeps the solo game that the player is about to leave. */
  _saveSoloRunBeforeAbandon(): void;
  survivalEffects: SurvivalEffects;
  _versusPieceRain: ObstacleRain;
}
