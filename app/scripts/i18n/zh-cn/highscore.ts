/**
 * Chinese texts for entering a new record. The administrator's preview says that nothing is saved,
 * and the skip line carries a keyboard and a gamepad hint.
 */
export const highscore = {
  'highscore.rankTop': '排名',
  'highscore.rankBottom': '恭喜上榜',
  'highscore.adminPreviewTop': '管理员模式',
  'highscore.adminPreviewBottom': '这项纪录不会被保存',
  'highscore.title': '新纪录！',
  'highscore.placeholder': '输入你的名字...',
  'highscore.submit': '登记',
  'highscore.submitting': '正在提交...',
  'highscore.skip':
    '<span class="keyboard-hint"><span class="keycap">←</span></span><span class="gamepad-hint"><span class="keycap">B</span></span> 跳过',
} as const;
