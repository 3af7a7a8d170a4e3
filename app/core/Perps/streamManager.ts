import type { PerpsStreamManager } from './streams/PerpsStreamManager';

let streams: PerpsStreamManager | undefined;

/** The live data of perps, if anybody has used it yet. Importing this runs none of it. */
export const peekStreamManager = (): PerpsStreamManager | undefined => streams;

export function setStreamManagerInstance(instance: PerpsStreamManager | undefined): void {
  streams = instance;
}
