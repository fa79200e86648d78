/*
 * Shows an attack up to the moment it strikes: first a popover with the attack's card at the
 * attacker's portrait, then a notice that carries the card to the stage. `createPopover` has to
 * come first, since it files the card's title, asset and attacker under the popover element, and
 * `launch` finds them only there. A launch leaves its notice in the run, where the presentation
 * runner looks for the arriving card, and starts the timer that removes it. Live notices are kept
 * in a set, while popovers are found on the page by their class.
 */
import { createNoticeElement, type NoticePickup } from '../../../game/effects/floating-notice-element';
import { VERSUS_ATTACK_NOTICE_MS } from '../../../rules/versus/attack-tuning';
import type { LogicalViewport } from '../../../runtime/logical-viewport';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { AttackCardPresentation } from '../attack-card-presentation';
import type { AttackSource } from '../attack-packets';
import { type Bounds, placePopover } from './popover-placement';
import type { PresentationRun } from './presentation-queue';

/** An attack's card on its way to the board, with the attacker's name. */
export interface AttackNotice {
  element: HTMLElement;
  /** Where it comes to rest, in scene units. */
  x: number;
  y: number;
  /**
   * The picture and the place it flies from, which was measured when the notice was launched.
   */
  pickup: NoticePickup;
  /**
   * Set last in a launch, after the first layout, so it is still missing when `layoutNotice` first
   * sees the notice.
   */
  timer?: TimerHandle;
}

export interface PresentationViewDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'>,
    Pick<LogicalViewport, 'clientToBodyPoint' | 'rectToBodyRect'> {
  /**
   * Each part may be missing; `bodyBounds` then falls back to the logical size.
   */
  window: Partial<Pick<Window, 'visualViewport' | 'innerWidth' | 'innerHeight'>>;
  logicalWidth: number;
  logicalHeight: number;
  cardPresentation(kind: string): AttackCardPresentation | null;
  /** A rival's portrait, while it is visible. */
  anchorFor(playerId: string): Element | null;
  /** With `{name}` in the place of the attacker. */
  attackLabel(): string;
  stage(): HTMLElement | null | undefined;
  layoutNotice(notice: AttackNotice): void;
}

/** What the victim sees of an attack before it strikes. */
export interface VersusAttackPresentationView {
  /** The visible part of the page, in its logical pixels. */
  bodyBounds(): Bounds;
  /**
   * False, with nothing moved, when either element is missing.
   */
  positionPopover(popover: HTMLElement | null, avatar: Element | null): boolean;
  /** The card at the attacker's portrait; null without a card or a portrait. */
  createPopover(payload: { kind: string }, context: AttackSource): HTMLElement | null;
  /** Sends the card from the popover to the board; false when it can't be seen. */
  launch(run: Pick<PresentationRun, 'popover' | 'attackNotice'>): boolean;
  removeNotice(notice: AttackNotice): void;
  clearNotices(): void;
  clearPopovers(): void;
  layoutNotices(): void;
  readonly noticeCount: number;
}

/**
 * The class names of the card, title and burst are built from this one, and the code that renders
 * a theft's outcome finds the card and title the same way.
 */
export const POPOVER_CLASS = 'versus-attack-popover';
const CENTRE_PORTRAIT = '.versus-opponent-stats-avatar.is-center';
/**
 * Used for a side that measures 0, so that the popover is still placed as if it had a usual size.
 */
const UNMEASURED = { width: 158, height: 184 };
const NOTICE = { x: 0, y: 4.2, kind: 'item notice-bronze floating-versus-attack' };

/**
 * The title counts only when `data-name` is missing or empty. A name of spaces alone is still
 * taken first, is trimmed to nothing and ends as `?`.
 */
const nameAt = (portrait: Element): string =>
  (portrait.getAttribute('data-name') || portrait.getAttribute('title') || '').trim() || '?';

function buildPopover(document: Document, { title, asset }: AttackCardPresentation): HTMLElement {
  const popover = document.createElement('div');
  popover.className = POPOVER_CLASS;
  popover.setAttribute('role', 'status');
  popover.setAttribute('aria-label', title);
  const card = document.createElement('img');
  card.className = `${POPOVER_CLASS}-card`;
  card.src = asset;
  // The caption already carries the title, so the picture stays silent for screen readers.
  card.alt = '';
  card.draggable = false;
  const caption = document.createElement('span');
  caption.className = `${POPOVER_CLASS}-title`;
  caption.textContent = title;
  const burst = document.createElement('span');
  burst.className = `${POPOVER_CLASS}-burst`;
  burst.setAttribute('aria-hidden', 'true');
  popover.append(card, caption, burst);
  return popover;
}

export function createVersusAttackPresentationView(
  deps: PresentationViewDeps,
): Readonly<VersusAttackPresentationView> {
  const { document, window, logicalWidth, logicalHeight } = deps;
  const notices = new Set<AttackNotice>();
  // Keyed weakly by element, so an entry needs no clearing when its popover leaves the page. A
  // popover that wasn't made by this view has no entry and can't be launched.
  const shown = new WeakMap<HTMLElement, AttackCardPresentation & { attackerName: string }>();

  function bodyBounds(): Bounds {
    const viewport = window.visualViewport;
    const left = viewport?.offsetLeft ?? 0;
    const top = viewport?.offsetTop ?? 0;
    const start = deps.clientToBodyPoint(left, top);
    // The far corner is converted as a point of its own, because the page may be scaled. With an
    // offset of 100 and a width of 800, the client points 100 and 900 are converted, and the
    // result is then cut to the body. `||` passes over a width of 0 as well as a missing one.
    const end = deps.clientToBodyPoint(
      left + (viewport?.width || window.innerWidth || logicalWidth),
      top + (viewport?.height || window.innerHeight || logicalHeight),
    );
    return {
      left: Math.max(0, start.x),
      top: Math.max(0, start.y),
      right: Math.min(document.body.clientWidth || logicalWidth, end.x),
      bottom: Math.min(document.body.clientHeight || logicalHeight, end.y),
    };
  }

  function positionPopover(popover: HTMLElement | null, avatar: Element | null): boolean {
    if (!popover || !avatar) return false;
    // Portrait and bounds have to be in the same logical pixels, hence the conversion of the
    // client rectangle.
    const { below, x, y, tailX } = placePopover(
      deps.rectToBodyRect(avatar.getBoundingClientRect()),
      bodyBounds(),
      popover.offsetWidth || UNMEASURED.width,
      popover.offsetHeight || UNMEASURED.height,
    );
    popover.classList.toggle('is-below', below);
    popover.classList.toggle('is-aside', !avatar.matches(CENTRE_PORTRAIT));
    popover.style.left = `${x}px`;
    popover.style.top = `${y}px`;
    popover.style.setProperty('--versus-attack-tail-x', `${tailX}px`);
    return true;
  }

  function createPopover({ kind }: { kind: string }, { from }: AttackSource): HTMLElement | null {
    const presentation = deps.cardPresentation(kind);
    // A rival whose portrait can't be seen is represented by the one in the centre, and then the
    // name is that portrait's too.
    const portrait = deps.anchorFor(from) ?? document.querySelector(CENTRE_PORTRAIT);
    if (!presentation || !portrait) return null;
    const popover = buildPopover(document, presentation);
    // The name is read now, so the notice keeps it even if the portrait changes before the launch.
    shown.set(popover, { ...presentation, attackerName: nameAt(portrait) });
    // It has a size only once it is on the page.
    popover.style.visibility = 'hidden';
    document.body.append(popover);
    positionPopover(popover, portrait);
    popover.style.visibility = '';
    return popover;
  }

  // Serves both the timer and an early clearing. Cancelling the timer first keeps it from firing
  // for a notice that is already gone.
  function removeNotice(notice: AttackNotice): void {
    deps.cancelTimeout(notice.timer);
    notice.element.remove();
    notices.delete(notice);
  }

  function launch(run: Pick<PresentationRun, 'popover' | 'attackNotice'>): boolean {
    const { popover } = run;
    const attack = popover && shown.get(popover);
    // Measured before `is-launching` is set, so whatever that class does to the card can't shift
    // the start of its flight.
    const card = popover?.querySelector(`.${POPOVER_CLASS}-card`)?.getBoundingClientRect();
    const stage = deps.stage();
    if (!popover || !attack?.asset || !stage || !card || !(card.width > 0 && card.height > 0)) return false;

    // A function, so that a `$` in a name stays what it is.
    const label = deps.attackLabel().replace('{name}', () => attack.attackerName);
    const pickup = { src: attack.asset, sourceRect: deps.rectToBodyRect(card) };
    const element = createNoticeElement(document, {
      ...NOTICE,
      text: label,
      reward: attack.title,
      lifetimeMs: VERSUS_ATTACK_NOTICE_MS,
      pickup,
    });
    element.setAttribute('role', 'status');
    element.setAttribute('aria-label', `${label}: ${attack.title}`);

    const notice: AttackNotice = { element, x: NOTICE.x, y: NOTICE.y, pickup };
    stage.append(element);
    notices.add(notice);
    // Called once the element is on the stage, where it can be measured.
    deps.layoutNotice(notice);
    // The runner reads the card's arrival place from this notice after the travel time.
    run.attackNotice = notice;
    popover.classList.add('is-launching');
    notice.timer = deps.startTimeout(() => removeNotice(notice), VERSUS_ATTACK_NOTICE_MS);
    return true;
  }

  return Object.freeze({
    bodyBounds,
    positionPopover,
    createPopover,
    launch,
    removeNotice,
    clearNotices() {
      // A set can lose the entry being visited without skipping the others.
      for (const notice of notices) removeNotice(notice);
    },
    clearPopovers() {
      for (const popover of document.querySelectorAll(`.${POPOVER_CLASS}`)) popover.remove();
    },
    layoutNotices() {
      for (const notice of notices) deps.layoutNotice(notice);
    },
    // A getter, so the frozen object still gives the current count.
    get noticeCount() {
      return notices.size;
    },
  });
}
