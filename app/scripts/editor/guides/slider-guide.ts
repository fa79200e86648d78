import {
  createEditorSliderTooltipView,
  type SliderTooltipOptions,
  type SliderTooltipPage,
  type TooltipHideOptions,
} from './tooltip-view';

export interface SliderGuideDeps extends SliderTooltipPage {
  isReadOnly(): boolean;
  isTutorialOpen(): boolean;
  translate(key: string): string;
  syncTooltipTone(tooltip: HTMLElement, input: HTMLInputElement): void;
  /** Hides the other two guides at once. */
  dismissOthers(): void;
}

/** The tooltip over a slider's thumb: a tier, and the numbers behind it. */
export interface EditorSliderGuide {
  /** Opens it, or refreshes its texts, colour and place. */
  show(input?: HTMLInputElement | null): void;
  /** Refreshes it only where it is open, and for no longer than it would have been. */
  refresh(): void;
  hide(options?: TooltipHideOptions): void;
  position(): void;
  /** The slider that it is open for. */
  target(): HTMLInputElement | null;
}

interface GuideSubject extends Pick<SliderTooltipOptions, 'id' | 'onShow' | 'onHide'> {
  describe(input: HTMLInputElement): { tierKey: string; value: (string | Node)[] };
}

export function createSliderGuide(
  deps: SliderGuideDeps,
  { describe, ...subject }: GuideSubject,
): EditorSliderGuide {
  const view = createEditorSliderTooltipView({ ...deps, ...subject });
  const line = (name: string) => deps.document.getElementById(`${subject.id}-${name}`);

  function render(tooltip: HTMLElement, input: HTMLInputElement): void {
    const { tierKey, value } = describe(input);
    line('label')?.replaceChildren(deps.translate(tierKey));
    line('value')?.replaceChildren(...value);
    deps.syncTooltipTone(tooltip, input);
  }

  return {
    show(input) {
      if (!input || deps.isReadOnly()) return;
      deps.dismissOthers();
      if (!deps.isTutorialOpen()) view.show(input, render);
    },
    refresh: () => view.refresh(render),
    hide: view.hide,
    position: () => view.position(),
    target: view.target,
  };
}
