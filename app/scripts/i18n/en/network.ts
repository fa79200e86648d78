/**
 * The English reason shown when a feature needs a connection.
 */
export const network = {
  'network.featureUnavailable': 'Requires an Internet connection',
} as const;
