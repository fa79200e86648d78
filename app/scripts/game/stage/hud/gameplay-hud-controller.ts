import { fillText } from '../../../i18n/fill-text';
import { pointsText } from '../../effects/points-text';
import type { ActiveLevelConfig } from '../../launch/types';

export type HudLevelConfig = Pick<ActiveLevelConfig, 'world' | 'worldName' | 'level' | 'inferno'>;

export interface HudRenderOptions {
  config: HudLevelConfig;
  score: number;
  /** Points are on their way to the score: whoever counts them in moves the digits. */
  preserveScore: boolean;
  scoreAnimating: boolean;
  deathmatch: boolean;
  survival: boolean;
  survivalLevel: number;
  onlineWorld?: { accent?: unknown } | null;
  campaignAccent?: unknown;
  defaultAccent?: unknown;
}

export interface GameplayHudControllerDeps {
  document: Document;
  translate(key: string): string;
  /** The locale of the interface language. */
  localeForLang(): string;
  /** The drawing of a world, ready for markup. */
  worldIconSvg(world: unknown): string;
  deathmatchAccent: string;
  /** Colours the aim guide to match. */
  applyMouseGuidePalette(accent: string): void;
}

export interface GameplayHudController {
  /** Everything that the HUD says in words, and the world's colour. The HUD and the stage must be mounted. */
  render(options: HudRenderOptions): void;
  setScore(score: number): void;
  /** Writes again what `translateMountedDom` can't know: the world's and the stage's labels, the number on show. */
  refreshLanguage(worldNumber: unknown, displayedScore: unknown, inferno: boolean): void;
}

type ScoreElement = Pick<HTMLElement, 'textContent' | 'classList'>;
type LabelMode = 'inferno' | 'deathmatch' | 'survival' | 'campaign';

const MILLION_LENGTH = 9;
const TEN_MILLION_LENGTH = 10;
const FALLBACK_ACCENT = '#A050FF';

/** Every number in the score panel passes here, also while it counts. */
export function setScoreElementText(
  element: ScoreElement | null | undefined,
  score: number,
  locale: string,
): void {
  if (!element) return;
  const text = pointsText(score, locale);
  element.textContent = text;
  element.classList.toggle('score-img-value-million', text.length >= MILLION_LENGTH);
  element.classList.toggle('score-img-value-ten-million', text.length >= TEN_MILLION_LENGTH);
}

/** The channels of "#RRGGBB", with or without the "#", or null for anything else. */
export function accentChannels(accent: unknown): [number, number, number] | null {
  const digits = /^#?([0-9a-f]{6})$/i.exec(String(accent))?.[1];
  if (!digits) return null;
  const color = Number.parseInt(digits, 16);
  return [color >> 16, (color >> 8) & 255, color & 255];
}

const modeOf = ({ config, deathmatch, survival }: HudRenderOptions): LabelMode => {
  if (config.inferno) return 'inferno';
  if (deathmatch) return 'deathmatch';
  return survival ? 'survival' : 'campaign';
};

export function createGameplayHudController(deps: GameplayHudControllerDeps): GameplayHudController {
  const { document, translate } = deps;
  const byId = (id: string) => document.getElementById(id);
  /** The level on show. Its names are translated in place. */
  let shownLevel: HudLevelConfig | null = null;

  const setScore = (score: number): void =>
    setScoreElementText(byId('score-display'), score, deps.localeForLang());

  function writeWorldLabel(element: HTMLElement, mode: LabelMode, worldNumber: unknown): void {
    const labels: Record<LabelMode, () => string> = {
      inferno: () => translate('hud.finalChallenge'),
      deathmatch: () => '',
      survival: () => translate('survival.name'),
      campaign: () => `${translate('hud.world')} ${worldNumber}`,
    };
    element.textContent = labels[mode]();
    // The next language finds the mode here.
    element.dataset.mode = mode;
  }

  function levelLabel(mode: LabelMode, { config, survivalLevel }: HudRenderOptions): string {
    if (mode === 'inferno') return 'Inferno';
    if (mode === 'deathmatch') return 'Death match';
    return String(mode === 'survival' ? survivalLevel : config.level);
  }

  function describeStage(): void {
    const stage = byId('stage');
    if (!stage || !shownLevel) return;
    const { world, worldName, level } = shownLevel;
    stage.dataset.phase = String(world);
    stage.dataset.phaseLevel = String(level);
    stage.setAttribute('aria-label', fillText(translate('stage.aria'), { world, name: worldName, level }));
  }

  function applyAccent(options: HudRenderOptions): void {
    const { onlineWorld, campaignAccent, defaultAccent } = options;
    const accent = options.deathmatch
      ? deps.deathmatchAccent
      : onlineWorld?.accent || campaignAccent || defaultAccent || FALLBACK_ACCENT;
    const channels = accentChannels(accent);
    if (!channels) return;
    const color = String(accent);
    const paint = (element: HTMLElement | null): void => {
      element?.style.setProperty('--world-accent', color.startsWith('#') ? color : `#${color}`);
      element?.style.setProperty('--world-accent-rgb', channels.join(','));
    };
    paint(document.documentElement);
    deps.applyMouseGuidePalette(color);
    paint(byId('world-map'));
  }

  return {
    setScore,
    render(options) {
      const { config, preserveScore, scoreAnimating } = options;
      if (!preserveScore && !scoreAnimating) setScore(options.score);
      const mode = modeOf(options);
      byId('level-display')!.textContent = levelLabel(mode, options);
      writeWorldLabel(byId('world-display')!, mode, config.world);
      byId('current-world-icon')!.innerHTML = deps.worldIconSvg(options.deathmatch ? 1 : config.world);
      shownLevel = config;
      describeStage();
      applyAccent(options);
    },
    refreshLanguage(worldNumber, displayedScore, inferno) {
      const world = byId('world-display');
      if (world) {
        const shown = (world.dataset.mode ?? 'campaign') as LabelMode;
        writeWorldLabel(world, inferno ? 'inferno' : shown, worldNumber);
      }
      describeStage();
      setScore(Number(displayedScore) || 0);
    },
  };
}
