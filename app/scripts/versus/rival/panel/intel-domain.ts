/*
 * Joins the reveal rules, the UI session and the stats view of the watched rival into one object
 * with two render functions. The parts need each other in a circle: the reveal rules ask the
 * session for its intel, the session redraws through the intel view, and that view asks the reveal
 * rules what may be shown and draws the stats first. Closures over constants that are assigned
 * further down break the circle, so no factory may call such a port while it is still building.
 * Challenge, selection and intel are looked up anew at each call, not stored here.
 */
import type { CardDefinition } from '../../../game/cards/types';
import { extendPorts } from '../../../runtime/extend-ports';
import { activeChallenge, matchStream } from '../../../runtime/lobby-window';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import { renderVersusOpponentIntelView, type VersusOpponentIntelViewDeps } from './intel-view';
import { type LevelLookups, opponentLocation, resolveOpponentLevelContext } from './level-context';
import {
  createVersusOpponentRevealAccess,
  REVEAL_CARDS,
  REVEAL_ITEMS,
  type VersusOpponentRevealAccess,
  type VersusOpponentRevealDeps,
} from './reveal-access';
import {
  createVersusOpponentStatsView,
  type VersusOpponentStatsDeps,
  type VersusOpponentStatsView,
} from './stats-view';
import {
  createVersusOpponentUiSession,
  type VersusOpponentUiSession,
  type VersusOpponentUiSessionDeps,
} from './ui-session';

/**
 * The four omitted ports are the ones that the domain builds itself and hands to the session.
 */
export interface VersusOpponentIntelDeps
  extends LevelLookups,
    Omit<VersusOpponentUiSessionDeps, 'canViewItems' | 'renderIntel' | 'renderStats' | 'resolveLevelContext'>,
    Pick<VersusOpponentRevealDeps, 'inventoryCardDef' | 'translate'>,
    Pick<VersusOpponentStatsDeps, 'liveRankByPlayer' | 'missionsMode' | 'duelObjective' | 'isDeathmatchMode'>,
    Pick<VersusOpponentIntelViewDeps, 'language' | 'cardText' | 'cardRarityLabel' | 'inventoryItemMeta'> {
  window: RuntimeWindow;
  mode: VersusOpponentRevealDeps['getMode'];
  activeCards: VersusOpponentRevealDeps['getActiveCards'];
  cardDefs(): readonly CardDefinition[];
  /** The limit of the player's own level. */
  activeLevelTimeMs(): number | null | undefined;
}

/** What is known of the watched rival, and the panels that show it. */
export interface VersusOpponentIntelDomain {
  reveal: VersusOpponentRevealAccess;
  uiSession: VersusOpponentUiSession;
  statsView: VersusOpponentStatsView;
  /** The side menu's two rows, and the stats. */
  renderIntel(): void;
  renderStats(): void;
}

export function createVersusOpponentIntelDomain(deps: VersusOpponentIntelDeps): VersusOpponentIntelDomain {
  const challenge = () => activeChallenge(deps.window);
  // The session's card wins; without one, or with an empty id, the match stream's selection
  // counts, and '' stands for nobody.
  const selectedId = (): string => uiSession.card()?.id || matchStream(deps.window)?.selected?.() || '';
  const intel = () => uiSession.intel();

  // Built first, because the session below takes `canViewItems` from it by value. Its own
  // questions about the session are closures and wait until they are called.
  const reveal = createVersusOpponentRevealAccess(
    extendPorts(deps, {
      getMode: () => deps.mode(),
      getActiveCards: () => deps.activeCards(),
      getChallenge: challenge,
      getSelectedId: selectedId,
      getIntel: intel,
    }),
  );

  const renderStats = (): void => statsView.render();
  // Collects the view's ports again for each render, so `cardDefs()` is evaluated each time and a
  // changed list shows at the next one.
  const renderIntel = (): void =>
    renderVersusOpponentIntelView(
      extendPorts(deps, {
        renderStats,
        showCards: () => reveal.active(REVEAL_CARDS),
        showItems: () => reveal.active(REVEAL_ITEMS),
        intel,
        cardDefs: deps.cardDefs(),
      }),
    );

  // Outside a campaign race this gives null, and the time limit then comes from the player's own
  // level.
  const resolveLevelContext: VersusOpponentUiSessionDeps['resolveLevelContext'] = (sample, card) =>
    challenge()?.match?.world.mode === 'campaign_race'
      ? resolveOpponentLevelContext(extendPorts(deps, { sample, cardId: card?.id }))
      : null;

  const uiSession: VersusOpponentUiSession = createVersusOpponentUiSession(
    extendPorts(deps, { canViewItems: reveal.canViewItems, renderIntel, renderStats, resolveLevelContext }),
  );

  const levelLocation: VersusOpponentStatsDeps['levelLocation'] = (state) => opponentLocation(state, deps);
  // `uiSession.sample` is read right here, not through a closure, so the session has to exist
  // before this call.
  const statsView = createVersusOpponentStatsView(
    extendPorts(deps, {
      sample: uiSession.sample,
      intel,
      selectedId,
      levelLocation,
      activeChallenge: challenge,
      // `??` keeps a limit of 0, which means no limit. A missing context or a null limit falls
      // back to the player's own level.
      configuredTimeMs: () => uiSession.levelContext()?.timeMs ?? deps.activeLevelTimeMs(),
    }),
  );

  return { reveal, uiSession, statsView, renderIntel, renderStats };
}
