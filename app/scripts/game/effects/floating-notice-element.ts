import type { EdgeRect } from '../../runtime/logical-viewport';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import type { ScenePoint } from '../board/types';

/** A picture that flies to its notice from where it was won. */
export interface NoticePickup {
  src: string;
  /** A point of the board. */
  source?: ScenePoint | null;
  /** A place on the page instead, in logical pixels of the body. */
  sourceRect?: Pick<EdgeRect, 'left' | 'top' | 'width' | 'height'> | null;
  playSound?: boolean;
  /** Grows in place. */
  stationary?: boolean;
}

/** One message over the board. The last three fields are set while it shows. */
export interface FloatingNotice {
  text: string;
  /** Where it stands on the board, in scene units. */
  x: number;
  y: number;
  /** Class names that give it its look. */
  kind: string;
  lifetimeMs: number;
  /** The second line: points, seconds or a bonus. */
  reward?: string | null;
  /** The third line: who caused it. */
  attribution?: string | null;
  pickup?: NoticePickup | null;
  onDone?: ((end: { cancelled: boolean }) => void) | null;
  /** Goes ahead of everything that waits. */
  priority?: boolean;

  element?: HTMLElement;
  timer?: TimerHandle;
  done?: boolean;
}

const EXCLAMATIONS = /[!¡！]/g;
const MULTIPLIER = /^(.*?)\s*[x×]\s*(\d+)$/i;

/** Big letters need no exclamation marks. */
const noticeText = (text: string): string => text.replace(EXCLAMATIONS, '').trim();

export function createNoticeElement(document: Document, notice: FloatingNotice): HTMLElement {
  const { kind, pickup, reward, attribution, lifetimeMs } = notice;
  const element = document.createElement('div');
  element.className = `floating-text ${kind} floating-notice`;
  element.style.setProperty('--notice-duration', `${lifetimeMs}ms`);

  function addLine(name: string, text: string | null | undefined): void {
    if (!text) return;
    const line = document.createElement('span');
    line.className = `floating-notice-${name}`;
    line.textContent = text;
    element.append(line);
  }

  if (pickup) {
    element.classList.add('floating-pickup');
    const icon = document.createElement('img');
    icon.className = 'floating-pickup-icon';
    icon.alt = '';
    icon.draggable = false;
    icon.src = pickup.src;
    element.append(icon);
  }

  const text = noticeText(notice.text);
  const stacked = kind.split(/\s+/).includes('combo') ? MULTIPLIER.exec(text) : null;
  addLine('label', stacked ? stacked[1] : text);
  if (stacked) {
    element.classList.add('combo-stack');
    const multiplier = document.createElement('span');
    multiplier.className = 'combo-multiplier';
    multiplier.textContent = `X${stacked[2]}`;
    element.append(multiplier);
  }
  addLine('reward', reward);
  addLine('attribution', attribution);
  return element;
}
