/** The emulator's numbers of the keys that are no letter, digit or function key. */
export const SPECIAL_KEYS: ReadonlyMap<string, number> = new Map(
  Object.entries({
    Escape: 256,
    Enter: 257,
    Tab: 258,
    Backspace: 259,
    Insert: 260,
    Delete: 261,
    ArrowRight: 262,
    ArrowLeft: 263,
    ArrowDown: 264,
    ArrowUp: 265,
    PageUp: 266,
    PageDown: 267,
    Home: 268,
    End: 269,
    CapsLock: 280,
    ShiftLeft: 340,
    ControlLeft: 341,
    AltLeft: 342,
    ShiftRight: 344,
    ControlRight: 345,
    AltRight: 346,
    Space: 32,
    Minus: 45,
    Equal: 61,
    BracketLeft: 91,
    BracketRight: 93,
    Backslash: 92,
    Semicolon: 59,
    Quote: 39,
    Comma: 44,
    Period: 46,
    Slash: 47,
    Backquote: 96,
  }),
);

const BEFORE_F1 = 289;

/** The emulator's number for a physical key; null for one that DOS doesn't get. */
export function dosKeyCode(code: string): number | null {
  if (/^(Key[A-Z]|Digit\d)$/.test(code)) return code.charCodeAt(code.length - 1);
  if (/^F([1-9]|1[0-2])$/.test(code)) return BEFORE_F1 + Number(code.slice(1));
  return SPECIAL_KEYS.get(code) ?? null;
}
