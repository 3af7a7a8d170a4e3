import { ZERO_ADDRESS } from '@nembra/primitives';
import { NETWORKS_CHAIN_ID } from './network';

/** The provider of an order. Never change a value: users' phones store it. */
export const FIAT_ORDER_PROVIDERS = {
  WYRE: 'WYRE',
  WYRE_APPLE_PAY: 'WYRE_APPLE_PAY',
  TRANSAK: 'TRANSAK',
  MOONPAY: 'MOONPAY',
  AGGREGATOR: 'AGGREGATOR',
  DEPOSIT: 'DEPOSIT',
  RAMPS_V2: 'RAMPS_V2',
} as const;

export const FIAT_ORDER_STATES = {
  PENDING: 'PENDING',
  FAILED: 'FAILED',
  COMPLETED: 'COMPLETED',
  CANCELLED: 'CANCELLED',
  CREATED: 'CREATED',
} as const;
export type FiatOrderState = (typeof FIAT_ORDER_STATES)[keyof typeof FIAT_ORDER_STATES];

/** The address for a chain's native coin. */
export const NATIVE_ADDRESS = ZERO_ADDRESS;

const { MAINNET, BSC, POLYGON, AVAXCCHAIN, CELO, FANTOM } = NETWORKS_CHAIN_ID;
export const FORMATTED_NETWORK_NAMES: Readonly<Record<string, string>> = {
  [MAINNET]: 'Ethereum Mainnet',
  [BSC]: 'Binance Smart Chain',
  [POLYGON]: 'Polygon',
  [AVAXCCHAIN]: 'Avalanche',
  [CELO]: 'Celo',
  [FANTOM]: 'Fantom',
};

/** The names of a provider's links in the API's responses. */
export const PROVIDER_LINKS = {
  HOMEPAGE: 'Homepage',
  PRIVACY_POLICY: 'Privacy Policy',
  SUPPORT: 'Support',
  TOS: 'Terms of Service',
} as const;

/** The polling interval for orders that are not in the ramps controller, in milliseconds. */
export const FIAT_ORDERS_POLL_MS = 10_000;
