/** production: made for people; it never falls back to the values for local running. */
export type EnvironmentKind = 'local' | 'production';

const isRelease = process.env.NODE_ENV === 'production' || process.env.EXPO_PUBLIC_ENVIRONMENT === 'production';

export const environmentKind: EnvironmentKind =
  isRelease && process.env.EXPO_PUBLIC_ENVIRONMENT !== 'local' ? 'production' : 'local';

// A web bundle that is made for any port says a path on the server that the page came from. It is made a whole address,
// or the networks that store it could never be changed.
const localWorld = process.env.EXPO_PUBLIC_LOCAL_WORLD || 'http://127.0.0.1:8787';
const world = localWorld.startsWith('/')
  ? (globalThis.location?.origin ?? '') + localWorld.replace(/\/$/, '')
  : localWorld;

/**
 * Every outside address, key and client id, with its value for local running. One line adds one.
 * `flagsUrl` is EXPO_PUBLIC_FLAGS_URL in the build's environment; the bundler puts the value in place of the whole
 * expression, so that each has to be read by its literal name.
 */
export const buildSettings = choose({
  /** A whole URL form; `nodeUrl` fills in `{network}` and `{key}`. */
  nodeUrlForm: [process.env.EXPO_PUBLIC_NODE_URL_FORM, `${world}/chains/{network}/v3/{key}`],
  nodeKey: [process.env.EXPO_PUBLIC_NODE_KEY, 'local'],
  /** Other nodes of the same networks, for when the provider's fail: a URL form with `{chainId}`, a decimal number. */
  failoverNodeUrlForm: [process.env.EXPO_PUBLIC_FAILOVER_NODE_URL_FORM, `${world}/chains/{chainId}`],
  megaethTestnetUrl: [process.env.EXPO_PUBLIC_MEGAETH_TESTNET_URL, `${world}/chains/6342`],
  monadTestnetUrl: [process.env.EXPO_PUBLIC_MONAD_TESTNET_URL, `${world}/chains/10143`],
  /** The test networks' explorers are at its subdomains. */
  tivraExplorerHost: [process.env.EXPO_PUBLIC_TIVRA_EXPLORER_HOST, 'tivrascan.example'],
  flagsUrl: [process.env.EXPO_PUBLIC_FLAGS_URL, `${world}/flags`],
  geolocationUrl: [process.env.EXPO_PUBLIC_GEOLOCATION_URL, `${world}/geolocation`],
  vornUrl: [process.env.EXPO_PUBLIC_VORN_URL, `${world}/vorn`],
  /** The same back end without what stands in front of it. */
  vornDirectUrl: [process.env.EXPO_PUBLIC_VORN_DIRECT_URL, `${world}/vorn`],
  /** Public nodes of the VORN chains, parted by commas: three for Optimism and two for its test network. */
  optimismNodeUrls: [process.env.EXPO_PUBLIC_OPTIMISM_NODE_URLS, `${world}/chains/10`],
  optimismSepoliaNodeUrls: [process.env.EXPO_PUBLIC_OPTIMISM_SEPOLIA_NODE_URLS, `${world}/chains/11155420`],
  /** The help pages for people. */
  supportUrl: [process.env.EXPO_PUBLIC_SUPPORT_URL, 'https://support.vornel.example'],
  pricesUrl: [process.env.EXPO_PUBLIC_PRICES_URL, `${world}/prices`],
  tokensUrl: [process.env.EXPO_PUBLIC_TOKENS_URL, `${world}/tokens`],
  accountsUrl: [process.env.EXPO_PUBLIC_ACCOUNTS_URL, `${world}/accounts`],
  gasUrl: [process.env.EXPO_PUBLIC_GAS_URL, `${world}/gas`],
  securityAlertsUrl: [process.env.EXPO_PUBLIC_SECURITY_ALERTS_URL, `${world}/security-alerts`],
  simulationUrl: [process.env.EXPO_PUBLIC_SIMULATION_URL, `${world}/simulation`],
  tokenIconsUrl: [process.env.EXPO_PUBLIC_TOKEN_ICONS_URL, `${world}/icons`],
  /** What the gas API knows this app by. */
  swapsClientId: [process.env.EXPO_PUBLIC_SWAPS_CLIENT_ID, 'local'],
  /** Signs the contracts that accounts may delegate to. Locally its private key is known to everybody. */
  eip7702PublicKey: [
    process.env.EXPO_PUBLIC_EIP7702_PUBLIC_KEY,
    '0x0454f3032a9eccbbdd5e3c6689e9e2f66278c061145f8379fe3d41fb4880329a410eaa96b83524552fa60d6a2502df95b8a2d0c201581bec35d88be158f5992ab8',
  ],
  chainListUrl: [process.env.EXPO_PUBLIC_CHAIN_LIST_URL, `${world}/chain-list`],
});

/**
 * Tokens that every account lists, also with nothing: `{"eip155:<chain>/erc20:<address>": {"symbol", "name", "decimals"}}`
 * as JSON. None unless the build names them.
 */
export const defaultTrackedAssets = process.env.EXPO_PUBLIC_DEFAULT_TRACKED_ASSETS || undefined;

/** Where reports about the app go, if anywhere: a service without an address or a key is sent nothing. */
export const reportSettings = {
  analyticsUrl: process.env.EXPO_PUBLIC_ANALYTICS_URL || (environmentKind === 'local' ? `${world}/analytics` : ''),
  analyticsKey: process.env.EXPO_PUBLIC_ANALYTICS_KEY || '',
  errorReportsUrl: process.env.EXPO_PUBLIC_ERROR_REPORTS_URL || '',
  errorReportsKey: process.env.EXPO_PUBLIC_ERROR_REPORTS_KEY || '',
} as const;

/** The address of a network's node, by the network's name such as `mainnet`. */
export function nodeUrl(network: string): string {
  return buildSettings.nodeUrlForm
    .replace('{network}', () => encodeURIComponent(network))
    .replace('{key}', () => encodeURIComponent(buildSettings.nodeKey));
}

type Choice = readonly [fromEnvironment: string | undefined, local: string];

function choose<Name extends string>(choices: Record<Name, Choice>): Readonly<Record<Name, string>> {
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
