import { defineConfig } from 'vitest/config';
import flows from '../vitest.config.ts';

/** The pictures are taken like flows, but only when `node tools/run.mjs pictures` asks for them. */
export default defineConfig({ ...flows, test: { ...flows.test, include: ['e2e/pictures/takePictures.ts'] } });
