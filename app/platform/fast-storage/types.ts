/** Small values that are needed at once, such as at start. It is not encrypted: no secrets. */
export type FastStorage = {
  get(key: string): string | undefined;
  set(key: string, value: string): void;
  remove(key: string): void;
  keys(): string[];
  clear(): void;
};

export type FastStorages = {
  /** The app's own instance. It outlives the wallet. */
  fastStorage: FastStorage;
  /** An area's instance, under a name that is fixed in its code. Erasing the wallet empties it. */
  openFastStorage(name: string): FastStorage;
  clearNamedFastStorages(): void;
};
