/**
 * Item texts in Chinese. `items.queuedOne` and `items.queued` read alike, since a Chinese noun
 * doesn't change with the number.
 */
export const items = {
  'items.queuedOne': '还有 {n} 个道具排队中',
  'items.queued': '还有 {n} 个道具排队中',
  'items.useSlot': '{item} — 按 {slot} 使用',
  'items.earnedPotion': '获得药水！',
  'items.earnedIceBoot': '获得冰爪！',
  'items.earnedHookShield': '获得防钩护盾！',
  'items.earnedEarthquake': '获得地震！',
  'items.earnedBoardClear': '获得清空棋盘！',
  'items.earnedUpgradeCard': '获得升级卡！',
  'items.earnedSecretGoggles': '获得秘密护目镜！',
} as const;
