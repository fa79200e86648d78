/*
 * Switches the bot on and off and changes its level by writing to the shared run mode, which is
 * the state that the other methods read back. Except in a reset, switching goes through setMode,
 * which checks permission, drops unfinished movement and decisions, and mirrors the flag in a
 * class on the body. The regular update hands time on to the movement while the bot is on, and
 * withdraws the bot once permission is gone.
 */
import { isGameShown } from '../../runtime/start-screen';
import type { BotLevel, RunMode } from '../engine/types';
import type { BotModeController } from './automated-play-types';
import { BOT_LEVELS, isBotLevel } from './bot-skills';

export interface BotModeDeps {
  document: Document;
  runMode: Pick<RunMode, 'adminBot' | 'adminBotLevel' | 'demo'>;
  /** This instance plays a bot opponent. */
  isBotRunner(): boolean;
  canUseTestingShortcuts(): boolean;
  resetMovement(): void;
  /** The falling piece is planned again. */
  invalidatePiece(): void;
  resetForecast(): void;
  ensureForecast(): void;
  resetDecisions(): void;
  /** Cards and reels are thought over again. */
  clearOffers(): void;
  cancelKeyboard(): void;
  cancelMouse(): void;
  /** Sets the bot's clock to the present. */
  resetSimulationTime(): void;
  announce(text: string): void;
  updateMovement(delta: number): void;
}

const BODY_CLASS = 'admin-bot-mode';

/** For administrators, and the same in every language. */
const ANNOUNCEMENTS: Readonly<Record<BotLevel | 'off', string>> = {
  beginner: 'BOT MODE PRINCIPIANTE',
  intermediate: 'BOT MODE INTERMEDIO',
  expert: 'BOT MODE EXPERT',
  off: 'BOT MODE OFF',
};

export function createAdminBotModeController(deps: BotModeDeps): BotModeController {
  const { document, runMode } = deps;

  const isAllowed = (): boolean => !runMode.demo && (deps.isBotRunner() || deps.canUseTestingShortcuts());

  const announcement = (): string =>
    ANNOUNCEMENTS[runMode.adminBot ? runMode.adminBotLevel : 'off'] ?? ANNOUNCEMENTS.expert;

  function setMode(enabled: boolean, { announce = true } = {}): boolean {
    // A request to switch on can still end in off, during a demo for instance. The steps below
    // then run as for switching off, so callers must go by the returned value.
    const isOn = enabled && isAllowed() && isGameShown(document);
    runMode.adminBot = isOn;
    deps.resetMovement();
    deps.resetDecisions();
    if (isOn) {
      deps.cancelKeyboard();
      deps.cancelMouse();
      deps.ensureForecast();
    }
    document.body.classList.toggle(BODY_CLASS, isOn);
    if (announce) deps.announce(announcement());
    return isOn;
  }

  function setLevel(level: string): boolean {
    if (!isBotLevel(level)) return false;
    // Choosing the present level again leaves running plans alone. A real change discards them,
    // because they were made with the old level's skill.
    if (level === runMode.adminBotLevel) return true;
    runMode.adminBotLevel = level;
    deps.invalidatePiece();
    deps.clearOffers();
    return true;
  }

  return Object.freeze<BotModeController>({
    levels: BOT_LEVELS,
    announcement,
    setLevel,
    setMode,
    cycle() {
      // From off this gives 0, the weakest level. From the strongest of three it gives 2 + 1 = 3,
      // which is past the end, so the bot goes off.
      const next = runMode.adminBot ? BOT_LEVELS.indexOf(runMode.adminBotLevel) + 1 : 0;
      const level = BOT_LEVELS[next];
      if (!level) return setMode(false);
      setLevel(level);
      return setMode(true);
    },
    reset() {
      // Written directly instead of through setMode, so nothing is announced.
      runMode.adminBot = false;
      deps.resetSimulationTime();
      deps.resetMovement();
      deps.resetForecast();
      deps.resetDecisions();
      document.body.classList.remove(BODY_CLASS);
    },
    update(delta) {
      if (!runMode.adminBot) return;
      // Asked again on each update, as a demo may have begun since the bot was switched on.
      if (isAllowed()) deps.updateMovement(delta);
      else setMode(false, { announce: false });
    },
  });
}
