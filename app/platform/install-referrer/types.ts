/** The parameters of the link that led the user to the store, by name. */
export type ReferringParams = Readonly<Record<string, string>>;

export type InstallReferrer = {
  /**
   * The parameters of the link to the store from which the app was installed. Empty if they are unknown, or later than
   * a day after the install.
   */
  getReferringParams(): Promise<ReferringParams>;
};
