import { type Hex, toTokenMinimalUnit } from '@nembra/primitives';
import {
  isTokenTransfer,
  type TransactionMeta,
  type TransactionParams,
  withApprovalAmount,
} from '@nembra/transaction-controller';
import { encodeAbiParameters, parseAbiParameters } from 'viem';
import { readHex } from './readHex';

// The first four bytes of the hash of each signature.
export const APPROVE_FUNCTION_SIGNATURE = '0x095ea7b3';
export const TRANSFER_FUNCTION_SIGNATURE = '0xa9059cbb';
export const TRANSFER_FROM_FUNCTION_SIGNATURE = '0x23b872dd';
/** The ERC-1155 method, which also has an amount and data. */
export const NFT_SAFE_TRANSFER_FROM_FUNCTION_SIGNATURE = '0xf242432a';

export const UINT256_BN_MAX_VALUE = 2n ** 256n - 1n;

type TransferOptions = { toAddress?: string; amount?: string; fromAddress?: string; tokenId?: string };

const ADDRESS_AND_AMOUNT = parseAbiParameters('address, uint256');
const TRANSFER_OF_ONE = parseAbiParameters('address, address, uint256');
const TRANSFER_OF_SOME = parseAbiParameters('address, address, uint256, uint256, bytes');

/** Builds the call data of a transfer. `amount` and `tokenId` are hex strings: "10" is token 16. */
export function generateTransferData(
  type: string | undefined,
  { toAddress, amount, fromAddress, tokenId }: TransferOptions = {},
): Hex | undefined {
  if (!type) throw new TypeError('[transactions] type must be defined');
  switch (type) {
    case 'transfer':
      if (!toAddress || !amount) {
        throw new Error(`[transactions] 'toAddress' and 'amount' must be defined for 'type' transfer`);
      }
      return toCallData(
        TRANSFER_FUNCTION_SIGNATURE,
        encodeAbiParameters(ADDRESS_AND_AMOUNT, [toAddress as Hex, readHex(amount)]),
      );
    case 'transferFrom':
      return toCallData(
        TRANSFER_FROM_FUNCTION_SIGNATURE,
        encodeAbiParameters(TRANSFER_OF_ONE, [fromAddress as Hex, toAddress as Hex, readHex(tokenId)]),
      );
    case 'safeTransferFrom':
      return toCallData(
        NFT_SAFE_TRANSFER_FROM_FUNCTION_SIGNATURE,
        encodeAbiParameters(TRANSFER_OF_SOME, [
          fromAddress as Hex,
          toAddress as Hex,
          readHex(tokenId),
          readHex(amount),
          '0x',
        ]),
      );
    default:
      return undefined;
  }
}

/**
 * Builds the call data of an approval. With existing `data` its method is kept, so that `increaseAllowance` stays an
 * increase.
 */
export function generateApprovalData({
  spender,
  value,
  data,
}: {
  spender?: string;
  value?: string;
  data?: string;
}): Hex {
  if (!spender || !value) {
    throw new Error(`[transactions] 'spender' and 'value' must be defined for 'type' approve or increaseAllowance`);
  }
  return toCallData(
    data ? getFourByteSignature(data) : APPROVE_FUNCTION_SIGNATURE,
    encodeAbiParameters(ADDRESS_AND_AMOUNT, [spender as Hex, readHex(value)]),
  );
}

/** Replaces a transaction's allowance, given in whole tokens. A value above the maximum becomes unlimited. */
export function generateTxWithNewTokenAllowance<Params extends Pick<TransactionParams, 'data'>>(
  amount: string,
  decimals: number,
  spender: string,
  transaction: Params,
): Params {
  const wanted = toTokenMinimalUnit(amount, decimals);
  const value = (wanted > UINT256_BN_MAX_VALUE ? UINT256_BN_MAX_VALUE : wanted).toString(16);
  return { ...transaction, data: generateApprovalData({ spender, value, data: transaction.data }) };
}

/**
 * Returns recipient, decimal amount and hex amount for `transfer`; sender, recipient and decimal amount for
 * `transferFrom`.
 */
export function decodeTransferData(type: string, data: string): string[] | undefined {
  const words = [data.slice(10, 74), data.slice(74, 138), data.slice(138, 202)] as const;
  switch (type) {
    case 'transfer':
      return [toAddress(words[0]), toDecimal(words[1]), words[1]];
    case 'transferFrom':
      return [toAddress(words[0]), toAddress(words[1]), toDecimal(words[2])];
    default:
      return undefined;
  }
}

export function decodeApproveData(data: string): { spenderAddress: string; encodedAmount: string } {
  return { spenderAddress: toAddress(data.slice(10, 74)), encodedAmount: data.slice(74, 138) };
}

export function getFourByteSignature(data: string): Hex {
  return data.slice(0, 10).toLowerCase() as Hex;
}

/** Replaces the amount of an approval, given in whole tokens. Throws for data that approves no amount. */
export function updateApprovalAmount(data: Hex, amount: string, decimals: number): Hex {
  return withApprovalAmount(data, toTokenMinimalUnit(amount, decimals));
}

/** The token transfer of a transaction, or of a call in its batch. */
export function getTokenTransferData(transaction: TransactionMeta | undefined): { data: Hex; to: Hex } | undefined {
  const nested = transaction?.nestedTransactions?.find(({ type }) => isTokenTransfer(type));
  const { data, to } = nested ?? (isTokenTransfer(transaction?.type) ? transaction?.txParams : undefined) ?? {};
  return data && to ? { data, to } : undefined;
}

const toCallData = (selector: Hex, words: Hex): Hex => `${selector}${words.slice(2)}`;
const toAddress = (word: string): string => `0x${word.slice(-40)}`;
const toDecimal = (word: string): string => (word ? BigInt(`0x${word}`).toString() : '0');
