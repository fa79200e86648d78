import type { CascadeState, GravityBlocker, GridPosition, MatchGroup, SecretMatch } from '../types';
import { createLinkResolver, type WaveLink } from './match-wave-link';
import { shareOf, type WaveInProgress, type WaveShare } from './match-wave-progress';
import { createSecretMatchResolver } from './match-wave-secret';
import type { MatchWaveServices } from './match-wave-services';

export interface MatchWaveOptions {
  /** Only the largest link that holds this cell. */
  anchor?: GridPosition | null;
  /** The links that hold any of these cells; goes before `anchor`. Without either: the whole board. */
  anchors?: readonly GridPosition[] | null;
  /** The cascade that counts this wave. */
  cascadeState?: CascadeState | null;
  gravityBlockers?: readonly GravityBlocker[] | null;
}

export interface MatchWave {
  /** Finds and resolves one wave of matches. Answers the points that the given cascade scores now. */
  processMatchWave(options?: MatchWaveOptions): number;
}

export function createMatchWaveProcessor(services: MatchWaveServices): MatchWave {
  const resolveSecretMatch = createSecretMatchResolver(services);
  const { noteLink, resolveLink } = createLinkResolver(services);

  function openWave({ anchor, anchors, cascadeState }: MatchWaveOptions): WaveInProgress {
    const state = services.readState();
    if (state.coopMode) services._coopEnsureBoardCellIds();
    return {
      state,
      cascade: cascadeState ?? null,
      anchors: anchors ?? (anchor ? [anchor] : []),
      shares: new Map(),
      missionsChanged: false,
      earthquakeSteps: 0,
    };
  }

  /** The links on the intact board; those that touch a secret match wait for the next wave. */
  function findLinks({ anchor, anchors }: MatchWaveOptions, secrets: readonly SecretMatch[]): MatchGroup[] {
    const links = anchors ? services.findMatchGroupsForAnchors(anchors) : services.findMatchGroups(anchor);
    if (secrets.length === 0) return links;
    const touchesSecret = ({ row, col }: GridPosition) =>
      secrets.some((match) => match.cells.some((cell) => cell.row === row && cell.col === col));
    return links.filter((link) => !link.some(touchesSecret));
  }

  /** The partner's own links are known over there. */
  function reportToCoopPartner(
    { state }: WaveInProgress,
    { removed, score, heldPoints, secretPoints }: WaveShare,
    chain: CascadeState | null,
  ): void {
    if (!state.coopMode || removed.size === 0 || chain?._coopRemoteOrigin) return;
    const tagged = services._tagCoopCascadeState(chain ?? services._newCascadeState(0));
    const waveIndex = (tagged._coopWaveIndex ?? 0) + 1;
    tagged._coopWaveIndex = waveIndex;
    services._coopSend('coop_match_wave', {
      eventId: `coop-match:${tagged._coopResolutionId}:${waveIndex}`,
      resolutionId: tagged._coopResolutionId,
      cells: [...removed.values()],
      // Without a jackpot of its own, the partner's game counts such links as any others.
      waveScore: score + heldPoints,
      secretMatchBonus: secretPoints,
      comboCount: tagged.comboCount,
      coopOwnerIndexes: [...tagged.coopOwnerIndexes],
      missionProgress: state.currentMissions.map(({ completed }) => Math.max(0, completed || 0)),
    });
  }

  function startBombEarthquake({ earthquakeSteps }: WaveInProgress): void {
    if (earthquakeSteps === 0) return;
    if (services.earthquakeActive() || services.levelCompleteWaitingForSpace()) return;
    services.triggerEarthquake({ legendaryResonanceSteps: earthquakeSteps });
  }

  return {
    processMatchWave(options = {}) {
      const wave = openWave(options);
      const secrets = services.findSecretMatchesForAnchors(wave.anchors);
      // Noted now: a bomb of this wave may blast the cells of a link whose turn has yet to come.
      const links: WaveLink[] = findLinks(options, secrets).map((group) => noteLink(wave, group));
      services._checkLevelSecretPattern();
      const found = secrets.length > 0 || links.length > 0;
      if (wave.cascade) wave.cascade.lastWaveHadMatches = found;
      if (!found) return 0;

      for (const match of secrets) resolveSecretMatch(wave, match);
      for (const link of links) resolveLink(wave, link);

      services.refreshSkullShieldRetention();
      services.applyGravity({ blockers: options.gravityBlockers ?? [] });
      if (wave.missionsChanged) services.updateMissionUI();
      for (const [chain, share] of wave.shares) {
        if (chain && chain !== wave.cascade) chain.score += share.score;
        reportToCoopPartner(wave, share, chain);
      }
      // Time must not run out while a jackpot or a reward still resolves the winning turn.
      if (!wave.state.demoMode && services.missionsComplete()) services.freezeTimer();
      startBombEarthquake(wave);
      return shareOf(wave, wave.cascade).score;
    },
  };
}
