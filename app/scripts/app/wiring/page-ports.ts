import { createSilentMusic } from '../../audio/silent-music';
import {
  BOARD_ROWS,
  FORCE_DROP_CELLS_PER_SECOND,
  MAX_BOARD_COLS,
  MIN_BOARD_COLS,
} from '../../rules/board-tuning';
import type { RuntimeEnvironment, RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { EnvironmentPorts } from '../ports/game-ports';

/** The page's own constructors and helpers, as ports. */
export interface PagePorts extends EnvironmentPorts {
  AbortSource: typeof AbortController;
  alertDialog: (message: string) => void;
  encodeAddressPart: (text: string) => string;
  /** This instance's own window: a bot's lives in memory. */
  globalWindow: RuntimeWindow;
  location: Location;
  PageBroadcastChannel: RuntimeWindow['BroadcastChannel'];
  PageCustomEvent: RuntimeWindow['CustomEvent'];
  PageImage: RuntimeWindow['Image'];
  parent: RuntimeEnvironment['parent'];
  StyleSheetUtils: typeof CSS;
  WheelInputEvent: typeof WheelEvent;
  windowStore: Storage;
}

/** `host` is the page's real window: a bot's has no constructors of its own. */
export function createPagePorts(environment: RuntimeEnvironment, host: RuntimeWindow): PagePorts {
  const { window } = environment;
  return {
    ...environment,
    ZUZeziz: environment.ZUZeziz ?? createSilentMusic(),
    globalWindow: window,
    computedStyle: (element) => window.getComputedStyle(element),
    URL: host.URL,
    AbortSource: host.AbortController,
    PageBroadcastChannel: host.BroadcastChannel,
    PageCustomEvent: host.CustomEvent,
    PageImage: host.Image,
    WheelInputEvent: host.WheelEvent,
    StyleSheetUtils: host.CSS,
    alertDialog: (message) => host.alert(message),
    encodeAddressPart: encodeURIComponent,
  };
}

/** The surface that the page is scaled to, and the limits of a board. */
export const SURFACE = {
  GAME_W: 1920,
  GAME_H: 1080,
  MAX_GAME_PIXEL_RATIO: 1.5,
  /** For how many ms a partner's piece is brought in line with what was predicted. */
  COOP_PIECE_RECONCILE_MS: 1400,
  FORCE_DROP_CELLS_PER_SECOND,
  MAX_BOARD_COLS,
  MIN_BOARD_COLS,
  ROWS: BOARD_ROWS,
};
