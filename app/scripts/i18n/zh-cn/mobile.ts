/**
 * Asks in Chinese for a computer or a tablet instead.
 */
export const mobile = {
  'mobile.wall': '请使用电脑或平板电脑游玩',
} as const;
