/** A short word on a match that has ended otherwise than the player could see. It goes by itself. */
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import { resultTexts } from '../../match/result/result-texts';
import type { ChallengeContext } from '../challenge-state';
import { textLanguage } from '../challenge-text';

const MESSAGE_MS = 10_000;

const LEFT_MATCH = {
  en: { title: 'You left the match', line: 'The game was closed while you were playing.' },
  es: { title: 'Has salido de la partida', line: 'El juego se cerró mientras jugabas.' },
  zh: { title: '你已离开对局', line: '对局进行时游戏被关闭。' },
} as const;

const SIGN_IN_ENDED = {
  en: { title: 'Your sign-in has run out', line: 'Sign in again to play with others.' },
  es: { title: 'Tu sesión ha caducado', line: 'Inicia sesión de nuevo para jugar con otros.' },
  zh: { title: '登录已过期', line: '请重新登录，再与他人一起游戏。' },
} as const;

export interface NoticeWords {
  title: string;
  line?: string;
}

export type MessageKind = 'cancelled' | 'cancelled co-op' | 'missed' | 'left' | 'sign-in ended';

export interface NoticeMessage {
  show(kind: MessageKind): void;
  /** What is to be said now, in the player's language. */
  words(): NoticeWords | null;
  reset(): void;
}

export function createNoticeMessage({ bridge, t }: ChallengeContext, render: () => void): NoticeMessage {
  const { environment } = bridge;
  // Only the kind is kept, not its words, so a redraw after a change of language shows the message
  // in the new one.
  let shown: MessageKind | null = null;
  let timer: TimerHandle | null = null;

  // Functions instead of finished texts, because the language is read at each call. The Record
  // type demands an entry for every kind.
  const texts: Record<MessageKind, () => NoticeWords> = {
    cancelled: () => ({ title: t('cancelled'), line: resultTexts(bridge.language()).unrated }),
    'cancelled co-op': () => ({ title: t('cancelled') }),
    missed() {
      const { disconnected, playedOn } = resultTexts(bridge.language());
      return { title: disconnected, line: playedOn };
    },
    left: () => LEFT_MATCH[textLanguage(bridge.language())],
    'sign-in ended': () => SIGN_IN_ENDED[textLanguage(bridge.language())],
  };

  // Clears the message without drawing. Whoever calls it has to see to the redraw, as the timer in
  // `show` does.
  function reset(): void {
    environment.cancelTimeout(timer);
    timer = null;
    shown = null;
  }

  return {
    reset,
    words: () => shown && texts[shown](),
    show(kind) {
      // Stops the timer of the message before. If one came at 0 s and the next at 6 s, the old
      // timer would end the second after 4 s instead of 10.
      reset();
      shown = kind;
      timer = environment.startTimeout(() => {
        // Comes before the drawing, so that `words` already returns null when the notice asks for
        // it.
        reset();
        render();
      }, MESSAGE_MS);
      render();
    },
  };
}
