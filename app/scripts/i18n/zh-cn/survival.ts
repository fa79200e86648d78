/**
 * Survival mode in Chinese. `survival.levelUp` needs its single line break, which the tables test
 * counts against English.
 */
export const survival = {
  'survival.name': '生存',
  'survival.levelUp': '第 {n} 级\n生存模式',
  'survival.statsTitle': '数据',
  'survival.standardTypes': '标准',
  'survival.specialTypes': '特殊',
  'survival.hazards': '事件',
  'survival.hazardHit': '{card}！',
  'survival.hazardIncoming': '攻击来袭',
  'survival.parasiteDrain': '寄生虫 -{points}',
  'survival.fallSpeed': '下落速度',
} as const;
