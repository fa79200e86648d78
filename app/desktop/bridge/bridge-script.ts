/*
 * Builds the object through which the page talks to the desktop side. Its requests go out through
 * `link.invoke`, and its subscriptions listen through `link.on`. Before the object is published,
 * entries of an older store are copied into `localStorage` with a blocking call, so code that
 * waits for the bridge finds them there. What the page gets is frozen, its groups included.
 */
import type { DesktopBridge } from '../../scripts/runtime/desktop-bridge-types';
import type { GamepadPresence } from '../controller/gamepad-presence';
import type { BuildInfo } from '../distribution/build-info';
import type { Push } from '../game-window';
import type { PageLink } from '../shell/shell';
import type { RequestChannel } from './requests';

/** Whatever the page may ask for must be there. */
type EveryMember = Record<keyof DesktopBridge, unknown>;

/** Publishes `QuorravelDesktop`. It runs in the page, as its source text, so it can import only types. */
export function publishDesktopBridge(link: PageLink, build: BuildInfo): void {
  // Has to stand inside the function: only the function's text reaches the page, so a constant of
  // the module would be undefined there.
  const STORE_MARKER = 'qv_desktop_protocol_migration_v1';
  const ignore = () => {};

  // Binds a channel and forwards all arguments unchanged. The `RequestChannel` type makes a
  // misspelt channel a compile error.
  const request =
    (channel: RequestChannel) =>
    (...args: unknown[]) =>
      link.invoke(channel, ...args);

  // `pass` decides what the callback gets, by default the pushed value as it is. Something other
  // than a function subscribes to nothing, and the caller still gets a function back.
  const subscription =
    (
      push: Push,
      pass: (callback: (value?: unknown) => void, value: unknown) => void = (to, value) => to(value),
    ) =>
    (callback: unknown) =>
      typeof callback === 'function' ? link.on(push, (value) => pass(callback as () => void, value)) : ignore;

  function copyLegacyStore(): void {
    // Blocks on purpose: an asynchronous answer would arrive after the bridge is published.
    const snapshot = link.invokeBlocking('migration.snapshot' satisfies RequestChannel);
    // Without a snapshot, a set marker ends the matter. Without either, the code goes on with no
    // entries, sets the marker and reports 0. A snapshot that does arrive is copied even when the
    // marker is set, and overwrites equal keys.
    if (!snapshot && localStorage.getItem(STORE_MARKER) === '1') return;
    const entries = Object.entries(snapshot ?? {}).filter(([, value]) => typeof value === 'string');
    for (const [key, value] of entries) localStorage.setItem(key, String(value));
    // Comes after the last write. If `setItem` throws, as on a full store, neither the marker nor
    // the report claims a finished copy.
    localStorage.setItem(STORE_MARKER, '1');
    // Nobody waits for this, so its failure is swallowed here; the `try` around the call wouldn't
    // catch a late rejection.
    request('migration.copied')(entries.length).catch(ignore);
  }

  // Forces a pushed value into shape. For example, a count of `'x'` becomes 0, and the types
  // `['xbox', 'generic']` become `['generic']`. Null gives a presence with nothing connected.
  function cleanPresence(value: unknown): GamepadPresence {
    const {
      connected,
      count,
      controllerTypes: types,
    }: Partial<Record<keyof GamepadPresence, unknown>> = value ?? {};
    return {
      connected: Boolean(connected),
      count: Number(count) || 0,
      controllerTypes: Array.isArray(types)
        ? types.filter((type) => type === 'playstation' || type === 'generic')
        : [],
    };
  }

  try {
    copyLegacyStore();
  } catch {
    // The game starts without what it couldn't bring over.
  }

  // Has a name of its own because the credential subscription below calls it too.
  const consumePendingGoogleAuthCredential = request('consumePendingGoogleAuthCredential');
  const bridge = {
    isQuorravelDesktop: true,
    build,
    getBuildInfo: request('getBuildInfo'),
    apiFetch: request('apiFetch'),
    startGoogleAuth: request('startGoogleAuth'),
    consumePendingGoogleAuthCredential,
    refocusGame: request('refocusGame'),
    quitApp: request('quitApp'),
    toggleNativeFullscreen: request('toggleNativeFullscreen'),
    // The handler takes only `true` itself for on, so a truthy 1 would turn fullscreen off if it
    // weren't converted here.
    setNativeFullscreen: (enabled: unknown) => request('setNativeFullscreen')(Boolean(enabled)),
    isNativeFullscreen: request('isNativeFullscreen'),
    setDisplayModePreference: request('setDisplayModePreference'),
    getDisplayModePreference: request('getDisplayModePreference'),
    getNativeGamepadPresence: request('getNativeGamepadPresence'),

    onNativeFullscreenChanged: subscription('fullscreen'),
    onNativeWindowFocusChanged: subscription('focus'),
    onGoogleAuthCredential: subscription('authCredential', (callback, credential) => {
      // The callback goes first: if it throws, the pending credential isn't consumed here.
      // Otherwise it is taken and its answer dropped, since the page already has it.
      callback(credential);
      consumePendingGoogleAuthCredential().catch(ignore);
    }),
    onGoogleAuthCancelled: subscription('authCancelled', (callback) => callback()),
    onNativeGamepadPresence: subscription('gamepadPresence', (callback, value) =>
      callback(cleanPresence(value)),
    ),

    fileBrowser: {
      getRoots: request('fileBrowser.getRoots'),
      list: request('fileBrowser.list'),
      preview: request('fileBrowser.preview'),
      read: request('fileBrowser.read'),
    },
    updates: {
      start: request('updates.start'),
      getStatus: request('updates.getStatus'),
      onStatus: subscription('updateStatus'),
    },
    directAuth: {
      exchangeGoogleCredential: request('directAuth.exchangeGoogleCredential'),
      restore: request('directAuth.restore'),
      getAccessToken: request('directAuth.getAccessToken'),
      refreshAccessToken: request('directAuth.refreshAccessToken'),
      signOut: request('directAuth.signOut'),
    },
    steam: {
      isAvailable: request('steam.isAvailable'),
      getPlayer: request('steam.getPlayer'),
      getSteamAuthTicket: request('steam.getSteamAuthTicket'),
      unlockAchievement: request('steam.unlockAchievement'),
      isAchievementUnlocked: request('steam.isAchievementUnlocked'),
      setStatInt: request('steam.setStatInt'),
      getStatInt: request('steam.getStatInt'),
    },
  };
  // `Object.freeze` isn't deep, so groups such as `updates` need their own. Primitive members pass
  // through it unchanged.
  for (const member of Object.values(bridge)) Object.freeze(member);
  // Writable, since a bot's window, which stands on this one, hides it behind its own.
  Object.assign(window, { QuorravelDesktop: Object.freeze(bridge satisfies EveryMember) });
}
