/**
 * English help for turning blocks by hand. It names the keys in plain text, so a changed control
 * needs a change here.
 */
export const gearRotationHelp = {
  'gearRotationHelp.kicker': 'New mechanic',
  'gearRotationHelp.title': 'Manual rotation',
  'gearRotationHelp.body':
    'Press W, ↑, Y or right-click while a block falls to rotate it 90° clockwise. Rotated blocks show a notch and only match blocks with the same orientation.',
} as const;
