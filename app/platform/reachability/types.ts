export type Reachability = {
  isOnline(): Promise<boolean>;
  /** Called with the present state and then at each change. Returns the way to stop. */
  subscribe(listener: (isOnline: boolean) => void): () => void;
};
