/**
 * The Chinese splash prompt, once for keys and once for gamepad buttons.
 */
export const splash = {
  'splash.press': '按任意键继续',
  'splash.pressGamepad': '按任意按钮继续',
} as const;
