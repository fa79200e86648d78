/*
 * Checks when the falling piece counts as hiding the boss's health, on a board that holds nothing
 * but the piece's height; a greater height lies further up, and no piece hides nothing.
 */
import { expect, it } from 'vitest';
import { slotY } from '../rules/slot-center';
import { createInfernoRuntimePolicies, type InfernoRuntimePoliciesDeps } from './runtime-policies';

it.each([
  ['has just come in', slotY(0), true],
  ['still touches the second row', slotY(2) + 0.1, true],
  ['lies in the third row', slotY(2), false],
  ['is not there', null, false],
])("the boss's health gives way to a piece that %s: %s", (_, vy, isBehind) => {
  const board = { current: vy === null ? null : { vy } };
  const policies = createInfernoRuntimePolicies({ _gameBoard: board } as InfernoRuntimePoliciesDeps);
  expect(policies.isPieceBehindHealth()).toBe(isBehind);
});
