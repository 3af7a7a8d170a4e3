/** Where the first versions kept all that they stored. Nothing is written there any more. */
export type OlderStorage = {
  keys(): Promise<readonly string[]>;
  read(key: string): Promise<string | undefined>;
  remove(key: string): Promise<void>;
};
