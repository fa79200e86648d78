/*
 * Ties the parts of a survival run together. Linked cells go first to the economy, which may add
 * time, and then to the progress session, which calls back for each level gained; that callback
 * writes the new level into the active configuration and the timing. The hazard session reads the
 * same level when it rolls, and sends its strikes through the dispatcher. Sound and notice for a
 * rise come after all its levels are in force.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import type { CardDefinition } from '../cards/types';
import type { GameplayTiming, RunMode, RunProgress } from '../engine/types';
import type { SurvivalSpecialConfiguration } from '../piece/spawn/spawn-mode-rules';
import { createSurvivalEconomySession } from './survival-economy';
import { dispatchSurvivalHazard, type SurvivalHazardAttacks } from './survival-hazard-dispatch';
import {
  createSurvivalHazardSession,
  type SurvivalHazardDeps,
  type SurvivalHazardSession,
} from './survival-hazard-session';
import { SURVIVAL_HAZARD_DEFS } from './survival-hazard-table';
import { createSurvivalProgressSession, type SurvivalProgressSession } from './survival-progress';
import { SURVIVAL_MATCH_POINTS_PER_LEVEL, survivalStandardTypes } from './survival-world';

const ACHIEVEMENT_LEVELS = [15, 30, 50];

export interface SurvivalRunDeps
  extends Pick<
    SurvivalHazardDeps,
    'canStartBoardHazard' | 'canShrinkBoard' | 'consumeMirror' | 'playMirrorSound' | 'showMirrorReflection'
  > {
  runMode: Pick<RunMode, 'survival' | 'running'>;
  runProgress: Pick<RunProgress, 'activeLevelConfig' | 'level'>;
  timing: GameplayTiming;
  attacks: SurvivalHazardAttacks;
  canUseHazard(cardId: string): boolean;
  specialConfiguration(level: number): SurvivalSpecialConfiguration;
  /** Milliseconds per cell. */
  fallMs(level: number): number;
  updateUI(options: { preserveScore: boolean }): void;
  refreshNext(): void;
  playLevelSound(): void;
  showNotice: GamePorts['showFloatingText'];
  translate(key: string): string;
  cardDefinitions(): readonly CardDefinition[];
  /** Empty for a card without a name. */
  cardLabel(card: CardDefinition | undefined): string;
  steamAchievement(id: string): void;
  /** After every new level, once it is in force. */
  onLevelAdvanced(level: number): void;
}

/** One survival run: links raise its level, each level makes it harder, and skill buys time. */
export interface SurvivalRunController {
  readonly progress: SurvivalProgressSession;
  readonly hazards: SurvivalHazardSession;
  /** For every linked group. True when the level rose. */
  registerMatchPoints(size: number): boolean;
  /** One level up at once. */
  advanceLevel(): boolean;
  /** Puts the present survival level into force; false outside a survival run. */
  applyProgressionLevel(): boolean;
  announceHazard(cardId: string): void;
  /** True when the hazard holds the next piece back. */
  dispatchHazard(cardId: string): boolean;
  release(): void;
}

export function createSurvivalRunController(deps: SurvivalRunDeps): SurvivalRunController {
  const { runMode, runProgress, timing, translate } = deps;
  // Read afresh at each call, since the mode can change while the controller lives on.
  const isActive = (): boolean => runMode.survival && runMode.running;

  function addTime(seconds: number): void {
    // A clock without an end can't gain time, so no bonus is shown for it either.
    if (!isActive() || !Number.isFinite(timing.timeLeftMs)) return;
    timing.timeLeftMs += seconds * 1000;
    deps.updateUI({ preserveScore: true });
    deps.showNotice(`+${seconds}s`, 0, 3.2, 'item notice-silver', 0, 900);
  }

  function applyProgressionLevel(): boolean {
    const config = runProgress.activeLevelConfig;
    // Without a configuration the progress session still keeps its new level, but nothing is put
    // into force and no listener is told. A later call catches up with the level reached by then.
    if (!runMode.survival || !config) return false;
    // The session is created further down. That works because it calls onLevel from addMatch and
    // not while it is being built.
    const { level } = progress;
    runProgress.level = level;
    // Changes the configuration in place, so whoever holds the object sees the new level. The
    // three values listed last win over equal keys from the special configuration.
    Object.assign(config, deps.specialConfiguration(level), {
      level,
      fallMs: deps.fallMs(level),
      maxTypes: survivalStandardTypes(level),
    });
    timing.dropMs = config.fallMs;
    deps.updateUI({ preserveScore: true });
    deps.refreshNext();
    deps.onLevelAdvanced(level);
    // An exact match is enough, because a rise of several levels passes through here once for
    // each: from 14 to 16, level 15 is still seen.
    if (ACHIEVEMENT_LEVELS.includes(level)) deps.steamAchievement(`SURVIVAL_LEVEL_${level}`);
    return true;
  }

  const progress = createSurvivalProgressSession({
    pointsPerLevel: SURVIVAL_MATCH_POINTS_PER_LEVEL,
    economy: createSurvivalEconomySession({ addTime }),
    // Puts each level into force as it is reached. The result is dropped, since the points count
    // either way.
    onLevel: () => void applyProgressionLevel(),
  });

  /** However many levels a cascade brings, it is told once. */
  function announceLevel(risen: boolean): boolean {
    if (!risen) return false;
    deps.playLevelSound();
    // Read after the rise, so a cascade from 1 to 3 is told as level 3.
    const text = translate('survival.levelUp').replace('{n}', String(progress.level));
    deps.showNotice(text, 0, 4.2, 'level-up', 0, 1500);
    return true;
  }

  function announceHazard(cardId: string): void {
    // May find no card. The notice then shows the id in capitals and leaves out the picture.
    const card = deps.cardDefinitions().find(({ id }) => id === cardId);
    deps.showNotice(
      translate('survival.hazardIncoming'),
      0,
      4.2,
      'item notice-bronze floating-versus-attack',
      0,
      1500,
      {
        priority: true,
        reward: (deps.cardLabel(card) || cardId).toUpperCase(),
        ...(card?.asset && { pickup: { src: card.asset, stationary: true, playSound: false } }),
      },
    );
  }

  const dispatchHazard = (cardId: string): boolean => dispatchSurvivalHazard(cardId, deps.attacks);

  const hazards = createSurvivalHazardSession({
    hazardDefs: SURVIVAL_HAZARD_DEFS,
    // Passed as a function so that each roll sees the present level, also after a restore.
    getLevel: () => progress.level,
    isActive,
    canStartBoardHazard: deps.canStartBoardHazard,
    canShrinkBoard: deps.canShrinkBoard,
    consumeMirror: deps.consumeMirror,
    announce: announceHazard,
    playMirrorSound: deps.playMirrorSound,
    showMirrorReflection: deps.showMirrorReflection,
    dispatch: dispatchHazard,
    canUseHazard: deps.canUseHazard,
  });

  return {
    progress,
    hazards,
    registerMatchPoints(size) {
      if (!isActive()) return false;
      // Comes before the points are counted, so a link that earns both shows its time bonus ahead
      // of the level notice. It is asked for every link, whether or not the level rises.
      progress.economy.awardMatch(size);
      return announceLevel(progress.addMatch(size));
    },
    // Asks for survival mode alone, so a level can be given while the game isn't running. The
    // points of a whole level are added, which keeps the progress made towards the next.
    advanceLevel: () => runMode.survival && announceLevel(progress.advanceLevel()),
    applyProgressionLevel,
    announceHazard,
    dispatchHazard,
    // Returns both sessions to their start and drops a pending hazard. The active configuration
    // and the timing keep the last level's values until a level is applied again.
    release() {
      progress.reset();
      hazards.reset();
    },
  };
}
