import type { RuntimeEnvironmentOverrides } from '../runtime/runtime-environment';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { showBootFailure } from './boot-failure';
import type { GamePorts } from './ports/game-ports';
import type { TitleStage } from './title-stage';

/** One instance of the game, built and started. */
export interface RuntimeHandle {
  readonly window: RuntimeWindow;
  readonly document: Document;
  /** It plays a bot opponent and shows nothing. */
  readonly botRunner: boolean;
  /** Releases everything that the instance owns. */
  dispose(): void;
}

/** Builds an instance: the player's own without overrides, a bot's with those of its host. */
export type CreateQuorravelRuntime = (overrides?: RuntimeEnvironmentOverrides) => Promise<RuntimeHandle>;

/** What a test build shows of its running game. */
export interface ShownGame {
  game: GamePorts;
  createRuntime: CreateQuorravelRuntime;
  dispose(): void;
}

/**
 * The composition root. It gets the factory too, for the bots that an instance may host, and the title where the
 * page shows one already.
 */
export type ComposeRuntime = (
  overrides: RuntimeEnvironmentOverrides,
  createQuorravelRuntime: CreateQuorravelRuntime,
  version: string,
  title?: TitleStage | null,
) => Promise<RuntimeHandle>;

export interface PageRuntimeDeps {
  window: RuntimeWindow;
  version: string;
  showTitle(): Promise<TitleStage | null>;
  loadComposition(): Promise<ComposeRuntime>;
}

/**
 * Starts the player's own game on the page: first the title, then all the rest. If that fails, the page says so
 * and offers to try again; the failure itself passes on, so that the error reporter hears of it.
 */
export async function startPageRuntime({
  window,
  version,
  showTitle,
  loadComposition,
}: PageRuntimeDeps): Promise<RuntimeHandle> {
  window.QUORRAVEL_VERSION = version;
  let title: TitleStage | null = null;
  try {
    title = await showTitle();
    const compose = await loadComposition();
    const createQuorravelRuntime: CreateQuorravelRuntime = async (overrides = {}) =>
      compose(overrides, createQuorravelRuntime, version);
    return await compose({}, createQuorravelRuntime, version, title);
  } catch (error) {
    title?.withdraw();
    showBootFailure({ document: window.document, reload: () => window.location.reload() });
    throw error;
  }
}
