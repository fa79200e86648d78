export type LevelScreenModules = typeof import('./level-modules');

export interface EditorLevelControllerModules {
  modules: LevelScreenModules;
  gamepadPanelModule: typeof import('../controls/gamepad-panel-navigation');
  levelScreenModule: typeof import('./screen-controller');
}

export const loadLevelScreenModules = (): Promise<LevelScreenModules> => import('./level-modules');

/** May be called ahead of a visit, which then has nothing to wait for. */
export async function loadEditorLevelControllerModules(): Promise<EditorLevelControllerModules> {
  const [modules, gamepadPanelModule, levelScreenModule] = await Promise.all([
    loadLevelScreenModules(),
    import('../controls/gamepad-panel-navigation'),
    import('./screen-controller'),
  ]);
  return { modules, gamepadPanelModule, levelScreenModule };
}

/** What the factory of this name, in the module of this role, is made from. */
export type DepsOf<
  Role extends keyof LevelScreenModules,
  Factory extends keyof LevelScreenModules[Role],
> = LevelScreenModules[Role][Factory] extends (deps: infer Deps) => unknown ? Deps : never;
