/**
 * Words the choice of upgrade cards before a level, with separate button texts for practising and
 * for testing the `level` named.
 */
export const practiceUpgrades = {
  'practiceUpgrades.title': 'Elige tus mejoras',
  'practiceUpgrades.play': 'Jugar',
  'practiceUpgrades.practiceTarget': 'Practicar «{level}»',
  'practiceUpgrades.testTarget': 'Probar «{level}»',
  'practiceUpgrades.help': 'Elige las cartas de mejora con las que quieres empezar el nivel.',
} as const;
