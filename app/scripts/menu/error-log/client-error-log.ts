/*
 * Stands in for the error log session and loads its module on demand. Until a session exists,
 * mounting, releasing and syncing do nothing; the session mounts itself when it first follows the
 * mode.
 */
import { createLazyRuntimeResource } from '../../runtime/lazy-runtime-resource';
import type { ClientErrorLogController, ClientErrorLogDeps } from './client-error-log-types';

/** The log itself is loaded once an administrator switches the mode on: players never see it. */
export function createClientErrorLogController(deps: ClientErrorLogDeps): ClientErrorLogController {
  const log = createLazyRuntimeResource({
    loadModule: () => import('./client-error-log-session'),
    create: ({ createClientErrorLogSession }) => createClientErrorLogSession(deps),
  });

  async function followAdminMode(): Promise<void> {
    // An existing session hears of every switch, also to off, so that it can drop its reports.
    // Without one, only an active mode is worth loading it.
    const session = log.current() ?? (deps.isAdminActive() ? await log.load() : null);
    session?.followAdminMode();
  }
  const onAdminMode = () => void followAdminMode();
  deps.document.addEventListener('qv-admin-mode-changed', onAdminMode);

  return {
    mount: () => log.current()?.mount(),
    release: () => log.current()?.release(),
    sync: () => log.current()?.sync(),
    dispose() {
      deps.document.removeEventListener('qv-admin-mode-changed', onAdminMode);
      log.current()?.release();
    },
  };
}
