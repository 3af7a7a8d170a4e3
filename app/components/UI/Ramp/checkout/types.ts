export type CheckoutParams = {
  /** The address of the provider's page. */
  url: string;
  providerCode: string;
  providerName?: string;
  /** The address that receives the purchased crypto. */
  walletAddress: string;
  /** The chain id, in decimal. */
  network?: string;
  currency?: string;
  cryptocurrency?: string;
  orderId?: string | null;
  rampType?: string;
  rampSurface?: string;
  region?: string;
  /** The user agent that the provider's page requires. */
  userAgent?: string;
  headlessSessionId?: string;
};
