/**
 * The English welcome to survival mode, which tells players that levels bring more blocks, speed
 * and events.
 */
export const survivalIntro = {
  'survivalIntro.title': 'SURVIVAL MODE',
  'survivalIntro.body':
    'Hold on and aim for the highest score. As you progress, you level up: more block types appear, pieces fall faster, and new events test your strategy. Good luck, adventurer!',
} as const;
