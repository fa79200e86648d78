/*
 * Merges the page's own facilities and the exports of the game's assemblies into one flat set of
 * typed names, through which the parts reach each other. Each parent interface adds its members,
 * so a name added to one of them appears on `GamePorts` at once. Parents may share a name only if
 * its type is identical in both; otherwise the merged interface does not compile. The assemblies'
 * own modules import `GamePorts` back, but these are type imports, which are erased, so the circle
 * leaves no load-time dependency.
 */
import type { MusicEngine } from '../../audio/music-engine';
import type { RuntimeEnvironment, RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { AdminRuntimeComposition } from './admin-runtime';
import type { BlockVisualRuntimeShell } from './block-visual-runtime';
import type { BoardPresentationAssembly } from './board-presentation';
import type { BoardSessionAssembly } from './board-session';
import type { CampaignDataAssembly } from './campaign-data';
import type { CampaignShellAssembly } from './campaign-shell';
import type { CoopRuntimeComposition } from './coop-runtime';
import type { DeathmatchMissionRuntimeShell } from './deathmatch-mission-runtime';
import type { EditorSessionAssembly } from './editor-session';
import type { GameplayControlAssembly } from './gameplay-control';
import type { GameplayEngineAssembly } from './gameplay-engine';
import type { GameplayHudComposition } from './gameplay-hud';
import type { InfernoRuntimeShell } from './inferno-runtime';
import type { MatchResolutionAssembly } from './match-resolution';
import type { NavigationRuntimeAssembly } from './navigation-runtime';
import type { PlayerSessionAssembly } from './player-session';
import type { RenderRuntimeComposition } from './render-runtime';
import type { RewardSystemAssembly } from './reward-system';
import type { RootServices } from './root-services';
import type { SpawnRuntimeComposition } from './spawn-runtime';
import type { UserSessionRuntimeShell } from './user-session';
import type { VersusInteractionAssembly } from './versus-interaction';
import type { VersusSessionAssembly } from './versus-session';

/** The page's own facilities as ports. */
export interface EnvironmentPorts
  extends Pick<
    RuntimeEnvironment,
    | 'document'
    | 'persistentStore'
    | 'navigator'
    | 'performance'
    | 'crypto'
    | 'requestFrame'
    | 'cancelFrame'
    | 'startTimeout'
    | 'cancelTimeout'
    | 'startInterval'
    | 'cancelInterval'
    | 'enqueueMicrotask'
    | 'fetch'
  > {
  /**
   * Typed as `RuntimeWindow`, not as the DOM's `Window`, so code behind the ports can use just
   * what that type offers.
   */
  window: RuntimeWindow;
  /**
   * Declared here because the `Pick` does not bring it in; whoever builds the ports has to supply
   * it separately.
   */
  computedStyle(element: Element): CSSStyleDeclaration;
  /**
   * `typeof URL` is the constructor's type, so a reader of this port gets both `new URL(...)` and
   * the static functions.
   */
  URL: typeof URL;
  /** The music. A headless game's never sounds. */
  ZUZeziz: MusicEngine;
}

/**
 * Every name under which one part of a runtime instance can reach another. A name stands for one thing
 * in the whole game, whoever asks for it. Assemblies and compositions take `Pick`s of this.
 */
export interface GamePorts
  extends EnvironmentPorts,
    RootServices,
    CampaignShellAssembly,
    DeathmatchMissionRuntimeShell,
    InfernoRuntimeShell,
    BoardPresentationAssembly,
    RenderRuntimeComposition,
    VersusInteractionAssembly,
    BlockVisualRuntimeShell,
    PlayerSessionAssembly,
    SpawnRuntimeComposition,
    CampaignDataAssembly,
    BoardSessionAssembly,
    CoopRuntimeComposition,
    GameplayEngineAssembly,
    RewardSystemAssembly,
    MatchResolutionAssembly,
    GameplayHudComposition,
    NavigationRuntimeAssembly,
    GameplayControlAssembly,
    EditorSessionAssembly,
    UserSessionRuntimeShell,
    VersusSessionAssembly,
    AdminRuntimeComposition {}
