type Translate = (key: string) => string;

const SMALLEST_COMBO = 2;
const LARGEST_COMBO = 10;

/** What a mission may ask for: 2 to 10 links in a row, and 2 where it doesn't say. */
export function normalizeMissionComboSize(size: unknown): number {
  const links = Number.parseInt(String(size), 10);
  return links >= SMALLEST_COMBO && links <= LARGEST_COMBO ? links : SMALLEST_COMBO;
}

const withSize = (text: string, size: unknown): string =>
  text.replace('{n}', String(normalizeMissionComboSize(size)));

export const missionComboLabel = (t: Translate, size: unknown): string => withSize(t('mission.combo'), size);

/** A longer combo counts too, hence the "+". */
export const missionComboTargetLabel = (t: Translate, size: unknown): string =>
  `${missionComboLabel(t, size)}+`;

export const missionTeamComboTargetLabel = (t: Translate, size: unknown): string =>
  `${withSize(t('mission.teamCombo'), size)}+`;
