import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['e2e/**/*.test.ts'],
    globalSetup: 'e2e/serve-built-page.ts',
    testTimeout: 60_000,
    hookTimeout: 60_000,
    // A page draws in software here: more than two at once only slow each other down.
    maxWorkers: 2,
  },
});
