/**
 * Words the item queue and the calls for earned items in Spanish. Singular and plural are separate
 * keys, since `fillText` doesn't inflect: the caller must take `items.queuedOne` for 1.
 */
export const items = {
  'items.queuedOne': '{n} objeto en cola',
  'items.queued': '{n} objetos en cola',
  'items.useSlot': '{item} — pulsa {slot} para usar',
  'items.earnedPotion': '¡POCIÓN!',
  'items.earnedIceBoot': '¡CRAMPONES!',
  'items.earnedHookShield': '¡ESCUDO ANTIGARFIO!',
  'items.earnedEarthquake': '¡TERREMOTO!',
  'items.earnedBoardClear': '¡DESPEJAR TABLERO!',
  'items.earnedUpgradeCard': '¡CARTA DE MEJORA!',
  'items.earnedSecretGoggles': '¡GAFAS SECRETAS!',
} as const;
