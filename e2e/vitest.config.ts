import { defineConfig } from 'vitest/config';
import { alias, extensions } from '../tools/lib/browserResolution.ts';
import { timeouts } from '../tools/test/timeouts.ts';

/** Flows walk through the built app in a real browser, each with local back ends of its own. */
export default defineConfig({
  cacheDir: '.cache/vite-flows',
  // Drivers read the app's own texts and ids, in their browser forms.
  resolve: { alias, extensions },
  define: { __DEV__: 'false' },
  test: {
    include: ['e2e/flows/**/*.flow.ts'],
    globalSetup: ['./e2e/support/setup.ts'],
    ...timeouts,
    testTimeout: 300_000,
    maxWorkers: 3,
    // A worker keeps its drivers and its browser from flow to flow; each flow has its own world and phones.
    isolate: false,
  },
});
