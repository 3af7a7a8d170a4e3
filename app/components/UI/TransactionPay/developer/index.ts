// A production build takes `index.production.ts` in place of this file.

export { QxPayDebugFloatingButton } from './QxPayDebugFloatingButton';
export { QxPayDebugToggle } from './QxPayDebugToggle';
