/*
 * Builds the DOM of the result card and returns it with its button, whose click handler is left to
 * the caller. The inner helpers close over the document, the texts and the summary, and `block`
 * puts their pieces together. It skips falsy pieces, which is why optional lines are written as
 * `condition && line(...)`. The choice between the two layouts falls in the last statement, once
 * the shared pieces exist.
 */
import { formatElo, formatEloDelta } from '../../../rules/versus/elo-format';
import { node } from '../../../runtime/node';
import { lineIcon } from '../../challenges/challenge-icons';
import { fillText } from '../../challenges/challenge-text';
import type { ResultSummary, RosterRow } from './result-summary';
import { resultTexts } from './result-texts';

export const RESULT_TITLE_ID = 'vs-match-result-title';

const TRAYS = ['gold', 'silver', 'bronze', 'steel'] as const;
const PERSON_PATH = 'M12 3.5a4 4 0 1 0 0 8 4 4 0 0 0 0-8M4.5 20.5a7.5 6 0 0 1 15 0z';

type Piece = Element | false | '' | undefined;

/** A medal tray when the player's place is known, else a list. */
export function buildResultCard(
  document: Document,
  summary: ResultSummary,
  language: string,
): { card: HTMLElement; button: HTMLButtonElement } {
  const texts = resultTexts(language);
  const { entry, place, playerCount, minutes } = summary;
  // Dropped for an unrated match, so one test of `rating` covers both a missing entry and an
  // unrated one. The list still reads the placement from `entry`.
  const rating = summary.unrated ? undefined : entry;

  const line = (name: string, text: string, tag: 'p' | 'span' | 'strong' | 'h2' = 'p') =>
    node(document, tag, `vs-result-${name}`, text);

  function block(name: string, ...pieces: Piece[]): HTMLElement {
    const element = node(document, 'div', `vs-result-${name}`);
    for (const piece of pieces) if (piece) element.append(piece);
    return element;
  }

  function labelled(element: HTMLElement, label: string): HTMLElement {
    element.setAttribute('role', 'img');
    element.setAttribute('aria-label', label);
    return element;
  }

  const title = (text: string) => Object.assign(line('title', text, 'h2'), { id: RESULT_TITLE_ID });
  const placement = (rank: number) => fillText(texts.placement, { place: rank, count: playerCount });
  // This line, the notes and the button are created once, although both layouts mention them. That
  // works because only one layout is built per call, and a DOM node can have only one parent.
  const winnerLine = summary.winnerLine && line('winner', summary.winnerLine);
  const unratedLine = summary.unrated && line('note', texts.unrated);
  const playTime = minutes !== undefined && line('note', fillText(texts.playTime, { minutes }));
  const waiting = summary.outcome === 'eliminated';
  const button = node(document, 'button', 'vs-result-button', waiting ? texts.raceAbandon : texts.back);
  button.type = 'button';

  // A missing delta counts as 0 and is styled as neutral.
  function ratingChange(delta = 0): HTMLElement {
    const change = block(
      'change',
      line('delta', formatEloDelta(delta, language), 'strong'),
      line('unit', 'ELO', 'span'),
    );
    change.classList.add(delta > 0 ? 'is-positive' : delta < 0 ? 'is-negative' : 'is-neutral');
    return change;
  }

  function ratingTotal(): HTMLElement {
    const total = line('total', `${texts.total} `);
    const ratings = [rating?.eloBefore, rating?.eloAfter].map((elo) => formatElo(elo, language));
    total.append(line('ratings', ratings.join(' → '), 'strong'));
    return total;
  }

  function rosterRow({ name, avatar, status }: RosterRow): HTMLElement {
    // Spreading splits the name by code points, so an emoji at its start isn't cut in half. An
    // empty name gives "?".
    const portrait = line('avatar', [...name][0] ?? '?', 'span');
    if (avatar) {
      const image = node(document, 'img');
      // The keys are assigned in order, and `src` stands last so that the referrer policy is set
      // before the image starts to load.
      Object.assign(image, { alt: '', referrerPolicy: 'no-referrer', draggable: false, src: avatar });
      // With the broken image gone, the initial beneath it remains as the portrait.
      image.addEventListener('error', () => image.remove(), { once: true });
      portrait.append(image);
    }
    const row = block('row', portrait, line('name', name, 'span'), line('status', texts[status], 'span'));
    row.dataset.status = status;
    return row;
  }

  function tray(rank: number): HTMLElement {
    const mode = block('mode', line('mode-label', summary.modeLabel, 'span'));
    mode.dataset.mode = summary.mode;
    const medal = block(
      'rank',
      line('place', String(rank), 'strong'),
      line('place-label', texts.placeLabel, 'span'),
    );
    const players = block(
      'players',
      lineIcon(document, PERSON_PATH),
      line('count', String(playerCount), 'span'),
    );
    const card = block(
      'tray',
      mode,
      labelled(medal, placement(rank)),
      labelled(players, fillText(texts.players, { count: playerCount })),
      block(
        'main',
        title(summary.trayTitle),
        summary.outcome !== 'won' && line('subtitle', summary.subtitle),
        ...(rating ? [ratingChange(rating.eloDelta), playTime] : [unratedLine]),
      ),
      block('footer', winnerLine, rating && ratingTotal(), button),
    );
    // Places beyond the fourth share the last tray: rank 1 gives step 1 and gold, while rank 7
    // gives step 4 and steel. The printed number and the label still say 7.
    const step = Math.min(rank, TRAYS.length);
    card.dataset.place = String(step);
    card.dataset.tray = TRAYS[step - 1];
    return card;
  }

  // A rated result shows its rating block; an unrated one, or one without an entry, shows the
  // roster instead. The placement note needs more than two players.
  function list(): HTMLElement {
    const body: Piece[] = rating
      ? [block('rating', ratingChange(rating.eloDelta), playTime, winnerLine, ratingTotal())]
      : [
          unratedLine,
          block('roster', ...summary.roster.map(rosterRow)),
          summary.confirming && line('confirming', texts.confirming),
          winnerLine,
        ];
    return block(
      'list',
      line('eyebrow', texts.mode),
      title(summary.title),
      line('subtitle', summary.subtitle),
      entry?.placement !== undefined && playerCount > 2 && line('note', placement(entry.placement)),
      ...body,
      button,
    );
  }

  // `place` is either undefined or at least 1, so a plain truth test is enough.
  return { card: place ? tray(place) : list(), button };
}
