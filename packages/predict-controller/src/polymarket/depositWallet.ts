import { Mutex, RequestTimeoutError, wait } from '@nembra/controller-host';
import { type Hex, isHex, isObject, toChecksumAddress, toHex } from '@nembra/primitives';
import { pad } from 'viem';
import { ensureError } from '../errors';
import type { PredictSigner } from '../types/signer';
import { readNewestBlock } from './chain';
import { type ApiKeyCreds, getL2Headers } from './clobAuth';
import { MATIC_CONTRACTS_V2, POLYGON_MAINNET_CHAIN_ID } from './contracts';
import { DEPOSIT_WALLET_FACTORY_ADDRESS } from './depositWalletAddress';
import { fetchWithTimeout } from './fetchWithTimeout';
import { getPolymarketPlatform, log } from './platform';
import type { PolymarketProtocol } from './protocol';
import { postRelayerProxy, RelayerRefusal } from './relayer';
import { getNonce } from './safe';
import { signTypedData } from './signing';

/** `value` is decimal text, in wei. */
export type DepositWalletCall = { target: Hex; value: string; data: Hex };
export type DepositWalletBatch = {
  signer: PredictSigner;
  walletAddress: Hex;
  calls: readonly DepositWalletCall[];
  /** Called before each attempt to send the batch, since each has a signature of its own. */
  onSigned?: (mark: DepositWalletBatchMark) => Promise<void>;
  /** Called once the relayer has the batch, or may have it. */
  onHandedOver?: (mark: DepositWalletBatchMark, transactionID: string) => Promise<void>;
  /** Set it for payments: if one is reported as failed too early, the user would send it again. */
  isFollowed?: boolean;
  /** The attempts that the relayer has refused. */
  refused?: RefusedAttempt[];
};
type RefusedAttempt = { nonce: string; mark: DepositWalletBatchMark };
/**
 * What is needed to find a batch on the chain. It does not contain the full signature, so nobody can send the batch
 * with it.
 */
export type DepositWalletBatchMark = {
  wallet: Hex;
  /** The first half of the signature, which is part of the transaction's data. */
  mark: Hex;
  fromBlock: Hex;
  /** In seconds. The relayer accepts no batch after that. */
  expiresAt: number;
  /** Absent from batches that an earlier version of the app has signed. */
  nonce?: string;
};
type Polling = { maxPolls?: number; pollIntervalMs?: number };

export const DEPOSIT_WALLET_DOMAIN = { name: 'DepositWallet', version: '1' } as const;
/** Long enough for a difference between the clocks of the relayer and the chain. */
const BATCH_LIFE_S = 600;
const MAX_POLLS = 20;
const POLL_INTERVAL_MS = 1000;
const FAILED_STATES = ['STATE_FAILED', 'STATE_INVALID'];
const UNDER_WAY_STATES = ['STATE_NEW', 'STATE_EXECUTED'];
const COMPLETED_STATES = ['STATE_MINED', 'STATE_CONFIRMED'];
const EAGER_POLLS = 60;
const LATE_POLL_INTERVAL_MS = 10_000;
/** A batch that was sent in time can still wait for its block. */
const LATE_ARRIVAL_S = 120;
/** More blocks than the chain usually makes while a batch can arrive; nodes refuse larger searches. */
const SEARCHED_BLOCKS = 2000n;
/** The node that searches may not know the newest blocks yet. */
const OVERLAP_BLOCKS = 100n;
const WALLET_BUSY_ATTEMPTS = 5;
const WALLET_BUSY_DELAY_MS = 3000;
const TURN_PATIENCE_MS = 60_000;
const LONGEST_TURN_MS = (BATCH_LIFE_S + LATE_ARRIVAL_S) * 1000;
/** The node may be a block behind the relayer's. */
const LOOKS_AFTER_REFUSAL = 3;

/** Signs calls of the wallet as its owner and sends them to the relayer, which pays the gas. */
export async function executeDepositWalletBatch(batch: DepositWalletBatch): Promise<unknown> {
  return (await submitBatch(batch)).answer;
}

async function submitBatch({ signer, walletAddress, calls, onSigned, refused = [] }: DepositWalletBatch) {
  if (calls.length === 0) throw new Error('Deposit wallet batch requires at least one call');
  const nonce = await getDepositWalletNonce(signer.address);
  // With the same nonce, the wallet runs only one of two attempts. With another one, it would run both.
  const earlier = await findTakenAttempt(refused.filter((attempt) => attempt.nonce !== nonce));
  if (earlier) return { mark: earlier, answer: undefined };
  const { number: fromBlock, timestamp } = await readNewestBlock();
  const deadline = String(timestamp + BATCH_LIFE_S);
  const signature = await signTypedData(signer, {
    domain: {
      ...DEPOSIT_WALLET_DOMAIN,
      chainId: POLYGON_MAINNET_CHAIN_ID,
      verifyingContract: toChecksumAddress(walletAddress),
    },
    types: {
      EIP712Domain: [
        { name: 'name', type: 'string' },
        { name: 'version', type: 'string' },
        { name: 'chainId', type: 'uint256' },
        { name: 'verifyingContract', type: 'address' },
      ],
      Call: [
        { name: 'target', type: 'address' },
        { name: 'value', type: 'uint256' },
        { name: 'data', type: 'bytes' },
      ],
      Batch: [
        { name: 'wallet', type: 'address' },
        { name: 'nonce', type: 'uint256' },
        { name: 'deadline', type: 'uint256' },
        { name: 'calls', type: 'Call[]' },
      ],
    },
    primaryType: 'Batch',
    message: { wallet: walletAddress, nonce, deadline, calls },
  });
  const body = {
    type: 'WALLET',
    from: signer.address,
    to: DEPOSIT_WALLET_FACTORY_ADDRESS,
    nonce,
    signature,
    depositWalletParams: { depositWallet: walletAddress, deadline, calls },
  };
  const mark: DepositWalletBatchMark = {
    wallet: walletAddress,
    mark: signature.slice(0, 66) as Hex,
    fromBlock,
    expiresAt: Number(deadline),
    nonce,
  };
  await onSigned?.(mark);
  try {
    return { mark, answer: await postRelayerProxy({ path: '/submit', method: 'POST', body }) };
  } catch (error) {
    if (error instanceof RelayerRefusal) {
      refused.push({ nonce, mark });
      const taken = isWalletBusy(error) ? undefined : await findTakenAttempt(refused);
      if (!taken) throw error;
      return { mark: taken, answer: undefined };
    }
    // Without an answer, the relayer may still have the batch.
    log('Nobody knows yet whether a batch was taken', error);
    return { mark, answer: undefined };
  }
}

/**
 * Finds a refused attempt that was carried out all the same: Android may send a request twice, and the relayer then takes
 * the first copy and refuses the second one.
 */
async function findTakenAttempt(refused: readonly RefusedAttempt[]): Promise<DepositWalletBatchMark | undefined> {
  for (let look = 1; refused.length > 0 && look <= LOOKS_AFTER_REFUSAL; look++) {
    if (look > 1) await wait(POLL_INTERVAL_MS);
    for (const { mark } of refused) {
      if (await findBatchOnChain(mark).catch(() => undefined)) return mark;
    }
  }
  return undefined;
}

const isWalletBusy = (error: unknown): boolean =>
  error instanceof RelayerRefusal && error.message.toLowerCase().includes('wallet busy');

async function getDepositWalletNonce(owner: Hex): Promise<string> {
  const query = { address: owner, type: 'WALLET' };
  const answer = await postRelayerProxy({ path: '/nonce', method: 'GET', query });
  const nonce = String(isObject(answer) ? answer.nonce : undefined);
  if (!/^\d+$/.test(nonce)) throw new Error('Polymarket relayer returned no nonce');
  return nonce;
}

/** Thrown when the relayer accepted the batch, but it failed. */
class FailedBatch extends Error {
  override readonly name = 'FailedBatch';
}

type RelayerTransaction = { state?: string; transactionHash?: Hex };

async function readRelayerTransaction(id: string): Promise<RelayerTransaction> {
  const answer = await postRelayerProxy({ path: '/transaction', method: 'GET', query: { id } });
  const record: unknown = Array.isArray(answer) ? answer[0] : answer;
  if (!isObject(record)) return {};
  const { state, transactionHash } = record;
  return {
    ...(typeof state === 'string' && { state }),
    ...(isHex(transactionHash) && transactionHash.length === 66 && { transactionHash }),
  };
}

export async function waitForDepositWalletTransaction({
  transactionID,
  requireCompletion = false,
  maxPolls = MAX_POLLS,
  pollIntervalMs = POLL_INTERVAL_MS,
}: Polling & { transactionID: string; requireCompletion?: boolean }): Promise<Hex> {
  for (let poll = 1; poll <= maxPolls; poll++) {
    const { state = '', transactionHash } = await readRelayerTransaction(transactionID);
    if (FAILED_STATES.includes(state)) {
      throw new FailedBatch(`Polymarket deposit wallet relayer transaction ${transactionID} ${state}`);
    }
    if (transactionHash && (!requireCompletion || COMPLETED_STATES.includes(state))) return transactionHash;
    if (poll < maxPolls) await wait(pollIntervalMs);
  }
  throw new RequestTimeoutError(`Timed out waiting for Polymarket deposit wallet relayer transaction ${transactionID}`);
}

/**
 * Resolves to the hash of the transaction with the calls. If the relayer stops answering, the transaction is searched
 * on the chain by its signature.
 */
export async function executeDepositWalletBatchAndWaitForCompletion(batch: DepositWalletBatch): Promise<Hex> {
  const { answer, mark } = await submitBatch(batch);
  const transactionID = isObject(answer) && typeof answer.transactionID === 'string' ? answer.transactionID : '';
  await batch
    .onHandedOver?.(mark, transactionID)
    .catch((error) => log('A batch is on its way, and its record does not say so', error));
  if (batch.isFollowed) return followDepositWalletBatch(mark, transactionID);
  let silence: Error | undefined;
  if (answer !== undefined) {
    try {
      if (!transactionID) throw new Error('Polymarket deposit wallet batch response missing transactionID');
      return await waitForDepositWalletTransaction({ transactionID, requireCompletion: true });
    } catch (error) {
      if (error instanceof FailedBatch) throw error;
      // A refused status request says nothing about the batch, and is no reason to send it again.
      if (!(error instanceof RelayerRefusal)) silence = ensureError(error);
    }
  }
  const hash = await waitForBatchOnChain(mark);
  if (hash) return hash;
  throw silence ?? new RequestTimeoutError('Nobody knows whether Polymarket has carried out a deposit wallet batch');
}

async function waitForBatchOnChain(mark: DepositWalletBatchMark): Promise<Hex | undefined> {
  for (let poll = 1; poll <= MAX_POLLS; poll++) {
    const hash = await findBatchOnChain(mark).catch(() => undefined);
    if (hash) return hash;
    await wait(POLL_INTERVAL_MS);
  }
  return undefined;
}

/**
 * Waits for the hash of a batch, and rejects once the batch has failed or can no longer arrive. Until then, one that
 * was sent may still arrive, even if the relayer reports it as failed, and the user would have paid twice. On a congested
 * chain that can be long after its deadline.
 */
export async function followDepositWalletBatch(mark: DepositWalletBatchMark, transactionID?: string): Promise<Hex> {
  let { fromBlock } = mark;
  /** In seconds, since when nothing has suggested that the batch can still arrive. */
  let overSince: number | undefined;
  for (let poll = 1; ; poll++) {
    let lateAt: number | undefined;
    let isOvertaken = false;
    try {
      const { number, timestamp } = await readNewestBlock();
      const hash = await findBatchOnChain({ ...mark, fromBlock });
      if (hash) return hash;
      if (BigInt(number) > BigInt(fromBlock) + SEARCHED_BLOCKS) {
        fromBlock = toHex(BigInt(fromBlock) + SEARCHED_BLOCKS - OVERLAP_BLOCKS);
        continue;
      }
      if (timestamp > mark.expiresAt + LATE_ARRIVAL_S) {
        lateAt = timestamp;
        isOvertaken = await isNonceUsed(mark);
      }
    } catch (error) {
      log('The chain does not tell yet what became of a batch', error);
    }
    const { hash, isUnderWay } = await askRelayer(transactionID, mark);
    if (hash) return hash;
    if (lateAt !== undefined) {
      overSince = isOvertaken || !isUnderWay ? (overSince ?? lateAt) : undefined;
      // The batch may have just arrived, in a block that is new to the node that searches.
      if (overSince !== undefined && lateAt > overSince + LATE_ARRIVAL_S) break;
    }
    await wait(poll < EAGER_POLLS ? POLL_INTERVAL_MS : LATE_POLL_INTERVAL_MS);
  }
  throw new Error('Polymarket has never carried out the deposit wallet batch');
}

/** The wallet runs one batch for each nonce. */
async function isNonceUsed({ wallet, nonce }: DepositWalletBatchMark): Promise<boolean> {
  return nonce !== undefined && (await getNonce({ safeAddress: wallet })) > BigInt(nonce);
}

type RelayerWord = { hash?: Hex; isUnderWay?: boolean };

/** Rejects only if the batch has failed. */
async function askRelayer(id: string | undefined, mark: DepositWalletBatchMark): Promise<RelayerWord> {
  if (!id) return {};
  try {
    return await checkRelayerTransaction(id, mark);
  } catch (error) {
    if (error instanceof FailedBatch) throw error;
    // Without an answer, the relayer may still be sending the batch.
    return { isUnderWay: !(error instanceof RelayerRefusal) };
  }
}

/**
 * Helps with a node that cannot search logs, or that does not know yet what is on its way. The transaction that the
 * relayer names only counts if it contains the batch, and its result is read from the chain. Without a transaction, a
 * failure that the relayer reports is final.
 */
async function checkRelayerTransaction(id: string, { mark, expiresAt }: DepositWalletBatchMark): Promise<RelayerWord> {
  const { state = '', transactionHash: hash } = await readRelayerTransaction(id);
  if (!hash || !(await hasBatch(hash, mark))) {
    if (!FAILED_STATES.includes(state)) return { isUnderWay: UNDER_WAY_STATES.includes(state) };
    const isOver = !hash || (await readNewestBlock()).timestamp > expiresAt + LATE_ARRIVAL_S;
    if (isOver) throw new FailedBatch(`Polymarket deposit wallet relayer transaction ${id} ${state}`);
    return {};
  }
  const receipt = await ask('eth_getTransactionReceipt', [hash]);
  const status = isObject(receipt) ? receipt.status : undefined;
  if (status === '0x0') throw new FailedBatch(`Polymarket deposit wallet relayer transaction ${id} has failed`);
  return status === '0x1' && COMPLETED_STATES.includes(state) ? { hash } : { isUnderWay: true };
}

const ask = (method: string, params: unknown[]) => getPolymarketPlatform().askPolygon(method, params);

const { collateral, conditionalTokens, legacyCollateral } = MATIC_CONTRACTS_V2;
/** Many nodes refuse to search logs without an address. */
const WATCHED = [collateral, legacyCollateral, conditionalTokens];

/**
 * Finds the batch by its transfers and approvals of these tokens: every batch has at least one, which names the wallet.
 * Rejects when the node does not answer.
 */
async function findBatchOnChain({ wallet, mark, fromBlock }: DepositWalletBatchMark): Promise<Hex | undefined> {
  const last = BigInt(fromBlock) + SEARCHED_BLOCKS;
  const latest = BigInt((await readNewestBlock()).number);
  const toBlock = toHex(last < latest ? last : latest);
  const topic = pad(wallet.toLowerCase() as Hex);
  const filters = [
    [null, topic],
    [null, null, topic],
    [null, null, null, topic],
  ];
  const found = await Promise.all(
    filters.map((topics) => ask('eth_getLogs', [{ address: WATCHED, fromBlock, toBlock, topics }])),
  );
  const hashes = new Set(found.flatMap(readHashes));
  for (const hash of hashes) {
    if (await hasBatch(hash, mark)) return hash;
  }
  return undefined;
}

async function hasBatch(hash: Hex, mark: Hex): Promise<boolean> {
  const transaction = await ask('eth_getTransactionByHash', [hash]);
  const input = isObject(transaction) ? transaction.input : undefined;
  return typeof input === 'string' && input.includes(mark.slice(2).toLowerCase());
}

function readHashes(logs: unknown): Hex[] {
  if (!Array.isArray(logs)) throw new Error('The node’s answer to eth_getLogs makes no sense');
  return logs.map((entry) => (isObject(entry) ? entry.transactionHash : undefined)).filter(isHex);
}

/** Both the relayer and the wallet take one batch at a time. */
const turns = new Map<string, Mutex>();

/**
 * Runs a batch after the earlier ones of the wallet, and retries while the relayer reports that the wallet is busy.
 * Rejects after a minute without a turn: an earlier batch whose answer was lost is followed until it can no longer
 * arrive, and the user would neither see why nor get away from the confirmation.
 */
export async function runDepositWalletBatch(batch: DepositWalletBatch): Promise<Hex> {
  const refused: RefusedAttempt[] = [];
  return withWalletTurn(batch.walletAddress, () =>
    executeDepositWalletBatchAndWaitForCompletion({ ...batch, refused }),
  );
}

export async function withWalletTurn<Result>(walletAddress: Hex, run: () => Promise<Result>): Promise<Result> {
  const key = walletAddress.toLowerCase();
  const turn = turns.get(key) ?? new Mutex();
  turns.set(key, turn);
  const release = await waitForTurn(turn);
  // A batch may still be on its way after its deadline. The next one then has the same nonce, so only one of them runs.
  const timer = setTimeout(release, LONGEST_TURN_MS);
  try {
    return await withWalletBusyRetry(run);
  } finally {
    clearTimeout(timer);
    release();
  }
}

async function waitForTurn(turn: Mutex): Promise<() => void> {
  const acquired = turn.acquire();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<undefined>((resolve) => {
    timer = setTimeout(() => resolve(undefined), TURN_PATIENCE_MS);
  });
  const release = await Promise.race([acquired, late]);
  clearTimeout(timer);
  if (release) return release;
  void acquired.then((releaseLate) => releaseLate());
  throw new Error('An earlier batch of the trading wallet is still under way');
}

/** Each attempt gets a new nonce and signature. */
export async function withWalletBusyRetry<Result>(run: () => Promise<Result>): Promise<Result> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await run();
    } catch (error) {
      // The same text from another source may concern a batch that was accepted.
      if (!isWalletBusy(error) || attempt === WALLET_BUSY_ATTEMPTS) throw error;
      await wait(WALLET_BUSY_DELAY_MS);
    }
  }
}

/** Asks the relayer to deploy the wallet. An existing wallet is no error. */
export async function deployDepositWallet({ ownerAddress }: { ownerAddress: Hex }): Promise<void> {
  const body = { type: 'WALLET-CREATE', from: ownerAddress, to: DEPOSIT_WALLET_FACTORY_ADDRESS };
  try {
    await postRelayerProxy({ path: '/submit', method: 'POST', body });
  } catch (error) {
    if (error instanceof RelayerRefusal && !error.message.includes('already deployed')) throw error;
    log('Whether the wallet was deployed is asked next', error);
  }
}

export async function waitForDepositWalletDeployed({
  walletAddress,
  maxPolls = MAX_POLLS,
  pollIntervalMs = POLL_INTERVAL_MS,
}: Polling & { walletAddress: Hex }): Promise<void> {
  const address = toChecksumAddress(walletAddress);
  for (let poll = 1; poll <= maxPolls; poll++) {
    const query = { address, type: 'WALLET' };
    const answer = await postRelayerProxy({ path: '/deployed', method: 'GET', query });
    if (isObject(answer) && answer.deployed === true) return;
    if (poll < maxPolls) await wait(pollIntervalMs);
  }
  throw new Error(`Timed out waiting for Polymarket deposit wallet ${address} to be recognized by relayer`);
}

/** The venue only updates its record of a deposit wallet's balance when asked. */
export async function syncDepositWalletCollateralBalanceAllowance({
  protocol,
  signerAddress,
  apiKey,
}: {
  protocol: PolymarketProtocol;
  signerAddress: Hex;
  apiKey: ApiKeyCreds;
}): Promise<void> {
  const requestPath = '/balance-allowance/update';
  const headers = await getL2Headers({
    l2HeaderArgs: { method: 'GET', requestPath },
    address: signerAddress,
    apiKey,
  });
  const url = `${protocol.transport.clobBaseUrl}${requestPath}?asset_type=COLLATERAL&signature_type=3`;
  const { ok, status, text } = await fetchWithTimeout(url, { headers });
  if (!ok) throw new Error(`Failed to sync deposit wallet collateral balance allowance: ${status} ${text}`);
}
