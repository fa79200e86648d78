/** A page for tests: elements by id, with what the HUD does to them. */
export type ElementDouble = ReturnType<typeof createElementDouble>;

/**
 * One recorded call of animate: the frames it was given and the two ways in which a test can
 * finish it.
 */
interface AnimationDouble {
  frames: Keyframe[];
  end(): void;
  cancel(): void;
}

/**
 * Each double has stores of its own, which its methods write and the test reads directly. They
 * aren't linked as in a browser: className doesn't change classList, and setAttribute with a data-
 * name doesn't reach dataset.
 */
export function createElementDouble() {
  const classes = new Set<string>();
  const style: Record<string, unknown> = {
    // Custom properties land in the same record as plain assignments, so a test reads both as
    // style[name].
    setProperty(name: string, value: string) {
      style[name] = value;
    },
  };
  /** Under way until the test ends them. */
  const animations: AnimationDouble[] = [];
  const attributes: Record<string, string> = {};
  const dataset: Record<string, string> = {};
  const appended: unknown[] = [];
  const element = {
    appended,
    append: (child: unknown) => void appended.push(child),
    textContent: '',
    innerHTML: '',
    className: '',
    isConnected: true,
    offsetWidth: 0,
    style,
    classes,
    animations,
    attributes,
    dataset,
    classList: {
      add: (...names: string[]) => {
        for (const name of names) classes.add(name);
      },
      remove: (...names: string[]) => {
        for (const name of names) classes.delete(name);
      },
      // Needs its second argument: only the forced form of toggle is modelled.
      toggle: (name: string, on: boolean) => (on ? classes.add(name) : classes.delete(name)),
      contains: (name: string) => classes.has(name),
    },
    getAttribute: (name: string) => attributes[name] ?? null,
    setAttribute(name: string, value: string) {
      attributes[name] = value;
    },
    getBoundingClientRect: () => ({ left: 0, top: 0, width: 0, height: 0 }),
    // Gives the live list. Nothing leaves it on ending or cancelling, so the frames can still be
    // looked at afterwards.
    getAnimations: () => animations,
    // Only marks the element as detached: getElementById on the page double still finds it.
    remove() {
      element.isConnected = false;
    },
    animate(frames: Keyframe[]) {
      // Stays pending until the test calls end or cancel. Whichever comes first decides, as a
      // promise settles once.
      const { promise: finished, resolve, reject } = promiseWithEnds();
      animations.push({ frames, end: resolve, cancel: () => reject(new Error('cancelled')) });
      return { finished };
    },
  };
  return element;
}

function promiseWithEnds() {
  // Placeholders that are never called: a promise runs its executor at once, so both are replaced
  // before the function returns.
  let resolve = (): void => {};
  let reject = (_: Error): void => {};
  const promise = new Promise<void>((done, fail) => {
    resolve = done;
    reject = fail;
  });
  // Not every test waits for an animation that it cancels.
  promise.catch(() => {});
  return { promise, resolve, reject };
}

/**
 * Only the listed ids exist, and looking up another gives null, which lets a test leave out a part
 * of the HUD. With headless set the document has no defaultView, hence no timers, clock or
 * computed styles.
 */
export function createPageDouble(ids: readonly string[], { headless = false } = {}) {
  const elements = new Map(ids.map((id) => [id, createElementDouble()]));
  /** What was put at the end of the body. */
  const added: ElementDouble[] = [];
  const documentElement = createElementDouble();
  const window = {
    // Looked up at the call: the test may have its own clock.
    setTimeout: (run: () => void, delay: number) => globalThis.setTimeout(run, delay),
    clearTimeout: (timer: NodeJS.Timeout) => globalThis.clearTimeout(timer),
    performance: { now: () => Date.now() },
    getComputedStyle: () => ({ fontSize: '72px', fontFamily: 'Nunito', fontWeight: '900' }),
  };
  const document = {
    documentElement,
    body: { append: (element: ElementDouble) => added.push(element) },
    defaultView: headless ? null : window,
    getElementById: (id: string) => elements.get(id) ?? null,
    createElement: createElementDouble,
  };
  return {
    document: document as unknown as Document,
    elements,
    documentElement,
    added,
    // For ids that were listed: with any other the result is undefined in spite of its type.
    element: (id: string) => elements.get(id)!,
  };
}
