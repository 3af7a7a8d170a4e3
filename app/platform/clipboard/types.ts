export type Clipboard = {
  read(): Promise<string>;
  write(text: string): Promise<void>;
  /** Like `write`, but the phone hides the text in its preview, and keyboards leave it out of their history. */
  writeSecret(text: string): Promise<void>;
  /** Clears the clipboard without reading it, since the system notifies the user of every read. */
  clear(): Promise<void>;
  /** Called without the text when the content changes. Returns a function that unsubscribes the listener. */
  subscribe(listener: () => void): () => void;
};
