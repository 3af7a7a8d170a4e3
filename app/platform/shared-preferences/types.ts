/** Android's SharedPreferences, where older versions of the app stored some settings. Writes are applied in order. */
export type SharedPreferences = {
  write(key: string, value: string): Promise<void>;
  readAll(): Promise<Record<string, string>>;
  remove(key: string): Promise<void>;
};
