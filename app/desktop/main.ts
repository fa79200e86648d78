// The desktop game's main process: the order in which everything starts and ends.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import open from 'open';
import { findChromium } from '../../tools/chromium.ts';
import { answerAppRequest } from './app-files';
import { publishDesktopBridge } from './bridge/bridge-script';
import { createRequestHandler } from './bridge/requests';
import { createFileBrowser } from './controller/file-browser';
import { createGamepadPresenceMonitor, loadHidEnumeration } from './controller/gamepad-presence';
import { createDisplayModeFile } from './display-mode';
import { installedVersion, resolveBuildInfo } from './distribution/build-info';
import { createSteam, initSteam } from './distribution/steam';
import { createUpdater } from './distribution/updater';
import { createGameWindow, WINDOW_LOOK } from './game-window';
import { messageOf } from './helpers';
import { findInstallation } from './installation';
import { readServiceSettings } from './settings';
import { launchChromiumShell } from './shell/chromium-shell';
import { takeInstanceLock } from './shell/instance-lock';
import { registerLinkHandler } from './shell/link-handler';
import { pageScript, type Shell } from './shell/shell';
import { loadSystemEncryption } from './shell/string-encryption';
import { createBrowserSignIn, findProtocolUrl } from './sign-in/browser-sign-in';
import { createDirectAccount } from './sign-in/direct-account';
import { createStorageMigration } from './storage-migration';

const installation = await findInstallation(process.env, import.meta.url);
const { appFolder, profileFolder, development, automated, command } = installation;
const settings = readServiceSettings(process.env);
const { apiOrigin, webOrigin } = settings;
const listHidDevices = await loadHidEnumeration();
const build = resolveBuildInfo(process.env, appFolder);
/**
 * Steam is started only for a build that has it. Otherwise `createSteam` is given null, and the
 * wiring below uses `steam` the same way in both cases.
 */
const steam = createSteam(build.steam ? await initSteam(build.appId) : null);

/** An automated run shows nothing: whoever started it is told the address. */
const openExternal = async (address: string) =>
  automated ? process.send?.({ open: address }) : open(address);

const displayMode = createDisplayModeFile(profileFolder);
const gameWindow = createGameWindow({
  development,
  openExternal,
  startsFullscreen: () => !automated && displayMode.getSavedDisplayMode() === 'fullscreen',
  onClosed: () => quit(),
});
const signIn = createBrowserSignIn({ webOrigin, gameWindow, openExternal, isSteamActive: steam.isAvailable });
const gamepads = createGamepadPresenceMonitor(listHidDevices, (now) =>
  gameWindow.push('gamepadPresence', now),
);
const migration = createStorageMigration(installation);
const updater = createUpdater({
  selfUpdates: build.selfUpdates,
  development: development || automated,
  installedVersion: installedVersion(appFolder),
  // The feed's module is imported when the updater calls this, not at the start.
  loadFeed: async () =>
    (await import('./distribution/update-feed')).openUpdateFeed({ ...settings, appFolder }),
  onStatus: (state) => gameWindow.push('updateStatus', state),
  restart: () => quit({ restart: true }),
});
const onRequest = createRequestHandler({
  build,
  apiOrigin,
  gameWindow,
  displayMode,
  signIn,
  gamepads,
  steam,
  updater,
  migration,
  account: createDirectAccount({
    enabled: build.distribution === 'direct',
    apiOrigin,
    profileFolder,
    loadEncryption: loadSystemEncryption,
  }),
  files: createFileBrowser(),
  quit: () => quit(),
});

/**
 * Undefined until Chromium has started, so a signal that comes earlier makes `quit` skip the
 * browser.
 */
let shell: Shell | undefined;
let quitting = false;

/**
 * The lock comes before Chromium, whose data folder lies inside the profile, so a second start
 * leaves before it opens that folder. The callback runs in the instance that holds the lock: it
 * gets the other's arguments, passes on a sign-in link if it finds one, and refocuses the window.
 */
const releaseLock = await takeInstanceLock(profileFolder, process.argv.slice(2), (commandLine) => {
  const link = findProtocolUrl(commandLine);
  if (link) signIn.sendAuthCredential(link);
  gameWindow.refocusGameWindow();
});
if (!releaseLock) process.exit(0);
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => quit());

/**
 * Only the first call counts: later ones, such as one from the closing window, return at once and
 * their options are dropped. The order matters. The browser is waited for before a downloaded
 * update is installed, and the lock is released before the new process starts, which could
 * otherwise hand its command line to this one and leave.
 */
async function quit({ restart = false, exitCode = 0 } = {}): Promise<void> {
  if (quitting) return;
  quitting = true;
  signIn.close();
  gamepads.stopNativeGamepadPresenceMonitor();
  await shell?.quit();
  updater.installDownloaded();
  releaseLock?.();
  // `detached`, the ignored streams and `unref` let the new process outlive this one.
  if (restart) spawn(command[0], command.slice(1), { detached: true, stdio: 'ignore' }).unref();
  process.exit(exitCode);
}

try {
  const executable = findChromium();
  if (!executable)
    throw new Error('It needs Chromium, Chrome or Edge: install one, or set QUORRAVEL_CHROMIUM.');
  shell = await launchChromiumShell({
    ...WINDOW_LOOK,
    executable,
    automated,
    dataFolder: join(profileFolder, 'browser'),
  });
  // Not awaited, so the window doesn't wait for the system's tools. Failures are caught inside, so
  // no rejection goes unhandled.
  if (!automated) void registerLinkHandler(command, join(appFolder, 'assets', 'app_icon.png'));
  // Must come before the main window: until then the shell answers the game's address with an
  // empty page.
  shell.serve((address) => answerAppRequest(address, installation));
  await migration.captureLegacyFileStorage(shell);
  await gameWindow.createMainWindow(shell, { script: pageScript(publishDesktopBridge, build), onRequest });
  gamepads.startNativeGamepadPresenceMonitor();
} catch (error) {
  // Quitting during the start can lead here, because commands still waiting are rejected when the
  // browser ends. Nothing is printed then, and the `quit` below returns without changing the first
  // call's exit code.
  if (!quitting) console.error('The game window could not open.', messageOf(error));
  await quit({ exitCode: 1 });
}
