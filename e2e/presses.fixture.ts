/*
 * Puts a function on the page's window that builds the double press guard from that window and
 * document and binds it.
 */
import { createDoublePressGuard } from '../app/scripts/input/pointer/double-press-guard';
import type { RuntimeWindow } from '../app/scripts/runtime/runtime-environment-types';

/** Runs in the page. */
const guardPresses = () =>
  createDoublePressGuard({ window: window as unknown as RuntimeWindow, document }).bind();

export type GuardPresses = typeof guardPresses;

Object.assign(window, { guardPresses });
