/*
 * Wires the mission list together: the presentation that builds rows, the deathmatch and survival
 * views, and the panel controller that is given all of them. The presentation comes first because
 * the others borrow its label, progress and escaping functions. Player cards flow from the active
 * challenge into coopPlayerCards and back out by role, with the cache filled again on each lookup
 * made through here. Drawing goes through render, which updates the boss's missions before the
 * panel reads them.
 */
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import { createDeathmatchHudView } from '../../deathmatch/deathmatch-hud-view';
import type { Mission } from '../../outcome/types';
import { createMissionPanelController, type MissionPanelController } from './mission-panel';
import type { MissionRole } from './mission-panel-pictogram';
import {
  createMissionPresentation,
  type MissionPresentation,
  type MissionPresentationDeps,
} from './mission-panel-presentation';
import type { MissionPlayerCard } from './mission-panel-types';

/** The players of a co-op match by role. */
export interface MissionPlayerCards {
  cache(
    challenge: unknown,
    options: { hostPlayerIndex: number; localId?: string; localName?: string; localAvatar?: string },
  ): boolean;
  roleCard(role: MissionRole): MissionPlayerCard | null | undefined;
}

/** Fills the mission list in a mode that has something else to show there. */
export type MissionListRenderer = (list: HTMLElement) => void;

/**
 * The two omitted functions are supplied by the domain itself, from coopPlayerCards and the active
 * challenge.
 */
export interface MissionHudDomainDeps
  extends Omit<MissionPresentationDeps, '_coopMissionRoleCard' | '_cacheCoopMissionPlayerCards'> {
  window: RuntimeWindow;
  coopPlayerCards: MissionPlayerCards;
  hostPlayerIndex(): number;
  /** Empty for a guest. */
  localPlayerId(): string;
  localPublicName(): string;
  localAvatar(): string;
  activeChallenge(): unknown;
  deathmatchHealth(): number;
  deathmatchMaxHealth(): number;
  /**
   * A factory instead of a finished view, because the view needs the presentation's escaping
   * function, which exists only once the domain is being built.
   */
  createSurvivalStatsView(deps: { escapeAttr(text: unknown): string }): MissionListRenderer;
  getMissions(): Mission[];
  isSurvival(): boolean;
  isDeathmatch(): boolean;
  isInferno(): boolean;
  /** Replaces the boss's completed missions. */
  syncInfernoMissions(): void;
  updateRank(): void;
  playMissionCompleteSound(): void;
}

export interface MissionHudDomain {
  readonly presentation: MissionPresentation;
  readonly panel: MissionPanelController;
  render(): void;
  cancel(): void;
  /** False for a match that isn't co-op. */
  cacheCoopMissionPlayerCards(challenge: unknown): boolean;
  coopMissionRoleCard(role: unknown): MissionPlayerCard | null;
}

export function createMissionHudDomain(deps: MissionHudDomainDeps): MissionHudDomain {
  const { document } = deps;

  function cacheCoopMissionPlayerCards(challenge: unknown): boolean {
    // A missing challenge ends here as well, and cards cached earlier are left as they are.
    if ((challenge as { gameMode?: unknown } | null)?.gameMode !== 'coop') return false;
    // An empty id spreads to nothing, so id, name and avatar are left out together instead of
    // being passed as blanks.
    const localId = deps.localPlayerId();
    return deps.coopPlayerCards.cache(challenge, {
      hostPlayerIndex: deps.hostPlayerIndex(),
      ...(localId && { localId, localName: deps.localPublicName(), localAvatar: deps.localAvatar() }),
    });
  }

  function coopMissionRoleCard(role: unknown): MissionPlayerCard | null {
    // The role arrives unchecked: any other value, such as "team", gives null without touching the
    // cache.
    if (role !== 'host' && role !== 'guest') return null;
    cacheCoopMissionPlayerCards(deps.activeChallenge());
    return deps.coopPlayerCards.roleCard(role) ?? null;
  }

  // The spread has to stay first, so that the two functions after it win over anything of the same
  // name in the deps.
  const presentation = createMissionPresentation({
    ...deps,
    _coopMissionRoleCard: coopMissionRoleCard,
    // The challenge is asked for at each call, not once at creation, so a new match is picked up
    // without building the domain again.
    _cacheCoopMissionPlayerCards: () => void cacheCoopMissionPlayerCards(deps.activeChallenge()),
  });

  const renderDeathmatch = createDeathmatchHudView({
    document,
    getHealth: deps.deathmatchHealth,
    getMaxHealth: deps.deathmatchMaxHealth,
    // Health is dressed as a mission, with the maximum as its goal: 30 of 100 health gives count
    // 100 and completed 30. Unlike ordinary progress, completed can fall again.
    getMission: () => ({
      kind: 'deathmatch_health',
      count: deps.deathmatchMaxHealth(),
      completed: deps.deathmatchHealth(),
    }),
    missionLabel: presentation.pairLabel,
    missionProgressText: presentation.progressText,
  });

  // The functions are taken from the deps and the presentation once and handed over bare, so they
  // must not rely on a receiver. Replacing one in the deps afterwards doesn't reach the panel.
  const panel = createMissionPanelController({
    document,
    window: deps.window,
    translate: deps.t,
    getMissions: deps.getMissions,
    isSurvival: deps.isSurvival,
    isDeathmatch: deps.isDeathmatch,
    isInferno: deps.isInferno,
    updateRank: deps.updateRank,
    buildMissionElement: presentation.buildMissionElement,
    missionProgressText: presentation.progressText,
    missionLabel: presentation.pairLabel,
    syncAssigneeBadges: presentation.syncAssigneeBadges,
    renderSurvival: deps.createSurvivalStatsView({ escapeAttr: presentation.pictogramAttr }),
    renderDeathmatch,
    playMissionCompleteSound: deps.playMissionCompleteSound,
  });

  function render(): void {
    // Has to precede the drawing, or the list would still show the completed missions that are due
    // to be replaced. Calling panel.render directly skips this step.
    if (deps.isInferno()) deps.syncInfernoMissions();
    panel.render();
  }

  return Object.freeze({
    presentation,
    panel,
    render,
    cancel: panel.cancel,
    cacheCoopMissionPlayerCards,
    coopMissionRoleCard,
  });
}
