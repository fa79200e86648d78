/**
 * Says in Chinese that the gamepad is gone and how to continue.
 */
export const gamepad = {
  'gamepad.disconnectedTitle': '手柄已断开',
  'gamepad.disconnectedSubtitle': '请重新连接手柄，或使用键盘继续',
} as const;
