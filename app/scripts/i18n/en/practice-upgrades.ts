/**
 * English texts for choosing upgrades before a level. {level} already stands in quotation marks,
 * so the name is passed without them.
 */
export const practiceUpgrades = {
  'practiceUpgrades.title': 'Choose upgrades',
  'practiceUpgrades.play': 'Play',
  'practiceUpgrades.practiceTarget': 'Practice “{level}”',
  'practiceUpgrades.testTarget': 'Test “{level}”',
  'practiceUpgrades.help': 'Pick the upgrade cards you want to start the level with.',
} as const;
