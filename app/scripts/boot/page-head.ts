// Runs in the page's head, before any style sheet or module.
import { API_ORIGIN, WEB_ORIGIN } from '../runtime/service-origins';
import { moveDevelopmentOrigin } from './development-origin';
import { createErrorReporter } from './error-reporter';

moveDevelopmentOrigin(window);

Object.defineProperty(window, 'QuorravelErrorReporter', {
  configurable: true,
  value: createErrorReporter({
    window,
    endpoint: `${API_ORIGIN}/errors`,
    webHost: new URL(WEB_ORIGIN).hostname,
  }),
});
