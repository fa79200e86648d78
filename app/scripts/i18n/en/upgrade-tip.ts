/**
 * The English tip on upgrade cards, which tells players where they can look at them again.
 */
export const upgradeTip = {
  'upgradeTip.kicker': 'Tip',
  'upgradeTip.title': 'Upgrade cards',
  'upgradeTip.body':
    'Upgrade cards are automatically added to your active upgrades and grant temporary or permanent effects. You can review them from the pause menu.',
} as const;
