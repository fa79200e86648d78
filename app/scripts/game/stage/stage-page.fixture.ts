/** A page for tests that reads markup and answers simple selectors. It has no layout and loads nothing. */
export interface PageElementDouble extends EventTarget {
  tag: string;
  parent: PageElementDouble | null;
  children: PageElementDouble[];
  attributes: Map<string, string>;
  style: Record<string, string> & CSSStyleDeclaration;
  /**
   * Just the element's own text; textContent adds that of its children.
   */
  text: string;
  offsetWidth: number;
  offsetLeft: number;
  /**
   * Lets tests reach the members that aren't declared above, such as append or classList, after a
   * cast.
   */
  [member: string]: unknown;
}

/** Spanish writes its numbers otherwise than the language of the tests. */
const PAGE = { lang: 'es' };

const dashed = (name: string): string => name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);

/** Camel-cased and dashed names mean the same property, as in a page. */
function styleDouble() {
  const values = new Map<string, string>();
  const own = {
    // Stores the name as it is given, so it has to be the dashed one: reading a property turns its
    // name into dashes before looking it up.
    setProperty: (name: string, value: string) => void values.set(name, value),
    getPropertyValue: (name: string) => values.get(name) ?? '',
    removeProperty: (name: string) => void values.delete(name),
  };
  return new Proxy(own, {
    // The three methods come first, then the stored values, and an unset property reads as an
    // empty string.
    get: (target, name: keyof typeof own) => target[name] ?? values.get(dashed(name)) ?? '',
    // A Map returns itself from set, so this is true. A proxy that answered false would make the
    // assignment throw in strict code.
    set: (_, name: string, value: string) => Boolean(values.set(dashed(name), value)),
  }) as unknown as PageElementDouble['style'];
}

/**
 * Works on the element's own attributes, so dataset.uid and the attribute data-uid are one value,
 * whichever way it is written.
 */
const dataDouble = (attributes: Map<string, string>) =>
  new Proxy({} as Record<string, string | undefined>, {
    get: (_, name: string) => attributes.get(`data-${dashed(name)}`),
    set: (_, name: string, value: string) => Boolean(attributes.set(`data-${dashed(name)}`, value)),
    // Deleting a name that isn't there must still answer true, or it would throw in strict code.
    deleteProperty: (_, name: string) => attributes.delete(`data-${dashed(name)}`) || true,
  });

/**
 * Takes one simple name: an id, a class, an attribute in brackets without a value, or a tag.
 * Combinations such as "div.row" aren't split up.
 */
function matches({ tag, attributes }: PageElementDouble, name: string): boolean {
  if (name.startsWith('#')) return attributes.get('id') === name.slice(1);
  if (name.startsWith('.')) return (attributes.get('class') ?? '').split(' ').includes(name.slice(1));
  if (name.startsWith('[')) return attributes.has(name.slice(1, -1));
  return tag === name;
}

const fits = (element: PageElementDouble, selector: string): boolean =>
  selector.split(/,\s*/).some((part) => {
    // Looks at the last name and the one above it. ".a > .b" splits into three parts: ".b" must
    // match the element and ".a" its parent. Without the ">" any ancestor may match.
    const names = part.split(/\s+/);
    const isChild = names.at(-2) === '>';
    const above = names.at(isChild ? -3 : -2);
    if (!matches(element, names.at(-1)!)) return false;
    if (!above) return true;
    if (isChild) return Boolean(element.parent && matches(element.parent, above));
    for (let at = element.parent; at; at = at.parent) if (matches(at, above)) return true;
    return false;
  });

/**
 * Goes depth first, so elements come in the order of the markup and querySelector gets the first.
 * The element itself isn't among them.
 */
function* below(element: PageElementDouble): Generator<PageElementDouble> {
  for (const child of element.children) {
    yield child;
    yield* below(child);
  }
}

function detach(element: PageElementDouble): void {
  // Filtering makes a new array, so a caller that is going through the old one isn't disturbed.
  if (element.parent) element.parent.children = element.parent.children.filter((child) => child !== element);
  element.parent = null;
}

const PLAIN_ATTRIBUTES = ['id', 'src', 'className'];

/**
 * The root comes as a function because the body is its own root and doesn't exist yet while it is
 * being made.
 */
function elementDouble(tag: string, root: () => PageElementDouble): PageElementDouble {
  const attributes = new Map<string, string>();
  const element = Object.assign(new EventTarget(), {
    tag,
    parent: null,
    children: [],
    attributes,
    style: styleDouble(),
    dataset: dataDouble(attributes),
    ownerDocument: { createElement: (tag: string) => elementDouble(tag, root), documentElement: PAGE },
    text: '',
    offsetWidth: 0,
    offsetLeft: 0,
    getAttribute: (name: string) => attributes.get(name) ?? null,
    setAttribute: (name: string, value: string) => void attributes.set(name, value),
    removeAttribute: (name: string) => void attributes.delete(name),
    querySelectorAll: (selector: string) => [...below(element)].filter((found) => fits(found, selector)),
    querySelector: (selector: string) => [...below(element)].find((found) => fits(found, selector)) ?? null,
    closest(selector: string) {
      // Starts with the element itself, as closest does in a page.
      for (let at: PageElementDouble | null = element; at; at = at.parent) if (fits(at, selector)) return at;
      return null;
    },
    append(...added: PageElementDouble[]) {
      for (const child of added) {
        // An element has one place: adding it elsewhere takes it out of its old parent, and adding
        // it again moves it to the end.
        detach(child);
        child.parent = element;
        element.children.push(child);
      }
    },
    prepend(...added: PageElementDouble[]) {
      const { children } = element;
      element.children = [];
      append(...added, ...children);
    },
    replaceChildren(...added: PageElementDouble[]) {
      element.children = [];
      append(...added);
    },
    insertAdjacentHTML(_: 'beforeend', markup: string) {
      // Parsed in a holder of its own because fill empties the element it is given, and the
      // present children have to stay.
      const holder = elementDouble('div', root);
      fill(holder, markup, root);
      append(...holder.children);
    },
    focus() {},
    getBoundingClientRect: () => ({ left: 0, top: 0, right: 0, bottom: 0, width: 0, height: 0 }),
    /** Reaches everything above, too. */
    click() {
      for (let at: PageElementDouble | null = element; at; at = at.parent) {
        const event = new Event('click', { cancelable: true });
        // An own property hides the target that dispatching sets, so listeners further up still
        // see the element that was clicked. A new event is made for each level.
        Object.defineProperty(event, 'target', { value: element });
        at.dispatchEvent(event);
      }
    },
    replaceWith(...others: PageElementDouble[]) {
      const { parent } = element;
      if (!parent) return;
      for (const other of others) {
        detach(other);
        other.parent = parent;
      }
      // The place is looked up after the others are detached, since taking out an earlier sibling
      // shifts it.
      parent.children.splice(parent.children.indexOf(element), 1, ...others);
      element.parent = null;
    },
    remove: () => detach(element),
    cloneNode() {
      // Copies the tag and the attributes; children, text and styles stay behind.
      const copy = elementDouble(tag, root);
      for (const [name, value] of attributes) copy.attributes.set(name, value);
      return copy;
    },
    decode: () => Promise.resolve(),
  }) as unknown as PageElementDouble;

  // Can be called on its own because it works on the enclosing element and not on "this". The
  // methods above use it too, but don't run before it is set.
  const append = element.append as (...added: PageElementDouble[]) => void;
  // Read from the class attribute each time, so classList, className and setAttribute can't
  // disagree.
  const classes = () => new Set((attributes.get('class') ?? '').split(' ').filter(Boolean));
  const write = (names: Set<string>) => void attributes.set('class', [...names].join(' '));
  element.classList = {
    contains: (name: string) => classes().has(name),
    add: (name: string) => write(classes().add(name)),
    remove(...removed: string[]) {
      const names = classes();
      for (const name of removed) names.delete(name);
      write(names);
    },
    // The second argument is needed: without it the class is taken away.
    toggle(name: string, isOn: boolean) {
      const names = classes();
      if (isOn) names.add(name);
      else names.delete(name);
      write(names);
    },
  };
  for (const member of PLAIN_ATTRIBUTES) {
    const name = member === 'className' ? 'class' : member;
    Object.defineProperty(element, member, {
      get: () => attributes.get(name) ?? '',
      set: (value: string) => void attributes.set(name, value),
    });
  }
  // Defined after Object.assign, which would have read such getters once and copied their values.
  Object.defineProperties(element, {
    parentElement: { get: () => element.parent },
    firstElementChild: { get: () => element.children[0] ?? null },
    isConnected: {
      get() {
        let top = element;
        while (top.parent) top = top.parent;
        // Climbs to the topmost parent. An element that was created but not added ends at itself
        // and so isn't connected.
        return top === root();
      },
    },
    textContent: {
      // Own text comes before that of the children, wherever it stood in the markup.
      get: () => element.text + element.children.map((child) => child.textContent).join(''),
      set(text: string) {
        element.children = [];
        element.text = text;
      },
    },
    innerHTML: { set: (markup: string) => fill(element, markup, root) },
  });
  return element;
}

/**
 * Matches a tag with its attributes, or a run of text. A tag ends at the first ">", so attribute
 * values can't contain one.
 */
const TOKEN = /<(\/?)([a-z]+)([^>]*)>|([^<]+)/g;

function fill(holder: PageElementDouble, markup: string, root: () => PageElementDouble): void {
  let at = holder;
  at.children = [];
  for (const [, closing, tag, attributes = '', text] of markup.matchAll(TOKEN)) {
    if (text !== undefined) at.text += text.trim();
    else if (closing) at = at.parent!;
    else {
      const child = elementDouble(tag!, root);
      // An attribute without a value, such as "hidden", is stored as an empty string.
      for (const [, name, value = ''] of attributes.matchAll(/([\w-]+)(?:="([^"]*)")?/g)) {
        child.attributes.set(name!, value);
      }
      (at.append as (child: PageElementDouble) => void)(child);
      // An img can't hold anything, so what follows stays beside it. Any other tag needs a closing
      // one, or what follows ends up inside it.
      if (tag !== 'img') at = child;
    }
  }
}

/**
 * Builds a page from markup. Elements made by its document share the body as root, but count as
 * connected only once they are added below it.
 */
export function createStagePage(markup = '') {
  const body: PageElementDouble = elementDouble('body', () => body);
  fill(body, markup, () => body);
  const find = (selector: string) =>
    (body.querySelector as (selector: string) => PageElementDouble | null)(selector);
  const document = Object.assign(new EventTarget(), {
    body,
    documentElement: PAGE,
    createElement: (tag: string) => elementDouble(tag, () => body),
    getElementById: (id: string) => find(`#${id}`),
    querySelector: find,
    querySelectorAll: body.querySelectorAll,
  });
  // This find is typed as if it had always found something; for a selector without a match it
  // still returns null.
  return { document: document as unknown as Document, body, find: (selector: string) => find(selector)! };
}
