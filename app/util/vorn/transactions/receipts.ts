/*
 * Fetches the receipt of a payment and derives from it the proof that the payment was made. The
 * search goes from the given node to the wallet's records and on to the chain's other endpoints,
 * with a time limit on each node request. Errors in the fallback places are swallowed, so only the
 * failure of the given node can reach the caller. The proof settles the hash first, then a failed
 * status, then the logs, and so reports the earliest problem.
 */
import { withTimeLimit } from '@nembra/controller-host';
import type { Provider } from '@nembra/network-controller';
import { areAddressesEqual, type Hex, isHex, isRecord, isSameHex } from '@nembra/primitives';
import { isHash } from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import { requireAddress, requirePositive } from './buildTransactions';
import { VornTransactionFailedError } from './errors';

/** The transfer event by which the back end books a payment. */
export type VornTransferProof = { txHash: Hex; logIndex: number };

const REQUEST_TIMEOUT_MS = 20_000;
/** The hash of `Transfer(address,address,uint256)`. */
const TRANSFER_TOPIC = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';

export function getVornReceiptStatus(receipt: unknown): 'success' | 'failed' | undefined {
  if (!isRecord(receipt)) return undefined;
  const { status } = receipt;
  // Without the type test, an array such as ['0x1'] would turn into the text 0x1 and count as a
  // success.
  const isReadable = ['number', 'bigint', 'string'].includes(typeof status);
  const text = isReadable ? String(status).toLowerCase() : '';
  if (text === '0x1' || text === '1') return 'success';
  // A missing or unknown status is not a failure: the proof then depends on the logs alone.
  return text === '0x0' || text === '0' ? 'failed' : undefined;
}

/** Finds the matching transfer in a receipt. Of two equal ones, the first counts. */
export function getVornTransferProofFromReceipt(
  receipt: unknown,
  token: string,
  sender: string,
  recipient: string,
  amountRaw: bigint,
  expectedHash?: string,
): VornTransferProof {
  requireAddress(token, 'transfer token');
  requireAddress(sender, 'transfer sender');
  requireAddress(recipient, 'transfer recipient');
  requirePositive(amountRaw);
  if (!isRecord(receipt)) throw new Error('VORN transfer receipt is unavailable');
  // The receipt's own hash comes first, and the expected one only fills in when the receipt has
  // none.
  const given = typeof receipt.transactionHash === 'string' ? receipt.transactionHash : expectedHash;
  const txHash = given?.toLowerCase();
  if (!isHash(txHash) || (expectedHash && !isSameHex(txHash, expectedHash))) {
    throw new Error('VORN transfer receipt hash is invalid');
  }
  // This must come before the logs are searched. A reverted transaction has no logs, so it would
  // otherwise be reported as a missing transfer, which `submitVornTokenTransfer` treats as pending
  // and not as failed.
  if (getVornReceiptStatus(receipt) === 'failed') throw new VornTransactionFailedError(txHash);
  if (!Array.isArray(receipt.logs)) throw new Error('VORN transfer receipt logs are unavailable');

  // Any contract can emit an event with the same topics and data, so the log's address must be the
  // token's. The amount must be equal: a transfer of 6n does not prove a payment of 5n.
  const transfer = receipt.logs.find(
    (log) =>
      isRecord(log) &&
      areAddressesEqual(String(log.address), token) &&
      Array.isArray(log.topics) &&
      isSameHex(String(log.topics[0]), TRANSFER_TOPIC) &&
      isTopicOf(log.topics[1], sender) &&
      isTopicOf(log.topics[2], recipient) &&
      toBigInt(log.data) === amountRaw,
  );
  if (!transfer) throw new Error('Matching VORN ERC-20 transfer event was not found');
  // An index that is missing or unreadable becomes -1 and fails the range test below. Index 0 is
  // valid.
  const logIndex = Number(toBigInt(transfer.logIndex) ?? -1n);
  if (!Number.isSafeInteger(logIndex) || logIndex < 0) throw new Error('VORN transfer event index is invalid');
  return { txHash, logIndex };
}

/**
 * Looks for a receipt at the given node, then in the wallet's own records, then at the chain's other nodes. Undefined
 * if none has it; throws instead if the given node has failed.
 */
export async function getVornTransactionReceipt(
  provider: Provider,
  hash: string,
  chainId?: Hex,
): Promise<object | undefined> {
  let failure: unknown;
  try {
    const receipt = await requestReceipt(provider, hash);
    // An empty answer is no failure: the node may not know the transaction yet, so the search goes
    // on.
    if (receipt) return receipt;
  } catch (error) {
    failure = error;
  }
  // Without a chain id, the wallet's records are matched by hash alone and no other node is asked.
  const other =
    getVornTransactionControllerReceipt(hash, chainId) ??
    (chainId && (await findReceiptAtOtherNodes(provider, hash, chainId)));
  // If the given node answered without a receipt, there is no failure to throw, and the caller
  // gets undefined as "not there yet".
  if (!other && failure) throw failure;
  return other;
}

/** Limits a request's time, so that a node that does not respond cannot block a payment. */
export function withProviderRequestTimeout<Result>(
  request: () => Promise<Result>,
  message = 'VORN provider request timed out',
): Promise<Result> {
  // Starting the request inside `then` turns an error that it throws at once into a rejection, so
  // callers have one kind of failure to handle.
  return withTimeLimit(Promise.resolve().then(request), REQUEST_TIMEOUT_MS, () => {
    throw new Error(message);
  });
}

function getVornTransactionControllerReceipt(hash: string, chainId: Hex | undefined): object | undefined {
  try {
    const records = EngineHolder.context.TransactionController.getTransactions({
      searchCriteria: { hash: (value: unknown) => isSameHex(value as Hex | undefined, hash) },
    });
    // A stored receipt counts only if it can settle the payment, by its logs or by a failed
    // status. A less complete one is passed over, so that other nodes are still asked.
    return records
      .filter((record) => !chainId || isSameHex(record.chainId, chainId))
      .map(({ txReceipt }) => txReceipt)
      .find(
        (receipt) =>
          receipt &&
          (!receipt.transactionHash || isSameHex(receipt.transactionHash, hash)) &&
          (Array.isArray(receipt.logs) || getVornReceiptStatus(receipt) === 'failed'),
      );
  } catch {
    return undefined;
  }
}

async function findReceiptAtOtherNodes(asked: Provider, hash: string, chainId: Hex): Promise<object | undefined> {
  try {
    const { NetworkController } = EngineHolder.context;
    // The endpoints are asked one after another, and one that fails is skipped. Each can take two
    // requests of up to 20 seconds, so a row of silent nodes adds up to 40 seconds apiece.
    for (const { networkClientId } of NetworkController.getNetworkConfigurationByChainId(chainId)?.rpcEndpoints ?? []) {
      const receipt = await askOtherNode(networkClientId, { asked, hash, chainId }).catch(() => undefined);
      if (receipt) return receipt;
    }
  } catch {
    // Without the list of RPC endpoints, no other node can be asked.
  }
  return undefined;
}

async function askOtherNode(
  networkClientId: string | undefined,
  { asked, hash, chainId }: { asked: Provider; hash: string; chainId: Hex },
): Promise<object | undefined> {
  if (!networkClientId) return undefined;
  const { provider } = EngineHolder.context.NetworkController.getNetworkClientById(networkClientId);
  // The given node has already been asked, so it is not asked again.
  if (!provider || provider === asked) return undefined;
  const answer = await withProviderRequestTimeout(() => provider.request({ method: 'eth_chainId', params: [] }));
  // An endpoint listed for this chain may serve another one, so its own answer decides. The ids
  // are compared as numbers, which makes '0x01' equal to '0x1'.
  const isThatChain = typeof answer === 'string' && isHex(answer) && BigInt(answer) === BigInt(chainId);
  return isThatChain ? requestReceipt(provider, hash) : undefined;
}

async function requestReceipt(provider: Provider, hash: string): Promise<object | undefined> {
  const request = () => provider.request({ method: 'eth_getTransactionReceipt', params: [hash] });
  const receipt = await withProviderRequestTimeout(request, 'VORN receipt request timed out');
  return isRecord(receipt) ? receipt : undefined;
}

/**
 * An indexed address is padded on the left to 32 bytes: after 0x come 24 digits of padding and
 * then the 40 digits of the address.
 */
const isTopicOf = (topic: unknown, address: string) =>
  typeof topic === 'string' && /^0x[0-9a-f]{64}$/i.test(topic) && areAddressesEqual(`0x${topic.slice(-40)}`, address);

function toBigInt(value: unknown): bigint | undefined {
  try {
    // `BigInt` turns an empty string into 0n, so empty text is excluded here. Text such as '0x'
    // and fractions such as 1.5 make it throw, which also ends as undefined.
    const isReadable = typeof value === 'number' || typeof value === 'bigint' || (typeof value === 'string' && value);
    return isReadable ? BigInt(value) : undefined;
  } catch {
    return undefined;
  }
}
