/**
 * A finished level in Chinese: its bonuses, and the wait for other players.
 */
export const lc = {
  'lc.title': '关卡完成',
  'lc.bonusTime': '时间奖励',
  'lc.bonusLines': '空行奖励',
  'lc.hint': '按键或点击继续',
  'lc.versusWaiting': '等待其他玩家…',
  'lc.versusAdvancing': '正在前往下一关…',
  'lc.versusStarting': '{n}秒后开始',
} as const;
