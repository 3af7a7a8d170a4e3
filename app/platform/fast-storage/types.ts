/**
 * Storage for small values that are read synchronously, such as at the start. It is not encrypted, so never store a
 * secret here.
 */
export type FastStorage = {
  get(key: string): string | undefined;
  set(key: string, value: string): void;
  remove(key: string): void;
  keys(): string[];
  clear(): void;
};

export type FastStorages = {
  /** The app's own storage. It is kept when the wallet is erased. */
  fastStorage: FastStorage;
  /** Opens the storage of one area of the app. It is cleared when the wallet is erased. The name must be a constant. */
  openFastStorage(name: string): FastStorage;
  clearNamedFastStorages(): void;
};
