/*
 * Checks whether a hint may open, fills its card and opens it. Block and card hints come from two
 * helpers, while the mission, XP, survival, gear and jackpot hints are built here; all share one
 * opener. A show method checks first, then opens with a render function, and returns false when
 * nothing opened. The moving previews need an end as well: the mission's is stopped when its hint
 * closes, the XP animation by stopXPAnimation.
 */
import { BLOCK_DEFS } from '../../../rules/block-table';
import { DEFAULT_LINK_POINTS } from '../../../rules/link-scoring';
import type { Mission } from '../../outcome/types';
import { createBlockHints, pointsOf } from './block-hints';
import { createCardHints } from './card-hints';
import type { GameplayIntroController, GameplayIntroControllerDeps } from './gameplay-intro-types';
import { createHintOpener } from './hint-opener';
import { buildMissionIntroInfo, type MissionIntroInfo } from './mission-intro-info';
import {
  renderGearRotationIntro,
  renderJackpotIntro,
  renderMissionIntro,
  renderPictureIntro,
  renderXPIntro,
} from './special-intro-content';
import { createXPIntroAnimation, type XPIntroAnimation, type XPIntroStep } from './xp-intro-animation';

const MISSION_HINT_MS = 1000;
const GEAR_HINT_MS = 700;
const JACKPOT_HINT_MS = 1000;

const SURVIVAL_HELPER_KEY = 'survival_mode_intro';

/** Of a panel without a layout. */
const PREVIEW_WIDTH = 260;
const PREVIEW_HEIGHT = 270;

export function createGameplayIntroController(deps: GameplayIntroControllerDeps): GameplayIntroController {
  const { session, keys, versions, t } = deps;
  const opener = createHintOpener(deps);
  const { isAllowed, isDue, open, actionsFor } = opener;
  let xpAnimation: XPIntroAnimation | null = null;

  function missionInfo(mission: Mission | null | undefined): MissionIntroInfo | null {
    return buildMissionIntroInfo(mission, {
      t,
      blockIdToIndex: deps.blockIdToIndex,
      blockDefs: BLOCK_DEFS,
      tLabel: deps.tLabel,
      comboTargetLabel: deps.missionComboTargetLabel,
      teamComboTargetLabel: deps.missionTeamComboTargetLabel,
    });
  }

  // An empty string means that the mission has no hint. hasShown answers false for it, just as for
  // a new hint, so a caller has to test for it first.
  function missionHelperKey(mission: Mission | null | undefined): string {
    const info = missionInfo(mission);
    return info ? keys.missionPrefix + info.key : '';
  }

  // The last step keeps the triple link of four and only swaps hearts for skulls, so a difference
  // in points comes from the block alone. A block without points of its own counts with
  // DEFAULT_LINK_POINTS.
  function xpSteps(): XPIntroStep[] {
    const step = (blockId: string, linkSize: XPIntroStep['linkSize'], count: number, labelKey: string) => ({
      blockId,
      linkSize,
      label: t(labelKey),
      points: pointsOf(count, BLOCK_DEFS[deps.blockIdToIndex(blockId)]?.points ?? DEFAULT_LINK_POINTS),
    });
    return [
      step('heart', 'simple', 2, 'xpIntro.simple'),
      step('heart', 'double', 3, 'xpIntro.double'),
      step('heart', 'triple', 4, 'xpIntro.triple'),
      step('skull', 'triple', 4, 'xpIntro.skulls'),
    ];
  }

  // The animation stops before its preview is let go. In the other order, a step still running
  // could ask hintPreviews.xp for a picture and so create a new one that nobody stops. A second
  // call finds both empty and changes nothing.
  function stopXPAnimation(): void {
    xpAnimation?.stop();
    xpAnimation = null;
    deps.hintPreviews.stopXP();
  }

  function renderMissionPreview(card: HTMLElement, { previewState }: MissionIntroInfo): void {
    const canvas = card.querySelector<HTMLCanvasElement>('.mission-intro-canvas');
    // Drawing is scheduled, so the canvas may have left the page by the time this runs. Leaving
    // here also keeps mission() from creating a preview for a closed hint.
    if (!canvas?.isConnected) return;
    canvas.width = canvas.parentElement?.clientWidth || PREVIEW_WIDTH;
    canvas.height = canvas.parentElement?.clientHeight || PREVIEW_HEIGHT;
    deps.hintPreviews.mission().render(canvas, previewState);
  }

  const controller: GameplayIntroController = {
    ...createBlockHints(deps, opener),
    ...createCardHints(deps, opener),

    showXP(afterClose, options) {
      const key = keys.xp;
      const version = versions.xp;
      if (!isDue(key, version, options)) return false;
      const isOpen = open({
        key,
        version,
        minimumMs: 0,
        render(card) {
          renderXPIntro(card, {
            kicker: t('xpIntro.kicker'),
            title: t('xpIntro.title'),
            desc: t('xpIntro.body'),
            advice: t('xpIntro.advice'),
            maxXp: deps.maxXp(),
            actions: actionsFor(key, version),
          });
        },
        pause: deps.pauseGameplayInput,
        afterClose,
        descriptor: { type: 'xp', version },
      });
      // Without this, the animation would start on a card that may belong to another hint.
      if (!isOpen) return false;
      xpAnimation ??= createXPIntroAnimation({
        document: deps.document,
        getPreview: deps.hintPreviews.xp,
        getSteps: xpSteps,
        getMaxXp: deps.maxXp,
        isOverlayActive: () => session.active && !session.closing,
      });
      xpAnimation.start(deps.ensureView().card);
      return true;
    },

    showSurvival(afterClose) {
      if (!isDue(SURVIVAL_HELPER_KEY, 1)) return false;
      return open({
        key: SURVIVAL_HELPER_KEY,
        version: 1,
        minimumMs: 0,
        render(card) {
          renderPictureIntro(card, {
            kicker: t('helper.kicker'),
            title: t('survivalIntro.title'),
            desc: t('survivalIntro.body'),
            accent: '160,80,255',
            picture: 'assets/mainmenu/play_survival.png',
            titleId: 'survival-intro-title',
            actions: actionsFor(SURVIVAL_HELPER_KEY, 1),
          });
          card.classList.add('can-continue');
        },
        pause: deps.pauseGameplayInput,
        afterClose,
      });
    },

    // Asks isAllowed with the mission, because in co-op the mission decides whether a hint may
    // open. force skips only the check for an earlier showing; a mission that has no hint or is
    // not allowed still returns false.
    showMission(mission, afterClose, { force = false } = {}) {
      const info = missionInfo(mission);
      if (!info || !isAllowed(mission)) return false;
      const key = keys.missionPrefix + info.key;
      const version = versions.mission;
      if (!force && deps.hasShown(key, version)) return false;
      return open({
        key,
        version,
        minimumMs: MISSION_HINT_MS,
        render(card) {
          // Looked up again on each render, so the texts are those of that moment; the info from
          // the opening serves when the lookup gives null.
          const { name, desc } = missionInfo(mission) ?? info;
          renderMissionIntro(card, {
            kicker: t('missionIntro.new'),
            title: name,
            desc,
            missions: t('missions.title'),
            actions: actionsFor(key, version),
          });
          session.schedulePreview(() => renderMissionPreview(card, info));
        },
        pause: deps.pauseGameplayInput,
        // The preview stops before the caller goes on. If afterClose opens the next mission hint,
        // that hint gets a fresh preview; in the other order this stop would end the new one.
        afterClose() {
          deps.hintPreviews.stopMission();
          afterClose?.();
        },
        descriptor: { type: 'mission', version },
      });
    },

    maybeShowMissionBeforeSpawn(afterClose) {
      if (deps.isDemoMode()) return false;
      // Picks one mission per call, the first that is new. Without the test of key, a mission that
      // has no hint would look new, showMission would refuse it, and those behind it would never
      // get their turn. Testing suppressOverlay here lets a team mission in co-op be found behind
      // a plain one.
      const unknown = deps.getMissions().find((mission) => {
        const key = missionHelperKey(mission);
        return key && !deps.suppressOverlay(mission) && !deps.hasShown(key, versions.mission);
      });
      return unknown ? controller.showMission(unknown, afterClose) : false;
    },

    showGearRotation(afterClose, options) {
      const key = keys.gear;
      const version = versions.gear;
      // A level without the gear refuses the hint whatever the options say, as they only reach
      // isDue.
      if (!deps.getActiveLevelConfig()?.hasSteampunkGear || !isDue(key, version, options)) return false;
      const diamond = BLOCK_DEFS[deps.blockIdToIndex('diamond')] ?? BLOCK_DEFS[0]!;
      return open({
        key,
        version,
        minimumMs: GEAR_HINT_MS,
        render(card) {
          renderGearRotationIntro(card, {
            kicker: t('gearRotationHelp.kicker'),
            title: t('gearRotationHelp.title'),
            desc: t('gearRotationHelp.body'),
            preview: deps.blockPreviewMarkup(diamond, '', { oriented: true }),
            actions: actionsFor(key, version),
          });
        },
        afterClose,
        descriptor: { type: 'gear', version },
      });
    },

    showJackpot(afterClose, options) {
      const key = keys.jackpot;
      const version = versions.jackpot;
      if (!isDue(key, version, options)) return false;
      return open({
        key,
        version,
        minimumMs: JACKPOT_HINT_MS,
        render(card) {
          renderJackpotIntro(card, {
            kicker: t('jackpotHelp.kicker'),
            desc: t('jackpotHelp.body'),
            actions: actionsFor(key, version),
          });
        },
        afterClose,
        isAboveJackpot: true,
        descriptor: { type: 'jackpot', version },
      });
    },

    reword: opener.reword,
    missionInfo,
    missionHelperKey,
    xpSteps,
    stopXPAnimation,
  };
  return controller;
}
