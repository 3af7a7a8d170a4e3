import { ZERO_ADDRESS } from '@nembra/primitives';
import { NETWORKS_CHAIN_ID } from './network';

/** Who made an order. Stored on people's phones. */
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

/** Stands for a chain's own coin. */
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

/** The names of a provider's links, as the services write them. */
export const PROVIDER_LINKS = {
  HOMEPAGE: 'Homepage',
  PRIVACY_POLICY: 'Privacy Policy',
  SUPPORT: 'Support',
  TOS: 'Terms of Service',
} as const;

/** How often an order is asked for that the ramps controller does not keep. */
export const FIAT_ORDERS_POLL_MS = 10_000;
