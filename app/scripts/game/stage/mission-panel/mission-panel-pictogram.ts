/*
 * Turns a mission into the markup of an SVG drawing, 52 by 52 units large, that shows what to
 * link. The kind picks the drawing: a box with the combo's number, a star for points, or the
 * blocks of a link laid out as cells. Ownership is passed in beside the mission and ends up in
 * class names, and for a team in gradients as well. Everything here returns strings, so the caller
 * has to put the result into the page.
 */
import type { MissionLinkSize } from '../../outcome/types';
import type { PanelMission } from './mission-panel-types';

export type MissionRole = 'host' | 'guest';
/** Whose mission it is, where it isn't everybody's. */
export type MissionOwnership = MissionRole | 'team' | '';

/**
 * Left edge, top edge and side of a square, in view box units. The last cell in the top row of a
 * triple starts at 36 and is 16 wide, so it ends exactly at the right edge, 52.
 */
type Cell = readonly [x: number, y: number, size: number];

/** How the blocks of a link touch. */
const LAYOUTS: Readonly<Record<MissionLinkSize, readonly Cell[]>> = {
  simple: [
    [18, 5, 16],
    [18, 31, 16],
  ],
  air: [
    [5, 18, 16],
    [31, 18, 16],
  ],
  double: [
    [7, 5, 16],
    [7, 31, 16],
    [31, 31, 16],
  ],
  triple: [
    [0, 5, 16],
    [18, 5, 16],
    [36, 5, 16],
    [18, 31, 16],
  ],
  any: [
    [18.5, 5, 15],
    [18.5, 32, 15],
  ],
};
const IMAGE_INSET = 2;
const STAR = '26,4.5 32.2,18 46.9,19.7 36.1,29.7 39,44.2 26,37 13,44.2 15.9,29.7 5.1,19.7 19.8,18';
const MAX_MARK = 99;

const REFERENCES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '"': '&quot;',
  '<': '&lt;',
  '>': '&gt;',
};

/** A value for use inside markup and double-quoted attributes. */
export const pictogramAttr = (value: unknown): string =>
  String(value ?? '').replace(/[&"<>]/g, (character) => REFERENCES[character]!);

/** The two players' colours, split down the middle. */
function teamPaint(mission: PanelMission) {
  // The key becomes part of an id and of a url(#...) reference, so characters other than word
  // characters and dashes turn into dashes. Missions without a _uid share the key "preview".
  const key = String(mission._uid ?? 'preview').replace(/[^\w-]/g, '-');
  const fill = `mission-team-fill-${key}`;
  const stroke = `mission-team-stroke-${key}`;
  const gradient = (id: string, stops: string) =>
    `<linearGradient id="${id}" x1="0" y1="0" x2="1" y2="1">${stops}</linearGradient>`;
  const defs =
    gradient(
      fill,
      '<stop offset="48%" stop-color="#368dff" stop-opacity="0.24"/><stop offset="52%" stop-color="#f14d57" stop-opacity="0.22"/>',
    ) +
    gradient(stroke, '<stop offset="48%" stop-color="#75b9ff"/><stop offset="52%" stop-color="#ff777d"/>');
  return { defs: `<defs>${defs}</defs>`, fill: `url(#${fill})`, stroke: `url(#${stroke})` };
}

function comboMarkup(mission: PanelMission, ownership: MissionOwnership): string {
  // Zero and anything that isn't a number become 2. The rest is rounded down and held between 2
  // and 99: 3.7 shows 3, and 150 shows 99.
  const links = Math.min(MAX_MARK, Math.max(2, Math.floor(Number(mission.comboSize)) || 2));
  // These are just references to the gradients. missionPictogramSvg calls teamPaint again to write
  // the definitions, and the ids agree because they depend on _uid alone.
  const paint = ownership === 'team' ? teamPaint(mission) : null;
  const boxPaint = paint ? ` style="fill:${paint.fill};stroke:${paint.stroke}"` : '';
  const textPaint = paint ? ` style="fill:${paint.stroke}"` : '';
  const owner = ownership && ` mission-owner-${ownership}`;
  return (
    `<rect class="mission-pictogram-combo-box${owner}" x="6" y="7" width="40" height="38" rx="8"${boxPaint}/>` +
    `<text class="mission-pictogram-mark" x="26" y="27" font-size="21"${textPaint}>×${links}</text>`
  );
}

const cellOwner = (ownership: MissionOwnership, index: number): MissionOwnership => {
  if (ownership !== 'team') return ownership;
  // A team's cells alternate, starting with the guest: the three of a double link go guest, host,
  // guest.
  return index % 2 === 0 ? 'guest' : 'host';
};

function cellMarkup([x, y, size]: Cell, owner: MissionOwnership, imageSrc: string): string {
  const inner = size - 2 * IMAGE_INSET;
  const gem =
    imageSrc &&
    `<image class="mission-pictogram-gem" href="${pictogramAttr(imageSrc)}" x="${x + IMAGE_INSET}" y="${y + IMAGE_INSET}" width="${inner}" height="${inner}" preserveAspectRatio="xMidYMid meet"/>`;
  // A side of 16 gives 3.52 and so a radius of 4; a side of 15 gives 3.3 and so 3.
  const rounding = Math.max(3, Math.round(size * 0.22));
  const classes = `mission-pictogram-cell${owner && ` mission-owner-${owner}`}`;
  return `${gem}<rect class="${classes}" x="${x}" y="${y}" width="${size}" height="${size}" rx="${rounding}"/>`;
}

function layoutOf({ kind, linkSize }: PanelMission): readonly Cell[] {
  const size = kind === 'block' ? (linkSize ?? 'simple') : kind;
  // hasOwn keeps inherited names such as "toString" from passing as a layout. An unknown kind is
  // drawn as a simple pair.
  return Object.hasOwn(LAYOUTS, size) ? LAYOUTS[size as MissionLinkSize] : LAYOUTS.simple;
}

/** What to link, as a small drawing. */
export function missionPictogramSvg(
  mission: PanelMission,
  ownership: MissionOwnership,
  blockImageSrc = '',
): string {
  const { kind } = mission;
  const isCombo = kind === 'combo' || kind === 'duel_combo';
  const cells = () =>
    layoutOf(mission).map((cell, index) => cellMarkup(cell, cellOwner(ownership, index), blockImageSrc));
  const drawing = isCombo
    ? comboMarkup(mission, ownership)
    : kind === 'score'
      ? `<polygon class="mission-pictogram-score" points="${STAR}"/>`
      : cells().join('');
  const owned = ownership && ` data-mission-ownership="${ownership}"`;
  return (
    `<svg class="mission-pictogram-svg${ownership && ` mission-owner-${ownership}`}" viewBox="0 0 52 52"` +
    ` data-mission-pictogram="${pictogramAttr(kind || 'unknown')}"${owned} aria-hidden="true" focusable="false">` +
    `${ownership === 'team' ? teamPaint(mission).defs : ''}${drawing}</svg>`
  );
}
