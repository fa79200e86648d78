/**
 * The Chinese word for closing.
 */
export const ui = {
  'ui.close': '关闭',
} as const;
