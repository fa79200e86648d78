import { expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';

const openGame = useBrowser();

test('the page opens on its loading screen, in the language of the browser, without an error', async () => {
  const { page, errors } = await openGame({ locale: 'es-MX' });
  expect(await page.locator('#loading-screen').isVisible()).toBe(true);
  expect(await page.locator('html').getAttribute('lang')).toBe('es');
  expect(
    await page.locator('#loading-logo').evaluate((logo: HTMLImageElement) => logo.decode()),
  ).toBeUndefined();
  expect(errors).toEqual([]);
});

test.each([
  { width: 2560, height: 1080, transform: 'translate(320px, 0px) scale(1)' },
  { width: 960, height: 600, transform: 'translate(0px, 30px) scale(0.5)' },
])('a window of $width × $height holds the whole surface', async ({ transform, ...viewport }) => {
  const { page } = await openGame({ viewport });
  expect(await page.evaluate(() => document.body.style.transform)).toBe(transform);
});

test('a game that does not arrive says so, and can be tried again', async () => {
  const { page } = await openGame({ locale: 'es-ES' });
  await page.route('**/build/*.js', (route) => route.abort());
  await page.reload();
  expect(await page.getByRole('alert').textContent()).toBe('No se pudo iniciar Quorravel.');
  expect(await page.locator('#loading-spinner').isVisible()).toBe(false);
  await page.unroute('**/build/*.js');
  await page.getByRole('button', { name: 'Reintentar' }).click();
  await page.getByRole('alert').waitFor({ state: 'detached' });
});

test('a phone is asked to come back with a larger screen', async () => {
  const { page } = await openGame({
    viewport: { width: 390, height: 844 },
    userAgent: 'Mozilla/5.0 (Linux; Android 15; Pixel 9) Chrome/140 Mobile Safari/537.36',
  });
  expect(await page.locator('#mobile-loading-message').isVisible()).toBe(true);
  expect(await page.locator('#loading-spinner').isVisible()).toBe(false);
  expect(await page.locator('#start-screen').isVisible()).toBe(false);
});
