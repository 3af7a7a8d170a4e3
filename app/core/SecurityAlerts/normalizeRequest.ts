import { normalizeTransactionParams, type TransactionParams } from '@nembra/transaction-controller';
import { isUnverifiableOrigin } from '~/util/origins';
import type { ScreenedTransaction, SecurityAlertRequest } from './types';
import { log } from './validateWithAPI';

export const isTransactionRequest = ({ method }: SecurityAlertRequest) => method === 'eth_sendTransaction';

export const getTransactionParams = ({ params }: SecurityAlertRequest) =>
  ((Array.isArray(params) && params[0]) || {}) as TransactionParams;

/**
 * Returns the request for the service. The origin is removed if an app merely claims it, because the claim would
 * borrow that site's reputation.
 */
export function normalizeRequest(request: SecurityAlertRequest): SecurityAlertRequest {
  const { origin, ...anonymous } = request;
  return origin && isUnverifiableOrigin(origin) ? anonymous : request;
}

/** Returns a copy of a transaction request with the only gas price field that the service supports. */
export function normalizeTransactionRequest(
  request: SecurityAlertRequest,
  transactionMeta?: ScreenedTransaction,
): SecurityAlertRequest {
  if (!isTransactionRequest(request)) return request;
  const { gas, gasPrice, maxFeePerGas } = transactionMeta?.txParams ?? {};
  const params = normalizeTransactionParams({
    ...getTransactionParams(request),
    gas,
    gasPrice: maxFeePerGas ?? gasPrice,
    gasLimit: undefined,
    maxFeePerGas: undefined,
    maxPriorityFeePerGas: undefined,
    type: undefined,
  });
  log('Normalized transaction params', params);
  return { ...request, params: [params] };
}
