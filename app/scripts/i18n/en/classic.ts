/**
 * English texts for the Classic screen: its buttons, its background story and its error messages.
 * The On and Off keys name what a press will do and not the present state. In the long story,
 * blank lines separate the paragraphs, and the mark [disquette] has a paragraph to itself before
 * the last one. It is a token and not prose, so a change to the story or a translation must keep
 * it exactly as written. That string stands in double quotes because it contains apostrophes.
 */
export const classic = {
  'classic.exit': 'Return to menu',
  'classic.reset': 'Restart',
  'classic.sound': 'Classic sound',
  'classic.soundOn': 'Enable sound',
  'classic.soundOff': 'Mute sound',
  'classic.scanlinesOn': 'Enable scanlines',
  'classic.scanlinesOff': 'Disable scanlines',
  'classic.info': 'Lore',
  'classic.loreClose': 'Back to Classic',
  'classic.loreFloppy': 'The original floppy disk, kept in a drawer for more than 30 years.',
  'classic.loreBody':
    "More than 30 years ago, two friends with one computer between them wanted a game they could both play after school. They had no studio, no budget and no plan: only squared paper, colored pencils and a question. What if the blocks didn't have to fit together, but to find each other?\n\nThat question became Quorravel. It was written for DOS, line by line, over long weekends. Every symbol was drawn dot by dot, every sound was a beep with ambitions, and every kilobyte had to earn its place on the disk.\n\nThe game never reached a shop. It traveled from hand to hand, copied onto one floppy disk after another, and it kept whole families up later than they would admit. Then computers changed, the friends grew up, and Quorravel went quiet.\n\nMany years later, one of those disks turned up at the bottom of a drawer. Against all odds, it could still be read. The game that you can play in Classic mode exists thanks to that floppy disk.\n\n[disquette]\n\nEverything else grew from there. The Quorravel of today has new worlds, new blocks and new ways to play, but its heart is the one on that disk: two equal symbols that meet, a board that breathes again, and the voice that says “just one more game”.",
  'classic.unavailable': 'Classic will be available soon.',
  'classic.error': 'Classic could not start. Return to the menu and try again.',
} as const;
