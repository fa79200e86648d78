// Loaded at start: the guides themselves come with the level screen, so only their types are imported here.
import type { LevelTimeEstimate } from './estimate/time-estimator';
import type { EditorSliderGuide } from './slider-guide';
import type * as speedModule from './speed-guide';
import type * as timeModule from './time-guide';
import type * as varietyModule from './variety-guide';

/**
 * Only the members that mounting uses, so a caller can pass whole modules or small substitutes.
 */
export interface EditorGuideModules {
  speed: Pick<typeof speedModule, 'createEditorSpeedGuide'>;
  variety: Pick<typeof varietyModule, 'createEditorVarietyGuide' | 'effectiveBlockVarietyTypeCount'>;
  time: Pick<typeof timeModule, 'createEditorTimeGuide'>;
}

export interface EditorGuideDeps {
  speed: speedModule.EditorSpeedGuideDeps;
  variety: varietyModule.EditorVarietyGuideDeps;
  time: timeModule.EditorTimeGuideDeps;
}

/** Holds the three guides for one visit of the level screen. Outside a visit, its operations do nothing. */
export interface EditorLevelGuidesSession {
  /**
   * This and the three below are null before mounting and after release, so callers must check at
   * each use and not keep the value beyond a visit.
   */
  readonly speed: EditorSliderGuide | null;
  readonly variety: varietyModule.EditorVarietyGuide | null;
  readonly time: timeModule.EditorTimeGuide | null;
  readonly effectiveVarietyTypeCount: typeof varietyModule.effectiveBlockVarietyTypeCount | null;
  /** Keeps the guides that exist. */
  mount(modules: EditorGuideModules, dependencies: EditorGuideDeps): void;
  /**
   * Closes open guides at once and forgets them, so the next mount creates new ones. Calling it
   * twice does no harm.
   */
  release(): void;
  /** What an open guide tells depends on the whole level. */
  refresh(): void;
  showSpeed: EditorSliderGuide['show'];
  hideSpeed: EditorSliderGuide['hide'];
  positionSpeed(): void;
  showVariety: EditorSliderGuide['show'];
  hideVariety: EditorSliderGuide['hide'];
  positionVariety(): void;
  showTime: EditorSliderGuide['show'];
  hideTime: EditorSliderGuide['hide'];
  positionTime(): void;
  activeSpecialVarietyPercents(): number[];
  updateVarietyValueLabel(input?: HTMLInputElement | null): void;
  missionTimeEstimateDetails(): LevelTimeEstimate | undefined;
}

/**
 * The state is these four variables. The object returned is frozen, yet its getters and methods
 * read the variables when called, so callers may hold it from the start and across visits.
 */
export function createEditorLevelGuidesSession(): EditorLevelGuidesSession {
  let speed: EditorLevelGuidesSession['speed'] = null;
  let variety: EditorLevelGuidesSession['variety'] = null;
  let time: EditorLevelGuidesSession['time'] = null;
  let typeCount: EditorLevelGuidesSession['effectiveVarietyTypeCount'] = null;

  return Object.freeze<EditorLevelGuidesSession>({
    get speed() {
      return speed;
    },
    get variety() {
      return variety;
    },
    get time() {
      return time;
    },
    get effectiveVarietyTypeCount() {
      return typeCount;
    },
    mount(modules, dependencies) {
      // An existing guide keeps the dependencies it was created with, and those passed by a
      // repeated mount are ignored for it. If one factory throws, mounting again creates only the
      // guides still missing.
      speed ??= modules.speed.createEditorSpeedGuide(dependencies.speed);
      variety ??= modules.variety.createEditorVarietyGuide(dependencies.variety);
      time ??= modules.time.createEditorTimeGuide(dependencies.time);
      // Assigned on every mount, unlike the guides, as it is a plain function without state to
      // preserve.
      typeCount = modules.variety.effectiveBlockVarietyTypeCount;
    },
    release() {
      // Hiding has to come before the references are cleared, since afterwards nothing here could
      // reach an open guide or its pending timers.
      for (const guide of [speed, variety, time]) guide?.hide({ immediate: true });
      speed = variety = time = typeCount = null;
    },
    refresh() {
      // Passed on to all three, whether open or not: a guide decides itself what a refresh means
      // for it.
      for (const guide of [speed, variety, time]) guide?.refresh();
    },
    // Written as arrows so that the guide is looked up at each call: a handler registered before
    // mounting works as soon as the guide exists.
    showSpeed: (input) => speed?.show(input),
    hideSpeed: (options) => speed?.hide(options),
    positionSpeed: () => speed?.position(),
    showVariety: (input) => variety?.show(input),
    hideVariety: (options) => variety?.hide(options),
    positionVariety: () => variety?.position(),
    showTime: (input) => time?.show(input),
    hideTime: (options) => time?.hide(options),
    positionTime: () => time?.position(),
    // An empty list outside a visit means that no specials count, so callers need no null check.
    activeSpecialVarietyPercents: () => variety?.activeSpecialPercents() ?? [],
    updateVarietyValueLabel: (input) => variety?.updateValueLabel(input),
    // Undefined outside a visit, which callers must tell apart from an estimate of zero.
    missionTimeEstimateDetails: () => time?.estimate(),
  });
}
