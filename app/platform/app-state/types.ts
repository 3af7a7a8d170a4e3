/** inactive: still visible, but not taking input. */
export type AppPhase = 'active' | 'inactive' | 'background';

export type AppState = {
  current(): AppPhase;
  /** Called at each change. Returns the way to stop. */
  subscribe(listener: (phase: AppPhase) => void): () => void;
};
