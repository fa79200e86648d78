/*
 * Keeps four controllers of one visit in a private record and shows them through getters that read
 * null while one is missing. `mountControllers` makes three of them and `mountScreen` the fourth,
 * so the two can run at different times. `release` drops the screen along with the rest but
 * doesn't close it, so a caller that has to close it calls `takeScreen` first.
 */
import type * as save from '../persistence/save-controller';
import type * as play from '../playtest/play-flow';
import type * as playReturn from '../playtest/play-return';
import type * as screen from './screen-controller';

interface Flows {
  screen: screen.EditorLevelScreenController;
  playReturn: playReturn.EditorPlayReturnController;
  save: save.EditorSaveController;
  play: play.EditorPlayFlow;
}

/** Null while no level screen is mounted. */
export type EditorLevelFlows = { readonly [Name in keyof Flows]: Flows[Name] | null };

/** Holds the flows of one visit to the level screen. Each `mount` makes only what is missing. */
export interface EditorLevelFlowSession extends EditorLevelFlows {
  mountControllers(
    modules: { playReturn: typeof playReturn; save: typeof save; play: typeof play },
    ports: {
      playReturn: playReturn.EditorPlayReturnPorts;
      save: save.EditorSavePorts;
      play: play.EditorPlayFlowPorts;
    },
  ): void;
  mountScreen(module: typeof screen, ports: screen.EditorLevelScreenPorts): void;
  /** Hands the screen out and forgets it, so that it is closed only once. */
  takeScreen(): Flows['screen'] | null;
  release(): void;
}

export function createEditorLevelFlowSession(): EditorLevelFlowSession {
  let held: Partial<Flows> = {};
  return Object.freeze<EditorLevelFlowSession>({
    mountControllers(modules, ports) {
      held.playReturn ??= modules.playReturn.createEditorPlayReturnController(ports.playReturn);
      held.save ??= modules.save.createEditorSaveController(ports.save);
      held.play ??= modules.play.createEditorPlayFlow(ports.play);
    },
    mountScreen(module, ports) {
      held.screen ??= module.createEditorLevelScreenController(ports);
    },
    takeScreen() {
      const taken = held.screen ?? null;
      // Forgotten before the caller can close it, so a second call, even one made during the
      // closing, gets null.
      held.screen = undefined;
      return taken;
    },
    release() {
      // Has to come before the record is replaced, which would lose the controller that holds the
      // pending resize.
      held.playReturn?.cancelPendingResize();
      held = {};
    },
    get screen() {
      return held.screen ?? null;
    },
    get playReturn() {
      return held.playReturn ?? null;
    },
    get save() {
      return held.save ?? null;
    },
    get play() {
      return held.play ?? null;
    },
  });
}
