import type { WebViews } from './types';

export * from './types';

export const webViews: WebViews = {};
