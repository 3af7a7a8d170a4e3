import { defineConfig } from 'vitest/config';
import { alias, extensions } from '../lib/browserResolution.ts';
import { timeouts } from '../test/timeouts.ts';

/** What is asked of the Android bundle itself, on the played phone. */
export default defineConfig({
  cacheDir: '.cache/vite-phone',
  resolve: { alias, extensions },
  test: { include: ['tools/played-phone/*.phone.ts'], globalSetup: ['./tools/played-phone/setup.ts'], ...timeouts },
});
