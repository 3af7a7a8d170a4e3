export type Reachability = {
  isOnline(): Promise<boolean>;
  /** Called with the current state and then at each change. Returns a function that unsubscribes the listener. */
  subscribe(listener: (isOnline: boolean) => void): () => void;
};
