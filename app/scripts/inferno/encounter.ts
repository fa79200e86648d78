/*
 * Runs the boss fight as a state machine around one phase variable. Health changes go through the
 * boss session, whose damage callback decides whether the boss is merely interrupted, reaches the
 * half-health scene or is knocked out. Scenes are planned with a single timer, and story callbacks
 * carry the phase onward. The attack session and the obstacle rain run only in the phases normal
 * and enraged, while a knock-out regenerates health until the boss wakes or linked portals begin
 * the finale. Starting, stopping and restoring each raise a generation number, so that scenes
 * planned earlier can't reach into the new state.
 */
import type { Mission } from '../game/outcome/types';
import type { TimerHandle } from '../runtime/runtime-environment-types';
import { createInfernoAttackSession } from './attack-session';
import { createInfernoBossSession } from './boss-session';
import type { InfernoEncounter, InfernoEncounterDeps, InfernoPhase } from './encounter-types';
import { createInfernoObstacleRain } from './obstacle-rain';
import { infernoKoVarietyConfiguration, infernoVarietyConfiguration } from './variety';

const HALF_HEALTH = 5000;
const KO_HEALTH = 100;

/**
 * Any knock-out that begins with 0 to 99 health needs ten steps to reach 1000, so it lasts 50
 * seconds unless skulls heal the boss meanwhile.
 */
const REGENERATION_SECONDS = 5;
const REGENERATION_HEALTH = 100;
const WAKING_HEALTH = 1000;

const HALF_SCENE_DELAY_MS = 700;
const CINEMATIC_END_DELAY_MS = 700;
const KO_SCENE_DELAY_MS = 1050;
const BURST_DELAY_MS = 850;
const ENGULF_DELAY_MS = 900;

/** Skulls in one link that provoke the boss. */
const PROVOKING_SKULLS = 3;
/** Portals in one link that end the fight. */
const FINISHING_PORTALS = 4;
const STIRRING_PORTALS = 2;

/** The frames of its hurt animation on which the boss ends. */
const CRYING_FRAME = 5;
const FALLING_FRAME = 4;
const KO_SECONDS = 1;

const PHASES: readonly InfernoPhase[] = ['normal', 'half', 'enraged', 'ko_dialog', 'ko', 'finale'];

/** The fight against the boss, and the only place where its phase changes. */
export function createInfernoRuntimeDomain(deps: InfernoEncounterDeps): Readonly<InfernoEncounter> {
  const { bossView, finaleView } = deps;
  const rain = createInfernoObstacleRain(deps.obstacleRain);
  const session = createInfernoBossSession({
    random: deps.random,
    nextUid: deps.nextUid,
    eligibleBlockTypes: deps.getEligibleBlockTypes,
    onChange: bossView.update,
    onDamage: (_amount, health) => reactToDamage(health),
  });
  const attacks = createInfernoAttackSession({
    random: deps.random,
    view: bossView,
    // The rain is run here and knows itself whether it can start; other kinds are left to the
    // deps.
    available: (kind) => (kind === 'obstacle_rain' ? rain.canStart() : deps.availableAttack(kind)),
    presentation: deps.attackPresentation,
    apply(kind) {
      // An intercepted attack counts as carried out, though neither the rain nor an effect begins.
      if (deps.interceptAttack?.(kind)) return true;
      return kind === 'obstacle_rain' ? rain.start() : deps.applyAttack(kind);
    },
  });

  let phase: InfernoPhase = 'normal';
  let halfShown = false;
  /** Running time of the knock-out that hasn't become health yet. */
  let regenElapsed = 0;
  /** The minute whose blocks fall now. */
  let varietyMinute = 0;
  // Begun is set before the victory is handed over, recorded only when the receiver reports back.
  // Both are saved, so a finale that plays again can tell a repeated victory from a first one.
  let victoryBegun = false;
  let victoryRecorded = false;
  let sceneTimer: TimerHandle | null = null;
  /** A scene that was planned under another number never plays. */
  let generation = 0;

  // Calls into the deps may change the phase, which the compiler doesn't expect of a plain variable.
  const is = (...expected: InfernoPhase[]): boolean => expected.includes(phase);
  const isPlaying = (...expected: InfernoPhase[]): boolean => session.active && is(...expected);

  function cancelScene(): void {
    if (sceneTimer !== null) deps.cancelTimeout(sceneTimer);
    sceneTimer = null;
  }

  /** There is one planned scene at most: a new one takes its place. */
  function schedule(play: () => void, delayMs: number): void {
    cancelScene();
    const planned = generation;
    sceneTimer = deps.startTimeout(() => {
      sceneTimer = null;
      if (planned === generation && session.active) play();
    }, delayMs);
  }

  // The phase picks the table, so callers must set it before they call this. The minute is kept
  // for tick, which applies the variety again once the running minute differs.
  function applyCurrentVariety(): void {
    const configuration = is('ko_dialog', 'ko') ? infernoKoVarietyConfiguration : infernoVarietyConfiguration;
    const variety = configuration(session.elapsedSeconds);
    varietyMinute = variety.completedMinutes;
    deps.applyVariety(variety);
  }

  function silenceAttacks(): void {
    attacks.stop();
    rain.stop();
    deps.clearAttackEffects();
  }

  function reactToDamage(health: number): void {
    deps.playDamageSound?.();
    if (!is('normal', 'enraged')) return;
    // Half health is tested first: a blow from 10000 to 50 still shows that scene, and
    // leaveHalfHealth then catches up on the knock-out. Once it has been shown, falling below 100
    // knocks the boss out directly.
    if (!halfShown && health < HALF_HEALTH) enterHalfHealth();
    else if (health < KO_HEALTH) enterKnockOut();
    else {
      rain.stop();
      attacks.interruptForDamage();
    }
  }

  function enterHalfHealth(): void {
    // Set at the start of the scene and not at its end, so that a game saved in between doesn't
    // show it again.
    halfShown = true;
    phase = 'half';
    silenceAttacks();
    bossView.play('idle');
    bossView.setFloating(false);
    bossView.setCinematic(true);
    bossView.setFocus(1);
    schedule(() => deps.showStory('half', leaveHalfHealth), HALF_SCENE_DELAY_MS);
  }

  function leaveHalfHealth(): void {
    if (!isPlaying('half')) return;
    // Damage isn't locked while the scene plays, so health may have dropped further since it
    // began.
    if (session.health < KO_HEALTH) {
      enterKnockOut();
      return;
    }
    phase = 'enraged';
    bossView.setFocus(0);
    schedule(() => bossView.setCinematic(false), CINEMATIC_END_DELAY_MS);
    attacks.setEnraged(true);
    attacks.start();
    attacks.triggerCombo();
  }

  function enterKnockOut(): void {
    phase = 'ko_dialog';
    regenElapsed = 0;
    // Further damage must not count from here on; healing still does, as regeneration depends on
    // it.
    session.setDamageLocked(true);
    silenceAttacks();
    bossView.setCinematic(false);
    bossView.play('ko');
    bossView.setFloating(true);
    applyCurrentVariety();
    schedule(
      () =>
        deps.showStory('ko', () => {
          // Portals can already start the finale while this dialog is open. Without the check,
          // closing it late would set the phase back to ko.
          if (isPlaying('ko_dialog')) phase = 'ko';
        }),
      KO_SCENE_DELAY_MS,
    );
  }

  function wake(): void {
    phase = 'enraged';
    session.setDamageLocked(false);
    regenElapsed = 0;
    bossView.play('idle');
    applyCurrentVariety();
    attacks.setEnraged(true);
    attacks.start();
  }

  function regenerate(deltaSeconds: number): void {
    regenElapsed += Math.max(0, Number(deltaSeconds) || 0);
    // waking changes the phase and thereby ends the loop, dropping leftover time. A tick of 12
    // seconds from zero gives two steps, 200 health, and keeps 2 seconds for the next.
    while (regenElapsed >= REGENERATION_SECONDS && is('ko')) {
      regenElapsed -= REGENERATION_SECONDS;
      if (session.changeHealth(REGENERATION_HEALTH) >= WAKING_HEALTH) wake();
    }
  }

  function prepareFinale(): void {
    // From here tick, heals, damage and missions are ignored, so nothing can disturb the ending
    // while its scenes play.
    phase = 'finale';
    session.setDamageLocked(true);
    deps.freezeGameplay();
    silenceAttacks();
    finaleView.prepareFinale();
  }

  function burstBoard(): void {
    if (!is('finale')) return;
    finaleView.explodeBoard(deps.clearBoard());
    bossView.setFloating(true);
    bossView.setSharp();
    bossView.holdFrame('damage', CRYING_FRAME);
    deps.playFinaleNo?.();
    deps.showStory('finale', openPortal);
  }

  function openPortal(): void {
    if (!isPlaying('finale')) return;
    bossView.holdFrame('damage', FALLING_FRAME);
    finaleView.open();
    bossView.fadeHealth();
    // The win comes through the callback of engulf, and win checks the phase and the session again
    // because the fight may have been stopped by then.
    schedule(() => finaleView.engulf(win), ENGULF_DELAY_MS);
  }

  function win(): void {
    if (!isPlaying('finale')) return;
    const resumed = victoryBegun;
    victoryBegun = true;
    deps.onVictory(bossView.gemCore(), {
      resumed,
      recorded: victoryRecorded,
      onRecorded() {
        victoryRecorded = true;
      },
    });
  }

  function syncMissions(): void {
    if (!session.active || is('finale')) return;
    const missions = deps.getMissions();
    const settled = session.settleMissions(missions);
    if (settled.length === 0) return;
    // The settled entries are indexes into the old list, so they are filtered out before anything
    // is added. Each replacement is then made with the growing list at hand, including the
    // replacements before it.
    const next: Mission[] = missions.filter((_, index) => !settled.includes(index));
    for (const _ of settled) next.push(session.nextMission(next));
    deps.setMissions(next);
    session.pruneMissionCredits(next);
    deps.onMissionsChanged();
  }

  // A dialog that was interrupted isn't shown again: both knock-out phases resume as ko, with the
  // saved regeneration time. Ticking the view by one second moves the animation on from its
  // beginning.
  function resumeKnockOut(): void {
    phase = 'ko';
    session.setDamageLocked(true);
    attacks.stop();
    bossView.play('ko');
    bossView.tick(KO_SECONDS);
    bossView.setFloating(true);
  }

  return Object.freeze({
    start() {
      generation++;
      cancelScene();
      deps.resetVictory();
      finaleView.release();
      rain.stop();
      bossView.mount();
      session.start();
      phase = 'normal';
      halfShown = false;
      regenElapsed = 0;
      varietyMinute = 0;
      victoryBegun = false;
      victoryRecorded = false;
      attacks.setEnraged(false);
      attacks.start();
    },

    stop() {
      generation++;
      cancelScene();
      // A match can begin while the pages of the ending are still open.
      deps.resetVictory();
      // Has to be read before the session stops. Effects and stories are cleared only for a fight
      // that was running, whereas the ending is closed in any case.
      const wasActive = session.active;
      session.stop();
      attacks.stop();
      rain.stop();
      finaleView.release();
      if (wasActive) {
        deps.clearAttackEffects();
        deps.cancelStory?.();
      }
      bossView.release();
    },

    tick(deltaSeconds) {
      if (!session.active || is('finale')) return;
      bossView.setHealthClear(deps.isPieceBehindHealth());
      const fallMs = session.tick(deltaSeconds);
      if (fallMs !== undefined) deps.setDropMs(fallMs);
      // Settled missions can hurt the boss and change the phase, so this comes before the checks
      // that choose between regeneration and attacks. During the half scene neither runs.
      syncMissions();
      if (is('ko_dialog', 'ko')) bossView.tick(deltaSeconds);
      if (is('ko')) regenerate(deltaSeconds);
      else if (is('normal', 'enraged')) {
        rain.tick(deltaSeconds);
        attacks.tick(deltaSeconds);
      }
      if (Math.floor(session.elapsedSeconds / 60) !== varietyMinute) applyCurrentVariety();
    },

    shiftRain: rain.shiftColumns,

    onMatch(size, blockType, airborne) {
      if (!session.active || airborne) return;
      // Portals count from the dialog on: two or three tease, four or more begin the finale, whose
      // scene replaces a knock-out story still waiting for its timer.
      if (blockType === deps.portalType && is('ko_dialog', 'ko')) {
        if (size >= FINISHING_PORTALS) {
          prepareFinale();
          schedule(burstBoard, BURST_DELAY_MS);
        } else if (size >= STIRRING_PORTALS) finaleView.tease(size);
      } else if (blockType === deps.skullType && size >= PROVOKING_SKULLS && is('normal', 'enraged')) {
        attacks.triggerAttack();
      }
    },

    applyLinkScore({ skullHeal }) {
      const amount = Math.max(0, Math.round(Number(skullHeal) || 0));
      if (!session.active || is('finale') || amount === 0) return;
      const before = session.health;
      // The difference is shown rather than the amount, since health has a ceiling: 50 points at
      // 9970 show as 30. Healing past 1000 in a knock-out doesn't wake the boss by itself; the
      // next regeneration step does.
      const gained = session.changeHealth(amount) - before;
      if (gained > 0) deps.showSkullHeal?.(gained);
      deps.playSkullHealLaugh?.();
    },

    creditMissionDamage: session.creditMission,
    syncMissions,
    makeMissions: session.makeMissions,

    // The planned scene isn't saved. restore works out from the phase and health what has to
    // follow.
    capture: () => ({
      ...session.capture(),
      phase,
      halfShown,
      regenElapsed,
      victoryBegun,
      victoryRecorded,
      attacks: attacks.capture(),
      rain: rain.capture(),
    }),

    restore(saved) {
      if (!saved) return;
      generation++;
      cancelScene();
      rain.stop();
      // Health and elapsed time must be back before the variety and the branches below use them.
      session.restore(saved);
      halfShown = Boolean(saved.halfShown);
      // An unknown phase falls back on whether the half scene was shown. A save from within that
      // scene goes on as enraged, without the story.
      phase = PHASES.find((name) => name === saved.phase) ?? (halfShown ? 'enraged' : 'normal');
      if (is('half')) phase = 'enraged';
      regenElapsed = Math.max(0, Number(saved.regenElapsed) || 0);
      victoryBegun = Boolean(saved.victoryBegun);
      victoryRecorded = Boolean(saved.victoryRecorded);
      applyCurrentVariety();

      if (is('ko_dialog', 'ko')) resumeKnockOut();
      else if (is('finale')) {
        prepareFinale();
        // The finale plays again from the burst, without the usual 850 ms.
        schedule(burstBoard, 0);
      } else if (session.active && session.health < KO_HEALTH) enterKnockOut();
      else {
        attacks.setEnraged(is('enraged'));
        attacks.restore(saved.attacks);
        rain.restore(saved.rain);
      }
    },

    damage(amount) {
      if (is('ko_dialog', 'ko', 'finale')) return session.health;
      // The sign of the amount doesn't matter, 40 and -40 both take 40, and what isn't a number
      // takes nothing.
      return session.changeHealth(-Math.abs(Number(amount) || 0));
    },
    play: bossView.play,

    get active() {
      return session.active;
    },
    get health() {
      return session.health;
    },
    get phase() {
      return phase;
    },
    get attackPhase() {
      return attacks.phase;
    },
    get attackRemaining() {
      return attacks.remaining;
    },
    get attackKind() {
      return attacks.kind;
    },
  } satisfies InfernoEncounter);
}
