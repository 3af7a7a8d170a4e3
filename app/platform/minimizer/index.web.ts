import type { Minimizer } from './types';

export type { Minimizer } from './types';

/** A page cannot switch to another browser tab, so the user has to. */
export const minimizer: Minimizer = { goBack: () => undefined };
