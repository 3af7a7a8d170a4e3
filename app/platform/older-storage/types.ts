/** The storage of the first versions of the app. It is only read, to migrate its data. */
export type OlderStorage = {
  keys(): Promise<readonly string[]>;
  read(key: string): Promise<string | undefined>;
  remove(key: string): Promise<void>;
};
