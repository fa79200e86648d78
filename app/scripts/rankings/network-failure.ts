/** Whether a request never reached the server, rather than being turned down by it. */
export const isNetworkFailure = (error: unknown, navigator: Pick<Navigator, 'onLine'>): boolean =>
  navigator.onLine === false || (error as Error | null)?.name === 'TypeError';
