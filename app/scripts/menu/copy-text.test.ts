/*
 * Covers the path without a clipboard object, where the text goes through a textarea and a refused
 * copy rejects.
 */
import { expect, test, vi } from 'vitest';
import { copyText } from './copy-text';

function createPage(isCopied: boolean) {
  const field = { value: '', select: vi.fn(), remove: vi.fn() };
  // The answer of execCommand alone decides here whether the copy counts as done.
  const document = { createElement: () => field, body: { append() {} }, execCommand: () => isCopied };
  return { field, page: { window: {}, document } as unknown as Parameters<typeof copyText>[1] };
}

test('without a clipboard the page copies from a field of its own, and says when it could not', async () => {
  const { field, page } = createPage(true);
  await copyText('Report', page);
  expect(field.value).toBe('Report');
  expect(field.remove).toHaveBeenCalled();
  const refused = createPage(false);
  await expect(copyText('Report', refused.page)).rejects.toThrow('Clipboard unavailable');
  // The field has to go after a refusal, too.
  expect(refused.field.remove).toHaveBeenCalled();
});
