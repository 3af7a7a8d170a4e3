import { wait } from '@nembra/controller-host';
import { DELEGATION_MANAGER_ABI, type DelegationEnvironment } from '@nembra/delegation-controller';
import { type Hex, isHex, isSameHex, QuantitySchema } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { encodeEventTopics, encodeFunctionData, parseAbi } from 'viem';
import { createProjectLogger } from '~/util/logger';
import { getDeleVantroEnvironment, getVigiloClient } from '~/util/transactions';
import { askNode, getLatestBlock, type Network } from './askNode';
import { RelayExpiredError } from './errors';

const log = createProjectLogger('delegation-publish-hook');

const POLL_MS = 1_000;
const LATE_POLL_MS = 10_000;
const EAGER_POLLS = 300;
/** More blocks than any chain makes while a delegation is valid. Nodes refuse to search more. */
const SEARCHED_BLOCKS = 2_000n;

const HexSchema = v.custom<Hex>((value) => typeof value === 'string' && isHex(value));
const HashSchema = v.custom<Hex>((value) => typeof value === 'string' && isHex(value) && value.length === 66);
const LogsSchema = v.array(v.object({ transactionHash: HashSchema }));
const ReceiptSchema = v.nullish(
  v.object({ status: QuantitySchema, logs: v.array(v.object({ address: HexSchema, topics: v.array(HexSchema) })) }),
);

/**
 * Waits until the chain shows the outcome of a signed delegation, whatever the relay says. Resolves with the hash of
 * the transaction that used it, and throws once no block can contain it any more.
 */
export async function followDelegation(
  { id, chainId, relay, txParams }: TransactionMeta,
  { signal, ...network }: Network & { signal: AbortSignal },
): Promise<Hex> {
  const delegation = relay?.delegation;
  if (!delegation) throw new Error('The transaction was not given to a relay');
  const environment = getDeleVantroEnvironment(Number(chainId));
  const { DelegationManager: manager } = environment;

  const topics = encodeEventTopics({
    abi: DELEGATION_MANAGER_ABI,
    eventName: 'RedeemedDelegation',
    args: { delegator: txParams.from, delegationHash: delegation.hash },
  });
  const findUse = async (latest: Hex): Promise<Hex | undefined> => {
    const last = BigInt(delegation.fromBlock) + SEARCHED_BLOCKS;
    const toBlock: Hex = last < BigInt(latest) ? `0x${last.toString(16)}` : latest;
    const filter = { address: manager, fromBlock: delegation.fromBlock, toBlock, topics };
    const logs = await askNode(network, 'eth_getLogs', [filter], LogsSchema).catch(() => []);
    return logs[0]?.transactionHash ?? askRelay();
  };
  /** Used when a node cannot search logs. The relay's answer only counts if the transaction's own logs confirm it. */
  const askRelay = async (): Promise<Hex | undefined> => {
    if (!relay.uuid) return undefined;
    const { transactions } = await getVigiloClient().getSmartTransaction(chainId, relay.uuid);
    const hash = transactions[0]?.hash;
    const receipt = hash && (await askNode(network, 'eth_getTransactionReceipt', [hash], ReceiptSchema));
    const isUse = receipt?.logs.some(
      ({ address, topics }) => isSameHex(address, manager) && isSameHex(topics[3], delegation.hash),
    );
    return isUse ? hash : undefined;
  };

  for (let looks = 0; ; looks += 1) {
    if (signal.aborted) throw new Error('Nobody follows this payment any more');
    if (network.messenger.call('TransactionController:getTransactions', { searchCriteria: { id } }).length === 0) {
      throw new Error('The transaction was withdrawn');
    }
    try {
      const { number, timestamp } = await getLatestBlock(network);
      const isUsed = await isDelegationUsed(delegation.hash, { ...network, block: number, environment });
      const hash = isUsed ? await findUse(number) : undefined;
      if (hash) return hash;
      // The contracts refuse the delegation in every later block.
      if (!isUsed && timestamp >= delegation.expiresAt) throw new RelayExpiredError();
    } catch (error) {
      if (error instanceof RelayExpiredError) throw error;
      log('The chain does not tell yet what became of a payment', id, error);
    }
    await wait(looks < EAGER_POLLS ? POLL_MS : LATE_POLL_MS);
  }
}

const COUNT_ABI = parseAbi(['function callCounts(address manager, bytes32 delegationHash) view returns (uint256)']);
/** A returned 32-byte word, with its leading zeros. */
const QuantityWord = v.pipe(v.string(), v.regex(/^0x[\da-f]{64}$/i));

/** Whether a delegation was used up to a block. */
async function isDelegationUsed(
  hash: Hex,
  { block, environment, ...network }: Network & { block: Hex; environment: DelegationEnvironment },
): Promise<boolean> {
  const { DelegationManager, caveatEnforcers } = environment;
  const data = encodeFunctionData({ abi: COUNT_ABI, args: [DelegationManager, hash] });
  const call = { to: caveatEnforcers.LimitedCallsEnforcer, data };
  return BigInt(await askNode(network, 'eth_call', [call, block], QuantityWord)) !== 0n;
}
