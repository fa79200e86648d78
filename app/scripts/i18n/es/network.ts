/**
 * Says in Spanish that a feature needs an Internet connection.
 */
export const network = {
  'network.featureUnavailable': 'Requiere conexión a Internet',
} as const;
