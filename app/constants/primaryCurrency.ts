/** Which form of an amount stands first. "ETH" means the asset itself, on any network. */
export const PrimaryCurrency = { Native: 'ETH', Fiat: 'Fiat' } as const;
