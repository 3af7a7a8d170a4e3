/** A wallet's purchases of VORN for USDT. They outlast the screens that show them. */
export { getVornDirectExchange } from './getVornDirectExchange';
export type { VornExchangeState } from './types';
export type { VornDirectExchange } from './VornDirectExchange';
