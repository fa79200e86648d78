/** What the list's rows and the room's slots have in common. */
import { formatElo } from '../../../rules/versus/elo-format';
import { setLabel } from '../screen/screen-parts';
import type { CreateElement } from './lobby-view';

export interface PlayerDrawing {
  /** The selected players, in the order of their slots. */
  opponents: ReadonlySet<string>;
  roomLocked(): boolean;
  maxOpponents(): number;
  t(key: string): string;
  language(): string;
  createElement: CreateElement;
  avatarFor(user: { name?: string; avatar?: string }): HTMLElement;
  iconButton(action: string, symbol: string, textKey: string, uid: string): HTMLButtonElement;
}

export function eloBadge(
  { createElement, t, language }: PlayerDrawing,
  elo: number | undefined,
): HTMLElement {
  const badge = createElement('span', 'vs-elo');
  badge.dataset.tooltip = t('competitiveLevel');
  badge.append(
    createElement('span', 'vs-elo-label', 'ELO'),
    ' ',
    createElement('span', 'vs-elo-value', formatElo(elo, language())),
  );
  return badge;
}

export function identity(
  { createElement }: PlayerDrawing,
  name: string,
  ...rest: HTMLElement[]
): HTMLElement {
  const box = createElement('div', 'vs-identity');
  box.append(createElement('span', 'vs-name', name), ...rest);
  return box;
}

/** Unlike a disabled control, an unavailable one can be selected, and so can tell why it does nothing. */
export function setUnavailable(control: HTMLButtonElement, unavailable: boolean): void {
  control.disabled = false;
  control.dataset.navDisabled = String(unavailable);
  control.setAttribute('aria-disabled', String(unavailable));
}

/** An empty tooltip is none. */
export function describeControl(control: HTMLElement, label: string, tooltip = ''): void {
  setLabel(control, label);
  if (tooltip) control.dataset.tooltip = tooltip;
  else delete control.dataset.tooltip;
}

/** Leaves the same text alone: a press is lost when what lies under the pointer is replaced before it ends. */
export function write(node: HTMLElement, text: string): void {
  if (node.textContent !== text) node.textContent = text;
}

export function conceal(node: HTMLElement, concealed: boolean): void {
  node.hidden = concealed;
  node.inert = concealed;
}
