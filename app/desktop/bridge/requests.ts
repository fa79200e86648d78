/*
 * Answers the requests that the bridge sends from the page. A table maps each channel to a
 * handler, most of them made by wrapping an operation in a check of the sender. The table's keys
 * are also the type of channel names that the bridge's script uses, so a name missing on this side
 * doesn't compile there. `createRequestHandler` builds the table once and looks each request up in
 * it.
 */
import { proxyApiRequest } from '../api-proxy';
import type { FileBrowser } from '../controller/file-browser';
import type { GamepadPresenceMonitor } from '../controller/gamepad-presence';
import type { DisplayModeFile } from '../display-mode';
import type { BuildInfo } from '../distribution/build-info';
import type { Steam } from '../distribution/steam';
import type { Updater } from '../distribution/updater';
import type { GameWindow } from '../game-window';
import { APP_URL } from '../settings';
import type { PageOptions, Sender } from '../shell/shell';
import type { BrowserSignIn } from '../sign-in/browser-sign-in';
import type { DirectAccount } from '../sign-in/direct-account';
import type { StorageMigration } from '../storage-migration';

/**
 * Many methods of these objects are handed over detached, as in `open(signIn.openAuthWindow)`, so
 * they must work without `this`.
 */
export interface RequestDeps {
  build: BuildInfo;
  apiOrigin: string;
  gameWindow: GameWindow;
  displayMode: DisplayModeFile;
  signIn: BrowserSignIn;
  account: DirectAccount;
  gamepads: GamepadPresenceMonitor;
  files: FileBrowser;
  steam: Steam;
  updater: Updater;
  migration: StorageMigration;
  quit(): void;
}

/**
 * The arguments are what the page sent; their types are not checked before the operation gets
 * them.
 */
type Handler<Answer = unknown> = (sender: Sender, args: unknown[]) => Answer;

/** Every request of the bridge: who may make it, and what answers it. */
function requestTable(deps: RequestDeps) {
  const { gameWindow, displayMode, signIn, account, files, steam, updater, migration } = deps;
  // Both must hold: the request comes from the game window, and that window shows one of the app's
  // own pages. After navigating elsewhere the same window is refused.
  const isAuthorizedMainRenderer = (sender: Sender) =>
    gameWindow.isSender(sender) && sender.address.startsWith(APP_URL);

  // Called in three steps: first who is accepted, then which operation, and last, for each
  // request, the sender and arguments. `subject` only words the error, so `'API'` gives
  // "Unauthorized API request".
  const from =
    (isAccepted: (sender: Sender) => boolean, subject = '') =>
    <Answer>(operation: (...args: unknown[]) => Answer): Handler<Answer> =>
    (sender, args) => {
      // Thrown before the operation is called, so a refused request has no effect.
      if (!isAccepted(sender)) throw new Error(`Unauthorized ${subject} request`);
      return operation(...args);
    };
  // Looks at nothing about the sender, so an operation wrapped in it answers whichever page the
  // request came from.
  const open = from(() => true);
  const forApi = from(isAuthorizedMainRenderer, 'API');
  const forFiles = from(isAuthorizedMainRenderer, 'file browser');
  // Here being the game window is enough, whatever address it shows.
  const forUpdates = from(gameWindow.isSender, 'updater');
  const forAccount = from(gameWindow.isSender, 'authentication');

  // Plain values and promises may both be returned. The fullscreen toggle has to wait for the
  // current state before it can ask for the opposite.
  return {
    getBuildInfo: open(() => deps.build),
    apiFetch: forApi((address, options) => proxyApiRequest(deps.apiOrigin, address, options)),
    startGoogleAuth: open(signIn.openAuthWindow),
    consumePendingGoogleAuthCredential: open(signIn.consumePendingCredential),
    refocusGame: open(() => {
      gameWindow.refocusGameWindow();
      return true;
    }),
    quitApp: open(() => {
      // The answer goes out first.
      setImmediate(deps.quit);
      return true;
    }),
    toggleNativeFullscreen: open(async () => gameWindow.setFullscreen(!(await gameWindow.isFullscreen()))),
    setNativeFullscreen: open((enabled) => gameWindow.setFullscreen(enabled === true)),
    isNativeFullscreen: open(gameWindow.isFullscreen),
    setDisplayModePreference: open(displayMode.saveDisplayMode),
    getDisplayModePreference: open(displayMode.getSavedDisplayMode),
    getNativeGamepadPresence: open(deps.gamepads.getNativeGamepadPresence),

    'fileBrowser.getRoots': forFiles(files.getRoots),
    'fileBrowser.list': forFiles(files.list),
    'fileBrowser.preview': forFiles(files.preview),
    'fileBrowser.read': forFiles(files.read),

    'updates.start': forUpdates(updater.startDirectUpdater),
    'updates.getStatus': forUpdates(updater.getStatus),

    'directAuth.exchangeGoogleCredential': forAccount(account.exchangeDirectGoogleCredential),
    'directAuth.restore': forAccount(account.restore),
    'directAuth.getAccessToken': forAccount(account.getDirectAccessToken),
    'directAuth.refreshAccessToken': forAccount(account.refreshAccessToken),
    'directAuth.signOut': forAccount(account.signOutDirectSession),

    'steam.isAvailable': open(steam.isAvailable),
    'steam.getPlayer': open(steam.getPlayer),
    'steam.getSteamAuthTicket': open(steam.getSteamAuthTicket),
    'steam.unlockAchievement': open(steam.unlockAchievement),
    'steam.isAchievementUnlocked': open(steam.isAchievementUnlocked),
    'steam.setStatInt': open(steam.setStatInt),
    'steam.getStatInt': open(steam.getStatInt),

    'migration.snapshot': (sender) => (gameWindow.isSender(sender) ? migration.snapshot() : null),
    'migration.copied': (sender, [count]) => {
      // The migration channels pass over other senders quietly. A window that got null for its
      // snapshot may still report a count of 0, and that must not mark the migration as completed.
      if (gameWindow.isSender(sender)) migration.markStorageMigrationCompleted(count);
    },
  } satisfies Record<string, Handler>;
}

/**
 * `satisfies` keeps the literal keys of the table. Annotating its result as a `Record<string,
 * Handler>` would widen this type to `string` and lose the check on channel names.
 */
export type RequestChannel = keyof ReturnType<typeof requestTable>;

/**
 * The result finds the handler by channel and returns its answer as it is, so a promise is left
 * for the caller to await. Refusals and unknown channels throw at once.
 */
export function createRequestHandler(deps: RequestDeps): PageOptions['onRequest'] {
  // A `Map` has no inherited keys: a channel called `constructor` is unknown here, while a plain
  // object would find something under that name.
  const handlers = new Map<string, Handler>(Object.entries(requestTable(deps)));
  return (sender, channel, args) => {
    const handler = handlers.get(channel);
    if (!handler) throw new Error(`Unknown request: ${channel}`);
    return handler(sender, args);
  };
}
