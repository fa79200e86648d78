/**
 * Says in Chinese that an internet connection is needed.
 */
export const network = {
  'network.featureUnavailable': '需要连接互联网',
} as const;
