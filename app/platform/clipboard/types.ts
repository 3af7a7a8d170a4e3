export type Clipboard = {
  read(): Promise<string>;
  write(text: string): Promise<void>;
  /** Clears the clipboard without reading it, since the system notifies the user of every read. */
  clear(): Promise<void>;
  /** Called without the text when the content changes. Returns a function that unsubscribes the listener. */
  subscribe(listener: () => void): () => void;
};
