/*
 * Checks the HUD corrections and the icons against the real world definitions. The HUD test
 * replaces the page with a map of style variables and a set of class names, then runs one view
 * through several worlds in a row. Values or classes left over from an earlier world would
 * therefore show up in a later expectation.
 */
import { expect, it } from 'vitest';
import { createWorldAssetResolver, type WorldRef } from '../game/render/world-asset-resolver';
import { SURVIVAL_WORLD_REF } from '../game/survival/survival-world';
import { INFERNO_WORLD } from '../inferno/inferno-world';
import { WORLD_DEFS } from '../rules/worlds/world-defs';
import { worldIconSvg } from './world-icon';
import { createWorldUiThemeView } from './world-ui-theme';

const DEATHMATCH = { id: 'deathmatch', key: 'deathmatch', assetKey: 'deathmatch', name: 'Death match' };

/**
 * Builds the view once and returns a function that applies a world and reports three variables,
 * followed by the mode classes.
 */
function hud() {
  const variables = new Map<string, string>();
  const marks = new Set<string>();
  const classList = {
    add: (name: string) => marks.add(name),
    toggle: (name: string, on: boolean) => (on ? marks.add(name) : marks.delete(name)),
  };
  const style = { setProperty: (name: string, value: string) => variables.set(name, value) };
  const { isSurvivalWorldRef, getCampaignAssetDir, getCampaignWorldAssetId } = createWorldAssetResolver({
    worldDefs: WORLD_DEFS,
    isDesktopRuntime: () => false,
    location: { protocol: 'https:', hostname: 'play.example' },
  });
  // With getElementById answering null, only the root element receives the variables.
  const { apply } = createWorldUiThemeView({
    document: { body: { classList }, documentElement: { style }, getElementById: () => null } as never,
    assetDir: getCampaignAssetDir,
    assetId: getCampaignWorldAssetId,
    isSurvivalWorld: isSurvivalWorldRef,
  });
  return (world: WorldRef) => {
    apply(world);
    const shown = ['--hud-content-y', '--level-text-optical-x', '--score-content-top'];
    // A set keeps insertion order and 'optical-hud-mode' is added first, so slice(1) drops just
    // that class.
    return [...shown.map((name) => variables.get(name)), ...[...marks].slice(1)];
  };
}

it('fits the HUD to every kind of world, and forgets the one before', () => {
  const apply = hud();
  expect(apply(2)).toEqual(['-4px', '-16px', '45px']);
  // The forest uses the corrections of art 1, the one art number whose content stays at 0px
  // instead of -4px.
  expect(apply({ key: 'forest' })).toEqual(['0px', '-8px', '40px']);
  expect(apply({ worldId: 'x', isCommunity: true })).toEqual(['0px', '-12px', '36px', 'community-hud-mode']);
  expect(apply(SURVIVAL_WORLD_REF)).toEqual(['0px', '0px', '36px', 'survival-hud-mode']);
  expect(apply(DEATHMATCH)).toEqual(['-4px', '0px', '36px', 'deathmatch-hud-mode']);
  // The -10px comes from the ninth column of the corrections; the 36px is the default, as that
  // column has a dot there.
  expect(apply(INFERNO_WORLD)).toEqual(['-4px', '-10px', '36px']);
});

it('labels the icon of a world, and draws the forest for the boss world', () => {
  const icon = (world: number) =>
    worldIconSvg(
      world,
      WORLD_DEFS,
      ({ key }, field) => `<${key} ${field}>`,
      (text) => text.replaceAll('<', '&lt;'),
    );
  // The escaper here replaces only '<', which is why the '>' survives in the label.
  expect(icon(4)).toContain('aria-label="&lt;ocean short>"');
  expect(icon(9)).toBe(icon(1));
  expect(new Set(WORLD_DEFS.map(({ id }) => icon(id))).size).toBe(8);
});
