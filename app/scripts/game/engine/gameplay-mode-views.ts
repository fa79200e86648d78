export interface GameplayBodyModes {
  versus: boolean;
  coop: boolean;
  deathmatch: boolean;
  survival: boolean;
  inferno: boolean;
}

const BODY_MODES: readonly (keyof GameplayBodyModes)[] = [
  'versus',
  'coop',
  'deathmatch',
  'survival',
  'inferno',
];

/** Set by the layout of the two versus boards. */
const VERSUS_LAYOUT_PROPERTIES = [
  '--versus-player-x',
  '--versus-player-width',
  '--versus-panel-left',
  '--versus-panel-right',
] as const;

export interface GameplayModeViewDeps {
  document: Document;
  mountMouseAim(): void;
  releaseMouseAim(): void;
  /** `fresh` when the view was not in the page before. */
  mountOpponent(document: Document): { fresh: boolean };
  releaseOpponent(document: Document): void;
  renderOpponentPanel(): void;
  bindOpponentPointer(): void;
  releaseOpponentPointer(): void;
  releaseOpponentRenderState(): void;
  mountQuickWheel(document: Document): void;
  releaseQuickWheel(document: Document): void;
  applyI18n(): void;
}

/** The views that only some modes have, and the marks by which the styles know the mode. */
export interface GameplayModeViewSession {
  ensureVersus(): void;
  releaseVersus(): void;
  activateViews(game: { demo: boolean; versus: boolean; coop: boolean }): void;
  setBodyModes(modes: GameplayBodyModes): void;
  clearBodyModes(): void;
}

export function createGameplayModeViewSession(deps: GameplayModeViewDeps): GameplayModeViewSession {
  const { document } = deps;

  function ensureVersus() {
    if (deps.mountOpponent(document).fresh) {
      deps.applyI18n();
      // Without a data channel no board sample comes that would draw it.
      deps.renderOpponentPanel();
    }
    deps.bindOpponentPointer();
    deps.mountQuickWheel(document);
  }

  // Every release runs, whatever happens to the others; then the first failure is passed on.
  function releaseVersus() {
    const failures: unknown[] = [];
    for (const release of [
      deps.releaseOpponentPointer,
      () => deps.releaseOpponent(document),
      deps.releaseOpponentRenderState,
      () => deps.releaseQuickWheel(document),
    ]) {
      try {
        release();
      } catch (error) {
        failures.push(error);
      }
    }
    if (failures.length > 0) throw failures[0];
  }

  return {
    ensureVersus,
    releaseVersus,
    activateViews({ demo, versus, coop }) {
      if (demo) deps.releaseMouseAim();
      else deps.mountMouseAim();
      if (versus) ensureVersus();
      else releaseVersus();
      if (coop) deps.mountQuickWheel(document);
    },
    setBodyModes(modes) {
      for (const mode of BODY_MODES) document.body.classList.toggle(`${mode}-mode`, Boolean(modes[mode]));
    },
    clearBodyModes() {
      for (const mode of BODY_MODES) document.body.classList.remove(`${mode}-mode`);
      for (const property of VERSUS_LAYOUT_PROPERTIES) document.body.style.removeProperty(property);
    },
  };
}
