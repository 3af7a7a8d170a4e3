/** The phone's own sheet of the Google accounts that its owner is signed in to. */
export type GoogleAccounts = {
  /**
   * The token by which Google tells the given client who has been chosen. Nothing when the sheet was closed. Throws on a
   * phone that has no such sheet, or no account in it.
   */
  choose(question: { clientId: string; nonce: string }): Promise<string | undefined>;
  /** The next `choose` asks anew, and does not remember the last answer. */
  forget(): Promise<void>;
};
