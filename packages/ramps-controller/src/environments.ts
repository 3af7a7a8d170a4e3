export const RampsEnvironment = {
  Production: 'production',
  Staging: 'staging',
  Development: 'development',
  Local: 'local',
} as const;
export type RampsEnvironment = (typeof RampsEnvironment)[keyof typeof RampsEnvironment];

export const RampsApiService = { Regions: 'regions', Orders: 'orders' } as const;
export type RampsApiService = (typeof RampsApiService)[keyof typeof RampsApiService];

/** The on-ramp API's URLs, for each environment of a build. */
export type RampsUrls = Partial<
  Record<
    RampsEnvironment,
    {
      /** The server for quotes and orders. */
      orders: string;
      /** The server for the catalogue, whose answers may be cached. */
      regions: string;
      /** The URL that providers send the user back to. */
      callback: string;
    }
  >
>;

export function getBaseUrl(urls: RampsUrls, environment: RampsEnvironment, service: RampsApiService): string {
  return requireUrls(urls, environment)[service];
}

/** The URL that a provider opens when a checkout ends. */
export function getDefaultRedirectCallbackUrl(urls: RampsUrls, environment: RampsEnvironment): string {
  return requireUrls(urls, environment).callback;
}

function requireUrls(urls: RampsUrls, environment: RampsEnvironment) {
  const found = urls[environment];
  if (!found) throw new Error(`Invalid environment: ${environment}`);
  return found;
}
