export type Share = {
  /** Opens the system's own choice of where to send a text. Resolves also when the user sends it nowhere. */
  text(text: string): Promise<void>;
};
