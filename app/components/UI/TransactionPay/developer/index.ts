// A production build uses `index.production.ts` instead of this file.

export { QxPayDebugFloatingButton } from './QxPayDebugFloatingButton';
export { QxPayDebugToggle } from './QxPayDebugToggle';
