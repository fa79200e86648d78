/**
 * Holds the Spanish word for closing a view.
 */
export const ui = {
  'ui.close': 'Cerrar',
} as const;
