import { defineConfig } from 'vitest/config';

/** Flows walk through the built app in a real browser, against a local world of their own. */
export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    root: import.meta.dirname,
    include: ['flows/**/*.flow.ts'],
    testTimeout: 90_000,
    hookTimeout: 60_000,
    maxWorkers: 3,
  },
});
