import type { PlayHold } from '../../engine/play-gate';
import type { RewardPorts } from '../reward-ports';

const COVERS: readonly PlayHold[] = [
  'pause',
  'countdown',
  'controls intro',
  'creator hint',
  'hint',
  'story',
  'jackpot',
  'lost picture',
];

/** Whether a choice of cards has to wait: under something else it would lie unseen, and take the player's keys. */
export function isScreenTaken(api: RewardPorts): boolean {
  const { _inferno: inferno, _pauseSessionController: pause, _playGate: gate } = api;
  // The boss is about to speak.
  const isStoryDue = inferno.active && (inferno.phase === 'half' || inferno.phase === 'ko_dialog');
  return isStoryDue || pause.versusPauseOpen || gate.isHeldBy(...COVERS);
}
