/**
 * English loading steps, along with the message for a browser without 3D graphics, which tells the
 * player how to get further.
 */
export const loading = {
  'loading.editor': 'LOADING EDITOR',
  'loading.level': 'PREPARING LEVEL',
  'loading.assets': 'PREPARING RESOURCES',
  'loading.board': 'BUILDING BOARD',
  'loading.ready': 'READY',
  'loading.noGraphics':
    'This browser draws nothing in 3D, so no level can start. Switch on its hardware acceleration (WebGL), or play in another browser.',
} as const;
