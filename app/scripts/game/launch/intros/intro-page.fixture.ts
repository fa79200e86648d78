/** A page for tests of the intros: an element has every part that it is asked for. */
export interface IntroElementDouble {
  id: string;
  className: string;
  textContent: string;
  readonly isConnected: boolean;
  classList: { add(name: string): void; remove(name: string): void };
  /**
   * Never null, whatever the selector: markup is not parsed, so a misspelt selector goes unnoticed
   * here.
   */
  querySelector(selector: string): IntroElementDouble;
  /** Whether anything listens. */
  dispatch(type: string): boolean;
  remove(): void;
}

function createElement(parent?: IntroElementDouble): IntroElementDouble {
  const parts = new Map<string, IntroElementDouble>();
  const listeners = new Map<string, (event: object) => void>();
  let connected = true;
  const element = {
    id: '',
    className: '',
    textContent: '',
    offsetWidth: 0,
    get isConnected() {
      // A part follows its parent, so removing the overlay disconnects its parts too. Calling
      // remove on a part alone changes nothing that can be seen.
      return parent ? parent.isConnected : connected;
    },
    classList: {
      add(name: string) {
        // Names are appended without a check for duplicates, and remove takes away one copy: after
        // two adds and one remove, the name is still there.
        element.className += ` ${name}`;
      },
      remove(name: string) {
        element.className = element.className.replace(` ${name}`, '');
      },
    },
    setAttribute() {},
    querySelector(selector: string) {
      // The same selector gives the same part each time, so a test can read the text that the code
      // under test wrote.
      const part = parts.get(selector) ?? createElement(element);
      parts.set(selector, part);
      return part;
    },
    addEventListener(type: string, listener: (event: object) => void) {
      // One listener is kept for each type; a later one replaces the earlier.
      listeners.set(type, listener);
    },
    dispatch(type: string) {
      listeners.get(type)?.({ preventDefault() {}, stopPropagation() {} });
      return listeners.has(type);
    },
    remove() {
      connected = false;
    },
  };
  return element;
}

export function createIntroPage() {
  // Removed elements stay in this list and are filtered out when `present` is called.
  const added: IntroElementDouble[] = [];
  const body = { append: (element: IntroElementDouble) => added.push(element) };
  const document = { body, getElementById: () => null, createElement: () => createElement() };
  return {
    document: document as unknown as Document,
    /** What was put into the page and is still there. */
    present: () => added.filter((element) => element.isConnected),
  };
}
