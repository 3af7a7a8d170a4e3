import type * as Developer from './index';

export const QxPayDebugFloatingButton: typeof Developer.QxPayDebugFloatingButton = () => null;
export const QxPayDebugToggle: typeof Developer.QxPayDebugToggle = () => null as never;
