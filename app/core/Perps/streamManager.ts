/** What the controller needs of the app's feeds: each lies under its own name. */
export type PerpsStreams = { clearAllChannels(): void } & Record<string, unknown>;

let streams: PerpsStreams | undefined;

/** The app's feeds for the perps screens. Nothing before the first of those screens. */
export const getStreamManagerInstance = (): PerpsStreams | undefined => streams;

export function setStreamManagerInstance(instance: PerpsStreams | undefined): void {
  streams = instance;
}
