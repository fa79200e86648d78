/*
 * Checks that attached ports stay live and read-only, and that unknown or doubled names are
 * refused with an error that names the port.
 */
import { expect, test } from 'vitest';
import { attachSharedRuntimePorts } from './shared-ports';

const port = <Value>(get: () => Value) => ({ get, enumerable: true, configurable: true });

test('a port answers with the value its provider has now, and takes none', () => {
  let score = 1;
  const api = attachSharedRuntimePorts({ own: 'x' }, ['score'], { score: port(() => score) });
  score = 2;
  // Spreading calls the getter, so the copy holds 2, the score of this moment, and not the 1 from
  // when the port was attached.
  expect({ ...api }).toEqual({ own: 'x', score: 2 });
  // The accessor has no setter, so the assignment throws.
  expect(() => Object.assign(api, { score: 3 })).toThrow(TypeError);
});

// The name toString is inherited by every plain object, so it is refused only because own
// properties alone count. In the last case the first score is attached and the second then finds
// it there.
test.each([
  { local: {}, names: ['missing'], message: 'Unknown shared runtime port: missing' },
  { local: {}, names: ['toString'], message: 'Unknown shared runtime port: toString' },
  { local: { score: 1 }, names: ['score'], message: 'Duplicate runtime port: score' },
  { local: {}, names: ['score', 'score'], message: 'Duplicate runtime port: score' },
])('$names on $local: $message', ({ local, names, message }) => {
  expect(() => attachSharedRuntimePorts(local, names as 'score'[], { score: port(() => 1) })).toThrow(
    message,
  );
});
