/*
 * Fills the card of the hint dialog. Each exported function turns the data of one kind of hint
 * into a common shape and hands it, directly or through another of them, to one shared renderer,
 * which replaces whatever the card held before. Titles, descriptions and labels are written as
 * text, while previews and buttons are parsed as markup. The card is reused between hints, so the
 * classes that one hint has set must be taken off before the next is shown.
 */
import { pagePointsText } from '../../effects/points-text';

/** Red, green and blue, 0 to 255, joined by commas: the light in which a hint stands. */
export type AccentColor = string;

const VIOLET: AccentColor = '160,80,255';

/**
 * The renderer takes all of these off before it adds the class of the new hint. A new kind has to
 * be listed here too, or its class would stay on the card under the next hint.
 */
const KIND_CLASSES = [
  'xp-intro-card',
  'mission-intro-card',
  'gear-rotation-help-card',
  'jackpot-help-card',
  'upgrade-cards-tip-card',
  'classic-unlock-card',
];

/** Names the open dialog unless its title has an id of its own. */
const TITLE_ID = 'special-intro-title';

/** The texts that every hint has. They are shown as they are: markup in them is text. */
export interface HintTexts {
  kicker: string;
  title: string;
  desc: string;
}

interface HintWithActions extends HintTexts {
  /** Markup of the buttons. */
  actions: string;
}

export interface SpecialBlockIntro extends HintWithActions {
  accent: AccentColor;
  preview: string;
  stats?: readonly ScorePill[];
  tag?: string;
  tagClass?: string;
}

/** What a link of so many blocks is worth. */
export interface ScorePill {
  label: string;
  points: number;
}

export interface XPIntro extends HintWithActions {
  advice: string;
  maxXp: number;
}

export interface MissionIntro extends HintWithActions {
  /** What the panel with the missions is called. */
  missions: string;
}

export interface GearRotationIntro extends HintWithActions {
  preview: string;
}

export interface PictureIntro extends HintWithActions {
  picture: string;
  accent: AccentColor;
  titleId?: string;
}

export interface CardTipIntro extends HintTexts {
  accent: AccentColor;
  rarity?: string;
  cardFace: string;
  titleId?: string;
  closeLabel: string;
}

interface HintContent extends HintTexts {
  accent: AccentColor;
  kind?: string;
  /** Classes of the left column, and the markup in it. */
  previewClass: string;
  preview: string;
  /** The picture tells nothing that the text doesn't. */
  isDecoration?: boolean;
  titleId?: string;
  /** Between the title and the description. */
  details?: readonly HTMLElement[];
  /** Below the description. */
  advice?: string;
  actions: string;
}

/**
 * Uses the document of the owner and doesn't attach the new element to it. Children have to be
 * appended after this call, since setting textContent replaces what is inside.
 */
function element(owner: Element, className: string, text = '', tag = 'div'): HTMLElement {
  const made = owner.ownerDocument.createElement(tag);
  made.className = className;
  made.textContent = text;
  return made;
}

function renderHint(card: HTMLElement, content: HintContent): void {
  card.style.setProperty('--spc', content.accent);
  // Also takes off the sign that the previous hint could be closed, so the new one starts without
  // it.
  card.classList.remove(...KIND_CLASSES, 'can-continue');
  if (content.kind) card.classList.add(content.kind);

  const preview = element(card, content.previewClass);
  preview.innerHTML = content.preview;
  if (content.isDecoration) preview.setAttribute('aria-hidden', 'true');

  const title = element(card, 'special-intro-name', content.title, 'h2');
  title.id = content.titleId ?? TITLE_ID;
  // The label goes on the parent of the card, not on the card itself. A card without a parent is
  // simply left unlabelled.
  card.parentElement?.setAttribute('aria-labelledby', title.id);

  const copy = element(card, 'special-intro-copy');
  copy.append(
    element(card, 'special-intro-kicker', content.kicker),
    title,
    ...(content.details ?? []),
    element(card, 'special-intro-desc', content.desc),
  );
  if (content.advice) copy.append(element(card, 'xp-intro-advice', content.advice, 'p'));
  // Adds the buttons behind the elements already in the column without parsing those again. They
  // come last, after the advice if there is any.
  copy.insertAdjacentHTML('beforeend', content.actions);
  // Both columns are complete before they enter the card, and the old content leaves in the same
  // step.
  card.replaceChildren(preview, copy);
}

function statsRow(card: Element, stats: readonly ScorePill[]): HTMLElement {
  const row = element(card, 'special-intro-stats');
  for (const { label, points } of stats) {
    const pill = element(card, 'special-intro-pill');
    // The number is set as text first and the small unit appended to it, which gives one bold
    // element such as "40 pts" if the points read "40".
    const score = element(card, '', pagePointsText(points, card.ownerDocument), 'b');
    score.append(element(card, '', ' pts', 'small'));
    pill.append(score, element(card, '', label, 'span'));
    row.append(pill);
  }
  return row;
}

export function renderSpecialBlockIntro(card: HTMLElement, intro: SpecialBlockIntro): void {
  const { stats = [], tag = '', tagClass = '' } = intro;
  const details: HTMLElement[] = [];
  if (stats.length > 0) details.push(statsRow(card, stats));
  // Without a tagClass the joined string would end in a space, which trim removes. Without a tag
  // there is no element at all.
  if (tag) details.push(element(card, `special-intro-type ${tagClass}`.trim(), tag));
  // No kind and no titleId are set, so the card keeps its general look and the title gets the
  // shared id.
  renderHint(card, {
    ...intro,
    previewClass: 'special-intro-preview',
    details,
  });
}

export function renderXPIntro(card: HTMLElement, intro: XPIntro): void {
  renderHint(card, {
    ...intro,
    accent: '255,140,66',
    kind: 'xp-intro-card',
    previewClass: 'xp-intro-preview',
    preview: `
      <div class="xp-intro-step-heading">
        <span class="xp-intro-step-name"></span>
        <span class="xp-intro-step-count" aria-hidden="true"></span>
      </div>
      <div class="xp-intro-scene"><canvas class="xp-intro-canvas" aria-hidden="true"></canvas></div>
      <div class="xp-intro-bar-heading"><span>XP</span><span class="xp-intro-value">0 / ${intro.maxXp}</span></div>
      <div class="xp-bar-wrap" role="progressbar" aria-label="XP" aria-valuemin="0" aria-valuemax="${intro.maxXp}" aria-valuenow="0">
        <div class="xp-bar-fill"></div>
      </div>`,
    titleId: 'xp-intro-title',
  });
  // Has to follow renderHint, which removes this class. Here the card shows from the start that it
  // can be closed.
  card.classList.add('can-continue');
}

export function renderMissionIntro(card: HTMLElement, intro: MissionIntro): void {
  renderHint(card, {
    ...intro,
    accent: VIOLET,
    kind: 'mission-intro-card',
    previewClass: 'special-intro-preview mission-intro-preview',
    preview: '<div class="mw-left"><canvas class="mission-intro-canvas"></canvas></div>',
    details: [element(card, 'special-intro-type', intro.missions)],
  });
}

export function renderGearRotationIntro(card: HTMLElement, intro: GearRotationIntro): void {
  // The spread comes first, so that the wrapped preview below replaces the bare one from the
  // intro. In the reverse order the frame and the key would be lost.
  renderHint(card, {
    ...intro,
    accent: VIOLET,
    kind: 'gear-rotation-help-card',
    previewClass: 'special-intro-preview gear-rotation-help-preview',
    preview: `
      <div class="gear-rotation-help-demo"><div class="gear-rotation-help-piece">${intro.preview}</div></div>
      <div class="gear-rotation-help-key">↑</div>`,
    isDecoration: true,
  });
}

/** A hint about a whole mode, with its picture. */
export function renderPictureIntro(card: HTMLElement, intro: PictureIntro): void {
  renderHint(card, {
    ...intro,
    kind: 'jackpot-help-card',
    previewClass: 'special-intro-preview jackpot-help-preview',
    preview: `<img class="jackpot-help-preview-image" src="${intro.picture}" alt="" draggable="false">`,
    isDecoration: true,
  });
}

export function renderJackpotIntro(card: HTMLElement, intro: Omit<HintWithActions, 'title'>): void {
  renderPictureIntro(card, {
    ...intro,
    title: 'JACKPOT',
    accent: '190,105,255',
    picture: 'assets/jackpot.png',
  });
}

export function renderCardTipIntro(card: HTMLElement, intro: CardTipIntro): void {
  // This kind of intro brings no markup for buttons, so the single one is made here. Its action is
  // "close" and not "hide", so a click on it doesn't mark the hint as seen. A missing rarity falls
  // back to "comun".
  renderHint(card, {
    ...intro,
    kind: 'upgrade-cards-tip-card',
    previewClass: 'special-intro-preview upgrade-cards-tip-preview',
    preview: `<div class="xp-card ${intro.rarity ?? 'comun'}"><div class="xp-card-inner">${intro.cardFace}</div></div>`,
    isDecoration: true,
    actions: `
      <div class="helper-dialog-actions special-intro-actions">
        <button type="button" class="helper-dialog-button is-selected" data-helper-action="close"></button>
      </div>`,
  });
  // The label is set after rendering because the button exists only then, and as text, so that
  // markup in it isn't parsed.
  card.querySelector('.helper-dialog-button')!.textContent = intro.closeLabel;
}
