/*
 * Runs prepareClassicLaunch with a fake engine and reads the configuration that it hands back for
 * writing.
 */
import { expect, test, vi } from 'vitest';
import { prepareClassicLaunch } from './classic-launch';

async function rewrite(dosboxConf: string): Promise<string> {
  const bundleUpdateConfig = vi.fn();
  const bundleConfig = async () => ({ dosboxConf, jsdosConf: { version: '8' } });
  await prepareClassicLaunch({ bundleConfig, bundleUpdateConfig }, new Uint8Array(), true);
  return bundleUpdateConfig.mock.calls[0][1].dosboxConf;
}

test('the first plain launch line gets the switch', async () => {
  // The match swallows the two spaces, the \r and the first \n, and ends before the second \n,
  // which remains as the line break.
  expect(await rewrite('c:\nQX3.EXE  \r\n\nQX3.EXE')).toBe('c:\nQX3.EXE /SKIPINTRO\nQX3.EXE');
});

test.each(['qx3.exe', ' QX3.EXE', 'QX3.EXE /X'])('"%s" is no launch line', async (line) => {
  await expect(rewrite(line)).rejects.toThrow('Classic launch command unavailable');
});
