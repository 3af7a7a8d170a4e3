import type { PerpsStreamManager } from './streams/PerpsStreamManager';

let streams: PerpsStreamManager | undefined;

/** The stream manager, if it has been created. Importing this file does not load it. */
export const peekStreamManager = (): PerpsStreamManager | undefined => streams;

export function setStreamManagerInstance(instance: PerpsStreamManager | undefined): void {
  streams = instance;
}
