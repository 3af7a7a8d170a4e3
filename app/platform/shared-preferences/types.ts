/** The phone's own place for an app's choices, where older versions kept some. Changes keep their order. */
export type SharedPreferences = {
  write(key: string, value: string): Promise<void>;
  readAll(): Promise<Record<string, string>>;
  remove(key: string): Promise<void>;
};
