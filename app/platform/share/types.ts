export type Share = {
  /** Opens the system's own choice of where to send a text. Resolves also when the user sends it nowhere. */
  text(text: string): Promise<void>;
  /** The same for a file, of which a copy stays on the phone until the next is shared: no secrets. A browser downloads it. */
  file(file: SharedFile): Promise<void>;
  /** Removes that copy now. */
  removeCopy(): void;
};

export type SharedFile = {
  name: string;
  mimeType: string;
  content: string | Uint8Array<ArrayBuffer>;
  /** Stands above the system's choice. */
  title?: string;
};
