export type Share = {
  /** Opens the system's share sheet for a text. Also resolves if the user cancels. */
  text(text: string): Promise<void>;
  /**
   * Shares a file; a browser downloads it. A copy stays on the phone until the next file is shared, so never share a
   * secret this way.
   */
  file(file: SharedFile): Promise<void>;
  /** Removes the copy of the last shared file. */
  removeCopy(): void;
};

export type SharedFile = {
  name: string;
  mimeType: string;
  content: string | Uint8Array<ArrayBuffer>;
  /** The title of the share sheet. */
  title?: string;
};
