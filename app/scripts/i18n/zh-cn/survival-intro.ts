/**
 * Introduces survival in Chinese: more kinds of blocks, faster falls, new events.
 */
export const survivalIntro = {
  'survivalIntro.title': '生存模式',
  'survivalIntro.body':
    '坚持下去，冲击最高分。随着进度推进，你的等级会不断提升：方块种类越来越多，下落越来越快，还有新的事件考验你的策略。祝你好运，冒险者！',
} as const;
