import type { TranslationKey } from '../en';
import { achievements } from './achievements';
import { assetPack } from './asset-pack';
import { auth } from './auth';
import { blackHole } from './black-hole';
import { block } from './block';
import { boot } from './boot';
import { campaignWorlds } from './campaign-worlds';
import { campaigns } from './campaigns';
import { classic } from './classic';
import { classicUnlock } from './classic-unlock';
import { combo } from './combo';
import { community } from './community';
import { controls } from './controls';
import { createWorld } from './create-world';
import { creatorHint } from './creator-hint';
import { deathmatch } from './deathmatch';
import { demo } from './demo';
import { desktop } from './desktop';
import { diff } from './diff';
import { editor } from './editor';
import { fileBrowser } from './file-browser';
import { gameover } from './gameover';
import { gamepad } from './gamepad';
import { gearRotationHelp } from './gear-rotation-help';
import { helper } from './helper';
import { highscore } from './highscore';
import { hud } from './hud';
import { imageModeration } from './image-moderation';
import { inferno } from './inferno';
import { intro } from './intro';
import { inventory } from './inventory';
import { item } from './item';
import { items } from './items';
import { jackpot } from './jackpot';
import { jackpotHelp } from './jackpot-help';
import { lc } from './lc';
import { legendary } from './legendary';
import { legendarySecrets } from './legendary-secrets';
import { loading } from './loading';
import { map } from './map';
import { match } from './match';
import { mission } from './mission';
import { missionIntro } from './mission-intro';
import { missions } from './missions';
import { mobile } from './mobile';
import { music } from './music';
import { nav } from './nav';
import { network } from './network';
import { overlay } from './overlay';
import { pause } from './pause';
import { practiceUpgrades } from './practice-upgrades';
import { rankings } from './rankings';
import { resume } from './resume';
import { secret } from './secret';
import { settings } from './settings';
import { splash } from './splash';
import { stage } from './stage';
import { start } from './start';
import { stats } from './stats';
import { survival } from './survival';
import { survivalIntro } from './survival-intro';
import { ui } from './ui';
import { upgradeTip } from './upgrade-tip';
import { versus } from './versus';
import { wizard } from './wizard';
import { world } from './world';
import { worlds } from './worlds';
import { xp } from './xp';
import { xpIntro } from './xp-intro';

export const zhCN = {
  ...boot,
  ...mobile,
  ...loading,
  ...splash,
  ...start,
  ...network,
  ...nav,
  ...ui,
  ...auth,
  ...desktop,
  ...fileBrowser,
  ...settings,
  ...achievements,
  ...resume,
  ...hud,
  ...stage,
  ...map,
  ...missions,
  ...mission,
  ...combo,
  ...intro,
  ...demo,
  ...secret,
  ...blackHole,
  ...item,
  ...items,
  ...lc,
  ...overlay,
  ...gameover,
  ...pause,
  ...gamepad,
  ...helper,
  ...controls,
  ...creatorHint,
  ...survivalIntro,
  ...xpIntro,
  ...upgradeTip,
  ...gearRotationHelp,
  ...legendarySecrets,
  ...jackpotHelp,
  ...missionIntro,
  ...match,
  ...xp,
  ...practiceUpgrades,
  ...jackpot,
  ...legendary,
  ...inventory,
  ...campaignWorlds,
  ...world,
  ...classicUnlock,
  ...survival,
  ...deathmatch,
  ...versus,
  ...stats,
  ...inferno,
  ...classic,
  ...highscore,
  ...rankings,
  ...community,
  ...diff,
  ...campaigns,
  ...worlds,
  ...createWorld,
  ...assetPack,
  ...music,
  ...imageModeration,
  ...wizard,
  ...editor,
  ...block,
} as const satisfies Record<TranslationKey, string>;
