import { defineConfig } from 'vitest/config';

/** Flows walk through the built app in a real browser, each against a local world of its own. */
export default defineConfig({
  cacheDir: '.cache/vite-flows',
  resolve: { tsconfigPaths: true },
  test: {
    include: ['e2e/flows/**/*.flow.ts'],
    globalSetup: ['./e2e/support/setup.ts'],
    testTimeout: 120_000,
    hookTimeout: 60_000,
    maxWorkers: 3,
  },
});
