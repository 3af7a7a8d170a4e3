/*
 * Searches the chain's logs for delegations of an account that were redeemed after a given block,
 * and turns them into the calls they made. Logs whose delegation hash belongs to a transaction
 * known to this wallet are removed first. The remaining transactions are then fetched and decoded,
 * and their executions are returned as one flat list.
 */
import { DELEGATION_MANAGER_ABI, decodeRedeemDelegations } from '@nembra/delegation-controller';
import { type Hex, isHex, isSameHex, toHex } from '@nembra/primitives';
import type { AskedCall, RelayedCallsRequest, TransactionMeta } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { encodeEventTopics } from 'viem';
import { createProjectLogger } from '~/util/logger';
import { findDelegationEnvironment } from '~/util/transactions';
import { askNode, type Network } from './askNode';

const log = createProjectLogger('relayed-calls');

const HexSchema = v.custom<Hex>((value) => typeof value === 'string' && isHex(value));
const LogsSchema = v.array(v.object({ topics: v.array(HexSchema), transactionHash: HexSchema }));
const TransactionSchema = v.object({ input: HexSchema });

const getRelayedHash = ({ relay }: TransactionMeta): Hex | undefined => relay?.delegation?.hash;

/**
 * Finds the calls that a relay has made for an account since a block, and that this phone did not request: another
 * phone with the same account did.
 */
export async function findRelayedCalls(
  { after, chainId, from, networkClientId }: RelayedCallsRequest,
  messenger: Network['messenger'],
): Promise<AskedCall[]> {
  const network = { messenger, networkClientId };
  const manager = findDelegationEnvironment(Number(chainId))?.DelegationManager;
  // Without a delegation manager on this chain there is no contract whose logs could be searched.
  if (!manager) return [];
  const topics = encodeEventTopics({
    abi: DELEGATION_MANAGER_ABI,
    eventName: 'RedeemedDelegation',
    args: { delegator: from },
  });
  // The block `after` itself is excluded: 16 gives a search from `0x11`.
  const filter = { address: manager, fromBlock: toHex(BigInt(after) + 1n), toBlock: 'latest', topics };
  const logs = await askNode(network, 'eth_getLogs', [filter], LogsSchema);
  const own = network.messenger.call('TransactionController:getTransactions').map(getRelayedHash);
  // The fourth topic holds the delegation's hash, the same value that a relayed transaction stores
  // in `relay.delegation.hash`.
  const others = logs.filter(({ topics }) => !own.some((hash) => isSameHex(hash, topics[3])));
  // One transaction can emit several of these logs. Without the set it would be read once per log,
  // and its calls would be listed repeatedly.
  const hashes = new Set(others.map(({ transactionHash }) => transactionHash));
  const calls = await Promise.all([...hashes].map((hash) => readCalls(hash, from, network)));
  return calls.flat();
}

async function readCalls(hash: Hex, account: Hex, network: Network): Promise<AskedCall[]> {
  // Outside the `try` on purpose of the result: a failed request rejects the whole search, whereas
  // input that cannot be decoded only leaves out this one transaction.
  const { input } = await askNode(network, 'eth_getTransactionByHash', [hash], TransactionSchema);
  try {
    // A single transaction may redeem delegations of several accounts, so those of other
    // delegators are removed.
    const redeemed = decodeRedeemDelegations(input).filter(({ delegator }) => isSameHex(delegator, account));
    return redeemed.flatMap(({ executions }) =>
      executions.map(({ callData, target, value }) => ({ to: target, data: callData, value: toHex(value) })),
    );
  } catch (error) {
    // A relay may also have put the call inside one of its own.
    log('A relayed transaction cannot be read', hash, error);
    return [];
  }
}
