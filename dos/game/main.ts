/** QX3.EXE */
import { openCampaign } from './disk/campaign.ts';
import { loadHighScores } from './disk/high-scores.ts';
import { detectTestPlay } from './disk/reports.ts';
import { loadSettings } from './disk/settings.ts';
import { hasSwitch, print } from './pc/files.ts';
import { installKeyboard } from './pc/keyboard.ts';
import { installMouse } from './pc/mouse.ts';
import { openVideo } from './pc/video.ts';
import { playGame } from './screens/game.ts';
import { showIntro } from './screens/intro.ts';
import { showTitle } from './screens/title.ts';

export function main(): void {
  // The level file is checked before the video is opened; if either fails, a message is printed
  // and the program ends.
  if (!openCampaign()) print('LEVELS.DAT is missing or damaged.\r\n');
  else if (!openVideo()) print('QX3.ART is missing or damaged.\r\n');
  else {
    detectTestPlay();
    loadSettings();
    // Each of these loaders reads through the one shared buffer, so each must finish with it
    // before the next begins.
    loadHighScores();
    installKeyboard();
    installMouse();
    if (!hasSwitch('/SKIPINTRO')) showIntro();
    // What the title screen returns starts the game, over and over.
    for (;;) playGame(showTitle());
  }
}
