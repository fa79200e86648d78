import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

/** The controllers that the desktop's main process sees, whether or not the page lists them yet. */
export interface NativeGamepadPresence {
  connected: boolean;
  /** One entry for each kind that is there. */
  controllerTypes?: readonly ('playstation' | 'generic')[];
}

export interface GamepadPresenceSessionDeps
  extends Pick<RuntimeEnvironment, 'window' | 'document' | 'startInterval' | 'cancelInterval'> {
  /** Time between two looks at the connection, in ms. */
  intervalMs: number;
  connected(event: GamepadEvent): void;
  disconnected(event: GamepadEvent): void;
  keyboard(event: KeyboardEvent): void;
  pointerDown(event: PointerEvent): void;
  pointerMove(event: PointerEvent): void;
  nativePresence(presence: NativeGamepadPresence): void;
  checkConnection(): void;
}

/** Listens for controllers that come and go, and for the devices that take over from them. */
export interface GamepadPresenceSession {
  start(): void;
  release(): void;
  readonly active: boolean;
}

export function createGamepadPresenceSession(deps: GamepadPresenceSessionDeps): GamepadPresenceSession {
  const { window, document } = deps;
  let generation = 0;
  const releases: (() => void)[] = [];

  function listen<Details extends Event>(
    target: EventTarget,
    type: string,
    listener: (event: Details) => void,
    capture = false,
  ): void {
    target.addEventListener(type, listener as EventListener, { capture });
    releases.push(() => target.removeEventListener(type, listener as EventListener, { capture }));
  }

  function followDesktop(): void {
    const desktop = window.QuorravelDesktop;
    const started = generation;
    const report = (presence: NativeGamepadPresence | null): void => {
      // The answer may come after the release, or after a new start that has asked for itself.
      if (presence && started === generation) deps.nativePresence(presence);
    };
    const unsubscribe = desktop?.onNativeGamepadPresence?.(report);
    if (unsubscribe) releases.push(unsubscribe);
    desktop?.getNativeGamepadPresence?.().then(report, () => {});
  }

  function release(): void {
    if (releases.length === 0) return;
    generation++;
    for (const end of releases.splice(0)) end();
  }

  return {
    get active() {
      return releases.length > 0;
    },
    start() {
      if (releases.length > 0) return;
      generation++;
      listen(window, 'gamepadconnected', deps.connected);
      listen(window, 'gamepaddisconnected', deps.disconnected);
      listen(document, 'keydown', deps.keyboard, true);
      listen(document, 'pointerdown', deps.pointerDown, true);
      listen(document, 'pointermove', deps.pointerMove, true);
      followDesktop();
      const timer = deps.startInterval(deps.checkConnection, deps.intervalMs);
      releases.push(() => deps.cancelInterval(timer));
    },
    release,
  };
}
