export type BackButton = {
  /**
   * Called when the user goes back: the latest listener first, until one returns true. Returns a function that
   * unsubscribes the listener.
   */
  subscribe(listener: () => boolean): () => void;
};
