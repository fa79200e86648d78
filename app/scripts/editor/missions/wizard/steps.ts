/*
 * Builds the DOM for one wizard step: a label key and the elements that answer it. Choices are
 * read from the model's state, and the model also says which are still free. A click changes the
 * model first and then repaints through the host, so the controls are rebuilt from the new state.
 * Block cards and the counter are the exceptions: they update their own elements in place.
 */
import { missionComboTargetLabel } from '../../../game/stage/mission-panel/mission-panel-labels';
import type { BlockDef } from '../../../rules/block-table';
import { node } from '../../../runtime/node';
import { picture } from '../elements';
import type { CounterRepeat } from './counter-repeat';
import type { MissionWizardModel, MissionWizardModelDeps } from './model';
import {
  _wizardSupportsAssignee,
  ASSIGNEES,
  COMBO_SIZES,
  MISSION_TYPES,
  offeredLinkSizes,
  type WizardStep,
} from './state';

export interface WizardStepDeps extends MissionWizardModelDeps {
  document: Document;
  t(key: string): string;
  tLabel(def: BlockDef): string;
}

export interface WizardStepHost {
  counter: CounterRepeat;
  repaint(): void;
  /** The grid has marked the card itself, and so keeps its scroll position. */
  onBlockChosen(): void;
}

export interface WizardStepContent {
  labelKey: string;
  body: HTMLElement[];
}

/**
 * What the cards, pills and list entries have in common. One that is not free is still shown, but
 * can't be chosen.
 */
interface Option {
  value: string | number;
  content: (Node | string)[];
  selected: boolean;
  free: boolean;
  choose(button: HTMLElement): void;
}

const TYPE_KEYS = { pair: 'wizard.typePair', combo: 'wizard.typeCombo', block: 'wizard.typeBlock' };
const ASSIGNEE_KEYS = {
  any: 'wizard.assigneeAny',
  host: 'wizard.assigneeHost',
  guest: 'wizard.assigneeGuest',
};

/**
 * Sets the look and the pressed state together, so that assistive technology hears the same choice
 * that the eye sees.
 */
function markSelected(button: Element, selected: boolean): void {
  button.classList.toggle('selected', selected);
  button.setAttribute('aria-pressed', String(selected));
}

/** The question and the controls of one step. Each control has an id, by which the focus finds it after a repaint. */
export function buildWizardStep(
  step: WizardStep,
  model: MissionWizardModel,
  deps: WizardStepDeps,
  host: WizardStepHost,
): WizardStepContent {
  const { document, t } = deps;
  // The counter reads this same object again after a step, so the model has to change it in place
  // for the new count to show.
  const { state } = model;
  const coop = model._isCoopMissionWizard();
  const box = (className: string, ...children: (Node | string)[]) =>
    node(document, 'div', className, ...children);
  const text = (className: string, content = '') => node(document, 'span', className, content);
  // The change must come before the repaint, which would otherwise draw the old choice. The
  // repaint follows even when the model refuses the change, as the result is not looked at.
  const repainting = (change: () => void) => () => {
    change();
    host.repaint();
  };

  function button(id: string, className: string, ...content: (Node | string)[]): HTMLButtonElement {
    const made = node(document, 'button', `ed-btn ${className}`, ...content);
    made.id = id;
    // A button without a type submits the form it stands in.
    made.type = 'button';
    return made;
  }

  // The id joins class and value, as in "mw-pill-double" or "mw-pill-4". Values must therefore be
  // unique within a class in one step; link and combo pills share a class but never a step.
  function option(className: string, { value, content, selected, free, choose }: Option): HTMLElement {
    const made = button(`${className}-${value}`, className, ...content);
    made.disabled = !free;
    made.classList.toggle('disabled', !free);
    markSelected(made, selected);
    // A choice that is taken gets no listener at all, besides being disabled.
    if (free) made.addEventListener('click', () => choose(made));
    return made;
  }

  function typeList(): HTMLElement {
    const entries = MISSION_TYPES.map((type) =>
      option('mw-type-item', {
        value: type,
        content: [text('mw-type-dot'), t(TYPE_KEYS[type])],
        selected: type === state.type,
        free: model._typeHasAvailableMission(type),
        choose: repainting(() => model._applyMissionTypeDefaults(type)),
      }),
    );
    return box('mw-type-list', ...entries);
  }

  function blockGrid(): HTMLElement {
    // Named before it is returned because each card's handler walks the whole list. The handlers
    // run only on a click, when the list is complete.
    const cards: HTMLElement[] = deps._editorMissionAvailableBlockDefs().map((def) =>
      option('mw-block-card', {
        value: def.id,
        content: [
          picture(document, '', def.asset, deps.tLabel(def)),
          text('mw-block-name', deps.tLabel(def)),
        ],
        selected: def.id === state.blockId,
        free: model.isBlockFree(def.id),
        choose(chosen) {
          // If the model refuses the block, the marks stay as they were and the host hears
          // nothing.
          if (!model.chooseBlock(def.id)) return;
          // Compares elements rather than reading the state, so exactly the clicked card ends up
          // marked and the former one loses its mark.
          for (const card of cards) markSelected(card, card === chosen);
          host.onBlockChosen();
        },
      }),
    );
    return box('mw-block-grid ed-scroll', ...cards);
  }

  function linkPills(): HTMLElement {
    // Sizes that the mode doesn't offer are left out altogether, while an offered size that is
    // taken stays visible but disabled.
    const pills = offeredLinkSizes(coop).map((size) =>
      option('mw-pill', {
        value: size,
        content: [t(`wizard.${size}`)],
        selected: size === state.linkSize,
        free: model.isLinkSizeFree(size),
        choose: repainting(() => model._setMissionLinkSize(size)),
      }),
    );
    return box('mw-pills', ...pills);
  }

  function comboPills(): HTMLElement {
    const pills = COMBO_SIZES.map((size) =>
      option('mw-pill', {
        value: size,
        content: [missionComboTargetLabel(t, size)],
        selected: size === state.comboSize,
        free: model.isComboSizeFree(size),
        choose: repainting(() => model.chooseComboSize(size)),
      }),
    );
    return box('mw-pills mw-combo-pills', ...pills);
  }

  function teamSwitch(id: string, labelKey: string, checked: boolean): HTMLElement[] {
    // Without co-op there is no team. The empty list lets the caller spread the result without a
    // test of its own.
    if (!coop) return [];
    const input = Object.assign(node(document, 'input', ''), { id, type: 'checkbox', checked });
    input.setAttribute('role', 'switch');
    // The browser has already flipped the checkbox when "change" fires, so checked holds the new
    // value.
    input.addEventListener(
      'change',
      repainting(() => model.setTeam(input.checked)),
    );
    return [node(document, 'label', 'mw-team-switch', input, t(labelKey))];
  }

  function assigneeChoice(): HTMLElement[] {
    // The question disappears without co-op, with the team flag on or with an air link. The
    // assignee in the state is not touched by that.
    if (!_wizardSupportsAssignee(state, coop)) return [];
    const options = ASSIGNEES.map((assignee) =>
      option('mw-assignee', {
        value: assignee,
        content: [t(ASSIGNEE_KEYS[assignee])],
        selected: assignee === state.assignee,
        free: model.isAssigneeFree(assignee),
        choose: repainting(() => model.chooseAssignee(assignee)),
      }),
    );
    return [box('mw-assignees', text('ed-label', t('wizard.assigneeQuestion')), ...options)];
  }

  function counter(): HTMLElement {
    const value = node(document, 'output', 'mw-count', String(state.count));
    function stepper(id: string, sign: string, delta: number): HTMLElement {
      const made = button(id, 'mw-stepper', sign);
      // Writes the number into the existing output instead of repainting, so the stepper button
      // stays in the page from one step to the next. The result tells the counter whether the step
      // changed anything.
      host.counter.bind(made, () => {
        const changed = model.stepCount(delta);
        value.textContent = String(state.count);
        return changed;
      });
      return made;
    }
    return box('mw-counter', stepper('mw-dec', '−', -1), value, stepper('mw-inc', '+', 1));
  }

  // The cases cover every WizardStep, so a step added to that type needs one here too.
  switch (step) {
    case 'type':
      return { labelKey: 'wizard.stepType', body: [typeList()] };
    case 'block':
      return { labelKey: 'wizard.stepBlock', body: [blockGrid()] };
    case 'linksize': {
      // Air already counts as a link of both partners, so a switch beside it would decide nothing.
      const team =
        state.linkSize === 'air' ? [] : teamSwitch('mw-team-link', 'wizard.teamLink', state.teamLink);
      const labelKey = state.type === 'block' ? 'wizard.stepLinkBlock' : 'wizard.stepLinkPair';
      return { labelKey, body: [linkPills(), ...team, ...assigneeChoice()] };
    }
    // Combos have a team flag of their own, apart from the one for links, so switching types
    // doesn't carry one over into the other.
    case 'combosize': {
      const team = teamSwitch('mw-team-combo', 'wizard.teamCombo', state.teamCombo);
      return { labelKey: 'wizard.stepCombo', body: [comboPills(), ...team, ...assigneeChoice()] };
    }
    case 'count':
      return { labelKey: 'wizard.stepCount', body: [counter()] };
  }
}
