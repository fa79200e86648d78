import type { VersusOnlineAuthSession, VersusOnlineAuthSessionDeps } from '../../versus/online-account-types';

/** Stands in for the check of the online account until matches are built: nobody is asked for one. */
export const createVersusOnlineAuthSession = (_: VersusOnlineAuthSessionDeps): VersusOnlineAuthSession => ({
  state: 'signed-out',
  authenticated: () => false,
  setState() {},
  invalidate() {},
  validate: async () => false,
});
