/**
 * Creator hints in Chinese, with one prompt for keys and one for buttons.
 */
export const creatorHint = {
  'creatorHint.title': '创作者提示',
  'creatorHint.pressKey': '按任意键继续',
  'creatorHint.pressButton': '按任意按钮继续',
} as const;
