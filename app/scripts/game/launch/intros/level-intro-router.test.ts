/*
 * Checks which stations a level's intro passes, and in what order, for each kind of run. The
 * doubles log their name and go on at once, so one call runs the whole way to the level and leaves
 * a line of words to compare with the table.
 */
import { expect, test } from 'vitest';
import { createLevelIntroRouter, type LevelIntroRouterDeps } from './level-intro-router';

type Run = Partial<Record<'versus' | 'inferno' | 'coop' | 'unattended' | 'survivalStart' | 'seen', true>>;

/** Everything that the way to the level leads past. Every dialog is closed at once. */
function route(run: Run, hint: string, override?: string | null): string {
  const log: string[] = [];
  const pass = (name: string) => (goOn: () => void) => {
    log.push(name);
    goOn();
    // The survival intro's true tells the router that it was shown; the other stations' results
    // are ignored.
    return true;
  };
  const deps: LevelIntroRouterDeps = {
    cancel: () => log.push('cancel'),
    isVersus: () => Boolean(run.versus),
    isInferno: () => Boolean(run.inferno),
    isCoop: () => Boolean(run.coop),
    isUnattended: () => Boolean(run.unattended),
    isSurvivalStart: () => Boolean(run.survivalStart),
    startMusic: () => log.push('music'),
    showBossDialogue: pass('boss'),
    // When already seen, it returns false without going on, and the router moves on to the
    // creator's hint.
    showSurvivalIntro: (goOn) => !run.seen && pass('survival')(goOn),
    showCreatorHint: (text, goOn) => pass(`"${text}"`)(goOn),
    levelHint: () => hint,
    // With 7 characters, ' Look up and down' is trimmed and cut to 'Look up'.
    getMaxHintLength: () => 7,
    playCountdown: pass('count'),
  };
  // A row without an override passes undefined, which falls back to the level's hint just as null
  // does. An empty string replaces that hint, so only the countdown is left.
  createLevelIntroRouter(deps)(() => log.push('level'), override);
  return log.join(' ');
}

test.each<[string, Run, string, (string | null)?]>([
  ['cancel count level', {}, ''],
  ['cancel level', { versus: true }, 'Look up'],
  ['cancel level', { coop: true }, 'Look up'],
  ['cancel music boss count level', { inferno: true }, 'Look up', 'Look'],
  ['cancel survival count level', { survivalStart: true }, 'Look up'],
  ['cancel "Look up" count level', { survivalStart: true, seen: true }, 'Look up'],
  ['cancel count level', { survivalStart: true, unattended: true }, 'Look up'],
  ['cancel "Look up" count level', {}, ' Look up and down'],
  ['cancel count level', {}, '   '],
  ['cancel "Mine" count level', {}, 'Look up', 'Mine'],
  ['cancel "Look up" count level', {}, 'Look up', null],
  ['cancel count level', {}, 'Look up', ''],
])('%s: %o', (way, run, hint, override) => {
  expect(route(run, hint, override)).toBe(way);
});
