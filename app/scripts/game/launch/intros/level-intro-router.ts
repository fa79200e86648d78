import { creatorHintText } from './creator-hint';

export interface LevelIntroRouterDeps {
  /** Ends the intro that still runs. */
  cancel(): void;
  isVersus(): boolean;
  isInferno(): boolean;
  isCoop(): boolean;
  /** Nobody is there to read: a demo or the making of a trailer. */
  isUnattended(): boolean;
  isSurvivalStart(): boolean;
  /** Starts the level's music, if the page may sound already. */
  startMusic(): void;
  showBossDialogue(goOn: () => void): void;
  /** False when it declines. */
  showSurvivalIntro(goOn: () => void): unknown;
  showCreatorHint(text: string, goOn: () => void): void;
  levelHint(): unknown;
  getMaxHintLength(): number;
  playCountdown(goOn: () => void): void;
}

/** Leads from a prepared board to the level's start. Anything but null or nothing replaces the level's own hint. */
export type ShowLevelIntro = (continueLevel: () => void, creatorHintOverride?: string | null) => void;

export function createLevelIntroRouter(deps: LevelIntroRouterDeps): ShowLevelIntro {
  return (continueLevel, creatorHintOverride = null) => {
    deps.cancel();
    const countDown = () => deps.playCountdown(continueLevel);

    // The lobby has counted the players in.
    if (deps.isVersus()) {
      continueLevel();
      return;
    }
    if (deps.isInferno()) {
      deps.startMusic();
      deps.showBossDialogue(countDown);
      return;
    }
    const isAttended = !deps.isUnattended();
    if (isAttended && deps.isSurvivalStart() && deps.showSurvivalIntro(countDown)) return;
    if (deps.isCoop()) {
      continueLevel();
      return;
    }
    const hint = creatorHintText(creatorHintOverride ?? deps.levelHint(), deps.getMaxHintLength());
    if (hint && isAttended) deps.showCreatorHint(hint, countDown);
    else countDown();
  };
}
