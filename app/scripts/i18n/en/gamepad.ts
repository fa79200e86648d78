/**
 * English notice for a lost controller, which offers the keyboard instead.
 */
export const gamepad = {
  'gamepad.disconnectedTitle': 'Controller disconnected',
  'gamepad.disconnectedSubtitle': 'Reconnect the controller or continue with keyboard',
} as const;
