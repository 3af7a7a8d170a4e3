import { defineConfig } from 'vitest/config';
import { alias, extensions } from '../lib/browserResolution.ts';
import { timeouts } from '../test/timeouts.ts';

/** Tests of the Android bundle itself, on the simulated phone. */
export default defineConfig({
  cacheDir: '.cache/vite-phone',
  resolve: { alias, extensions },
  test: {
    include: ['tools/simulated-android/*.phone.ts'],
    globalSetup: ['./tools/simulated-android/setup.ts'],
    ...timeouts,
  },
});
