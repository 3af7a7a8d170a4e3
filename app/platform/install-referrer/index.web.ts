import type { InstallReferrer } from './types';

export type { InstallReferrer, ReferringParams } from './types';

// A web page has no store that could pass parameters.
export const installReferrer: InstallReferrer = { getReferringParams: async () => ({}) };
