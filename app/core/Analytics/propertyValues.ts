// Reports are built on these: never change a value.

/** Which interface of the wallet a dapp used. */
export const KestlyticsRequestedThrough = {
  EthereumProvider: 'ethereum_provider',
  MultichainApi: 'multichain_api',
} as const;

/** Which paid product an event belongs to. */
export const MonetizedPrimitive = {
  Swaps: 'swaps',
  Perps: 'perps',
  Ramps: 'ramps',
  Predict: 'predict',
  QxPay: 'qx_pay',
  MoneyAccount: 'money_account',
} as const;
export type MonetizedPrimitive = (typeof MonetizedPrimitive)[keyof typeof MonetizedPrimitive];

/** Where a dapp's request or connection came from. */
export const SourceType = {
  SDK: 'sdk',
  QX_CONNECT: 'qx_connect',
  WALLET_CONNECT: 'walletconnect',
  IN_APP_BROWSER: 'in-app browser',
  PERMISSION_SYSTEM: 'permission system',
  DAPP_DEEPLINK_URL: 'dapp-deeplink-url',
} as const;

/** How a remote dapp's connection is carried. */
export const TransportType = { SOCKET_RELAY: 'socket_relay', MWP: 'mwp', WALLETCONNECT: 'walletconnect' } as const;

export const ActionLocation = {
  HOME: 'home',
  ASSET_DETAILS: 'asset details',
  NAVBAR: 'navbar',
  ONBOARDING_CHECKLIST: 'onboarding_checklist',
} as const;

export const ActionButtonType = {
  BUY: 'buy',
  SWAP: 'swap',
  SEND: 'send',
  RECEIVE: 'receive',
  SELL: 'sell',
  PERPS: 'perps',
  PREDICT: 'predict',
  BATCH_SWAP: 'batch_swap',
  TRADERS: 'traders',
} as const;

export enum ActionPosition {
  FIRST_POSITION,
  SECOND_POSITION,
  THIRD_POSITION,
  FOURTH_POSITION,
  FIFTH_POSITION,
  SIXTH_POSITION,
  SEVENTH_POSITION,
  EIGHTH_POSITION,
}
