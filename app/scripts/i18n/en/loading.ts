export const loading = {
  'loading.editor': 'LOADING EDITOR',
  'loading.level': 'PREPARING LEVEL',
  'loading.assets': 'PREPARING RESOURCES',
  'loading.board': 'BUILDING BOARD',
  'loading.ready': 'READY',
} as const;
