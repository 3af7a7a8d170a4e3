export type InpageProviderState = {
  /** The selected network's `net_version`, as a decimal string. */
  networkId: string;
};
