// A production build uses `index.production.ts` instead of this file, and contains nothing else of this folder.

export { startCommandQueue } from './commandQueue';
export { applyE2EPerpsControllerMocks } from './perps/applyE2EPerpsControllerMocks';
