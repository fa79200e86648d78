/*
 * Lists the steps of the tour as plain data: which texts to show, what to frame, on which side the
 * bubble goes and which tab or list must move first. Small helpers build the recurring parts, and
 * each step spreads them into one object. Targets are functions, so elements are searched for when
 * a step is shown or placed, not when the list is made.
 */
import type { TutorialTarget } from './targets';

const PALETTE = 'editor-palette';
const CONFIG = 'cfg-scroll';
/**
 * Matches every level row; the step that uses it narrows it to the active one first.
 */
const LEVEL_ROW = '#editor-tree .editor-level-item';

export interface EditorTutorialStep {
  target(): TutorialTarget | null;
  titleKey: string;
  bodyKey: string;
  /** Its text is markup. */
  adviceKey?: string;
  /** The side that the bubble prefers. */
  placement: 'left' | 'right';
  /**
   * Pixels that the ring extends beyond the target on each side. Zero suits the clipped sections,
   * whose ring then stays within the list.
   */
  focusPad: number;
  focusRadius: number;
  tab?: 'palette' | 'config';
  /** The target is scrolled into view, as little as needed. */
  revealTarget?: boolean;
  /**
   * Without a container the lists stay where the last step left them, as with the parameters step
   * after the missions.
   */
  scrollContainer?: string;
  scrollTarget?: string;
  /**
   * Takes precedence over scrollTarget.
   */
  scrollToEnd?: boolean;
  /**
   * The most pixels the list may move in either direction; unlimited when left out.
   */
  maxScrollDelta?: number;
}

export interface EditorTutorialStepsDeps {
  document: Document;
  _editorTutorialWorldTitleTarget(): TutorialTarget | null;
  _editorTutorialClippedTarget(targetId: string, containerId: string): TutorialTarget | null;
}

/**
 * The stem addLevel becomes editor.tutorial.addLevelTitle and editor.tutorial.addLevelBody, so
 * each stem needs both entries in the translations.
 */
const texts = (stem: string) => ({
  titleKey: `editor.tutorial.${stem}Title`,
  bodyKey: `editor.tutorial.${stem}Body`,
});
/**
 * Use this only for stems that also have an Advice entry; a step without the key hides the advice
 * box.
 */
const textsWithAdvice = (stem: string) => ({ ...texts(stem), adviceKey: `editor.tutorial.${stem}Advice` });
const frame = (placement: EditorTutorialStep['placement'], focusPad: number, focusRadius: number) => ({
  placement,
  focusPad,
  focusRadius,
});

/** The tour of the level screen, from the level list over the board to the side panel. */
export function createEditorTutorialSteps(deps: EditorTutorialStepsDeps): EditorTutorialStep[] {
  const { document } = deps;
  const byId = (id: string) => () => document.getElementById(id);
  // Ties the tab to the list that clips the target, so the ring never frames a part of the section
  // that is scrolled out of sight. The const assertion keeps the tab a literal type instead of a
  // string.
  const inPalette = (id: string) =>
    ({ tab: 'palette', target: () => deps._editorTutorialClippedTarget(id, PALETTE) }) as const;
  const inConfig = (id: string) =>
    ({ tab: 'config', target: () => deps._editorTutorialClippedTarget(id, CONFIG) }) as const;

  // The order here is the order of the tour, and the length is the total shown in the bubble.
  // Adding or removing a step changes the numbers that the tests expect.
  return [
    { ...textsWithAdvice('addLevel'), target: byId('btn-add-level'), ...frame('right', 7, 11) },
    {
      ...textsWithAdvice('levelItem'),
      // Falls back to the first row when no level is active, and to null when the list is empty.
      target: () => document.querySelector(`${LEVEL_ROW}.active`) ?? document.querySelector(LEVEL_ROW),
      ...frame('right', 5, 12),
      revealTarget: true,
    },
    { ...textsWithAdvice('changes'), target: byId('editor-tree-actions'), ...frame('right', 7, 12) },
    { ...textsWithAdvice('playfield'), target: byId('editor-grid-wrap'), ...frame('left', 12, 22) },
    { ...texts('toolbar'), target: byId('editor-board-toolbar'), ...frame('left', 7, 13) },
    { ...texts('worldTitle'), target: () => deps._editorTutorialWorldTitleTarget(), ...frame('left', 8, 12) },
    {
      ...texts('sidePanel'),
      // Frames the tabs themselves and sets no tab, so whichever is open stays open.
      target: () => document.querySelector('#editor-screen .editor-panel-tabs'),
      ...frame('left', 7, 12),
    },
    {
      ...textsWithAdvice('specialBlocks'),
      ...inPalette('editor-palette-specials'),
      ...frame('left', 0, 14),
      scrollContainer: PALETTE,
      scrollTarget: 'editor-palette-specials',
    },
    {
      ...texts('standardBlocks'),
      ...inPalette('editor-palette-standard'),
      ...frame('left', 0, 14),
      scrollContainer: PALETTE,
      scrollTarget: 'editor-palette-standard',
    },
    {
      ...textsWithAdvice('missions'),
      ...inConfig('editor-config-missions'),
      ...frame('left', 0, 14),
      scrollContainer: CONFIG,
      scrollTarget: 'editor-config-missions',
    },
    { ...textsWithAdvice('params'), ...inConfig('editor-config-params'), ...frame('left', 0, 14) },
    {
      ...textsWithAdvice('specialConfig'),
      ...inConfig('editor-config-specials-header'),
      ...frame('left', 5, 12),
      scrollContainer: CONFIG,
      scrollTarget: 'editor-config-specials-header',
      maxScrollDelta: 100,
    },
    {
      ...textsWithAdvice('activeSpecials'),
      ...inConfig('cfg-specials-active-group'),
      ...frame('left', 0, 12),
    },
    {
      ...texts('inactiveSpecials'),
      ...inConfig('cfg-specials-inactive-group'),
      ...frame('left', 0, 12),
      scrollContainer: CONFIG,
      scrollToEnd: true,
    },
  ];
}
