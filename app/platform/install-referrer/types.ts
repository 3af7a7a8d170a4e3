/** By name, as the link that led to the store has set them. */
export type ReferringParams = Readonly<Record<string, string>>;

export type InstallReferrer = {
  /** What the store tells of the link that brought the app. Empty from a day after the install on, and where nothing is known. */
  getReferringParams(): Promise<ReferringParams>;
};
