import type { Haptics } from './types';

export * from './types';

export const haptics: Haptics = { play: () => undefined };
