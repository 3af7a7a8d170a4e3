// A production build takes `index.production.ts` in place of this file, and none of what is beside it.

export { startCommandQueue } from './commandQueue';
export { applyE2EPerpsControllerMocks } from './perps/applyE2EPerpsControllerMocks';
