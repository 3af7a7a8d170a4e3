export type Clipboard = {
  read(): Promise<string>;
  write(text: string): Promise<void>;
  /** Empties it without reading: the system tells the user about every read. */
  clear(): Promise<void>;
  /** Called when its content changes; the text itself is not handed over. Returns the way to stop. */
  subscribe(listener: () => void): () => void;
};
