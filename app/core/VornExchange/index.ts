/** The purchases of VORN for USDT of a wallet, which outlast the screens that show them. */
export { getVornDirectExchange } from './getVornDirectExchange';
export type { VornExchangeState } from './types';
export type { VornDirectExchange } from './VornDirectExchange';
