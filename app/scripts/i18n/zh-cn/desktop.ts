/**
 * The Chinese question before quitting, with its two answers.
 */
export const desktop = {
  'desktop.quit.title': '退出游戏',
  'desktop.quit.body': '要关闭 Quorravel 吗？',
  'desktop.quit.exit': '退出',
  'desktop.quit.cancel': '取消',
} as const;
