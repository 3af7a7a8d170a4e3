/** The actions of deep links. Never change a value: existing links are printed and shared. */
export const ACTIONS = {
  DAPP: 'dapp',
  BUY: 'buy',
  BUY_CRYPTO: 'buy-crypto',
  SELL: 'sell',
  SELL_CRYPTO: 'sell-crypto',
  HOME: 'home',
  ASSET: 'asset',
  SWAP: 'swap',
  BATCH_SELL: 'batch-sell',
  SEND: 'send',
  CREATE_ACCOUNT: 'create-account',
  PERPS: 'perps',
  PERPS_MARKETS: 'perps-markets',
  PERPS_ASSET: 'perps-asset',
  REWARDS: 'rewards',
  WC: 'wc',
  ONBOARDING: 'onboarding',
  PREDICT: 'predict',
  TRENDING: 'trending',
  WHATS_HAPPENING: 'whats-happening',
  TOP_TRADERS: 'top-traders',
  SOCIAL_TRADER_POSITION: 'social-trader-position',
  CARD_ONBOARDING: 'card-onboarding',
  CARD_HOME: 'card-home',
  CORVEL: 'corvel',
  NFT: 'nft',
  AGENTIC_CLI: 'agentic-cli',
  ON_RAMP: 'on-ramp',
  PRIVACY: 'privacy',
  CONNECT: 'connect',
  QXSDK: 'qxsdk',
  ANDROID_SDK: 'android-sdk',
  MONEY: 'money',
} as const;
export type LinkAction = (typeof ACTIONS)[keyof typeof ACTIONS];

/** Schemes of links, without "://". */
export const PROTOCOLS = {
  DAPP: ACTIONS.DAPP,
  ETHEREUM: 'ethereum',
  HTTP: 'http',
  HTTPS: 'https',
  NEMBRA: 'nembra',
  /** An alias of `NEMBRA` with the product's public name. */
  VORNEL: 'vornel',
  WC: 'wc',
} as const;

/** The beginning of links. */
export const PREFIXES = {
  NEMBRA: `${PROTOCOLS.NEMBRA}://`,
  /** Added to a site's address that has no scheme. */
  [ACTIONS.DAPP]: `${PROTOCOLS.HTTPS}://`,
} as const;

/** The redirect URL of a social login. Only a login in progress accepts it. */
export const SOCIAL_LOGIN_RETURN_URL = `${PROTOCOLS.VORNEL}://social-login`;

// The beginning of the app's own links.
export const QX_WALLETCONNECT_DEEPLINK = `${PREFIXES.NEMBRA}${ACTIONS.WC}?`;
export const QX_SDK_DEEPLINK = `${PREFIXES.NEMBRA}${ACTIONS.CONNECT}?`;

/** Whether a link asks for a connection over the relay. */
export const isMwpDeeplink = (link: string) => link.startsWith(`${PREFIXES.NEMBRA}${ACTIONS.CONNECT}/mwp`);
