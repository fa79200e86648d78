import type { EffectPage } from '../../../../versus/exchanges/page-effects';
import type { VersusInteractionAssemblyPorts } from '../../../ports/versus-interaction';

const STATUS = { x: 0, y: 2.2, kind: 'item', delayMs: 80 } as const;

/** Shows the text of a translation key a little above the middle of the board. */
export const statusNotices =
  (api: Pick<VersusInteractionAssemblyPorts, 'showFloatingText' | 't'>) =>
  (key: string, delayMs: number = STATUS.delayMs): void =>
    api.showFloatingText(api.t(key), STATUS.x, STATUS.y, STATUS.kind, delayMs);

/** What every view of the combat needs of the page. */
export const effectPage = (api: VersusInteractionAssemblyPorts): EffectPage => ({
  document: api.document,
  startTimeout: api.startTimeout,
  cancelTimeout: api.cancelTimeout,
  rectToBodyRect: (rect) => api.rectToBodyRect(rect),
});
