/*
 * Checks that a forwarder looks up its target at each call, and that the frozen set of forwarders
 * inherits nothing and can't be overwritten.
 */
import { expect, test } from 'vitest';
import { createDeferredDomainCalls } from './deferred-domain-calls';

interface Counter {
  step: number;
  add(value: number): number;
}
const counter = (step: number): Counter => ({
  step,
  add(value) {
    // Reads `this`, so the sums also prove that the target is passed as receiver.
    return value + this.step;
  },
});

test('a call reaches the object that stands there when it is made', () => {
  let target: Counter | undefined;
  const calls = createDeferredDomainCalls<Counter, 'add'>(() => target as Counter, ['add']);
  expect(() => calls.add(1)).toThrow();
  target = counter(10);
  expect(calls.add(1)).toBe(11);
  target = counter(20);
  expect(calls.add(1)).toBe(21);
  expect('toString' in calls).toBe(false);
  expect(() => Object.assign(calls, { add: () => 0 })).toThrow(TypeError);
});
