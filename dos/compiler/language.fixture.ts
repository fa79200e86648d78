/** Uses every part of the subset. What it leaves in `results` must be the same in Node and in DOS. */
const MASK = (1 << 12) - 1;
const GREETING = 'HELLO';

export const results = new Int32Array(64);
const bytes = new Uint8Array([1, 2, 255]);
const halves = new Uint16Array(4);
let count = 0;
let text = '';

function note(value: number): void {
  results[count] = value;
  count++;
}

function isNoted(value: number): boolean {
  // Recording the call itself makes it visible in the results which operands were evaluated and
  // which were skipped.
  note(value);
  return value > 0;
}

function fibonacci(n: number): number {
  return n < 2 ? n : fibonacci(n - 1) + fibonacci(n - 2);
}

function calculate(a: number, b: number): void {
  note(a - b * (a + 70_000));
  note(Math.trunc(a / b) * 100 + (a % b));
  note((a >> 2) ^ (a >>> 28) ^ (b << 20));
  note((~a & MASK) | -b);
  note(Math.min(a, b) * 3 + Math.max(a, b));
  note((a < b ? 1 : 0) + (a <= a + 0 ? 2 : 0) + (a > b ? 4 : 0) + (a >= b ? 8 : 0) + (a !== b ? 16 : 0));
  note((a && b) + (a - a || b));
}

function swapEnds(small: Uint8Array, wide: Uint16Array, last: number): void {
  // With last = 2, the byte 255 + 3 wraps to 2. The word then gets 1 - 2 = -1, which is kept as
  // 65535 and decremented to 65534.
  small[last] += 3;
  wide[last] = small[0] - 2;
  wide[last]--;
}

export function exercise(): void {
  calculate(-37, 5);
  calculate(1234, -7);
  note(fibonacci(15));
  swapEnds(bytes, halves, bytes.length - 1);
  note(bytes[2] + halves[2] * 256 + halves[3]);
  text = count > 0 ? GREETING : 'NO';
  note(text.length * 1000 + text.charCodeAt(1));
  if ((isNoted(-1) && isNoted(2)) || !(isNoted(3) || isNoted(4))) note(5);
  else note(6);
  const step = 100;
  // This step hides the outer one, which is still 100 afterwards. The loop notes 1, 3 and 5 and
  // ends at 7; its continue must still reach step++.
  for (let step = 0; ; step++) {
    if (step % 2 === 0) continue;
    if (step > 5) break;
    note(step);
  }
  note(step);
}
