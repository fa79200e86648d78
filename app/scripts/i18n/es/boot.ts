/**
 * Words the start-up steps in Spanish: loading, looking for an update, downloading and installing
 * it, then preparing the game and refreshing its data.
 */
export const boot = {
  'boot.loading': 'Cargando',
  'boot.updating': 'Actualizando el juego',
  'boot.checkingUpdate': 'Buscando actualizaciones',
  'boot.downloadingUpdate': 'Descargando actualización',
  'boot.installingUpdate': 'Instalando actualización',
  'boot.preloading': 'Preparando el juego',
  'boot.refreshing': 'Actualizando los datos del juego',
} as const;
