/*
 * Checks the menu's badges on a small stage page that holds just the four badge elements. Each
 * test builds its own bench, whose player flags can be changed between calls and whose backend
 * answers only when the test resolves a request.
 */
import { expect, test } from 'vitest';
import { createStagePage } from '../game/stage/stage-page.fixture';
import { createMenuNotificationBadges } from './menu-notification-badges';

const IDS = {
  play: 'play-notification-badge',
  versus: 'versus-friend-request-badge',
  community: 'community-moderation-badge',
  editor: 'level-editor-moderation-badge',
};

function createBench() {
  const { document, find } = createStagePage(
    Object.values(IDS)
      .map((id) => `<span id="${id}" class="moderation-badge"></span>`)
      .join(''),
  );
  const player = { isSignedIn: true, isModerator: true, mustAcceptTerms: false };
  // One resolver for each request, in the order of asking, so a test can answer them in any order.
  const answers: ((answer: Response) => void)[] = [];
  const badges = createMenuNotificationBadges({
    document,
    isGoogleSignedIn: () => player.isSignedIn,
    isLocalModerationUser: () => player.isModerator,
    editorTermsRequired: () => player.mustAcceptTerms,
    fetchModeration: () => new Promise((resolve) => void answers.push(resolve)),
  });
  // A badge without the visible class reads as empty, whatever text it still holds.
  const shown = (name: keyof typeof IDS): string => {
    const badge = find(`#${IDS[name]}`);
    return badge.attributes.get('class')?.includes('visible') ? String(badge.textContent) : '';
  };
  return { badges, player, answers, shown };
}

/**
 * Adds a private world and an approved one that must not count: waiting(2) sends four worlds, of
 * which two wait.
 */
const waiting = (count: number) =>
  Response.json({
    moderationWorlds: [
      ...Array.from({ length: count }, () => ({ isPublic: true, approved: false })),
      { isPublic: false, approved: false },
      { isPublic: true, approved: true },
    ],
  });

// Fractions are cut off, and negative numbers or words that give no number fall to 0, which hides
// the badge.
test.each([
  [0, ''],
  [1, '1'],
  [99, '99'],
  [100, '99+'],
  [-3, ''],
  [2.7, '2'],
  ['many', ''],
])('a count of %s shows "%s"', (count, text) => {
  const { badges, shown } = createBench();
  badges.setBadge(IDS.play, count);
  expect(shown('play')).toBe(text);
});

// PLAY shows the sum, 4 + 3 = 7, and loses the share of worlds once the player is no moderator.
test('each badge counts what its player may see', () => {
  const { badges, player, shown } = createBench();
  const seen = () => [shown('play'), shown('versus'), shown('community')];
  badges.setFriendCount(4);
  badges.setModerationCount(3);
  expect(seen()).toEqual(['7', '4', '3']);
  player.isModerator = false;
  badges.sync();
  expect(seen()).toEqual(['4', '4', '']);
  player.isSignedIn = false;
  badges.sync();
  expect(seen()).toEqual(['', '', '']);
});

test('terms that wait for the player show on the editor without any world', () => {
  const { badges, player, shown } = createBench();
  player.mustAcceptTerms = true;
  badges.setModerationCount(0);
  expect(shown('editor')).toBe('!');
});

// The second request is answered first and shows 2. That raises the generation to 3, so the answer
// to the first, made at 1, is dropped with its 9. The failed third request then empties the badge
// instead of leaving the old 2.
test('only the newest answer about waiting worlds counts', async () => {
  const { badges, answers, shown } = createBench();
  const first = badges.refreshModeration();
  const second = badges.refreshModeration();
  answers[1]!(waiting(2));
  await second;
  answers[0]!(waiting(9));
  await first;
  expect(shown('editor')).toBe('2');

  const failing = badges.refreshModeration();
  answers[2]!(new Response('', { status: 500 }));
  await failing;
  expect(shown('editor')).toBe('');
});
