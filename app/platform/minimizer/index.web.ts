import type { Minimizer } from './types';

export type { Minimizer } from './types';

/** A page cannot leave its own tab: whoever has come from another one goes back there by hand. */
export const minimizer: Minimizer = { goBack: () => undefined };
