import { clamp } from '../edges';

const isNumberInput = (element: Element): element is HTMLInputElement =>
  element.matches('input[type="range"], input[type="number"]');

const isSelect = (element: Element): element is HTMLSelectElement => element.matches('select');

/** Sliders, number fields and lists are stepped with left and right, and never pressed. */
export const isValueControl = (element: Element): boolean => isNumberInput(element) || isSelect(element);

function stepNumber(input: HTMLInputElement, sign: number): boolean {
  const current = Number(input.value) || 0;
  const next = clamp(
    current + (Number(input.step) || 1) * sign,
    input.min === '' ? -Infinity : Number(input.min),
    input.max === '' ? Infinity : Number(input.max),
  );
  if (next === current) return false;
  input.value = String(next);
  return true;
}

function stepList(select: HTMLSelectElement, sign: number): boolean {
  let index = select.selectedIndex + sign;
  while (select.options[index]?.disabled) index += sign;
  if (!select.options[index]) return false;
  select.selectedIndex = index;
  return true;
}

/** False when there is nothing to step. A control at its end takes the step, and stays as it is. */
export function stepControl(element: Element | null, direction: number, onChange: () => void): boolean {
  if (!element || !direction || !isValueControl(element)) return false;
  const sign = Math.sign(direction);
  const changed = isNumberInput(element)
    ? stepNumber(element, sign)
    : isSelect(element) && stepList(element, sign);
  if (changed) {
    for (const type of ['input', 'change']) element.dispatchEvent(new Event(type, { bubbles: true }));
    onChange();
  }
  return true;
}
