/** The signs of the main menu's stones: still clear when they are greyed. */
import { emblems, rimmed } from '../kit/emblems';
import { skullHead } from '../kit/items';
import { createSheet, type Sheet } from '../kit/svg';

/**
 * Each key becomes a file name in the mainmenu folder. An entry needs a function that takes the
 * sheet and returns markup; arrow functions are used where the drawing has to be wrapped or called
 * with the sheet alone.
 */
const icons: Record<string, (sheet: Sheet) => string> = {
  play: emblems.play,
  play_back: emblems.back,
  play_campaign: emblems.map,
  play_survival: (s) => rimmed(s, skullHead(s), 7),
  play_practice: emblems.target,
  play_coop: emblems.together,
  play_versus: emblems.swords,
  play_community: emblems.globe,
  play_classic: emblems.joystick,
  inventory: emblems.backpack,
  achievements: emblems.medal,
  hall_of_fame: (s) => emblems.trophy(s),
  settings: emblems.settings,
  level_editor: emblems.levelEditor,
  campaign_editor: emblems.campaignEditor,
  credits: emblems.credits,
};

export const pictures = Object.fromEntries(
  Object.entries(icons).map(([name, draw]) => [
    `mainmenu/${name}.png`,
    {
      width: 256,
      height: 256,
      oversample: 2,
      first: true,
      palette: true,
      quality: 100,
      // Every call starts a fresh sheet, and the sign is drawn with the same sheet it is added to.
      // Size and oversample are given both here and in the entry, so change them together.
      svg: () => {
        const sheet = createSheet(256, 256, { oversample: 2 });
        sheet.add(draw(sheet));
        return sheet.toString();
      },
    },
  ]),
);
