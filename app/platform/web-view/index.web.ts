import type { WebViews } from './types';

export type { PageViewProps, WebViews } from './types';

export const webViews: WebViews = {};
