/**
 * English texts for queued and earned items. One queued item has a key of its own, because the
 * plural differs; both forms take {n}.
 */
export const items = {
  'items.queuedOne': '{n} queued item',
  'items.queued': '{n} queued items',
  'items.useSlot': '{item} — press {slot} to use',
  'items.earnedPotion': 'POTION!',
  'items.earnedIceBoot': 'CRAMPONS!',
  'items.earnedHookShield': 'ANTI-HOOK SHIELD!',
  'items.earnedEarthquake': 'EARTHQUAKE!',
  'items.earnedBoardClear': 'BOARD CLEAR!',
  'items.earnedUpgradeCard': 'UPGRADE CARD!',
  'items.earnedSecretGoggles': 'SECRET GOGGLES!',
} as const;
