/*
 * Resolves one link of like blocks in two phases that must not be mixed. noteLink first freezes
 * cells, chain and price while the board is still intact, and resolveLink later works from that
 * record, because an earlier link of the same wave may have blown up part of this one. Within
 * resolveLink the counters run first, then one decision on who gets the points: the rival, a
 * jackpot round, a boss penalty or the chain's share. Effects follow, and the board is changed
 * last. The methods share the wave's shares and flags, which the wave processor reads once all
 * links are done.
 */
import { BLOCK_DEFS, isStandardType, SKULL_TYPE } from '../../../rules/block-table';
import { JACKPOT_TRIGGER_LINK_SIZE } from '../../../rules/board-tuning';
import {
  DEFAULT_LINK_POINTS,
  groupScore,
  linkMultiplier,
  linkTextKind,
  matchKind,
} from '../../../rules/link-scoring';
import type { BlockType, BoardCell, CascadeState, GridPosition, MatchGroup, ScenePoint } from '../types';
import { chainOf, coopOwners, rememberRemoval, shareOf, type WaveInProgress } from './match-wave-progress';
import type { MatchWaveServices } from './match-wave-services';

/**
 * Compared for equality with the running count, so the achievement is requested at exactly the
 * third such link and not at later ones.
 */
const SKULL_POTION_ACHIEVEMENT_LINKS = 3;

/** A link as it was found, before any match of its wave was resolved. */
export interface WaveLink {
  /**
   * Runs parallel to the cells below: position n is where cell n stood when the link was noted.
   * The later check for surviving cells depends on this shared order.
   */
  group: MatchGroup;
  cells: BoardCell[];
  /** Of the player who has made it. */
  chain: CascadeState | null;
  type: BlockType;
  size: number;
  /**
   * Empty outside co-op mode, and without duplicates.
   */
  owners: number[];
  /** A cell of the link that a versus rival sent over. */
  invasionCell: BoardCell | null;
  multiplier: number;
  center: ScenePoint;
  /**
   * Already includes the multiplier. Four circles of 30 points come to 270 in the tests.
   */
  price: number;
  /** In the boss mode a link of skulls costs its price. */
  isPenalty: boolean;
}

export interface LinkResolver {
  noteLink(wave: WaveInProgress, group: MatchGroup): WaveLink;
  resolveLink(wave: WaveInProgress, link: WaveLink): void;
}

export function createLinkResolver(services: MatchWaveServices): LinkResolver {
  // The group must not be empty and each of its slots must be filled, because the type of the
  // first cell stands for the whole link. Nothing on the board or in the chain's counters changes
  // here.
  function noteLink(wave: WaveInProgress, group: MatchGroup): WaveLink {
    const { state } = wave;
    const cells = group.map(({ row, col }) => state.grid[row][col] as BoardCell);
    const type = cells[0].type as BlockType;
    const size = group.length;
    const multiplier = linkMultiplier(size);
    return {
      group,
      cells,
      chain: chainOf(wave, cells),
      type,
      size,
      owners: state.coopMode ? coopOwners(cells) : [],
      invasionCell: cells.find((cell) => cell._versusInvasionOwnerId && cell._versusInvasionPortalId) ?? null,
      multiplier,
      center: services.groupCenter(group),
      price: groupScore(size, BLOCK_DEFS[type]?.points ?? DEFAULT_LINK_POINTS) * multiplier,
      isPenalty: state.infernoMode && type === SKULL_TYPE,
    };
  }

  // Without a chain nothing is counted. A missing, NaN or negative combo count is treated as 0, so
  // this link makes it 1. Boss-mode skulls raise the general combo but not the mission combo: one
  // skull link and one pair of circles end with 2 and 1.
  function countInChain({ state }: WaveInProgress, { chain, ...link }: WaveLink): void {
    if (!chain) return;
    chain.comboCount = Math.max(0, chain.comboCount || 0) + 1;
    // Either a rival's cell in the link or a chain started by a rival's piece keeps the combo out
    // of the player's duel tally.
    const isRivals = link.invasionCell || chain.versusInvasionPieceId;
    if (!isRivals) services._registerVersusDuelCombo(chain.comboCount);
    for (const owner of link.owners) chain.coopOwnerIndexes.add(owner);
    if (state.infernoMode && !link.isPenalty) {
      chain.infernoMissionComboCount = (chain.infernoMissionComboCount ?? 0) + 1;
    }
  }

  /** Deathmatch and the boss mode have rewards of their own. */
  const hasOrdinaryRewards = ({ state }: WaveInProgress): boolean =>
    !state.infernoMode && !services._isDeathmatchMode();

  // All conditions are tested before the counter is raised, since raising it already changes the
  // count. A skull link in the boss mode therefore leaves the count where it was.
  function countTowardsPotion(wave: WaveInProgress, link: WaveLink): void {
    if (link.invasionCell || link.type !== SKULL_TYPE || matchKind(link.size) !== 'triple') return;
    if (!hasOrdinaryRewards(wave) || !services.isPotionAvailable()) return;
    const count = services.incrementSkullTripleLinkCount();
    if (count === SKULL_POTION_ACHIEVEMENT_LINKS && !wave.state.demoMode) {
      services._steamAchievement('SKULL_POTION');
    }
    // With a target of 3 that advances by 3, counts 3 and 6 pay a potion while 4 and 5 stop here.
    // The target has to move after a payment, or the next link would pay again.
    if (count < services.skullTriplePotionTarget()) return;
    services._awardPotion({ source: link.center });
    services.advanceSkullTriplePotionTarget();
  }

  // Penalties of several links add up in the chain, while the origin is overwritten and ends at
  // the latest skull link.
  function noteSkullPenalty({ chain, isPenalty, price, center }: WaveLink): void {
    if (!chain || !isPenalty || price <= 0) return;
    chain.infernoSkullPenalty += price;
    chain.infernoSkullOrigin = center;
  }

  /** True when the points go to the rival whose piece is part of the link. */
  function awardToInvader({ chain, invasionCell, price }: WaveLink): boolean {
    // The service is asked only when there is both a chain and a rival's cell. If it answers
    // false, the link goes on and can score for the player as usual.
    return Boolean(
      chain && invasionCell && services._registerVersusInvasionAward(chain, invasionCell, price),
    );
  }

  /** True when the link starts a jackpot round: its price is held until the round ends. */
  function triggerJackpot(wave: WaveInProgress, link: WaveLink): boolean {
    const { chain } = link;
    if (!chain || chain.suppressJackpot || !hasOrdinaryRewards(wave)) return false;
    if (link.size < JACKPOT_TRIGGER_LINK_SIZE || !isStandardType(link.type)) return false;
    // The price is stored twice: in the chain for the jackpot round, and as held points in the
    // share, which the co-op report adds to the wave score. It stays out of the share's own score,
    // so a lone link of four circles makes the wave return 0 with 270 held.
    chain.jackpotTargets.push({ targetType: link.type, heldLinkScore: link.price });
    shareOf(wave, chain).heldPoints += link.price;
    return true;
  }

  function creditMissions(wave: WaveInProgress, link: WaveLink): void {
    // A penalty link still reports its size and type to the missions, but with 0 points. A true
    // answer only sets a flag, so the mission display is updated once per wave and not per link.
    const progressed = services.registerMissionMatch(link.size, link.type, {
      playerIndex: wave.state.coopMode ? link.chain?._coopTriggerOwnerIndex : undefined,
      coopOwnerIndexes: link.owners,
      scorePoints: link.isPenalty ? 0 : link.price,
      cascadeState: link.chain,
    });
    if (progressed) wave.missionsChanged = true;
    if (link.size >= 3 && !wave.state.demoMode) services._steamAchievement('TRIPLE_MATCH');
  }

  function showMultiplier({ group, center, multiplier }: WaveLink): void {
    if (multiplier <= 1) return;
    // Takes the largest y of the link's cells, so the text is placed 0.75 beyond that edge,
    // centred on the link.
    const top = Math.max(...group.map(({ row, col }) => services.cellPos(row, col).y));
    services.showFloatingText(`x${multiplier}`, center.x, top + 0.75, linkTextKind(multiplier));
    services.playLinkMultSound(multiplier);
  }

  function showGift(type: BlockType): void {
    services.showFloatingText(services.t('versus.giftEarned'), 0, 4.2, 'item', 0, 1600, {
      pickup: { src: services.blockAssetUrl(type), stationary: true, playSound: false },
    });
  }

  // Handles only sound, effects and wave flags; the blocks themselves go later, in takeOff and
  // blast.
  function explodeBombs(wave: WaveInProgress, link: WaveLink): void {
    for (const preview of wave.state.bombBlastObjs) preview.visible = false;
    const isQuadruple = services.isBombType(link.type) && matchKind(link.size) === 'triple';
    if (isQuadruple) {
      const inLink = ({ row, col }: GridPosition) =>
        link.group.some((position) => position.row === row && position.col === col);
      // Prefers the first anchor that lies in the link. A wave over the whole board has no
      // anchors, so the effect then starts at the link's first cell.
      const trigger = wave.anchors.find(inLink) ?? link.group[0];
      services._showBombTripleFx(trigger.row, trigger.col);
    }
    services.playBombExplosionSound();
    if (!wave.state.demoMode) services._steamAchievement('BOMB_BLAST');
    if (!isQuadruple) return;
    // Assigned rather than added, so two such links in one wave do not stack. The quake itself
    // starts only after gravity has run.
    wave.earthquakeSteps = wave.state.bombRadiusBonus > 0 ? 2 : 1;
    services.deferXPRewardUntilBoardSettled();
  }

  function scoreLink(wave: WaveInProgress, { chain, type, center, price }: WaveLink): void {
    // The share receives the raw price, while the flying number and scoreFlightPoints use the
    // amount from scoreGainAmount. Keep the two apart when changing either.
    shareOf(wave, chain).score += price;
    if (price <= 0) return;
    const points = services.scoreGainAmount(price);
    if (chain) chain.scoreFlightPoints += points;
    const color = BLOCK_DEFS[type]?.color;
    services.showScoreGain(
      points,
      center.x,
      center.y,
      color === undefined ? '#FFD166' : `#${color.toString(16).padStart(6, '0')}`,
      () => services._revealScoreAtFlightArrival(points),
    );
  }

  /** The slots of the link that still hold their cells: earlier bombs of the wave may have emptied some. */
  const remaining = ({ state }: WaveInProgress, link: WaveLink): GridPosition[] =>
    link.group.filter(({ row, col }, at) => state.grid[row][col] === link.cells[at]);

  // Cells already gone are skipped, so none is killed twice. The removal is noted while the cell
  // is still in the grid, because the fall is worked out from grid, row and column.
  function takeOff(wave: WaveInProgress, link: WaveLink): void {
    const { grid } = wave.state;
    for (const { row, col } of remaining(wave, link)) {
      const cell = grid[row][col] as BoardCell;
      rememberRemoval(wave, link.chain, row, col, cell);
      services._clearLavaHeatBeforeCellRemoval(cell);
      services.killBlock(cell.obj);
      // A true answer means the slot now holds a revealed reward, so it must not be emptied.
      if (!services.revealBrickHiddenReward(row, col, cell)) grid[row][col] = null;
    }
  }

  function blast(
    wave: WaveInProgress,
    { chain }: WaveLink,
    blastCells: readonly (readonly [number, number])[],
  ): void {
    if (blastCells.length === 0) return;
    // Several services are handed over as bare functions, so they cannot rely on "this" being the
    // services object.
    services.resolveBombBlastCells({
      blastCells,
      grid: wave.state.grid,
      radiusBonus: wave.state.bombRadiusBonus,
      removeSceneObject: services.removeSceneObject,
      createDamagedBrick: services.createFixedBrickDamagedGroup,
      addToScene: services.addToScene,
      syncBrickRewardOverlay: services.syncBrickRewardOverlay,
      isHiddenRewardContainerCell: services.isHiddenRewardContainerCell,
      // Ties each blasted cell to the chain of the link that held the bomb, whoever owned the
      // cell.
      rememberRemoval: (row, col, cell) => rememberRemoval(wave, chain, row, col, cell),
      clearLavaHeat: services._clearLavaHeatBeforeCellRemoval,
      killBlock: services.killBlock,
      revealBrickHiddenReward: services.revealBrickHiddenReward,
    });
  }

  return {
    noteLink,
    // Call once per noted link, in the order of the wave.
    resolveLink(wave, link) {
      services.recordLink(link.size, false);
      services._registerSurvivalMatchPoints(link.size);
      countInChain(wave, link);
      countTowardsPotion(wave, link);
      const gift = link.invasionCell ? null : services._queueDeathmatchTripleReward(link.type, link.size);
      // Must be worked out before takeOff empties the slots. Only surviving cells are passed, so a
      // bomb that an earlier link destroyed does not explode again.
      const blastCells = services.bombBlastCellsForGroup(remaining(wave, link));
      const hasBombs = blastCells.length > 0 || services.isBombType(link.type);

      noteSkullPenalty(link);
      const forInvader = awardToInvader(link);
      if (link.chain && link.price > 0) link.chain.xpFlightOrigin = link.center;
      const forJackpot = !forInvader && triggerJackpot(wave, link);
      if (!forInvader) creditMissions(wave, link);

      showMultiplier(link);
      if (gift !== null && gift !== undefined) showGift(gift);
      if (hasBombs) explodeBombs(wave, link);
      // Held, rival and penalty prices have been booked elsewhere by now; scoring them here would
      // count them twice.
      if (!forJackpot && !forInvader && !link.isPenalty) scoreLink(wave, link);
      takeOff(wave, link);
      blast(wave, link, blastCells);
    },
  };
}
