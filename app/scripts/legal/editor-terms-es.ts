/*
 * Holds the Spanish wording of the same terms and labels, again as data without logic. It reaches
 * the rest of the program through editor-terms.ts, under the key `es`, and shares its version and
 * date with the English text, so one edition number covers both. For that reason a change of
 * meaning in one language belongs in the other as well. Nothing compares the two: the shared type
 * accepts a translation that has lost a paragraph, a bullet or a whole section, as long as each
 * section left has its title and paragraphs.
 */
import type { EditorTermsCopy } from './editor-terms';

/**
 * Runs parallel to the English object: seven sections in the same order, with 3, 1, 3, 2, 2, 2 and
 * 2 paragraphs, and six bullets in section 2 alone. Keeping that order lets a maintainer compare
 * the languages paragraph by paragraph. The player is addressed as "tú" throughout, and the words
 * for recurring ideas stay the same: "condiciones" for the terms, "aviso" for a warning,
 * "denuncia" for a report. A new sentence should keep to them, since section 5 refers back to the
 * warnings that section 3 explains. The limits in section 3, three active warnings and three
 * months, are prose here too and must match the English ones.
 */
export const es: EditorTermsCopy = {
  title: 'CONDICIONES DEL EDITOR',
  subtitle: 'Normas de la comunidad de Quorravel',
  updatedLabel: 'Última actualización',
  intro: [
    'Con el editor de Quorravel puedes crear mundos, niveles y campañas y compartirlos con otros jugadores. Estas condiciones explican qué puedes crear, qué podemos hacer con tus creaciones y cómo cuidamos de que la comunidad sea un buen lugar para todos.',
    'Léelas hasta el final. Para usar el editor tienes que aceptarlas. Si no lo haces, puedes seguir jugando al resto del juego como hasta ahora.',
  ],
  sections: [
    {
      title: '1. Tu contenido y tus derechos',
      paragraphs: [
        'Tu contenido es todo lo que creas o subes en el editor: niveles, nombres, descripciones, pistas, textos de campaña e imágenes. Conservas los derechos que tengas sobre él. El juego, con sus bloques, sus gráficos y su música, no pasa a ser tuyo por usarlo en tus mundos.',
        'Nos concedes un permiso no exclusivo, mundial y gratuito para guardar, copiar, revisar, redimensionar y traducir tu contenido en la medida necesaria para prestar el servicio. Cuando lo publicas, también podemos mostrarlo a otros jugadores, junto con tu nombre público, tu imagen y tu país, y permitir que lo jueguen y lo valoren.',
        'Sube solo lo que hayas creado tú o tengas permiso para usar. Puedes retirar o eliminar tu contenido desde el editor; si un mundo forma parte de una campaña, quizá debas sacarlo de ella primero. Pueden quedar copias durante un tiempo en las copias de seguridad y en los dispositivos de quienes lo jugaron.',
      ],
    },
    {
      title: '2. Contenido no permitido',
      paragraphs: [
        'A Quorravel juegan personas de todas las edades. No crees, subas ni publiques nada, ya sea con palabras, con imágenes o dibujado con bloques, que contenga:',
      ],
      bullets: [
        'Contenido sexual o desnudez, o cualquier cosa que sexualice, explote o ponga en peligro a menores.',
        'Violencia gráfica o gore, o incitación a la autolesión.',
        'Odio, extremismo, amenazas, acoso o lenguaje gravemente ofensivo.',
        'Promoción de actividades ilegales, estafas, spam, código malicioso o intentos de perjudicar el juego.',
        'Datos personales ajenos, o la suplantación de una persona u organización.',
        'Material que infrinja derechos de autor, marcas o cualquier otro derecho de terceros.',
      ],
    },
    {
      title: '3. Moderación y medidas',
      paragraphs: [
        'Las imágenes que subes pasan una revisión de seguridad, que puede ser automática, y los mundos publicados se revisan antes de aparecer en la comunidad. Podemos rechazar, ocultar o eliminar el contenido que incumpla estas condiciones, incluso después de haberlo aprobado.',
        'Cada imagen rechazada por no ser segura añade un aviso a tu cuenta. Con tres avisos activos, el editor queda bloqueado hasta que caduque uno de ellos. Los avisos caducan automáticamente a los tres meses, y el juego te indica cuándo termina el bloqueo.',
        'Las infracciones graves o reiteradas pueden suponer la pérdida del acceso al editor o a la comunidad durante más tiempo, o de forma definitiva. Comunicaremos el contenido a las autoridades cuando la ley lo exija. Si crees que una decisión es errónea, puedes pedirnos que la revisemos.',
      ],
    },
    {
      title: '4. Denuncias y derechos de terceros',
      paragraphs: [
        'Si encuentras contenido que incumple estas condiciones o vulnera tus derechos, avísanos a través del contacto de soporte del sitio o la tienda donde obtuviste el juego. Indica el mundo o la campaña, su creador y el motivo; si reclamas derechos, indica también qué obra es tuya.',
        'Podemos ocultar el contenido mientras estudiamos una denuncia y pedir explicaciones a su creador. Denuncia de buena fe: presentar denuncias falsas a sabiendas también incumple estas condiciones.',
      ],
    },
    {
      title: '5. Datos, seguridad y disponibilidad',
      paragraphs: [
        'Para que el editor funcione guardamos el identificador de tu cuenta, tu contenido, los resultados de su revisión, tus avisos y la versión y la fecha de tu aceptación de estas condiciones. Las imágenes pueden enviarse a un proveedor para su revisión de seguridad. No incluyas información privada en tu contenido.',
        'Protege tu cuenta y no intentes eludir la revisión ni acceder a datos ajenos. El editor puede cambiar, interrumpirse o dejar de ofrecerse, y no podemos garantizar que nunca se pierda nada, así que guarda tus propias copias de tus imágenes y textos.',
      ],
    },
    {
      title: '6. Edad y responsabilidad',
      paragraphs: [
        'Debes tener la edad necesaria para aceptar estas condiciones en el lugar donde vives. Si no la tienes, léelas con tu madre, padre o tutor y usa el editor solo con su permiso.',
        'Eres responsable de lo que se cree y se publique con tu cuenta. En la medida en que la ley lo permita, el editor se ofrece tal cual y no respondemos del contenido creado por los jugadores. Nada de lo aquí dicho limita los derechos que la ley te garantiza como consumidor.',
      ],
    },
    {
      title: '7. Cambios y ley aplicable',
      paragraphs: [
        'Podemos actualizar estas condiciones. Cuando haya una versión nueva, te la mostraremos y te pediremos que la aceptes antes de volver a usar el editor.',
        'Estas condiciones se rigen por la ley del país en el que está establecido el operador de Quorravel, sin perjuicio de las normas imperativas que te protejan en tu país de residencia. Si una parte resulta inválida, el resto sigue en vigor.',
      ],
    },
  ],
  confirmation:
    'Al aceptar, confirmo que he leído estas condiciones y que las respetaré en todo lo que cree.',
  accept: 'ACEPTO',
  decline: 'NO ACEPTO',
  scrollHint: 'Lee hasta el final para poder aceptar',
};
