import { BOARD_FLIP_TYPE, isBrickBlockType, MISTERY_TYPE } from '../../rules/block-table';
import { resolveBrickColor } from '../../rules/brick-colors';
import type { RandomSource } from '../../rules/seeded-random';
import { boardFlipInterval, chooseBoardFlipInterval } from '../blocks/board-flip/timing';
import type { BlockType } from '../board/types';
import type { NextPieceChoice } from './types';

export interface PieceDetailDeps {
  /** One number of that kind of draw; players of a match draw the same. */
  nextGameplayRandom(domain: string): number;
  /** A whole stream for one draw of that kind. */
  nextGameplayRandomGenerator(domain: string): RandomSource;
  randomMysteryRevealType(random: RandomSource): BlockType;
  isHiddenRewardContainerType(type: BlockType): boolean;
  /** What a container hides, null for nothing. */
  chooseBrickHiddenRewardType(randomValue: number): BlockType | null;
}

/** Draws what a choice still lacks, each kind from a stream of its own: none of it shifts the pieces. */
export function createPieceDetailDraws(deps: PieceDetailDeps): (choice: NextPieceChoice) => void {
  return (choice) => {
    const { type } = choice;
    if (isBrickBlockType(type)) {
      choice.brickColor = resolveBrickColor(choice.brickColor ?? 'random', () =>
        deps.nextGameplayRandom('brick-color'),
      );
    }
    if (type === BOARD_FLIP_TYPE && boardFlipInterval(choice.boardFlipIntervalMs) === null) {
      choice.boardFlipIntervalMs = chooseBoardFlipInterval(() =>
        deps.nextGameplayRandom('board-flip-interval'),
      );
    }
    if (type === MISTERY_TYPE && !Number.isInteger(choice.mysteryTargetType)) {
      choice.mysteryTargetType = deps.randomMysteryRevealType(
        deps.nextGameplayRandomGenerator('mystery-next'),
      );
    }
    if (deps.isHiddenRewardContainerType(type) && choice.hiddenRewardType === undefined) {
      choice.hiddenRewardType = deps.chooseBrickHiddenRewardType(deps.nextGameplayRandom('hidden-reward'));
    }
  };
}
