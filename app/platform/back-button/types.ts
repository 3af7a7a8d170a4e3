export type BackButton = {
  /** Called when the user goes back, the latest listener first, until one returns true. Returns the way to stop. */
  subscribe(listener: () => boolean): () => void;
};
