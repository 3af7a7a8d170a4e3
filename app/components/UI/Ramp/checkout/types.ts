export type CheckoutParams = {
  /** The provider's page. */
  url: string;
  providerCode: string;
  providerName?: string;
  /** Receives what is bought. */
  walletAddress: string;
  /** Of the chain, in decimal. */
  network?: string;
  currency?: string;
  cryptocurrency?: string;
  orderId?: string | null;
  rampType?: string;
  rampSurface?: string;
  region?: string;
  /** What the provider's page wants to be opened by. */
  userAgent?: string;
  headlessSessionId?: string;
};
