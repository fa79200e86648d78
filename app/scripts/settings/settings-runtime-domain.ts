/*
 * Puts together the parts of one visit to the settings screen: the statistics dialog, the
 * navigation, the controls and the controller that opens and closes the screen. The parts reach
 * one another through closures, so one may be created before another that it calls later. All of
 * them draw on the same ports. The session panel is kept here because it is built only when first
 * needed and dropped when the screen closes.
 */
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import {
  createSettingsSessionPanel,
  type SessionPanelDeps,
  type SettingsSessionPanel,
} from './session-panel';
import {
  createSettingsControls,
  type SettingsControls,
  type SettingsControlsDeps,
} from './settings-controls';
import {
  createSettingsNavigation,
  type SettingsGamepad,
  type SettingsNavigation,
} from './settings-navigation';
import {
  createSettingsScreenController,
  type SettingsScreenController,
  type SettingsScreenControllerDeps,
} from './settings-screen-controller';
import {
  createStatisticsDialog,
  type StatisticsDialog,
  type StatisticsDialogDeps,
} from './statistics/statistics-dialog';

/** What the screen needs of the game. Everything is read when it is used. */
export interface SettingsRuntimePorts
  extends Pick<
      RuntimeEnvironment,
      'window' | 'document' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'
    >,
    Omit<SettingsControlsDeps, 'isOpen' | 'close' | 'syncPointer' | 'bindSessionView'>,
    Omit<SettingsScreenControllerDeps, 'navigation' | 'controls' | 'updateSessionPanel' | 'onClosed'> {
  playMoveSound(): void;
  savePublicNameEdit(): unknown;
  gamepad: SettingsGamepad;
  bindSessionView(section: HTMLElement, options: { openStats(): void; signal: AbortSignal }): void;
  sessionPanelDeps: Omit<SessionPanelDeps, 'document'>;
  statistics: Omit<StatisticsDialogDeps, 'window' | 'document'>;
  /** Forgets this domain: the next visit gets one of its own. */
  onClose(): void;
}

/** One visit of the settings screen. */
export interface SettingsRuntimeDomain {
  navigation: SettingsNavigation;
  controls: SettingsControls;
  screen: SettingsScreenController;
  statistics: StatisticsDialog;
  updateSessionPanel(): void;
}

export function createSettingsRuntimeDomain(ports: SettingsRuntimePorts): SettingsRuntimeDomain {
  const { window, document } = ports;
  let sessionPanel: SettingsSessionPanel | null = null;

  function updateSessionPanel(): void {
    // Without the user element in the page there is nothing to fill, so no panel is created and
    // navigation isn't touched.
    if (!document.getElementById('settings-session-user')) return;
    // One panel serves the whole visit: later calls reuse it until closing sets it back to null.
    sessionPanel ??= createSettingsSessionPanel({ ...ports.sessionPanelDeps, document });
    sessionPanel.update();
    // `navigation` is a const declared further down, so calling this before the factory has
    // created it would throw.
    navigation.followControls();
  }

  const statistics = createStatisticsDialog({ ...ports.statistics, window, document });
  const navigation = createSettingsNavigation({
    document,
    computedStyle: (element) => window.getComputedStyle(element),
    now: () => window.performance.now(),
    playMoveSound: ports.playMoveSound,
    isPublicNameEditing: ports.isPublicNameEditing,
    savePublicNameEdit: ports.savePublicNameEdit,
    cancelPublicNameEdit: ports.cancelPublicNameEdit,
    gamepad: ports.gamepad,
    statistics,
  });
  // What follows the spread wins over the port of the same name, which matters for
  // `bindSessionView`: the controls pass a bare signal, while the port wants an options object.
  const controls = createSettingsControls({
    ...ports,
    // The class name is the one that the screen controller sets and removes; change both together.
    // A missing start screen counts as closed.
    isOpen: () => document.getElementById('start-screen')?.classList.contains('settings-open') ?? false,
    // The arrow is needed: `screen` doesn't exist yet, and reading `screen.close` here would
    // throw.
    close: () => screen.close(),
    syncPointer: navigation.syncPointer,
    bindSessionView: (section, signal) =>
      ports.bindSessionView(section, { openStats: statistics.open, signal }),
  });
  const screen: SettingsScreenController = createSettingsScreenController({
    ...ports,
    navigation,
    controls,
    updateSessionPanel,
    // Runs after the view has been released, so the dialog closes without giving focus back.
    // `onClose` comes last, when nothing of this visit is left to tidy.
    onClosed() {
      statistics.close({ returnFocus: false });
      sessionPanel = null;
      ports.onClose();
    },
  });

  return { navigation, controls, screen, statistics, updateSessionPanel };
}
