/** `inactive` means that the app is visible but receives no input. */
export type AppPhase = 'active' | 'inactive' | 'background';

export type AppState = {
  current(): AppPhase;
  /** Called at each change. Returns a function that unsubscribes the listener. */
  subscribe(listener: (phase: AppPhase) => void): () => void;
};
