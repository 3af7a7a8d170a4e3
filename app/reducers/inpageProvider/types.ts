export type InpageProviderState = {
  /** By which the selected network's nodes know each other, as decimal text. */
  networkId: string;
};
