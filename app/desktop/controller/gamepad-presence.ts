/**
 * Watches for game controllers by listing the HID devices once a second. A scan filters the list,
 * compares it with the last one through a signature, stores the new presence and pushes it when
 * something changed. Scans never overlap, and a failed one leaves the stored presence alone.
 * Without a device list nothing is polled, and the presence is reported as not available.
 */
const POLL_MS = 1000;
const SONY_VENDOR_ID = 0x054c;
const GENERIC_DESKTOP_PAGE = 1;
const JOYSTICK = 4;
const GAME_PAD = 5;
const CONTROLLER_WORDS =
  /gamepad|controller|joystick|xbox|playstation|dualshock|dualsense|8bitdo|nintendo|switch|stadia|xinput/i;
const PLAYSTATION_WORDS = /playstation|dualshock|dualsense|sony/i;

export interface HidDevice {
  vendorId?: number;
  productId?: number;
  serialNumber?: string;
  path?: string;
  product?: string;
  productName?: string;
  manufacturer?: string;
  manufacturerName?: string;
  interface?: number | string;
  usagePage?: number;
  usage?: number;
}

export type ListHidDevices = () => Promise<HidDevice[]>;

export interface GamepadPresence {
  connected: boolean;
  count: number;
  controllerTypes: ('playstation' | 'generic')[];
}

/** Knows of a controller before its first button is pressed, which the page can't. */
export interface GamepadPresenceMonitor {
  startNativeGamepadPresenceMonitor(): void;
  stopNativeGamepadPresenceMonitor(): void;
  /** Waits for a scan that is under way. */
  getNativeGamepadPresence(): Promise<GamepadPresence & { available: boolean }>;
}

/** Null where the native module is missing. */
export async function loadHidEnumeration(): Promise<ListHidDevices | null> {
  try {
    // Imported here and not at the top, so that a module that can't be loaded ends in null instead
    // of failing this whole module.
    const { default: hid } = await import('node-hid');
    return () => hid.devicesAsync();
  } catch {
    return null;
  }
}

/**
 * Drops null, undefined and empty text but keeps 0, which is a valid id: `[0, undefined, 'a']`
 * joined by `:` gives `0:a`.
 */
const joinPresent = (parts: unknown[], separator: string) =>
  parts.filter((part) => (part ?? '') !== '').join(separator);

/**
 * The declared usage settles it if it is a joystick or game pad. Otherwise a telling word in the
 * names is enough, which also finds devices that report no usage.
 */
export function isLikelyGameControllerDevice(device: HidDevice): boolean {
  const { usagePage, usage, product, productName, manufacturer, manufacturerName } = device;
  if (usagePage === GENERIC_DESKTOP_PAGE && (usage === JOYSTICK || usage === GAME_PAD)) return true;
  return CONTROLLER_WORDS.test(
    joinPresent([product, productName, manufacturer, manufacturerName, device.interface], ' '),
  );
}

/**
 * The maker's id is enough, even when the names say nothing. Whatever isn't recognised counts as
 * generic.
 */
const familyOf = ({ vendorId, product, manufacturer }: HidDevice) =>
  vendorId === SONY_VENDOR_ID || PLAYSTATION_WORDS.test(joinPresent([product, manufacturer], ' '))
    ? 'playstation'
    : 'generic';

/**
 * Sorted, so the same devices listed in another order don't look like a change.
 */
const nativeGamepadSignature = (devices: HidDevice[]) =>
  devices
    .map(({ vendorId, productId, serialNumber, path, product }) =>
      joinPresent([vendorId, productId, serialNumber, path, product], ':'),
    )
    .sort()
    .join('|');

export function createGamepadPresenceMonitor(
  listDevices: ListHidDevices | null,
  push: (presence: GamepadPresence) => void,
): GamepadPresenceMonitor {
  let presence: GamepadPresence = { connected: false, count: 0, controllerTypes: [] };
  let lastSignature = '';
  // The scan under way, or null. It is what keeps scans from overlapping and what
  // `getNativeGamepadPresence` waits for.
  let scan: Promise<void> | null = null;
  let poll: NodeJS.Timeout | undefined;

  /** Null when the enumeration failed, which is no disconnection. */
  async function nativeGamepadDevices(): Promise<HidDevice[] | null> {
    try {
      return listDevices ? (await listDevices()).filter(isLikelyGameControllerDevice) : [];
    } catch {
      return null;
    }
  }

  // While a scan runs, a further call does nothing, and its `force` is lost as well.
  function emitNativeGamepadPresence({ force = false } = {}): void {
    scan ??= nativeGamepadDevices().then((devices) => {
      // Cleared before the check for failure; otherwise one failed scan would block all later
      // ones.
      scan = null;
      if (!devices) return;
      const signature = nativeGamepadSignature(devices);
      const connected = devices.length > 0;
      // A device that reports only its manufacturer has an empty signature, the same as no device
      // at all. Comparing `connected` as well catches that case.
      const changed = signature !== lastSignature || connected !== presence.connected;
      lastSignature = signature;
      // `count` is the number of listed devices, while each family appears once: two generic ones
      // give a count of 2 and `['generic']`.
      presence = { connected, count: devices.length, controllerTypes: [...new Set(devices.map(familyOf))] };
      if (force || changed) push(presence);
    });
  }

  return {
    startNativeGamepadPresenceMonitor() {
      // A second start must not leave a first timer running that nobody could stop.
      if (poll || !listDevices) return;
      // Forced, so the first successful scan is pushed even if it finds nothing.
      emitNativeGamepadPresence({ force: true });
      // `unref` lets the process end while the timer is still set.
      poll = setInterval(() => emitNativeGamepadPresence(), POLL_MS).unref();
    },
    stopNativeGamepadPresenceMonitor() {
      // Ends the polling only: a scan already under way still finishes and may push. Clearing
      // `poll` lets the monitor be started again.
      clearInterval(poll);
      poll = undefined;
    },
    async getNativeGamepadPresence() {
      // The wait comes before `presence` is read, or a call during the first scan would get the
      // empty starting value.
      await scan;
      return { ...presence, available: listDevices !== null };
    },
  };
}
