export type * from './catalogue';
export { getDefaultRampsControllerState } from './defaultState';
export { getInternalOrderCode } from './getInternalOrderCode';
export {
  isTerminalOrderStatus,
  type RampsOrder,
  type RampsOrderCurrency,
  type RampsOrderProvider,
  RampsOrderStatus,
} from './orders';
export {
  createCacheKey,
  createErrorState,
  createLoadingState,
  createSuccessState,
  DEFAULT_REQUEST_CACHE_MAX_SIZE,
  DEFAULT_REQUEST_CACHE_TTL,
  isCacheExpired,
  type RequestState,
  RequestStatus,
} from './requestCache';
export type * from './transakTypes';
export type * from './types';
