import type { JsonRpcRequest } from '@nembra/json-rpc-engine';
import { isObject, rpcErrors } from '@nembra/primitives';
import type { TransactionParams } from '@nembra/transaction-controller';
import { updateConfirmationMetric } from '~/actions/confirmationMetrics';
import { ReduxService } from '~/core/redux/ReduxService';
import { startScreening, validateRequest } from '~/core/SecurityAlerts';
import type { AnalyticsProperties } from '~/util/analytics';
import { type AddOptions, addTransaction, type TempoTransactionParams } from '~/util/transaction-controller';

/** The transaction fields that a page may set. The nonce is not among them, because the wallet chooses it. */
const FIELDS = [
  'from',
  'to',
  'value',
  'data',
  'gas',
  'gasLimit',
  'gasPrice',
  'maxFeePerGas',
  'maxPriorityFeePerGas',
  'type',
  'chainId',
  'authorizationList',
  // Only Tempo's own transactions have several calls.
  'calls',
] as const satisfies (keyof TransactionParams | keyof TempoTransactionParams)[];

export type SendTransactionContext = {
  origin: string;
  analytics: AnalyticsProperties;
  check(request: { address: unknown; chainId?: unknown }): void;
};

/** Resolves with the hash once the transaction is published. */
export async function sendTransaction(
  { method, params, networkClientId, key, traceContext }: JsonRpcRequest,
  { origin, analytics, check }: SendTransactionContext,
): Promise<string> {
  const { chainId, ...txParams } = readTransactionParams(params);
  // The network of the request decides the chain id. The page's value is only checked.
  check({ address: txParams.from ?? '', chainId });
  if (!networkClientId) throw rpcErrors.internal('Failed to get active chainId.');
  const request = { id: key, jsonrpc: '2.0', method, params: [txParams], networkClientId, origin } as const;
  const { securityAlertId } = startScreening(request, { networkClientId, txParams });
  const options: AddOptions = {
    actionId: key,
    networkClientId,
    origin,
    securityAlertResponse: { securityAlertId },
    traceContext,
    validateSecurity: (batch, ofChain) =>
      validateRequest(
        { ...request, ...(batch as Pick<typeof request, 'params'>) },
        { transactionMeta: { chainId: ofChain, networkClientId }, securityAlertId },
      ),
  };
  const { transactionMeta, result } = await addTransaction(txParams, options);
  ReduxService.store.dispatch(updateConfirmationMetric({ id: transactionMeta.id, params: { properties: analytics } }));
  return result;
}

function readTransactionParams(params: unknown): TransactionParams {
  const [record] = Array.isArray(params) ? params : [];
  if (!isObject(record) || Array.isArray(record)) throw rpcErrors.invalidParams('Expected a transaction.');
  // Nodes accept the data under either name. If both are given, they must be equal.
  const { input, data = input } = record;
  if (input !== undefined && data !== input) throw rpcErrors.invalidParams('"data" and "input" differ.');
  if (record.calls && !Array.isArray(record.calls)) throw rpcErrors.invalidParams('"calls" is not a list.');
  const entries = FIELDS.map((field) => [field, field === 'data' ? data : record[field]]);
  return Object.fromEntries(entries.filter(([, value]) => value !== undefined && value !== null));
}
