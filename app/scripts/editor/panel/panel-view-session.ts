/*
 * Keeps what belongs to one visit of the level screen: its controller, key listeners, drags and
 * the time of the last footer press. ensure loads the module, creates the controller once and
 * hands over to it, while release ends the visit and raises a counter that outdates any call still
 * waiting. Overlapping openings share one load and one controller. The wizard has to be released
 * before release, which drops the controller needed to reach it.
 */
import type { EditorPanelScreenController, EnsurePanelOptions } from './panel-screen-controller';

/** One press of Save or Discard arrives twice: as a pointer release and as a click. */
const FOOTER_REPEAT_MS = 180;

export type EditorKeyboardBinding = readonly [
  target: GlobalEventHandlers,
  type: 'keydown' | 'keyup',
  handler: (event: KeyboardEvent) => unknown,
];

interface DragFactories {
  tree: EditorPanelScreenController['createTreeDrag'];
  mission: EditorPanelScreenController['createMissionDrag'];
}
type DragKind = keyof DragFactories;
type DragOptions = { [Kind in DragKind]: Parameters<DragFactories[Kind]>[0] };
type Drags = { [Kind in DragKind]: ReturnType<DragFactories[Kind]> };

/**
 * Typing the entries by kind ties each drag to its own options, so ensureDrag can look up a maker
 * without casts or branches.
 */
const DRAG_MAKERS: {
  [Kind in DragKind]: (controller: EditorPanelScreenController, options: DragOptions[Kind]) => Drags[Kind];
} = {
  tree: (controller, options) => controller.createTreeDrag(options),
  mission: (controller, options) => controller.createMissionDrag(options),
};

export interface EditorPanelViewSessionDeps<Module> {
  load(): Promise<Module>;
  create(module: Module): EditorPanelScreenController;
  keyboardBindings?(): readonly EditorKeyboardBinding[];
}

/** Holds the level screen's controller, keys and drags for exactly one visit. */
export interface EditorPanelViewSession {
  /** The mounted screen, or null when the visit ended while it loaded. */
  ensure(options?: EnsurePanelOptions): Promise<HTMLElement | null>;
  release(): void;
  current(): EditorPanelScreenController | null;
  /** Null while there is no controller. */
  ensureDrag<Kind extends DragKind>(kind: Kind, options: DragOptions[Kind]): Drags[Kind] | null;
  drag<Kind extends DragKind>(kind: Kind): Drags[Kind] | null;
  /** Answers whether something was dragged. */
  releaseDrag(kind: DragKind): boolean;
  bindKeyboard(): void;
  releaseKeyboard(): void;
  /** Runs Save or Discard once for each activation; `now` is the performance clock. */
  footerAction(event: Event, action: () => unknown, now: number): void;
  releaseWizard(): void;
}

export function createEditorPanelViewSession<Module>({
  load,
  create,
  keyboardBindings = () => [],
}: EditorPanelViewSessionDeps<Module>): EditorPanelViewSession {
  const drags: Partial<Drags> = {};
  let controller: EditorPanelScreenController | null = null;
  // Raised by each release. An ensure that began at 0 and resumes at 1 belongs to an ended visit.
  let generation = 0;
  let loading: Promise<Module> | null = null;
  let keyboard: readonly EditorKeyboardBinding[] | null = null;
  let lastFooterActionAt = 0;

  function releaseDrag(kind: DragKind): boolean {
    // With no drag of this kind the answer is false, so it can be released at any time.
    const wasDragged = drags[kind]?.destroy() ?? false;
    delete drags[kind];
    return wasDragged;
  }

  function releaseKeyboard(): void {
    // The capture flag must match the one used when adding, or the listener would stay attached.
    for (const [target, type, handler] of keyboard ?? []) target.removeEventListener(type, handler, true);
    keyboard = null;
  }

  return {
    async ensure(options = {}) {
      const token = generation;
      if (!controller) {
        // Calls made during a load wait for the same promise. It is cleared on failure as well, so
        // a later opening can try again.
        loading ??= load().finally(() => {
          loading = null;
        });
        const module = await loading;
        if (token !== generation || options.isCurrent?.() === false) return null;
        // Of two calls that waited together, the first creates the controller and the second finds
        // it here.
        controller ??= create(module);
      }
      return controller.ensure(options);
    },

    release() {
      generation += 1;
      controller?.releasePanel();
      releaseKeyboard();
      releaseDrag('tree');
      releaseDrag('mission');
      // Keeps a press in the last visit from suppressing the first one in the next.
      lastFooterActionAt = 0;
      controller = null;
    },

    current: () => controller,

    ensureDrag(kind, options) {
      if (!controller) return null;
      // An existing drag is returned as it is and the new options are ignored. To apply others,
      // call releaseDrag first.
      const drag = drags[kind] ?? DRAG_MAKERS[kind](controller, options);
      drags[kind] = drag;
      return drag;
    },
    drag: (kind) => drags[kind] ?? null,
    releaseDrag,

    bindKeyboard() {
      // Bindings are kept until released, so a repeated ensure adds no second set and removal uses
      // the same handlers.
      if (keyboard) return;
      keyboard = keyboardBindings();
      for (const [target, type, handler] of keyboard) target.addEventListener(type, handler, true);
    },
    releaseKeyboard,

    footerAction(event, action, now) {
      const button = event.currentTarget as HTMLButtonElement | null;
      if (!button || button.disabled) return;
      // The event is stopped even when it turns out to be a repeat, so the second half of a press
      // goes no further either.
      event.preventDefault();
      event.stopPropagation();
      // After an action at 1400, a click at 1400 is ignored, while one at 1580 runs because
      // exactly 180 ms is no longer inside the window. Save and Discard share this time.
      if (now - lastFooterActionAt < FOOTER_REPEAT_MS) return;
      lastFooterActionAt = now;
      action();
    },

    releaseWizard: () => controller?.releaseWizard(),
  };
}
