/*
 * Works out a transaction's fee from three node answers: its receipt, the transaction itself and
 * its block. The notification is first reduced to the few facts the queries need, and one without
 * them is refused before any request. Amounts stay bigint in wei until they are written as text in
 * ether or gwei. The helpers at the end throw on a missing answer or field, so no partial result
 * is returned.
 */
import type { Provider } from '@nembra/network-controller';
import { isOnChainNotification, type ProcessedNotification } from '@nembra/notification-services-controller';
import { fromTokenMinimalUnitString, type Hex, isObject, readAmount, toErrorMessage, toHex } from '@nembra/primitives';
import { getProviderByChainId } from '~/util/networks';
import { formatAmount } from './amounts';

export type NetworkFees = {
  transactionFeeInEth: string;
  transactionFeeInUsd: string;
  gasLimit: number;
  gasUsed: number;
  /** In gwei; null if the chain has no base fee. */
  baseFee: string | null;
  priorityFee: string | null;
  maxFeePerGas: string | null;
  chainId: Hex;
};

const ETHER_DECIMALS = 18;
const GWEI_DECIMALS = 9;

/**
 * Serves as a test and as a reader: undefined means that the fees cannot be fetched. The ids are
 * converted to hex for the provider lookup and the block query.
 */
export function hasNetworkFeeFields(notification: ProcessedNotification) {
  if (!isOnChainNotification(notification) || !('isRead' in notification)) return undefined;
  const { chain_id: chainId, tx_hash: hash, block_number: block, data } = notification.payload;
  if (!chainId || !hash || !block || !data.network_fee) return undefined;
  return { chainId: toHex(chainId), hash, block: toHex(block), price: data.network_fee.native_token_price_in_usd };
}

/** Reads from the chain what a notification's transaction has cost. */
export async function getNetworkFees(notification: ProcessedNotification): Promise<NetworkFees> {
  const facts = hasNetworkFeeFields(notification);
  if (!facts) throw new Error('Invalid notification type');
  const { chainId, hash, block: blockNumber, price } = facts;
  const provider = getProviderByChainId(chainId);
  if (!provider) throw new Error(`No provider found for chainId ${chainId}`);
  try {
    // The queries do not depend on each other and run together; the first that fails rejects them
    // all.
    const [receipt, transaction, block] = await Promise.all([
      ask(provider, 'eth_getTransactionReceipt', [hash]),
      ask(provider, 'eth_getTransactionByHash', [hash]),
      ask(provider, 'eth_getBlockByNumber', [blockNumber, false]),
    ]);
    const gasUsed = need(receipt, 'gasUsed');
    // The price per gas that was really paid, not the sender's limit. With 21000 gas at 20 gwei
    // the fee is 420000 gwei, or 0.00042 ether; at a price of 2000 that gives 0.84.
    const gasPrice = need(receipt, 'effectiveGasPrice');
    // May be undefined, unlike the required fields above. The priority fee is the paid price less
    // this one, 20 - 18 = 2 gwei for example, so without a base fee both become null.
    const baseFee = readAmount(block.baseFeePerGas);
    const maxFee = readAmount(transaction.maxFeePerGas);
    const toGwei = (wei: bigint | undefined) =>
      wei === undefined ? null : fromTokenMinimalUnitString(String(wei), GWEI_DECIMALS);
    // A rollup charges its layer 1 fee beside the gas.
    const feeWei = gasUsed * gasPrice + (readAmount(receipt.l1Fee) ?? 0n);
    const feeInEth = fromTokenMinimalUnitString(String(feeWei), ETHER_DECIMALS);
    return {
      transactionFeeInEth: feeInEth,
      transactionFeeInUsd: formatAmount(Number(feeInEth) * Number(price), { decimalPlaces: 4 }),
      gasLimit: Number(need(transaction, 'gas')),
      gasUsed: Number(gasUsed),
      baseFee: toGwei(baseFee),
      priorityFee: toGwei(baseFee === undefined ? undefined : gasPrice - baseFee),
      maxFeePerGas: toGwei(maxFee),
      chainId,
    };
  } catch (error) {
    // Adds the chain to failures of the queries and of the calculation. The two checks before the
    // `try` throw their own messages unchanged.
    throw new Error(`Error fetching network fees for chainId ${chainId}: ${toErrorMessage(error)}`);
  }
}

async function ask(provider: Provider, method: string, params: unknown[]): Promise<Record<string, unknown>> {
  const answer = await provider.request<unknown>({ method, params: params as never });
  // Nodes answer null for a transaction they do not know, so this stops before a field is read
  // from it.
  if (!isObject(answer)) throw new Error(`The node knows no answer to ${method}`);
  return answer;
}

/**
 * Compares with undefined and not by truthiness, so an amount of zero is accepted.
 */
function need(answer: Record<string, unknown>, field: string): bigint {
  const amount = readAmount(answer[field]);
  if (amount === undefined) throw new Error(`The node did not tell the ${field}`);
  return amount;
}
