/**
 * English names and explanations of the missions. In the keys, simple means two blocks, double
 * three, and triple four or more. A mission for one given block has its own descriptions under
 * missionIntro.block, but a single name pattern: with "Pair" as {mission}, it reads "Pair with"
 * and then the block. The team and air missions have descriptions here but no names. Only simple,
 * double, triple, any and air have a form for a given block, so the combo and team missions have
 * just the general text.
 */
export const missionIntro = {
  'missionIntro.new': 'NEW MISSION!',
  'missionIntro.any.name': 'Any match',
  'missionIntro.simple.name': 'Pair',
  'missionIntro.double.name': 'Trio',
  'missionIntro.triple.name': 'Quartet',
  'missionIntro.combo.name': 'Combo x{n}',
  'missionIntro.block.name': '{mission} with {block}',
  'missionIntro.any.desc': 'Connect two or more identical blocks. Larger matches add more mission progress.',
  'missionIntro.simple.desc':
    'Connect two identical blocks to remove them from the board. This is the basis of every match.',
  'missionIntro.double.desc': 'Complete a line of 3 matching blocks in the same row or column.',
  'missionIntro.triple.desc': 'Complete a line of 4 or more matching blocks in the same row or column.',
  'missionIntro.combo.desc':
    'Create chain reactions: after one match clears, falling blocks must trigger another match without playing a new block.',
  'missionIntro.teamCombo.desc':
    'Create a chain reaction that includes blocks belonging to both co-op players.',
  'missionIntro.teamLink.desc': 'Complete one match containing blocks belonging to both co-op players.',
  'missionIntro.air.desc':
    'Match your falling block with your teammate’s matching block before either one lands.',
  'missionIntro.block.simple.desc': 'Connect 2 of the specific block shown in the mission.',
  'missionIntro.block.air.desc':
    'Match the shown block with your teammate’s matching block while both are still falling.',
  'missionIntro.block.double.desc':
    'Complete a line of 3 blocks using the specific block shown in the mission.',
  'missionIntro.block.triple.desc':
    'Complete a line of 4 or more blocks using the specific block shown in the mission.',
  'missionIntro.block.any.desc':
    'Complete links of any size using the specific block shown in the mission. Larger links add more progress.',
} as const;
