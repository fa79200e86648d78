/*
 * Works out what the missions and secrets of a level demand from its block variety and special
 * spawns, and applies those demands to the configuration tab. Missions come from the mounted chips
 * when there are any to ask, otherwise from the level; secrets come from the variants that the
 * current edit scope writes. Both feed the lower bound of the variety slider and the set of
 * required specials. In the other direction, the slider and the special tiles determine which
 * blocks a new mission may name. Nothing is cached, so each call reflects the page and level as
 * they are at that moment.
 */
import type { AuthoredMission } from '../../game/outcome/types';
import { SPECIAL_SPAWN_PERCENT_STEP } from '../../game/piece/spawn/spawn-runtime-composition';
import { MATCHABLE_SPECIALS } from '../../rules/authored-cell-rules';
import {
  BLOCK_DEFS,
  type BlockDef,
  configuredStandardTypes,
  NORMAL_BLOCK_COUNT,
} from '../../rules/block-table';
import { isRecord } from '../../rules/is-record';
import type { DesignMode, EditorLevel, EditorLevelSettings, EditScope } from '../document/types';
import { activeDesignMode, levelVariant, scopeModes } from '../document/variants';
import { missionList, missionsOfList } from './chip-record';
import {
  missionBlockIndex,
  missionSpecialId,
  missionSpecialIds,
  readVariety,
  secretSpecialIds,
  secretTypes,
  specialIdOf,
  varietyFor,
} from './demands';
import { missionsOf } from './level-lists';

type Missions = readonly AuthoredMission[];
type MaybeLevel = EditorLevel | null | undefined;
type AllowedSpecials = Record<string, boolean>;

export interface EditorMissionAvailabilityPorts {
  document: Document;
  getCurrentLevel(): MaybeLevel;
  getCampaignMode(): boolean;
  getEditScope(): EditScope;
  getMissionMode(): DesignMode;
  clampSpecialSpawnChancePercent(value: unknown): number;
  roundSpecialSpawnPercent(value: unknown): number;
  specialIsActive(allowed: AllowedSpecials, id: string): boolean;
  specialPercentsForLevel(
    variant: EditorLevelSettings,
    chance: number,
    allowed: AllowedSpecials,
  ): Readonly<Record<string, number>>;
  setSliderVisual(slider: HTMLInputElement): void;
  updateVarietyValueLabel(slider: HTMLInputElement): void;
  refreshSpecialPercentControls(missions: AuthoredMission[]): void;
}

export interface SpecialState {
  active: boolean;
  /** In percent, with one decimal. */
  probability: number;
}

export interface PanelPreference {
  /** Whether what the tab shows counts before the level's data. Default: true. */
  preferPanel?: boolean;
}

/** The limits that missions and secrets put on the configuration tab. Missions default to `missionsForAllModes()`. */
export interface EditorMissionAvailability {
  missionBlockIndex: typeof missionBlockIndex;
  missionSpecialId: typeof missionSpecialId;
  /** Those of the chips; the level's shown list while no list is mounted. */
  missionsFromPanel(level?: MaybeLevel): AuthoredMission[];
  /** The shown list, and the other one too while an edit writes both variants. */
  missionsForAllModes(level?: MaybeLevel, options?: PanelPreference): AuthoredMission[];
  requiredStandardTypeCount(missions?: Missions): number;
  /** Raises the slider to the smallest variety that missions and secrets allow, and answers that. */
  enforceVarietyMinimum(slider?: HTMLInputElement | null, missions?: Missions): number;
  requiredSpecialIds(missions?: Missions): Set<string>;
  specialRequiredByMission(specialId: string, missions?: Missions): boolean;
  /** Without a variant, of every one that an edit writes. */
  secretRequiredSpecialIds(variant?: EditorLevelSettings | null): Set<string>;
  /** By a mission, or by the secret of a variant that an edit writes. */
  specialRequired(specialId: string, missions?: Missions): boolean;
  minimumSpecialMissionProbability(specialId: string, missions?: Missions): number;
  /** A given variant is examined as it is, whatever design the tab shows. */
  specialMissionState(
    specialId: string,
    variant?: EditorLevelSettings | null,
    options?: PanelPreference,
  ): SpecialState;
  /** What a new block mission may name, in the order of the offer. */
  availableBlockDefs(): BlockDef[];
  refreshConstraints(): void;
}

export function createEditorMissionAvailability(
  ports: EditorMissionAvailabilityPorts,
): EditorMissionAvailability {
  const { document } = ports;
  const varietySlider = () => document.querySelector<HTMLInputElement>('#cfg-max-types');
  const variantIn = (mode: DesignMode) => levelVariant(ports.getCurrentLevel(), mode, missionsOf);
  // One variant is shown, but an edit may write several. Limits are taken from the written ones,
  // while values to display or to fall back on come from the shown one.
  const shownVariant = () => variantIn(activeDesignMode(ports.getCampaignMode(), ports.getEditScope()));
  const writtenVariants = () => scopeModes(ports.getCampaignMode(), ports.getEditScope()).map(variantIn);

  function missionsFromPanel(level = ports.getCurrentLevel()): AuthoredMission[] {
    const list = missionList(document);
    // A mounted list without chips means no missions; the level's stored missions are not
    // consulted then.
    return list ? missionsOfList(list) : missionsOf(level, ports.getMissionMode());
  }

  function missionsForAllModes(
    level = ports.getCurrentLevel(),
    { preferPanel = true } = {},
  ): AuthoredMission[] {
    const mode = ports.getMissionMode();
    const shown = preferPanel ? missionsFromPanel(level) : missionsOf(level, mode);
    // Outside the campaign, or with a narrower scope than 'all', an edit concerns the shown list
    // alone.
    if (!ports.getCampaignMode() || ports.getEditScope() !== 'all') return shown;
    // The chips hold just the shown mode, so the other is read from the level. With 'single'
    // shown, its missions come first and the stored 'coop' ones follow.
    return [...shown, ...missionsOf(level, mode === 'single' ? 'coop' : 'single')];
  }

  // The default applies when the argument is undefined, so callers can pass an optional list
  // straight through. An empty array is taken literally and demands nothing by missions.
  const requiredStandardTypeCount = (missions: Missions = missionsForAllModes()) =>
    varietyFor(missions.map(missionBlockIndex));

  // Leaving the slider out looks it up in the page; passing null skips the writing and just
  // computes the minimum.
  function enforceVarietyMinimum(slider = varietySlider(), missions?: Missions): number {
    // Both demands must hold together, so the larger wins: 4 for the missions and 5 for the
    // secrets give 5.
    const minimum = Math.max(
      requiredStandardTypeCount(missions),
      varietyFor(writtenVariants().flatMap(secretTypes)),
    );
    if (slider) {
      slider.min = String(minimum);
      // A value is raised but never lowered: with a minimum of 5, a slider at 4 goes to 5 and one
      // at 6 stays.
      if (Number(slider.value) < minimum) slider.value = String(minimum);
      // The thumb has moved with the bound.
      ports.setSliderVisual(slider);
    }
    return minimum;
  }

  const requiredSpecialIds = (missions: Missions = missionsForAllModes()) => missionSpecialIds(missions);
  const specialRequiredByMission = (id: string, missions?: Missions) => requiredSpecialIds(missions).has(id);
  // A given variant is examined alone; otherwise the demands of all written variants are united,
  // and the set drops duplicates.
  const secretRequiredSpecialIds = (variant?: EditorLevelSettings | null) =>
    new Set((variant ? [variant] : writtenVariants()).flatMap((written) => [...secretSpecialIds(written)]));
  const specialRequired = (id: string, missions?: Missions) =>
    specialRequiredByMission(id, missions) || secretRequiredSpecialIds().has(id);

  function tileState(id: string): SpecialState | undefined {
    const tiles = document.querySelectorAll<HTMLElement>('#cfg-specials-list [data-special-id]');
    // Comparing the data value, instead of building a selector from the id, means that no
    // character in an id needs escaping.
    const tile = [...tiles].find(({ dataset }) => dataset.specialId === id);
    // Without a tile the answer is undefined, which lets the caller fall through to the stored
    // settings. A tile outside the active area still answers, as inactive.
    return (
      tile && {
        active: tile.closest('#cfg-specials-active') !== null,
        probability: ports.roundSpecialSpawnPercent(tile.dataset.spawnPercent),
      }
    );
  }

  function storedState(id: string, variant: EditorLevelSettings): SpecialState {
    const allowed = isRecord(variant.allowedSpecials) ? variant.allowedSpecials : {};
    // An inactive special reports 0 here, whatever percentage its variant may hold.
    if (!ports.specialIsActive(allowed, id)) return { active: false, probability: 0 };
    const chance = ports.clampSpecialSpawnChancePercent(variant.specialSpawnChance);
    const percents = ports.specialPercentsForLevel(variant, chance, allowed);
    return { active: true, probability: ports.roundSpecialSpawnPercent(percents[id] ?? 0) };
  }

  // The tile answers first unless preferPanel is false. After that comes the variant passed in,
  // then the shown one, and finally an empty record when no level is open.
  const specialMissionState = (
    id: string,
    variant?: EditorLevelSettings | null,
    { preferPanel = true } = {},
  ) => (preferPanel ? tileState(id) : undefined) ?? storedState(id, variant ?? shownVariant() ?? {});

  function fallsAndLinks(def: BlockDef): boolean {
    const id = specialIdOf(def);
    if (!MATCHABLE_SPECIALS.has(id)) return false;
    const { active, probability } = specialMissionState(id);
    // Being active is not enough: at 0 percent the special would not spawn, so it is not offered
    // for a block mission.
    return active && probability > 0;
  }

  function availableBlockDefs(): BlockDef[] {
    // The slider's current value is handed over together with the stored maximum, as the tab may
    // not be mounted.
    const variety = readVariety(varietySlider()?.value, shownVariant()?.maxTypes);
    // Standard blocks come first, in the configured order, and a type without a definition is
    // dropped. The specials are the table's entries from NORMAL_BLOCK_COUNT on, in table order.
    return [
      ...configuredStandardTypes(variety).flatMap((type) => BLOCK_DEFS[type] ?? []),
      ...BLOCK_DEFS.slice(NORMAL_BLOCK_COUNT).filter(fallsAndLinks),
    ];
  }

  function refreshConstraints(): void {
    // The missions are gathered once so that the slider and the percentage controls work from the
    // same list.
    const missions = missionsForAllModes();
    const slider = varietySlider();
    if (slider) {
      // The bound may change the slider's value, so the label is updated after it.
      enforceVarietyMinimum(slider, missions);
      ports.updateVarietyValueLabel(slider);
    }
    ports.refreshSpecialPercentControls(missions);
  }

  return {
    missionBlockIndex,
    missionSpecialId,
    missionsFromPanel,
    missionsForAllModes,
    requiredStandardTypeCount,
    enforceVarietyMinimum,
    requiredSpecialIds,
    specialRequiredByMission,
    secretRequiredSpecialIds,
    specialRequired,
    // A required special gets one step of the percentage scale as its smallest value; one that
    // nothing requires may go down to 0.
    minimumSpecialMissionProbability: (id, missions) =>
      specialRequired(id, missions) ? SPECIAL_SPAWN_PERCENT_STEP : 0,
    specialMissionState,
    availableBlockDefs,
    refreshConstraints,
  };
}
