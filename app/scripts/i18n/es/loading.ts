export const loading = {
  'loading.editor': 'CARGANDO EDITOR',
  'loading.level': 'PREPARANDO NIVEL',
  'loading.assets': 'PREPARANDO RECURSOS',
  'loading.board': 'CONSTRUYENDO TABLERO',
  'loading.ready': 'LISTO',
} as const;
