import type * as Environment from './environment';

// A release has no local back ends, and no URL of them.
export const isRc = false;
export const environmentKind: Environment.EnvironmentKind = 'production';
export const world = '';
export const pagesOf: typeof Environment.pagesOf = () => '';
export const hasTestOverrides = false;
export const commandQueuePort = 0;
