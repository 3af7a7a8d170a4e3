export const RampsEnvironment = {
  Production: 'production',
  Staging: 'staging',
  Development: 'development',
  Local: 'local',
} as const;
export type RampsEnvironment = (typeof RampsEnvironment)[keyof typeof RampsEnvironment];

export const RampsApiService = { Regions: 'regions', Orders: 'orders' } as const;
export type RampsApiService = (typeof RampsApiService)[keyof typeof RampsApiService];

/** Where the on-ramp API is, for each environment that a build may use. */
export type RampsUrls = Partial<
  Record<
    RampsEnvironment,
    {
      /** Quotes and orders. */
      orders: string;
      /** The catalogue, which may come from a cache. */
      regions: string;
      /** The address to which the providers send the user back. */
      callback: string;
    }
  >
>;

export function getBaseUrl(urls: RampsUrls, environment: RampsEnvironment, service: RampsApiService): string {
  return requireUrls(urls, environment)[service];
}

/** Where a provider sends the user when a checkout ends. */
export function getDefaultRedirectCallbackUrl(urls: RampsUrls, environment: RampsEnvironment): string {
  return requireUrls(urls, environment).callback;
}

function requireUrls(urls: RampsUrls, environment: RampsEnvironment) {
  const found = urls[environment];
  if (!found) throw new Error(`Invalid environment: ${environment}`);
  return found;
}
