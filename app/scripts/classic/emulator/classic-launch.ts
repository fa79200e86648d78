/** Getting past the DOS game's intro, and noticing that it is past. */
import { type DosDrive, DRIVE_POLL_MS, type DriveTimers, listRoot } from '../drive/drive-poll';
import type { DosEngine } from './dos-engine';

/**
 * Without the g flag, replace changes just the first match. The m flag lets the command stand on
 * any line, but it must start that line and be alone on it.
 */
const LAUNCH_LINE = /^QX3\.EXE\s*$/m;

export async function prepareClassicLaunch(
  engine: Pick<DosEngine, 'bundleConfig' | 'bundleUpdateConfig'>,
  bundle: Uint8Array,
  skipIntro: boolean,
): Promise<Uint8Array> {
  // Without the skip, the bundle goes back untouched and its configuration isn't even read.
  if (!skipIntro) return bundle;
  const config = await engine.bundleConfig(bundle);
  if (typeof config?.dosboxConf !== 'string') throw new Error('Classic launch configuration unavailable');
  if (!LAUNCH_LINE.test(config.dosboxConf)) throw new Error('Classic launch command unavailable');
  return engine.bundleUpdateConfig(bundle, {
    ...config,
    dosboxConf: config.dosboxConf.replace(LAUNCH_LINE, 'QX3.EXE /SKIPINTRO'),
  });
}

/** Reports once that the DOS program shows its menu. Returns the way to stop it. */
export function watchClassicMenu(
  instance: DosDrive,
  { window, signal, onMenuReady }: { window: DriveTimers; signal: AbortSignal; onMenuReady(): void },
): () => void {
  let stopped = false;
  let timer = window.setTimeout(check, DRIVE_POLL_MS);
  const isOver = () => stopped || signal.aborted;

  async function check(): Promise<void> {
    if (isOver()) return;
    // A listing that fails counts as an empty drive, so the watch simply tries again at the next
    // poll.
    const entries = await listRoot(instance).catch(() => []);
    // The watch may have been stopped while the listing was under way, and must then report
    // nothing.
    if (isOver()) return;
    // After the report no new timer is set, which is what makes it happen once.
    if (entries.some(({ name }) => name.toUpperCase() === 'QVINTRO.DAT')) onMenuReady();
    else timer = window.setTimeout(check, DRIVE_POLL_MS);
  }

  return () => {
    stopped = true;
    window.clearTimeout(timer);
  };
}
