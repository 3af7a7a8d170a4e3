export type InpageProviderState = {
  /** The selected network's `net_version` as a decimal string, or `NETWORK_ID_LOADING`. */
  networkId: string;
};
