import type { BuildInfo } from '../runtime/boot-loading';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';

/** What surrounds a runtime instance: the host of bot opponents, the desktop shell, the build. */
export interface RuntimePlatform<BotHost> {
  botHost: BotHost;
  /** Gives the window its own request function back; does nothing where none was replaced. */
  releaseDesktopApiFetchBridge(): void;
  distribution: {
    /** Empty on the web and in bot runtimes. */
    buildInfo: BuildInfo;
    isDirect: boolean;
  };
}

export interface BotHostDeps<CreateRuntime>
  extends Pick<RuntimeEnvironment, 'window' | 'parent' | 'location' | 'document'> {
  /** The page's real window, on whose timers bots run. */
  hostWindow: RuntimeEnvironment['window'];
  createRuntime: CreateRuntime;
}

export interface RuntimePlatformDeps<BotHost, CreateRuntime> extends BotHostDeps<CreateRuntime> {
  apiOrigin: string;
  createBotRuntimeHost: (deps: BotHostDeps<CreateRuntime>) => BotHost;
  installDesktopApiFetchBridge: (
    deps: Pick<RuntimeEnvironment, 'window' | 'location'> & { apiOrigin: string },
  ) => () => void;
}

export function createRuntimePlatform<BotHost, CreateRuntime>({
  window,
  parent,
  location,
  document,
  hostWindow,
  createRuntime,
  apiOrigin,
  createBotRuntimeHost,
  installDesktopApiFetchBridge,
}: RuntimePlatformDeps<BotHost, CreateRuntime>): RuntimePlatform<BotHost> {
  const botHost = createBotRuntimeHost({ window, parent, location, document, hostWindow, createRuntime });
  const releaseDesktopApiFetchBridge = installDesktopApiFetchBridge({ window, location, apiOrigin });
  const buildInfo: BuildInfo = window.QuorravelDesktop?.build ?? {};
  return {
    botHost,
    releaseDesktopApiFetchBridge,
    distribution: { buildInfo, isDirect: buildInfo.distribution === 'direct' },
  };
}
