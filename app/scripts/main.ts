// The page's one module. The game's runtime starts here once it is put together; until then the loading
// screen stands.
import { version } from '../../package.json';

Object.assign(window, { QUORRAVEL_VERSION: version });
