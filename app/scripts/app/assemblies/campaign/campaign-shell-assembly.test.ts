/*
 * Checks that the campaign shell can be built when little more than the language exists, and that
 * it turns to the rest of the game only when used. shell() builds it over a proxy that refuses
 * ports outside early, then lets the proxy show the later ones. The tests call the finished
 * assembly, or the terms callbacks caught during the build.
 */
import { expect, it, vi } from 'vitest';
import type { EditorTermsStatusDeps } from '../../../editor/terms/status-session';
import { WEB_ORIGIN } from '../../../runtime/service-origins';
import type { CampaignShellAssemblyPorts } from '../../ports/campaign-shell';
import { createCampaignShellAssembly } from './campaign-shell-assembly';

/** All that there is when the shell is built: it comes right after the language. */
const early = {
  document: {},
  window: {} as { QuorravelDesktop?: object },
  location: { protocol: 'https:', hostname: 'play.example' },
  persistentStore: {},
  requestFrame() {},
  _languageDomain: { badges: { moderationCount: 4 }, campaignEditor: {}, runtime: { apply() {} } },
  _languageCommands: { translate: (key: string) => `${key}!`, backKeyLabel: () => 'ESC' },
};

function shell(later: Partial<Record<keyof CampaignShellAssemblyPorts, unknown>> = {}) {
  let ports: object = early;
  const api = new Proxy({} as CampaignShellAssemblyPorts, {
    get(_, name: string) {
      // Until the build is over, a port outside early throws when read, and the error names it.
      // Afterwards a name that isn't there is simply undefined.
      if (ports === early && !(name in early)) throw new Error(`Not there: ${name}`);
      return ports[name as keyof typeof ports];
    },
  });
  const taken = {} as { terms: EditorTermsStatusDeps };
  const assembly = createCampaignShellAssembly(api, {
    onlineCellColor: () => null,
    createEditorAccessRuntime: () => ({}) as never,
    createEditorTermsStatusSession(terms) {
      taken.terms = terms;
      return {} as never;
    },
  });
  // The proxy looks at this variable on each read, so the assembly made above sees the later ports
  // without being rebuilt.
  ports = { ...early, ...later };
  return { assembly, ...taken };
}

it('is whole before the rest of the game is there', () => {
  const { assembly } = shell({
    _ownedProfileCards: () => ['legendary_yeti'],
    _isAdminModeActive: () => false,
    _worldRunContent: { campaignData: null, communityCampaign: null },
    LEVEL_CONFIGS: [],
  });
  // Both sizes follow from 14 rows: half of them is 7, and half a row more is 14.5.
  expect(assembly).toMatchObject({ LEVELS_PER_WORLD: 8, HH: 7, CAM_H: 14.5, _boardDimensions: { cols: 8 } });
  expect([assembly.t('hud.time'), assembly.campaignTotalLevels()]).toEqual(['hud.time!', 64]);
  expect(assembly._ownsInventoryLegendaryCard('legendary_yeti')).toBe(true);
});

it('takes community art from the web game on the desktop alone', () => {
  const { assembly } = shell();
  expect(assembly.communityAssetUrl('a.png')).toBe('a.png');
  // Set on the window that the built shell already holds, so the same assembly changes its answer.
  // The tests share early, hence the delete below.
  early.window.QuorravelDesktop = { isQuorravelDesktop: true };
  expect(assembly.communityAssetUrl('a.png')).toBe(`${WEB_ORIGIN}/a.png`);
  delete early.window.QuorravelDesktop;
});

it('asks the backend whether the player has accepted the editor’s terms', () => {
  const session = { state: null, adopt: vi.fn() };
  const editorFetch = vi.fn();
  const showBadge = vi.fn();
  const { terms } = shell({
    EDITOR_API: 'backend',
    _editorFetch: editorFetch,
    _profileStateSession: session,
    _loadCachedUserState: () => 'cached',
    _setLevelEditorModerationBadge: showBadge,
  });
  // The session's state is null here, so the cached one answers.
  expect(terms.cachedProfileState()).toBe('cached');
  void terms.fetchProfile({});
  expect(editorFetch.mock.calls).toEqual([['backend/user/profile', { authInteractive: true }]]);
  const profile = { editorTerms: { version: '1.0' } };
  terms.saveProfileState(profile);
  expect(session.adopt.mock.calls).toEqual([[profile]]);
  terms.onChange();
  expect(showBadge).toHaveBeenCalledWith(4);
});
