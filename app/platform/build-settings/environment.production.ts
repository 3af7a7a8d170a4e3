import type * as Environment from './environment';

// A release has no local world, and no address of one.
export const isRc = false;
export const environmentKind: Environment.EnvironmentKind = 'production';
export const world = '';
export const pagesOf: typeof Environment.pagesOf = () => '';
export const hasTestOverrides = false;
export const commandQueuePort = 0;
