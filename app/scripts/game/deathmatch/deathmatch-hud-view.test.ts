/*
 * Renders the life display into hand-made element doubles and reads back what a player would see.
 * The lifeBar fixture owns one mutable health value that the view's getters read, so a call of
 * show sets it, renders once and reports pulse, critical mark, text and bar width. The list keeps
 * its row between calls, because the view remembers the previous health on that row.
 */
import { expect, test } from 'vitest';
import { createElementDouble } from '../stage/hud/hud-page.fixture';
import { createDeathmatchHudView } from './deathmatch-hud-view';

/** An element whose descendants come into being when they are looked for. */
function createItem() {
  // One double per selector, so the heart that the view pulses is the very one the assertions look
  // at.
  const parts = new Map<string, ReturnType<typeof createElementDouble>>();
  return Object.assign(createElementDouble(), {
    addEventListener() {},
    querySelector(selector: string) {
      if (!parts.has(selector))
        parts.set(selector, Object.assign(createElementDouble(), { addEventListener() {} }));
      return parts.get(selector)!;
    },
  });
}

function lifeBar(maxHealth = 20000) {
  const rows: (ReturnType<typeof createItem> | 'mission')[] = ['mission'];
  const state = { health: maxHealth };
  const render = createDeathmatchHudView({
    document: { createElement: createItem } as unknown as Document,
    getHealth: () => state.health,
    getMaxHealth: () => maxHealth,
    getMission: () => ({ kind: 'deathmatch_health', count: maxHealth, completed: state.health }),
    missionLabel: () => 'LIFE',
    missionProgressText: ({ completed, count }) => `${Math.round((completed / count) * 100)}%`,
  });
  const list = {
    // Ignores the selector: the placeholder counts as no life item, so the first render builds one
    // and later renders find it again.
    querySelector: () => rows.find((row) => row !== 'mission') ?? null,
    replaceChildren: (...next: typeof rows) => void rows.splice(0, rows.length, ...next),
  };
  const show = (health: number) => {
    state.health = health;
    render(list as unknown as HTMLElement);
    const item = rows[0] as ReturnType<typeof createItem>;
    const heart = item.querySelector('.deathmatch-heart');
    // Answers whether the class was there and clears it, so a pulse is not counted again in the
    // next call.
    const pulses = heart.classes.delete('is-pulsing');
    return {
      pulses,
      critical: item.classes.has('is-critical-health'),
      text: item.querySelector('.mission-count').textContent,
      width: item.querySelector('.mission-fill').style.width,
    };
  };
  return { show, rows };
}

test('the life takes the place of the missions, and every change of it is felt', () => {
  const { show, rows } = lifeBar();
  expect(show(20000)).toEqual({ pulses: false, critical: false, text: '100%', width: '100%' });
  expect(rows).toHaveLength(1);
  expect([show(20000), show(15000), show(15000), show(16000)].map(({ pulses }) => pulses)).toEqual([
    false,
    true,
    false,
    true,
  ]);
});

// 4000 of 20000 is exactly 0.2 and not yet critical; 3999 is, though its 19.995 % still rounds to
// 20%. At 0 the player is dead, which does not count as critical.
test.each([
  [4000, false, '20%'],
  [3999, true, '20%'],
  [1, true, '0%'],
  [0, false, '0%'],
])('with %i of 20000 left the heart races: %s', (health, critical, text) => {
  expect(lifeBar().show(health)).toMatchObject({ critical, text });
});
