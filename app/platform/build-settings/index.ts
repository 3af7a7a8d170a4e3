import { gatherAreas } from '@nembra/primitives';
import { aggregatorSettings } from './areas/aggregator';
import { assetsSettings } from './areas/assets';
import { browserSettings } from './areas/browser';
import { cardSettings } from './areas/card';
import { dappsSettings } from './areas/dapps';
import { earnSettings } from './areas/earn';
import { exploreSettings } from './areas/explore';
import { homeSettings } from './areas/home';
import { kusdSettings } from './areas/kusd';
import { linksSettings, moreLinkHosts } from './areas/links';
import { moneySettings } from './areas/money';
import { moxelsSettings } from './areas/moxels';
import { networksSettings } from './areas/networks';
import { notificationsSettings } from './areas/notifications';
import { otherChainsSettings } from './areas/otherChains';
import { paySettings } from './areas/pay';
import { perpsSettings } from './areas/perps';
import { predictSettings } from './areas/predict';
import { profileSettings } from './areas/profile';
import { rampsSettings } from './areas/ramps';
import { relaySettings } from './areas/relay';
import { remoteDappsSettings } from './areas/remoteDapps';
import { rewardsSettings } from './areas/rewards';
import { shellSettings } from './areas/shell';
import { socialSettings } from './areas/social';
import { swapsSettings } from './areas/swaps';
import { transactionsSettings } from './areas/transactions';
import { vornSettings } from './areas/vorn';
import { type Choice, environmentKind, hasTestOverrides, world } from './environment';

export { toOwnOrigin } from './areas/browser';
export { trustedMoxelDapps } from './areas/dapps';
export { marketingSettings } from './areas/home';
export { linksPublicKey, moreLinkHosts } from './areas/links';
export { FAILOVER_URLS, FORMER_DEFAULT_IPFS_GATEWAY } from './areas/networks';
export { announcementsSettings, pushServicesFile } from './areas/notifications';
export { passkeySettings } from './areas/passkeys';
export { SEEDLESS_ONBOARDING_ENABLED, socialLoginSettings, socialProviders } from './areas/socialLogin';
export { updatesSettings } from './areas/updates';
/** `playedDevicesUrl` is the URL of the simulated devices for a browser. A phone uses real ones. */
export {
  commandQueuePort,
  type EnvironmentKind,
  environmentKind,
  hasTestOverrides,
  isRc,
  world as playedDevicesUrl,
} from './environment';

const CHOICES = gatherAreas([
  aggregatorSettings,
  assetsSettings,
  browserSettings,
  cardSettings,
  earnSettings,
  exploreSettings,
  homeSettings,
  kusdSettings,
  linksSettings,
  dappsSettings,
  moneySettings,
  moxelsSettings,
  networksSettings,
  notificationsSettings,
  otherChainsSettings,
  rampsSettings,
  relaySettings,
  remoteDappsSettings,
  paySettings,
  perpsSettings,
  predictSettings,
  profileSettings,
  rewardsSettings,
  shellSettings,
  socialSettings,
  swapsSettings,
  transactionsSettings,
  vornSettings,
]);

/** All service URLs, keys and client ids. */
export const buildSettings = choose(CHOICES);

/** The wallet's own back ends. Their responses are also used as a clock. */
export const ownBackEnds: readonly string[] = [
  buildSettings.authenticationUrl,
  buildSettings.bridgeUrl,
  buildSettings.cardApiUrl,
  buildSettings.flagsUrl,
  buildSettings.notificationsUrl,
  buildSettings.rewardsUrl,
  buildSettings.userStorageUrl,
  buildSettings.vornDirectUrl,
  buildSettings.vornUrl,
];

/**
 * Tokens that every account lists, even with a zero balance, as JSON: `{"eip155:<chain>/erc20:<address>": {"symbol",
 * "name", "decimals"}}`. None unless the build sets them.
 */
export const defaultTrackedAssets = process.env.EXPO_PUBLIC_DEFAULT_TRACKED_ASSETS || undefined;

/** The asset id of a tokenised stock that the watchlist suggests in regions where it can be bought. */
export const suggestedStockAssetId = process.env.EXPO_PUBLIC_SUGGESTED_STOCK_ASSET || undefined;

/** The services for analytics and error reports. Nothing is sent to a service without a URL or a key. */
export const reportSettings = {
  analyticsUrl: process.env.EXPO_PUBLIC_ANALYTICS_URL || (environmentKind === 'local' ? `${world}/analytics` : ''),
  analyticsKey: process.env.EXPO_PUBLIC_ANALYTICS_KEY || '',
  errorReportsUrl: process.env.EXPO_PUBLIC_ERROR_REPORTS_URL || '',
  errorReportsKey: process.env.EXPO_PUBLIC_ERROR_REPORTS_KEY || '',
} as const;

export const universalLinkHosts: readonly string[] = [
  buildSettings.universalLinkHost,
  ...Object.values(moreLinkHosts),
].filter(Boolean);

/** The URL of a network's node, by the network's name such as `mainnet`. */
export function nodeUrl(network: string): string {
  return buildSettings.nodeUrlForm
    .replace('{network}', () => encodeURIComponent(network))
    .replace('{key}', () => encodeURIComponent(buildSettings.nodeKey));
}

function choose<Name extends string>(choices: Record<Name, Choice>): Readonly<Record<Name, string>> {
  if (environmentKind === 'production' && hasTestOverrides) {
    throw new Error('Only a local build can have EXPO_PUBLIC_HAS_TEST_OVERRIDES');
  }
  const entries = Object.entries<Choice>(choices);
  const missing = entries.filter(([, [value]]) => environmentKind === 'production' && !value);
  if (missing.length > 0) {
    const names = missing.map(([name]) => environmentName(name)).join(', ');
    throw new Error(`A production build needs these settings in its environment: ${names}`);
  }
  return Object.fromEntries(entries.map(([name, [value, local]]) => [name, value || local])) as Record<Name, string>;
}

function environmentName(name: string): string {
  return `EXPO_PUBLIC_${name.replace(/[A-Z]/g, (capital) => `_${capital}`).toUpperCase()}`;
}
