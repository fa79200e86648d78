/**
 * English status lines for starting the game, with separate ones for checking, downloading and
 * installing an update.
 */
export const boot = {
  'boot.loading': 'Loading',
  'boot.updating': 'Updating the game',
  'boot.checkingUpdate': 'Checking for updates',
  'boot.downloadingUpdate': 'Downloading update',
  'boot.installingUpdate': 'Installing update',
  'boot.preloading': 'Preparing the game',
  'boot.refreshing': 'Updating game data',
} as const;
