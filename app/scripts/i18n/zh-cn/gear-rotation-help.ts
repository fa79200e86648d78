/**
 * Explains in Chinese how to turn a falling block clockwise by 90°.
 */
export const gearRotationHelp = {
  'gearRotationHelp.kicker': '新机制',
  'gearRotationHelp.title': '手动旋转',
  'gearRotationHelp.body':
    '方块下落时，按 W、↑、Y 或鼠标右键，可将它顺时针旋转 90°。旋转过的方块带有缺口标记，只能与朝向相同的方块连接。',
} as const;
