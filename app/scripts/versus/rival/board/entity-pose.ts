import { MATCH_BREAK_DURATION_MS } from '../../../game/effects/block-death-effects';
import { clamp } from '../../../rules/numbers';
import {
  type BoardEntity,
  type BoardSample,
  type BoardStreamState,
  ENTITY,
  FULL_OPACITY,
  META,
  UNITS_PER_RADIAN,
} from '../../stream/board-frame';
import { clampFallingEntityToBoard, interpolateEntity } from '../../stream/entity-motion';
import { opponentSpriteBlocksFall } from './sprite-name';

/** The change from one frame to the next is shown over this time. */
const BLEND_MS = 100;
/** A burst fades as 1 − progress to this power, which is how its opacity tells its progress. */
const BURST_FADE_POWER = 1.35;

const sinceArrival = (sample: BoardSample, now: number): number => Math.max(0, now - sample.receivedAt);
const blendAmount = (sample: BoardSample, now: number): number =>
  clamp(sinceArrival(sample, now) / BLEND_MS, 0, 1);
const sentAt = (state: BoardStreamState, id: number): number => state.entityTimes.get(id) ?? state.time;

/** In radians, counter-clockwise. */
export function boardAngle(sample: BoardSample, now: number): number {
  const from = sample.previous?.meta[META.rotation] ?? 0;
  const to = sample.current.meta[META.rotation] ?? 0;
  return (from + (to - from) * blendAmount(sample, now)) / UNITS_PER_RADIAN;
}

/** 1 and more: it is over. */
export function burstProgress(burst: BoardEntity, sample: BoardSample, now: number): number {
  const { current } = sample;
  const whenSent = Math.max(0, 1 - burst[ENTITY.opacity] / FULL_OPACITY) ** (1 / BURST_FADE_POWER);
  const age = Math.max(0, current.time - sentAt(current, burst[ENTITY.id])) + sinceArrival(sample, now);
  return whenSent + age / MATCH_BREAK_DURATION_MS;
}

/** Where an entity of the current frame is by now, as far as the last two frames tell. */
export function entityPose(entity: BoardEntity, sample: BoardSample, now: number, rows: number): BoardEntity {
  const { previous, current } = sample;
  const id = entity[ENTITY.id];
  const senderNow = current.time + sinceArrival(sample, now);
  const pose = interpolateEntity(
    previous?.entities.get(id),
    entity,
    blendAmount(sample, now),
    (senderNow - sentAt(current, id)) / 1000,
    (senderNow - (previous ? sentAt(previous, id) : current.time)) / 1000,
  );
  return clampFallingEntityToBoard(pose, entity, current.entities, rows, opponentSpriteBlocksFall);
}
