/**
 * Labels the in-game display in Spanish, with a text of its own for a player without a rank.
 */
export const hud = {
  'hud.score': 'Puntos',
  'hud.level': 'Nivel',
  'hud.world': 'Mundo',
  'hud.finalChallenge': 'DESAFÍO FINAL',
  'hud.next': 'Siguiente',
  'hud.time': 'Tiempo',
  'hud.rank': 'Posición',
  'hud.unranked': 'Sin clasificar',
  'hud.items': 'Objetos',
} as const;
