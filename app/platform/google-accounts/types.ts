/** The phone's sheet with the Google accounts that are signed in on it. */
export type GoogleAccounts = {
  /**
   * Lets the user choose an account, and returns Google's id token for the given client. Undefined if the user closes
   * the sheet. Throws if the phone has no such sheet or no account.
   */
  choose(question: { clientId: string; nonce: string }): Promise<string | undefined>;
  /** Makes the next `choose` ask again instead of using the last choice. */
  forget(): Promise<void>;
};
