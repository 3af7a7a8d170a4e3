import { type Hex, isSameHex } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import { Engine } from '~/core/Engine';
import { calculateFee } from '../fees/calculateFee';
import { askAboutAccount } from './askAboutAccount';

/** The balance left after the highest possible cost of all pending payments; undefined when none is pending. */
export async function fetchUncommittedBalance(chainId: Hex, from: Hex): Promise<bigint | undefined> {
  const underWay = Engine.context.TransactionController.state.transactions.filter(
    (other) =>
      other.status === TransactionStatus.submitted && other.chainId === chainId && isSameHex(other.txParams.from, from),
  );
  if (underWay.length === 0) return undefined;
  const [balance, minedCount] = await Promise.all([
    askAboutAccount(chainId, 'eth_getBalance', from),
    askAboutAccount(chainId, 'eth_getTransactionCount', from),
  ]);

  // A payment and its replacements share a nonce, and only one of them is mined.
  const costByNonce = new Map<number, bigint>();
  for (const { layer1GasFee, nestedTransactions = [], txParams } of underWay) {
    const nonce = Number(txParams.nonce);
    const { maxFeeWei } = calculateFee({ ...txParams, layer1GasFee });
    const costWei = [txParams, ...nestedTransactions].reduce((sum, { value }) => sum + BigInt(value ?? 0), maxFeeWei);
    if (nonce >= Number(minedCount) && costWei > (costByNonce.get(nonce) ?? 0n)) costByNonce.set(nonce, costWei);
  }
  return [...costByNonce.values()].reduce((left, costWei) => left - costWei, BigInt(balance));
}
