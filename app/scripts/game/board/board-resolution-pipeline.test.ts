/*
 * Checks which resolution phases run in a frame, and in what order, depending on the ones that
 * report work. Each phase is a stub that notes its name and answers true if the case lists it.
 */
import { expect, it } from 'vitest';
import { type BoardResolutionPipelineDeps, createBoardResolutionPipeline } from './board-resolution-pipeline';

/**
 * The order here merely sets up the stubs; the order in the results comes from the pipeline.
 */
const PHASES = [
  'resolveEarthquake',
  'resolvePortals',
  'resolvePushedSkullDeaths',
  'resolveSkullDeaths',
  'resolveIceLandings',
  'resolveJokers',
  'resolvePushedMatches',
  'resolveMysteryReveals',
  'resolveAnvilImpacts',
  'resolveCombo',
] as const;

/** The phases that ran, when those of `acting` have something to do. */
function run(acting: string[]): string {
  const ran: string[] = [];
  const deps = {
    canResolve: () => !acting.includes('paused'),
    earthquakeActive: () => acting.includes('shaking'),
  } as BoardResolutionPipelineDeps;
  for (const phase of PHASES) {
    const name = phase.replace('resolve', '');
    deps[phase] = () => {
      ran.push(name);
      return acting.includes(name);
    };
  }
  createBoardResolutionPipeline(deps).resolve();
  return ran.join(' ');
}

/**
 * The phases that come before ice, each of which ends the frame when it acts.
 */
const BEFORE_ICE = 'Earthquake Portals PushedSkullDeaths SkullDeaths';

it.each([
  ['paused', ''],
  ['shaking', ''],
  ['Earthquake', 'Earthquake'],
  ['Portals', 'Earthquake Portals'],
  ['SkullDeaths', BEFORE_ICE],
  ['', `${BEFORE_ICE} IceLandings Jokers PushedMatches MysteryReveals Jokers AnvilImpacts Combo`],
  ['IceLandings', `${BEFORE_ICE} IceLandings MysteryReveals Jokers AnvilImpacts Combo`],
  ['IceLandings MysteryReveals', `${BEFORE_ICE} IceLandings MysteryReveals`],
  ['Jokers', `${BEFORE_ICE} IceLandings Jokers MysteryReveals`],
  ['AnvilImpacts', `${BEFORE_ICE} IceLandings Jokers PushedMatches MysteryReveals Jokers AnvilImpacts`],
])('with "%s" acting, these phases run: %s', (acting, phases) => {
  // Jokers get a second turn after the mystery reveals, unless they already acted: with `Jokers`
  // acting, the frame ends there without asking them again.
  expect(run(acting.split(' '))).toBe(phases);
});
