import type { ScoreRow } from '../record-types';

const MOST_LETTERS = 2;
const JPEG_DATA = /^data:image\/jpeg;base64,[a-z0-9+/]+=*$/i;

/** Of the first two words; a whole character each, however it is encoded. */
export function avatarInitials(name: unknown): string {
  const words = String(name ?? '')
    .trim()
    .split(/\s+/)
    .slice(0, MOST_LETTERS);
  return (
    words
      .map((word) => [...word][0] ?? '')
      .join('')
      .toUpperCase() || '?'
  );
}

/** Only pictures that come over a safe way, or that are no more than pictures. */
function isSafePicture(address: string): boolean {
  return JPEG_DATA.test(address) || (URL.canParse(address) && new URL(address).protocol === 'https:');
}

export interface RankingAvatarDeps {
  document: Document;
  translate(key: string): string;
  escHtml(text: string): string;
}

/** The players' pictures, or their initials. */
export interface RankingAvatars {
  html(score: ScoreRow): string;
  /** For a picture that can't be had. */
  replaceWithInitials(image: HTMLImageElement): void;
}

const BADGE_CLASS = 'ranking-user-initials';

export function createRankingAvatars({ document, translate, escHtml }: RankingAvatarDeps): RankingAvatars {
  return {
    html({ avatarName, name, avatarUrl, avatarProvider }) {
      const initials = escHtml(avatarInitials(avatarName || name));
      const address = String(avatarUrl ?? '');
      if (!isSafePicture(address)) {
        return `<span class="${BADGE_CLASS}" aria-hidden="true">${initials}</span>`;
      }
      const label = translate(avatarProvider === 'steam' ? 'rankings.avatarSteam' : 'rankings.avatarUser');
      return `<img class="ranking-user-avatar" src="${escHtml(address)}" alt="${escHtml(label)}" data-initials="${initials}" loading="lazy" decoding="async" draggable="false">`;
    },
    replaceWithInitials(image) {
      if (!image.isConnected) return;
      const badge = document.createElement('span');
      badge.className = BADGE_CLASS;
      badge.setAttribute('aria-hidden', 'true');
      badge.textContent = [...(image.dataset.initials ?? '')].slice(0, MOST_LETTERS).join('') || '?';
      image.replaceWith(badge);
    },
  };
}
