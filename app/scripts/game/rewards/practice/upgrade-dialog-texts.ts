import type { CampaignData } from '../../../campaign/campaign-data-types';
import { clampLevel } from './upgrade-memory';
import type { UpgradePoolOptions } from './upgrade-pool';
import type { UpgradeTargetResolver } from './upgrade-target';

export interface UpgradeDialogOptions extends UpgradePoolOptions {
  /** Without a list, the level's last choice. */
  initialSelectedIds?: readonly string[] | null;
  /** What the button names; without them, the level's own names. */
  targetWorldName?: string;
  targetLevelName?: string;
  /** Where the level stands, unless it is one of the active world's. */
  targetData?: CampaignData;
}

/** Text and, in every second place, a key or a button. */
type HelpLine = readonly string[];

const HELP: Readonly<Record<string, { keys: HelpLine; buttons: HelpLine }>> = {
  en: {
    keys: ['Select your upgrades with ', 'SPACE', ' then press ', 'TAB', ' then ', 'ENTER', ' to play.'],
    buttons: ['Select your upgrades with ', 'A', ' and press ', 'START', ' to play.'],
  },
  es: {
    keys: ['Elige tus mejoras con ', 'SPACE', ' luego pulsa ', 'TAB', ' y después ', 'ENTER', ' para jugar.'],
    buttons: ['Elige tus mejoras con ', 'A', ' y pulsa ', 'START', ' para jugar.'],
  },
  'zh-CN': {
    keys: ['按 ', 'SPACE', ' 选择升级，然后按 ', 'TAB', '，再按 ', 'ENTER', ' 开始游戏。'],
    buttons: ['按 ', 'A', ' 选择升级，然后按 ', 'START', ' 开始游戏。'],
  },
};

const ADMIN_CONFIRM_LABELS: Readonly<Record<string, string>> = {
  en: 'Apply upgrades',
  es: 'Aplicar mejoras',
  'zh-CN': '应用升级',
};

/** Tells how to choose, by keys and by buttons; the style shows the one that is used. */
export function renderPracticeUpgradeHelp(
  document: Document,
  language: string,
  escapeHtml: (value: unknown) => string,
): void {
  const line = document.getElementById('practice-upgrades-help');
  if (!line) return;
  const { keys, buttons } = HELP[language] ?? HELP.en!;
  const markup = (pieces: HelpLine) =>
    pieces
      .map((piece, index) =>
        index % 2 ? `<kbd class="gamepad-keycap">${escapeHtml(piece)}</kbd>` : escapeHtml(piece),
      )
      .join('');
  line.innerHTML = `<span class="keyboard-hint">${markup(keys)}</span><span class="gamepad-hint">${markup(buttons)}</span>`;
}

export interface UpgradeConfirmRequest {
  document: Document;
  language: string;
  level: unknown;
  options: UpgradeDialogOptions;
  totalLevels: number;
  resolveLevel: UpgradeTargetResolver;
  translate(key: string): string;
}

function targetNames({ level, options, totalLevels, resolveLevel }: UpgradeConfirmRequest) {
  const levelName = (options.targetLevelName ?? '').trim();
  if (levelName) return { levelName, worldName: (options.targetWorldName ?? '').trim() };
  return resolveLevel(clampLevel(level, totalLevels));
}

/** Names the level that the cards are for. */
export function renderPracticeUpgradeConfirm(request: UpgradeConfirmRequest): void {
  const { document, language, options, translate } = request;
  const button = document.getElementById('practice-upgrades-confirm');
  if (!button) return;
  const isAdmin = options.mode === 'admin';
  const { levelName, worldName } = targetNames(request);
  const label = document.getElementById('practice-upgrades-world-label');
  if (label) {
    label.textContent = isAdmin ? '' : worldName;
    label.hidden = isAdmin || !worldName;
  }
  const key = options.mode === 'editor' ? 'practiceUpgrades.testTarget' : 'practiceUpgrades.practiceTarget';
  // The markup's own text must not come back when the page is translated again.
  delete button.dataset.i18n;
  button.textContent = isAdmin
    ? (ADMIN_CONFIRM_LABELS[language] ?? ADMIN_CONFIRM_LABELS.en!)
    : translate(key).replace('{level}', () => levelName);
}
