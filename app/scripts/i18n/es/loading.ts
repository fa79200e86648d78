/**
 * Words the loading steps in Spanish, from the editor or level to the finished board, and the
 * message for a browser without 3D drawing, where no level can start.
 */
export const loading = {
  'loading.editor': 'CARGANDO EDITOR',
  'loading.level': 'PREPARANDO NIVEL',
  'loading.assets': 'PREPARANDO RECURSOS',
  'loading.board': 'CONSTRUYENDO TABLERO',
  'loading.ready': 'LISTO',
  'loading.noGraphics':
    'Este navegador no dibuja en 3D, así que ningún nivel puede empezar. Activa su aceleración por hardware (WebGL) o juega en otro navegador.',
} as const;
