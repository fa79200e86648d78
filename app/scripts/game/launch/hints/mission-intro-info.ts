/*
 * Turns a mission into what its hint needs: a key to remember it by, a name, a description and the
 * state that the preview animation plays. The kind picks the branch; pair and block missions then
 * pass through `asTeamLink`, which rewrites the result if both players must contribute. Combos
 * handle the team flag themselves. Nothing is stored here, and the texts come from the functions
 * passed in.
 */
import type { BlockDef } from '../../../rules/block-table';
import type { BlockType } from '../../board/types';
import type { Mission, MissionLinkSize } from '../../outcome/types';
import type { MissionPreviewState } from './mission-preview-types';

export interface MissionIntroInfo {
  /** Tells kinds of missions apart: the player is told once about each. */
  key: string;
  previewState: MissionPreviewState;
  name: string;
  desc: string;
}

export interface MissionIntroTexts {
  t(key: string): string;
  blockIdToIndex(id: unknown): BlockType;
  blockDefs: readonly BlockDef[];
  tLabel(def: BlockDef): string;
  comboTargetLabel(size: number): string;
  teamComboTargetLabel(size: number): string;
}

/**
 * Looser than `Mission`: any field may be missing, and the block may be given by id or by index.
 */
type MissionFacts = Omit<Partial<Mission>, 'blockIdx'> & { blockIdx?: BlockType | string };

const LINK_LABELS: Record<MissionLinkSize, string> = {
  simple: 'mission.pairBlock',
  air: 'mission.airPair',
  double: 'mission.pairBlockDouble',
  triple: 'mission.pairBlockTriple',
  any: 'mission.pairBlockAny',
};

/**
 * `hasOwn` keeps out inherited names such as `toString`. A missing size becomes the string
 * "undefined" and fails as well.
 */
const isLinkSize = (size: unknown): size is MissionLinkSize => Object.hasOwn(LINK_LABELS, String(size));

/** What a player who doesn't know this kind of mission is told about it; null when there is nothing to tell. */
export function buildMissionIntroInfo(
  mission: MissionFacts | null | undefined,
  texts: MissionIntroTexts,
): MissionIntroInfo | null {
  const { t } = texts;
  if (!mission) return null;

  /** The same, for a link to which both players have to contribute. */
  function asTeamLink(info: MissionIntroInfo): MissionIntroInfo {
    if (mission?.team !== true) return info;
    // Adds to key and name but replaces the description. `block:heart:air` becomes
    // `block:heart:air:team`, so the player learns about the team form separately. The replacer
    // function inserts the name literally, even if it contains `$`.
    return {
      key: `${info.key}:team`,
      previewState: { ...info.previewState, teamLink: true },
      name: t('mission.teamLinkFmt').replace('{mission}', () => info.name),
      desc: t('missionIntro.teamLink.desc'),
    };
  }

  function comboInfo(): MissionIntroInfo {
    // A missing, unreadable or zero size becomes 2; the string "3" gives 3.
    const size = Number.parseInt(String(mission?.comboSize), 10) || 2;
    const isTeam = mission?.team === true;
    return {
      key: `combo:${size}:${isTeam ? 'team' : 'regular'}`,
      previewState: { type: 'combo', linkSize: 'simple', comboSize: size, teamCombo: isTeam },
      name: isTeam ? texts.teamComboTargetLabel(size) : texts.comboTargetLabel(size),
      desc: t(isTeam ? 'missionIntro.teamCombo.desc' : 'missionIntro.combo.desc'),
    };
  }

  function blockInfo(): MissionIntroInfo | null {
    const { blockIdx } = mission ?? {};
    // `blockIdToIndex` takes either form of `blockIdx`. An unknown block has no definition at its
    // index, so the mission gets no hint.
    const block = texts.blockDefs[texts.blockIdToIndex(blockIdx)];
    if (!block) return null;
    // An unknown or missing size counts as a simple pair, in the key too: heart without a size
    // gives `block:heart:simple`.
    const linkSize = isLinkSize(mission?.linkSize) ? mission.linkSize : 'simple';
    return asTeamLink({
      key: `block:${block.id}:${linkSize}`,
      previewState: { type: 'block', linkSize, comboSize: 2, blockId: block.id },
      name: t('missionIntro.block.name')
        .replace('{mission}', () => t(LINK_LABELS[linkSize]))
        .replace('{block}', () => texts.tLabel(block)),
      desc: t(`missionIntro.block.${linkSize}.desc`),
    });
  }

  const { kind } = mission;
  switch (kind) {
    case 'any':
    case 'simple':
    case 'double':
    case 'triple':
      return asTeamLink({
        key: kind,
        previewState: { type: 'pair', linkSize: kind, comboSize: 2 },
        name: t(`missionIntro.${kind}.name`),
        desc: t(`missionIntro.${kind}.desc`),
      });
    // The team flag has no effect on this kind: with or without it, the key stays `air`.
    case 'air':
      return {
        key: 'air',
        previewState: { type: 'pair', linkSize: 'air', comboSize: 2 },
        name: t('mission.airPair'),
        desc: t('missionIntro.air.desc'),
      };
    case 'combo':
      return comboInfo();
    case 'block':
      return blockInfo();
    default:
      return null;
  }
}
