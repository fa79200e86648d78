/**
 * Names and explains the missions in Spanish. The key words run one behind the block count:
 * `simple` is a pair, `double` a line of 3 and `triple` a line of 4 or more. Keys under
 * `missionIntro.block` describe the same goals for one given block type, and
 * `missionIntro.block.name` is built from two texts: "Trío" as `mission` and a block's name as
 * `block` give "Trío de" and that name. The team and air texts speak of two players, so they suit
 * shared play.
 */
export const missionIntro = {
  'missionIntro.new': '¡NUEVA MISIÓN!',
  'missionIntro.any.name': 'Cualquier enlace',
  'missionIntro.simple.name': 'Pareja',
  'missionIntro.double.name': 'Trío',
  'missionIntro.triple.name': 'Cuarteto',
  'missionIntro.combo.name': 'Combo x{n}',
  'missionIntro.block.name': '{mission} de {block}',
  'missionIntro.any.desc':
    'Enlaza dos o más bloques iguales. Cuanto mayor sea el enlace, más avanza la misión.',
  'missionIntro.simple.desc':
    'Enlaza dos bloques iguales para quitarlos del tablero. Es la base de todos los enlaces.',
  'missionIntro.double.desc': 'Completa una línea de 3 bloques iguales en la misma fila o columna.',
  'missionIntro.triple.desc': 'Completa una línea de 4 o más bloques iguales en la misma fila o columna.',
  'missionIntro.combo.desc':
    'Provoca reacciones en cadena: tras un enlace, los bloques que caen deben formar otro sin que juegues una pieza nueva.',
  'missionIntro.teamCombo.desc': 'Provoca una reacción en cadena con bloques de los dos jugadores.',
  'missionIntro.teamLink.desc': 'Completa un enlace que incluya bloques de los dos jugadores.',
  'missionIntro.air.desc':
    'Enlaza tu bloque con el bloque igual de tu compañero antes de que ninguno de los dos toque suelo.',
  'missionIntro.block.simple.desc': 'Enlaza 2 bloques del tipo que muestra la misión.',
  'missionIntro.block.air.desc':
    'Enlaza el bloque indicado con el de tu compañero mientras los dos siguen cayendo.',
  'missionIntro.block.double.desc': 'Completa una línea de 3 bloques del tipo que muestra la misión.',
  'missionIntro.block.triple.desc': 'Completa una línea de 4 o más bloques del tipo que muestra la misión.',
  'missionIntro.block.any.desc':
    'Completa enlaces de cualquier tamaño con el bloque que muestra la misión. Los más grandes la hacen avanzar más.',
} as const;
