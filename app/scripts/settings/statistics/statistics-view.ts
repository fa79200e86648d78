/*
 * Builds the statistics dialog as a detached element and returns it with functions that fill it.
 * The markup starts with dashes and `data-i18n` keys, whose words the caller has translated;
 * render() writes the numbers and the sentences around them. It can run again at any time, since
 * it overwrites the same nodes and asks for language and translations anew. Short names such as
 * `elo` or `campaign` become class names and tie the template to the functions that look the nodes
 * up later.
 */
import type { PersonalScoreMode } from '../../auth/player-activity';
import { fillText } from '../../i18n/fill-text';
import { setKeyedText } from '../../i18n/keyed-text';
import type { BlockingOverlayId } from '../../input/overlay-presence';
import { PERSONAL_SCORE_MODES } from '../../rankings/personal-bests';
import { type PlayerStatistics, statisticsClockAsset, statisticsEloAsset } from './player-statistics';

export interface StatisticsViewDeps {
  document: Document;
  translate(key: string): string;
  /** Also the locale of the numbers. */
  getLanguage(): string;
}

/** The markup of the player's statistics. */
export interface StatisticsView {
  dialog: HTMLElement;
  closeButton: HTMLElement;
  render(statistics: PlayerStatistics): void;
  /** An empty key hides the line. */
  showStatus(key: string): void;
}

const NOTHING = '—';
/**
 * Indexed by position minus one, so the length of the list decides how many places get a medal.
 */
const MEDALS = ['🥇', '🥈', '🥉'];

/**
 * The Record type demands a key for each mode, so a new mode without one fails to compile.
 */
const MODE_KEYS: Readonly<Record<PersonalScoreMode, string>> = {
  campaign: 'rankings.modeCampaign',
  coop: 'rankings.modeCoop',
  survival: 'rankings.modeSurvival',
  classic: 'rankings.modeClassic',
};

const text = (key: string): string => `<span data-i18n="${key}"></span>`;

/**
 * `name` ends up in two classes: `player-stats-elo-icon` is what showPicture() looks for,
 * `player-stats-elo` takes the value. `label` goes in as markup, which is why a translated span
 * and the plain word ELO both fit.
 */
const figure = (name: string, label: string, image: string): string => `
<div class="player-stats-figure">
  <img class="player-stats-${name}-icon" src="${image}" alt="" draggable="false">
  <span class="player-stats-label">${label}</span>
  <strong class="player-stats-${name}">${NOTHING}</strong>
</div>`;

/**
 * The `strong` and the `p` carry no class, because showProgress() looks for them inside the
 * section. A second one placed before them would receive the text instead.
 */
const progress = (name: string, titleKey: string): string => `
<section class="player-stats-progress player-stats-${name}">
  <h3 data-i18n="${titleKey}"></h3><strong></strong>
  <div class="player-stats-bar" role="progressbar" aria-valuemin="0" aria-valuemax="100" data-i18n-aria="${titleKey}"><i></i></div>
  <p></p>
</section>`;

/**
 * `data-mode` is how showRecord() finds the row again. The mode also names the picture: `coop`
 * loads `play_coop.png`.
 */
const modeRow = (mode: PersonalScoreMode): string => `
<tr data-mode="${mode}">
  <th scope="row"><img src="assets/mainmenu/play_${mode}.png" alt="" draggable="false">${text(MODE_KEYS[mode])}</th>
  <td class="player-stats-score">${NOTHING}</td>
  <td class="player-stats-rank">${NOTHING}</td>
</tr>`;

/**
 * Put together once, when the module loads, from constants alone. The pictures for zero stand in
 * until the first render() picks those that fit the player.
 */
const MARKUP = `
<div class="player-stats-panel">
  <h2 id="player-stats-title" data-i18n="settings.statsTitle"></h2>
  <div class="player-stats-summary">
    ${figure('time', text('settings.statsTime'), statisticsClockAsset(0))}
    ${figure('games', text('settings.statsGames'), 'assets/blocks/special/skull.png')}
    ${figure('elo', 'ELO', statisticsEloAsset(0))}
  </div>
  <div class="player-stats-sections">
    ${progress('campaign', 'settings.statsCampaign')}
    ${progress('achievements', 'settings.statsAchievements')}
  </div>
  <table class="player-stats-records">
    <caption data-i18n="settings.statsRecords"></caption>
    <thead><tr>
      <th scope="col" data-i18n="settings.statsMode"></th>
      <th scope="col" data-i18n="settings.statsPoints"></th>
      <th scope="col" data-i18n="settings.statsPosition"></th>
    </tr></thead>
    <tbody>${PERSONAL_SCORE_MODES.map(modeRow).join('')}</tbody>
  </table>
  <footer class="player-stats-foot">
    <p class="player-stats-status" role="status"></p>
    <button type="button" class="player-stats-close" data-i18n="ui.close"></button>
  </footer>
</div>`;

export function createStatisticsView(deps: StatisticsViewDeps): StatisticsView {
  const { document, translate } = deps;
  const dialog = document.createElement('div');
  // `satisfies` has the compiler check the id against the known overlay ids, so renaming it on one
  // side alone is an error.
  dialog.id = 'settings-statistics-dialog' satisfies BlockingOverlayId;
  dialog.className = 'settings-statistics-overlay';
  dialog.setAttribute('role', 'dialog');
  dialog.setAttribute('aria-modal', 'true');
  // Busy from the start; whoever loads the data sets this to false when done.
  dialog.setAttribute('aria-busy', 'true');
  dialog.setAttribute('aria-labelledby', 'player-stats-title');
  dialog.innerHTML = MARKUP;
  // The `!` relies on MARKUP: a class renamed there but not in a selector here passes the compiler
  // and fails when the dialog is used.
  const find = (selector: string) => dialog.querySelector<HTMLElement>(selector)!;
  // The words say the same.
  for (const image of dialog.querySelectorAll('img')) {
    image.addEventListener('error', () => image.classList.add('is-missing'));
    // An image can get a new address after one has failed, so a successful load has to take the
    // mark off again.
    image.addEventListener('load', () => image.classList.remove('is-missing'));
  }

  // `digits` is an upper limit: with 1, 42.345 reads 42.3 in English and 42 stays 42. Grouping is
  // forced because some locales leave four-digit numbers ungrouped; Spanish would otherwise show
  // 1234 instead of 1.234.
  const format = (value: number, digits = 0) =>
    value.toLocaleString(deps.getLanguage(), { maximumFractionDigits: digits, useGrouping: 'always' });

  function showPicture(name: string, address: string): void {
    const image = find(`.player-stats-${name}-icon`);
    // Setting the same address again would restart the load at each redraw. The attribute is
    // compared because the `src` property returns the resolved, absolute address.
    if (image.getAttribute('src') !== address) image.setAttribute('src', address);
  }

  // Expects a percentage from 0 to 100. Only the visible text is rounded: 33.333 reads "33.3 %" in
  // English, while the bar and `aria-valuenow` get 33.333.
  function showProgress(name: string, percent: number, line: string): void {
    const section = find(`.player-stats-${name}`);
    section.querySelector('strong')!.textContent = `${format(percent, 1)} %`;
    section.querySelector('p')!.textContent = line;
    const bar = section.querySelector<HTMLElement>('.player-stats-bar')!;
    bar.setAttribute('aria-valuenow', String(percent));
    bar.style.setProperty('--progress', `${percent}%`);
  }

  function showRecord(mode: PersonalScoreMode, best: number | null, position: number | null): void {
    const row = find(`[data-mode="${mode}"]`);
    // A best of 0 is a score and is shown as 0; the dash is for null.
    row.querySelector('.player-stats-score')!.textContent = best === null ? NOTHING : format(best);
    const rank = row.querySelector<HTMLElement>('.player-stats-rank')!;
    // Position 1 takes MEDALS[0]; position 4 finds nothing there and becomes "#4"; null becomes
    // the dash.
    const medal = position === null ? undefined : MEDALS[position - 1];
    rank.textContent = medal ?? (position === null ? NOTHING : `#${position}`);
    rank.classList.toggle('is-medal', medal !== undefined);
    rank.dataset.position = String(position ?? '');
    // Gives the place as a number, which the medal alone doesn't spell out.
    rank.setAttribute('aria-label', `${translate('settings.statsPosition')}: ${position ?? NOTHING}`);
  }

  return {
    dialog,
    closeButton: find('.player-stats-close'),

    showStatus(key) {
      const line = find('.player-stats-status');
      line.hidden = !key;
      setKeyedText(line, key, translate);
    },

    render(statistics) {
      // Cut down to whole minutes first: 7384 seconds are 123 minutes, shown as "2 h 3 min".
      // Started minutes don't count.
      const minutes = Math.floor(statistics.seconds / 60);
      find('.player-stats-time').textContent = `${format(Math.floor(minutes / 60))} h ${minutes % 60} min`;
      find('.player-stats-games').textContent = format(statistics.games);
      find('.player-stats-elo').textContent = format(statistics.elo);
      showPicture('time', statisticsClockAsset(statistics.seconds));
      showPicture('elo', statisticsEloAsset(statistics.elo));
      const { completed, totalLevels, unlockedAchievements, totalAchievements } = statistics;
      // The counts are formatted before they go into the sentence, so they follow the same locale
      // as the other figures.
      showProgress(
        'campaign',
        statistics.percent,
        fillText(translate('settings.statsLevels'), {
          completed: format(completed),
          total: format(totalLevels),
        }),
      );
      showProgress(
        'achievements',
        statistics.achievementPercent,
        fillText(translate('settings.statsAchievementsCount'), {
          unlocked: format(unlockedAchievements),
          total: format(totalAchievements),
        }),
      );
      // Runs over the same list that built the rows, so each lookup finds its row.
      for (const mode of PERSONAL_SCORE_MODES) {
        showRecord(mode, statistics.bests[mode], statistics.positions[mode]);
      }
    },
  };
}
