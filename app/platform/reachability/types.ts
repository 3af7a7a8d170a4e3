export type Reachability = {
  isOnline(): Promise<boolean>;
  /** Called at each change. Returns the way to stop. */
  subscribe(listener: (isOnline: boolean) => void): () => void;
};
