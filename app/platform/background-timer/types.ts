/** A timer that continues while the app is in the background, where other timers may pause. */
export type BackgroundTimer = {
  /** Runs the callback once after the time. Returns a function that cancels the timer. */
  start(milliseconds: number, callback: () => void): () => void;
};
