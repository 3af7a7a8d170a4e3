import type { Hex } from '@nembra/primitives';
import type {
  AddTransactionOptions,
  BatchCall,
  TransactionBatchRequest,
  TransactionParams,
} from '@nembra/transaction-controller';

/** The Tempo main network and its test network. They have no native coin: fees are paid in a stablecoin. */
const TEMPO_CHAIN_IDS: readonly string[] = ['0x1079', '0xa5bf'];

const TEMPO_TRANSACTION_TYPE = '0x76';

/** A transaction of Tempo's own type: one or more calls, and the token that pays the fee. */
export type TempoTransactionParams = Omit<TransactionParams, 'type'> & {
  type: typeof TEMPO_TRANSACTION_TYPE;
  calls?: BatchCall['params'][];
  feeToken?: Hex;
};

export type AddOptions = AddTransactionOptions & {
  /** Screens the calls in the form in which they are sent together. */
  validateSecurity?: TransactionBatchRequest['validateSecurity'];
};

export function isTempoChain(chainId: string): boolean {
  return TEMPO_CHAIN_IDS.includes(chainId.toLowerCase());
}

export function isTempoTransactionType(
  transaction: TransactionParams | TempoTransactionParams,
): transaction is TempoTransactionParams {
  return transaction.type === TEMPO_TRANSACTION_TYPE || 'calls' in transaction;
}

/** Makes the fee of an ordinary transaction payable in a token, since Tempo has no native coin. */
export function getTempoEvmTransactionOptions(options: AddTransactionOptions, _chainId: Hex): AddTransactionOptions {
  return { ...options, excludeNativeTokenForFee: true };
}

export function getTempoTransactionBatchArgs(
  { calls, data, feeToken, from, to, value }: TempoTransactionParams,
  { deviceConfirmedOn: _device, networkClientId, origin, securityAlertResponse, ...options }: AddOptions,
  _chainId: Hex,
): TransactionBatchRequest {
  const { isInternal, requireApproval, validateSecurity } = options;
  return {
    // With both disabled, the batch becomes one transaction, which is published when the call resolves.
    disableHook: true,
    disableSequential: true,
    excludeNativeTokenForFee: true,
    from,
    gasFeeToken: feeToken,
    isInternal,
    networkClientId,
    origin,
    requireApproval,
    securityAlertId: securityAlertResponse?.securityAlertId?.toString(),
    validateSecurity,
    // Pages write the value of a call without coins as "0x".
    transactions: (calls ?? [{ to, data, value }]).map((params) => ({
      params: params?.value === '0x' ? { ...params, value: '0x0' } : params,
    })),
  };
}
