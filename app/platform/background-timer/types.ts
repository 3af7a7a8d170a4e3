/** A timer that goes on while the app is in the background, where others may stand still. */
export type BackgroundTimer = {
  /** Calls once after the time. Returns the way to stop. */
  start(milliseconds: number, callback: () => void): () => void;
};
