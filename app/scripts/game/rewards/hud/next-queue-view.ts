import { createNextQueueRuntime } from '../../piece/spawn/next-queue';
import type { RewardPorts } from '../reward-ports';

/** The row of coming pieces, which the player's cards make longer and a rival's cover. */
export const createNextQueueView = (api: RewardPorts) =>
  ({
    _nextQueueRuntime: createNextQueueRuntime({
      document: api.document,
      window: api.window,
      runMode: api._runMode,
      attackState: api._versusAttackState,
      cardState: api._cardState,
      nextChoices: api._nextPieceChoices,
      hiddenAlt: () => api.escHtml(api.t('versus.hideNextPreview')),
      blockPreviewMarkupForType: (type, options) => api.blockPreviewMarkupForType(type, options),
    }),
  }) satisfies Partial<RewardPorts>;
