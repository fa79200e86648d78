import type { RuntimeEnvironmentOverrides } from '../runtime/runtime-environment';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { showBootFailure } from './boot-failure';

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

/** The composition root. It gets the factory too, for the bots that an instance may host. */
export type ComposeRuntime = (
  overrides: RuntimeEnvironmentOverrides,
  createQuorravelRuntime: CreateQuorravelRuntime,
  version: string,
) => Promise<RuntimeHandle>;

export interface PageRuntimeDeps {
  window: RuntimeWindow;
  version: string;
  compose: ComposeRuntime;
}

/**
 * Starts the player's own game on the page. If that fails, the page says so and offers to try again; the
 * failure itself passes on, so that the error reporter hears of it.
 */
export async function startPageRuntime({
  window,
  version,
  compose,
}: PageRuntimeDeps): Promise<RuntimeHandle> {
  window.QUORRAVEL_VERSION = version;
  const createQuorravelRuntime: CreateQuorravelRuntime = async (overrides = {}) =>
    compose(overrides, createQuorravelRuntime, version);
  try {
    return await createQuorravelRuntime();
  } catch (error) {
    showBootFailure({ document: window.document, reload: () => window.location.reload() });
    throw error;
  }
}
