/** Small values that are needed at once, such as at start. It is not encrypted: no secrets. */
export type FastStorage = {
  get(key: string): string | undefined;
  set(key: string, value: string): void;
  remove(key: string): void;
  keys(): string[];
  clear(): void;
};
