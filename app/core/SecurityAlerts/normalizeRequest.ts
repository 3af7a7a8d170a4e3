import { normalizeTransactionParams, type TransactionParams } from '@nembra/transaction-controller';
import { isUnverifiableOrigin } from '~/util/origins';
import type { ScreenedTransaction, SecurityAlertRequest } from './types';
import { log } from './validateWithAPI';

export const isTransactionRequest = ({ method }: SecurityAlertRequest) => method === 'eth_sendTransaction';

export const getTransactionParams = ({ params }: SecurityAlertRequest) =>
  ((Array.isArray(params) && params[0]) || {}) as TransactionParams;

/** The request as the service wants it. A name that an app merely claims would lend it another's good standing. */
export function normalizeRequest(request: SecurityAlertRequest): SecurityAlertRequest {
  const { origin, ...anonymous } = request;
  return origin && isUnverifiableOrigin(origin) ? anonymous : request;
}

/** A copy of a transaction request with the one gas price that the service knows. */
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
