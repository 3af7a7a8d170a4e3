import { type Hex, isHex, isSameHex, MAX_UINT256, ORIGIN_NEMBRA, rpcErrors } from '@nembra/primitives';
import { isBatchData, isRedeemedWithoutDelegation } from '../eip7702/batchData';
import { type Authorization, TransactionEnvelopeType, type TransactionParams } from '../types';
import { unfoldCall } from './unfoldCall';

const QUANTITIES = ['value', 'gas', 'gasLimit', 'gasPrice', 'maxFeePerGas', 'maxPriorityFeePerGas', 'nonce'] as const;

/** Returns a copy in one format: "0x" prefixes, addresses and data in lower case, no missing or unknown fields. */
export function normalizeTransactionParams(params: TransactionParams): TransactionParams {
  const normalized: TransactionParams = { from: toHexText(params.from) as Hex };
  const to = toHexText(params.to);
  if (to && to !== '0x') normalized.to = to;
  for (const key of QUANTITIES) {
    const text = toHexText(params[key]);
    if (text !== undefined) normalized[key] = text;
  }
  normalized.value ??= '0x0';
  const data = toHexText(params.data);
  // An odd number of digits means that a leading zero got lost.
  if (data !== undefined) normalized.data = data.length % 2 === 0 ? data : `0x0${data.slice(2)}`;
  if (params.type) normalized.type = toHexText(params.type) as TransactionEnvelopeType;
  if (params.chainId) normalized.chainId = toHexText(params.chainId);
  if (params.authorizationList) normalized.authorizationList = params.authorizationList.map(copyAuthorization);
  return normalized;
}

function copyAuthorization({ address, chainId, nonce, r, s, yParity }: Authorization): Authorization {
  const copy = { address, chainId, nonce, r, s, yParity };
  return Object.fromEntries(Object.entries(copy).filter(([, value]) => value !== undefined)) as Authorization;
}

/**
 * Digits without a prefix are refused, since they could be decimal or hex. Validation refuses values that are not
 * strings.
 */
function toHexText(value: string | null | undefined): Hex | undefined {
  if (value === undefined || value === null || value === '') return undefined;
  if (typeof value !== 'string') return value;
  const text = value.trim().toLowerCase();
  return text.startsWith('0x') ? (text as Hex) : `0x${text}`;
}

/** Throws an "invalid params" error, which a dapp may read, when the parameters cannot make a transaction. */
export function validateTransactionParams(params: TransactionParams, chainId?: Hex): void {
  const { from, to, data, type, gasPrice, maxFeePerGas, maxPriorityFeePerGas, authorizationList } = params;
  const isFeeMarket = maxFeePerGas !== undefined || maxPriorityFeePerGas !== undefined;

  check(isAddress(from), `"from" is not an address: ${from}`);
  check(to === undefined || isAddress(to), `"to" is not an address: ${to}`);
  check(to !== undefined || (data?.length ?? 0) > 2, 'neither "to" nor "data" is given');
  check(data === undefined || /^0x([0-9a-f]{2})*$/.test(data), '"data" is not a byte string');
  for (const key of QUANTITIES) {
    const value = params[key];
    check(value === undefined || (isHex(value) && BigInt(value) <= MAX_UINT256), `"${key}" is not an amount: ${value}`);
  }
  check(
    type === undefined || Object.values(TransactionEnvelopeType).includes(type),
    `the transaction type ${type} is not supported`,
  );
  check(
    !isFeeMarket || gasPrice === undefined,
    '"gasPrice" does not go with "maxFeePerGas" and "maxPriorityFeePerGas"',
  );
  check(
    !maxFeePerGas || !maxPriorityFeePerGas || BigInt(maxPriorityFeePerGas) <= BigInt(maxFeePerGas),
    '"maxPriorityFeePerGas" is above "maxFeePerGas"',
  );
  const isGasPriceType = type === TransactionEnvelopeType.legacy || type === TransactionEnvelopeType.accessList;
  check(!isFeeMarket || !isGasPriceType, `the transaction type ${type} takes "gasPrice"`);
  check(
    !authorizationList?.length || type === undefined || type === TransactionEnvelopeType.setCode,
    `the transaction type ${type} takes no authorizations`,
  );
  check(authorizationList?.every(({ address }) => isAddress(address)) ?? true, 'an authorization names no contract');
  check(!params.chainId || !chainId || isSameChain(params.chainId, chainId), `"chainId" is not ${chainId}`);
}

/**
 * Refuses requests that only the wallet may build for an upgraded account: a dapp could otherwise have the account
 * run foreign code, or hide a batch in what looks like a single transaction. Takes normalized parameters, since those
 * are signed.
 */
export function validateExternalRequest(
  { authorizationList, type, from, to, data }: TransactionParams,
  origin?: string,
) {
  if (!origin || origin === ORIGIN_NEMBRA) return;
  const isUpgrade = Boolean(authorizationList) || type === TransactionEnvelopeType.setCode;
  check(!isUpgrade, 'an account is upgraded by the wallet alone');
  const hidesCalls = unfoldCall({ to, data }).some(
    (call) => (isSameHex(from, to) && isBatchData(call.data)) || isRedeemedWithoutDelegation(call.data),
  );
  check(!hidesCalls, 'a batch is asked for with "wallet_sendCalls"');
}

export function isEIP1559Transaction(params: Partial<TransactionParams>): boolean {
  return params.maxFeePerGas !== undefined && params.maxPriorityFeePerGas !== undefined;
}

export function isAddress(value: unknown): value is Hex {
  return isHex(value) && value.length === 42;
}

function isSameChain(left: Hex, right: Hex): boolean {
  return isSameHex(left, right) || (isHex(left) && BigInt(left) === BigInt(right));
}

function check(isRight: boolean, complaint: string): void {
  if (!isRight) throw rpcErrors.invalidParams(`Invalid transaction params: ${complaint}`);
}
