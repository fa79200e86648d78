/*
 * Sends the attacks that need no answer: each finds the playing rival, sends one message and
 * returns whether it left. Nothing is filed as pending, so a false result leaves nothing to undo.
 */
import {
  VERSUS_FALL_SPEED_ATTACK_BONUS,
  VERSUS_TIME_SPEED_ATTACK_BONUS,
} from '../../../rules/versus/attack-tuning';
import type { SimpleVersusCardAttacks, SimpleVersusCardAttacksDeps } from '../../card-attack-types';
import { ATTACK_DURATIONS, type AttackKind } from '../attack-packets';
import { attackTarget } from './attack-target';

export function createSimpleVersusCardAttacks(
  deps: SimpleVersusCardAttacksDeps,
): Readonly<SimpleVersusCardAttacks> {
  // Without these two the campaign checks pass, since level 2 is above the 1 that levelBack
  // refuses.
  const { isCampaign = () => true, currentLevel = () => 2 } = deps;

  const send = (kind: AttackKind, fields?: object): boolean =>
    attackTarget(deps)?.stream.sendAttack({ kind, ...fields }) ?? false;
  // Called without a duration, the attack lasts for the first value listed for its kind.
  const lasting =
    (kind: keyof typeof ATTACK_DURATIONS, fields?: { amount: number }) =>
    (durationSeconds = ATTACK_DURATIONS[kind][0]) =>
      send(kind, { ...fields, durationSeconds });

  return Object.freeze({
    fallSpeed: lasting('fall_speed', { amount: VERSUS_FALL_SPEED_ATTACK_BONUS }),
    reverse: lasting('reverse'),
    timeSpeed: lasting('time_speed', { amount: VERSUS_TIME_SPEED_ATTACK_BONUS }),
    hideNext: lasting('hide_next'),
    hallucinations: lasting('hallucinations'),
    shrinkZone() {
      // No target counts as 0 columns. With a minimum of 8, a board of 9 can shrink and one of 8
      // can't.
      const cols = attackTarget(deps)?.board.cols ?? 0;
      return Number.isInteger(cols) && cols > deps.minBoardCols && send('shrink_zone');
    },
    mess: () => send('mess'),
    boardFlip: () => send('board_flip'),
    pieceRain: () => send('piece_rain'),
    levelBack: () => isCampaign() && currentLevel() > 1 && send('level_back'),
    randomTeleport: () => isCampaign() && send('random_teleport'),
  });
}
