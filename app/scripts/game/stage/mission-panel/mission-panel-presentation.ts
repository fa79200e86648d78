/*
 * Puts missions into words, numbers, pictures and whole rows for the panel. buildMissionElement
 * brings the parts together: ownershipOf decides whose mission it is, and that one answer sets the
 * row's class, the colours of the drawing and the badge. Labels, progress and drawings are worked
 * out afresh from the mission at each call. The badges come from createAssigneeBadges, made once
 * for each presentation.
 */
import type { BlockDef } from '../../../rules/block-table';
import type { BlockType } from '../../board/types';
import { pointsText } from '../../effects/points-text';
import { type AssigneeBadgeState, createAssigneeBadges } from './mission-panel-badge';
import {
  type MissionOwnership,
  type MissionRole,
  missionPictogramSvg,
  pictogramAttr,
} from './mission-panel-pictogram';
import type { MissionPlayerCard, PanelMission } from './mission-panel-types';

export interface MissionPresentationDeps {
  document: Document;
  t(key: string): string;
  localeForLang(): string;
  BLOCK_DEFS: readonly BlockDef[];
  blockIdToIndex(id: unknown): BlockType;
  tLabel(def: BlockDef): string;
  /** Composed pictures of the standard blocks, by block id. */
  blockPreviewURLs: Readonly<Record<string, string | undefined>>;
  /**
   * An empty string means that no single player is named; ownershipOf then looks at the team and
   * the kind.
   */
  _normalizeMissionAssignee(value: unknown): MissionRole | '';
  _missionComboTargetLabel(size: unknown): string;
  _missionTeamComboTargetLabel(size: unknown): string;
  _coopMissionRoleCard(role: MissionRole): MissionPlayerCard | null | undefined;
  _cacheCoopMissionPlayerCards(): void;
}

export interface MissionPresentation {
  /** What to link, in words. */
  pairLabel(mission: PanelMission | null | undefined): string;
  pictogramAttr(value: unknown): string;
  pictogramSvg(mission: PanelMission, blockImageSrc?: string): string;
  assigneeBadgeState(role: MissionRole): AssigneeBadgeState;
  /** Draws the badges anew whose player has changed. */
  syncAssigneeBadges(): void;
  buildMissionElement(mission: PanelMission): HTMLElement;
  /** What is still to do. */
  progressText(mission: PanelMission): string;
}

/** Links of any block, and of a certain one. */
const KIND_KEYS: Readonly<Record<string, string>> = {
  deathmatch_health: 'deathmatch.life',
  score: 'mission.score',
  duel_combo: 'mission.duelCombos',
  simple: 'mission.pair',
  air: 'mission.airPair',
  double: 'mission.pairDouble',
  triple: 'mission.pairTriple',
  any: 'mission.pairAny',
};
/**
 * A link size without an entry here, such as "simple", or none at all, takes
 * "mission.pairSpecific" in pairLabel.
 */
const BLOCK_KEYS: Readonly<Record<string, string>> = {
  double: 'mission.pairSpecificDouble',
  triple: 'mission.pairSpecificTriple',
  air: 'mission.airSpecific',
  any: 'mission.pairSpecificAny',
};
/**
 * Kinds whose label gets the team wording. Air links aren't among them: their label stays the same
 * with team set.
 */
const TEAM_LINKS: ReadonlySet<string> = new Set(['simple', 'double', 'triple', 'any']);

/**
 * A count of 0 gives 0 rather than a division by zero. 2 of 5 gives 40.
 */
export const missionFillPercent = ({ completed, count }: PanelMission): number =>
  count > 0 ? Math.round((completed / count) * 100) : 0;

/**
 * Strings are appended as text and never parsed as markup, so a label may hold any character. Null
 * children are dropped, since append would write them out as "null".
 */
function element(document: Document, tag: string, className: string, ...children: (Node | null | string)[]) {
  const built = document.createElement(tag);
  built.className = className;
  built.append(...children.filter((child) => child !== null));
  return built;
}

export function createMissionPresentation(deps: MissionPresentationDeps): MissionPresentation {
  // From here on t is called without deps in front, so it can't rely on "this". The two co-op
  // functions handed to the badges below leave deps in the same way.
  const { document, t } = deps;
  const badges = createAssigneeBadges({
    document,
    t,
    roleCard: deps._coopMissionRoleCard,
    cachePlayerCards: deps._cacheCoopMissionPlayerCards,
  });

  function blockOf({ blockIdx }: PanelMission): BlockDef | undefined {
    // A number, or a string of digits, is taken as the index itself; anything else is looked up as
    // an id. An index outside the table gives undefined, which the callers handle.
    const type = /^-?\d+$/.test(String(blockIdx)) ? Number(blockIdx) : deps.blockIdToIndex(blockIdx);
    return deps.BLOCK_DEFS[type];
  }

  function ownershipOf(mission: PanelMission): MissionOwnership {
    const assignee = deps._normalizeMissionAssignee(mission.assignee);
    // A named player wins over everything else, so an air link assigned to the host belongs to the
    // host and not to the team.
    if (assignee) return assignee;
    const inAir = mission.kind === 'air' || (mission.kind === 'block' && mission.linkSize === 'air');
    return mission.team === true || inAir ? 'team' : '';
  }

  function pairLabel(mission: PanelMission | null | undefined): string {
    if (!mission) return '';
    const { kind, team, linkSize } = mission;
    // The replacement is a function because a plain string would have patterns such as "$&" in the
    // label expanded. The block's name below is put in the same way.
    const forTeam = (label: string) =>
      team ? t('mission.teamLinkFmt').replace('{mission}', () => label) : label;
    if (kind === 'combo') {
      return team
        ? deps._missionTeamComboTargetLabel(mission.comboSize)
        : deps._missionComboTargetLabel(mission.comboSize);
    }
    if (kind === 'block') {
      const block = blockOf(mission);
      // An unknown block gets the general label and skips the team wording, even where team is
      // set.
      if (!block) return t('mission.pairBlock');
      const text = t(BLOCK_KEYS[linkSize ?? ''] ?? 'mission.pairSpecific');
      return forTeam(text.replace('{block}', () => deps.tLabel(block)));
    }
    const key = KIND_KEYS[kind];
    // A kind without a text still shows something: its own name in capitals.
    if (!key) return String(kind).toUpperCase();
    return TEAM_LINKS.has(kind) ? forTeam(t(key)) : t(key);
  }

  function progressText({ kind, count, completed }: PanelMission): string {
    if (kind === 'deathmatch_health') {
      // Values that aren't numbers count as 0, and health is held between 0 and the maximum. With
      // a maximum of 0 there is no share to work out, hence the dash.
      const max = Math.max(0, Number(count) || 0);
      const health = Math.min(max, Math.max(0, Number(completed) || 0));
      return max ? `${Math.round((health / max) * 100)}%` : '—';
    }
    // Both numbers are rounded down and done never exceeds total, so the difference can't go below
    // 0: 5 with 2 done reads 3, and 5 with 9 done reads 0.
    const total = Math.max(0, Math.floor(Number(count)) || 0);
    const done = Math.min(total, Math.max(0, Math.floor(Number(completed)) || 0));
    return pointsText(total - done, deps.localeForLang());
  }

  const pictogramSvg = (mission: PanelMission, blockImageSrc = ''): string =>
    missionPictogramSvg(mission, ownershipOf(mission), blockImageSrc);

  function blockImage(mission: PanelMission): string {
    const block = mission.kind === 'block' ? blockOf(mission) : undefined;
    if (!block) return '';
    // The block's own picture comes first, then the composed one. With neither, the empty string
    // makes the drawing and the symbol leave their images out.
    return block.asset || deps.blockPreviewURLs[block.id] || '';
  }

  function buildMissionElement(mission: PanelMission): HTMLElement {
    const ownership = ownershipOf(mission);
    const classes = ['mission-item'];
    if (mission.kind === 'score') classes.push('mission-score');
    if (mission.kind === 'duel_combo') classes.push('mission-duel-combo');
    if (ownership) classes.push(`mission-${ownership}`);

    const pictogram = element(document, 'div', 'mission-block-img');
    const image = blockImage(mission);
    const symbol = image && `<img class="mission-symbol" src="${pictogramAttr(image)}" alt="">`;
    // This is parsed as markup, so whatever comes from the mission or the block has to be escaped
    // before it gets here, as pictogramAttr does for the address.
    pictogram.innerHTML = pictogramSvg(mission, image) + symbol;
    const label = element(document, 'span', 'mission-label', pairLabel(mission));
    const title = element(document, 'div', 'mission-title-with-assignee', label, badges.build(ownership));
    const fill = element(document, 'div', 'mission-fill');
    fill.style.width = `${missionFillPercent(mission)}%`;
    const main = element(
      document,
      'div',
      'mission-main',
      element(document, 'div', 'mission-top', title),
      element(document, 'div', 'mission-bar', fill),
    );
    const count = element(document, 'span', 'mission-count', progressText(mission));
    const row = element(document, 'div', classes.join(' '), pictogram, main, count);
    // The panel controller finds a mission's row again by this value, and updates it through the
    // class names given above.
    row.dataset.uid = String(mission._uid);
    return row;
  }

  return {
    pairLabel,
    pictogramAttr,
    pictogramSvg,
    assigneeBadgeState: badges.badgeState,
    syncAssigneeBadges: badges.sync,
    buildMissionElement,
    progressText,
  };
}
