/**
 * Words the Classic mode screen in Spanish: its controls, the story behind the game and the
 * notices for when it can't start. The On and Off labels name the action that a press performs,
 * not the present state, so `classic.soundOff` reads "Silenciar" and belongs to a button shown
 * while sound is on. In the story a blank line (`\n\n`) parts the paragraphs, and `[disquette]`
 * stands as a paragraph of its own. Its square brackets are not the `{name}` form, so `fillText`
 * leaves that marker untouched; keep it exactly as spelled when rewording the story.
 */
export const classic = {
  'classic.exit': 'Volver al menú',
  'classic.reset': 'Reiniciar',
  'classic.sound': 'Sonido de Classic',
  'classic.soundOn': 'Activar el sonido',
  'classic.soundOff': 'Silenciar',
  'classic.scanlinesOn': 'Activar las líneas de barrido',
  'classic.scanlinesOff': 'Desactivar las líneas de barrido',
  'classic.info': 'Lore',
  'classic.loreClose': 'Volver a Classic',
  'classic.loreFloppy': 'El disquete original, guardado en un cajón durante más de 30 años.',
  'classic.loreBody':
    'Hace más de 30 años, dos amigos que compartían un solo ordenador querían un juego para los dos al salir de clase. No tenían estudio, ni presupuesto, ni plan: solo papel cuadriculado, lápices de colores y una idea. Que los bloques no tuvieran que encajar, sino encontrarse.\n\nDe aquella idea nació Quorravel. Se escribió para DOS, línea a línea, en fines de semana muy largos. Cada símbolo se dibujó punto a punto, cada sonido era un pitido con ambiciones y cada kilobyte tenía que ganarse su sitio en el disco.\n\nEl juego nunca llegó a las tiendas. Pasó de mano en mano, copiado de un disquete a otro, y tuvo despiertas a familias enteras hasta horas que nadie confesaría. Después cambiaron los ordenadores, los amigos crecieron y Quorravel se quedó en silencio.\n\nMuchos años más tarde, uno de aquellos disquetes apareció en el fondo de un cajón. Contra todo pronóstico, aún se podía leer. El juego al que puedes jugar en el modo Classic existe gracias a él.\n\n[disquette]\n\nTodo lo demás creció a partir de ahí. El Quorravel de hoy tiene nuevos mundos, nuevos bloques y nuevas formas de jugar, pero su corazón sigue siendo el de aquel disquete: dos símbolos iguales que se encuentran, un tablero que vuelve a respirar y esa vocecita que te pide una partida más.',
  'classic.unavailable': 'Classic estará disponible pronto.',
  'classic.error': 'No se ha podido iniciar Classic. Vuelve al menú e inténtalo de nuevo.',
} as const;
