import type { Provider } from '@nembra/network-controller';
import { areAddressesEqual, type Hex, isSameHex, toHex } from '@nembra/primitives';
import {
  getVornPaymentLegs,
  isFinalVornStatus,
  VORN_TOKEN_ABI,
  type VornOrder,
  type VornPaymentLeg,
} from '@nembra/vorn-protocol';
import { encodeEventTopics, parseEventLogs } from 'viem';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import { getVornOrders } from '~/util/vorn';
import {
  readVornBlock,
  VornTransactionPendingError,
  type VornTransferProof,
  withProviderRequestTimeout,
} from '~/util/vorn/transactions';
import type { WorkflowFrame } from './WorkflowFrame';

type Sent = VornTransferProof & { blockNumber: Hex };

/**
 * Finds the payment of a leg that another phone with this wallet has made and the back end does not know yet. Without
 * this check the leg would be paid twice. Throws a pending error while the payment could also belong to another open
 * order.
 */
export async function findOthersPayment(
  frame: WorkflowFrame,
  order: VornOrder,
  leg: VornPaymentLeg,
): Promise<VornTransferProof | undefined> {
  const { config, wallet } = frame.context;
  const { provider } = await requireVornNetworkClient(config, true);
  const beganAt = Math.floor(Date.parse(order.createdAt) / 1000);
  const sent = await listTransfers(provider, leg, wallet, beganAt);
  if (sent.length === 0) return undefined;

  const { orders } = await frame.withWorkflowSession((session) => getVornOrders(config, session));
  const all = orders.flatMap((one) => getVornPaymentLegs(one, config.usdtDecimals).map((part) => ({ one, part })));
  // The other phone may book its payment of this leg during the search. Such a payment still counts.
  const isThisLeg = (one: VornOrder, part: VornPaymentLeg) => one.id === order.id && part.assetId === leg.assetId;
  const isForAnother = ({ txHash }: Sent) =>
    all.some(({ one, part }) => !isThisLeg(one, part) && isSameHex(part.txHash, txHash));
  for (const { blockNumber, ...proof } of sent.filter((transfer) => !isForAnother(transfer))) {
    if ((await readVornBlock(provider, blockNumber)).timeSeconds < beganAt) continue;
    const isContested = all.some(
      ({ one, part }) =>
        one.id !== order.id && !isFinalVornStatus(one.status) && !part.txHash && paysTheSame(part, leg),
    );
    if (isContested) throw new VornTransactionPendingError(proof.txHash);
    return proof;
  }
  return undefined;
}

const paysTheSame = (one: VornPaymentLeg, other: VornPaymentLeg) =>
  areAddressesEqual(one.tokenAddress, other.tokenAddress) &&
  areAddressesEqual(one.collectionAddress, other.collectionAddress) &&
  one.amountRaw === other.amountRaw;

/**
 * Returns the wallet's transfers since `since`, in seconds since 1970. Blocks are at least a second apart, so the
 * search may start earlier than needed.
 */
async function listTransfers(
  provider: Provider,
  { tokenAddress, collectionAddress, amountRaw }: VornPaymentLeg,
  from: Hex,
  since: number,
): Promise<Sent[]> {
  const newest = await readVornBlock(provider);
  const fromBlock = toHex(Math.max(0, newest.number - Math.max(0, newest.timeSeconds - since)));
  const args = { from, to: collectionAddress as Hex };
  const topics = encodeEventTopics({ abi: VORN_TOKEN_ABI, eventName: 'Transfer', args });
  const filter = { address: tokenAddress, fromBlock, toBlock: 'latest', topics };
  // The node has just returned its newest block, so it works. If it does not search that many blocks, only the back
  // end's data is used.
  const logs = await withProviderRequestTimeout(() =>
    provider.request({ method: 'eth_getLogs', params: [filter] }),
  ).catch(() => undefined);
  if (!Array.isArray(logs)) return [];
  return parseEventLogs({ abi: VORN_TOKEN_ABI, eventName: 'Transfer', logs })
    .filter(({ args: { value } }) => value === BigInt(amountRaw))
    .map(({ blockNumber, logIndex, transactionHash }) => ({
      blockNumber: toHex(BigInt(blockNumber)),
      logIndex: Number(logIndex),
      txHash: transactionHash,
    }));
}
