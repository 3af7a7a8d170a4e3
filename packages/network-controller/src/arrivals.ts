import { type Hex, isHex, isNativeAddress, isObject, isSameHex, QuantitySchema, readAmount } from '@nembra/primitives';
import * as v from 'valibot';
import { encodeAddress, encodeBalanceOf } from './tokenCalls';
import type { Provider } from './types';

/** A payment that an account expects. The zero address stands for the chain's coin. */
export type AwaitedMoney = { provider: Pick<Provider, 'request'>; account: Hex; token: Hex };

/** An account's balance at a block. Plain data, since it is stored. */
export type BalanceNote = { balance: string; block: Hex };

export type TokenTransfer = { token: Hex; from: Hex; to: Hex; amount: bigint };

/** `amount` is missing when the node cannot tell how many coins a contract has paid out. */
export type Arrival = { amount?: bigint; blockNumber: Hex };

/** How long the chain may take to confirm what a service reports of a payment. */
export const CLAIM_LIMIT_MS = 10 * 60_000;
/** Services deduct their fees from a refund. */
export const LEAST_REFUND_PERCENT = 90n;

const TRANSFER_EVENT = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';

const LogsSchema = v.array(
  v.object({
    address: v.string(),
    topics: v.array(v.string()),
    data: v.string(),
    transactionHash: v.optional(v.string(), ''),
    logIndex: v.optional(v.string(), ''),
  }),
);
const ReceiptSchema = v.object({ status: v.optional(QuantitySchema), blockNumber: QuantitySchema, logs: LogsSchema });

/** The token transfers of a transaction. Undefined while it is not mined, and when it has failed. */
export async function readTransfers(
  provider: AwaitedMoney['provider'],
  txHash: string,
): Promise<{ blockNumber: Hex; transfers: TokenTransfer[] } | undefined> {
  const receipt = await provider.request({ method: 'eth_getTransactionReceipt', params: [txHash] });
  const { output, success } = v.safeParse(ReceiptSchema, receipt);
  if (!success || BigInt(output.status ?? 1) !== 1n) return undefined;
  return { blockNumber: output.blockNumber, transfers: output.logs.flatMap(readTransfer) };
}

/** What a transaction has paid to an account. Undefined while it is not mined, and when it has failed. */
export async function findArrival({
  txHash,
  ...money
}: AwaitedMoney & { txHash: string }): Promise<Arrival | undefined> {
  const { blockNumber, transfers } = (await readTransfers(money.provider, txHash)) ?? {};
  if (!blockNumber || !transfers) return undefined;
  const isCoin = isNativeAddress(money.token);
  return { amount: isCoin ? await findCoins(txHash, blockNumber, money) : sumTransfers(transfers, money), blockNumber };
}

/** The account's present balance, for a later comparison. Store it before the payment can be sent. */
export async function noteBalance(money: AwaitedMoney): Promise<BalanceNote> {
  const block = await money.provider.request({ method: 'eth_blockNumber', params: [] });
  if (!isHex(block)) throw new Error('The node tells no block');
  return { balance: String(await readBalance(money, block)), block };
}

/**
 * The amount that the account has received since the note. Outgoing payments are added back: for tokens they are read
 * from the logs, for coins the caller passes the spent amount, including fees. With `payer`, only tokens from this account
 * count, and the node must be able to read logs.
 */
export async function sumArrivals({
  note,
  spentCoins = 0n,
  payer,
  ...money
}: AwaitedMoney & { note: BalanceNote; spentCoins?: bigint; payer?: Hex }): Promise<bigint> {
  // A network client reads balances at the newest block that it knows, and keeps that one for up to 20 seconds.
  await money.provider.request({ method: 'eth_blockNumber', params: [] });
  const grown = (await readBalance(money, 'latest')) - BigInt(note.balance);
  if (isNativeAddress(money.token)) return grown + spentCoins;
  const fromBlock = `0x${(BigInt(note.block) + 1n).toString(16)}`;
  const filter = {
    address: money.token,
    fromBlock,
    toBlock: 'latest',
    topics: [TRANSFER_EVENT, payer ? `0x${encodeAddress(payer)}` : null, `0x${encodeAddress(money.account)}`],
  };
  const request = money.provider.request({ method: 'eth_getLogs', params: [filter] });
  if (payer) return sumTransfers(v.parse(LogsSchema, await request).flatMap(readTransfer), money);
  // Many nodes limit the number of searched blocks. Without logs, the balance still shows most of the amount.
  const logs = await request.catch(() => []);
  const { output, success } = v.safeParse(LogsSchema, logs);
  const logged = success ? sumTransfers(output.flatMap(readTransfer), money) : 0n;
  return logged > grown ? logged : grown;
}

/** One transfer of a token. `id` distinguishes it from others in the same transaction. */
export type TokenMovement = { id: string; amount: bigint };

/** The transfers of a token to an account after a block. */
export async function readMovements({ account, provider, token }: AwaitedMoney, after: Hex): Promise<TokenMovement[]> {
  const fromBlock = `0x${(BigInt(after) + 1n).toString(16)}`;
  const topics = [TRANSFER_EVENT, null, `0x${encodeAddress(account)}`];
  const filter = { address: token, fromBlock, toBlock: 'latest', topics };
  const logs = v.parse(LogsSchema, await provider.request({ method: 'eth_getLogs', params: [filter] }));
  return logs.flatMap((log) =>
    readTransfer(log)
      .filter(({ from, to }) => !isSameHex(from, to))
      .map(({ amount }) => ({ id: `${log.transactionHash}-${log.logIndex}`, amount })),
  );
}

function readTransfer({ address, data, topics }: v.InferOutput<typeof LogsSchema>[number]): TokenTransfer[] {
  const [event, from = '', to = ''] = topics;
  const amount = readAmount(data);
  // Transfers of collectibles have one more topic and no data.
  if (event !== TRANSFER_EVENT || amount === undefined) return [];
  return [{ token: address as Hex, from: `0x${from.slice(-40)}`, to: `0x${to.slice(-40)}`, amount }];
}

const sumTransfers = (transfers: readonly TokenTransfer[], { account, token }: AwaitedMoney): bigint =>
  transfers
    .filter((one) => isSameHex(one.token, token) && isSameHex(one.to, account) && !isSameHex(one.from, account))
    .reduce((sum, { amount }) => sum + amount, 0n);

async function readBalance({ account, provider, token }: AwaitedMoney, block: string): Promise<bigint> {
  const answer = isNativeAddress(token)
    ? await provider.request({ method: 'eth_getBalance', params: [account, block] })
    : await provider.request({
        method: 'eth_call',
        params: [{ to: token, data: encodeBalanceOf(account) }, block],
      });
  const balance = readAmount(answer);
  if (balance === undefined) throw new Error('The node tells no balance');
  return balance;
}

/** Coin transfers leave no logs. When a node has no traces, the balance before and after the block is compared. */
async function findCoins(txHash: string, blockNumber: Hex, money: AwaitedMoney): Promise<bigint | undefined> {
  const { account, provider } = money;
  const trace = await provider
    .request({ method: 'debug_traceTransaction', params: [txHash, { tracer: 'callTracer' }] })
    .catch(() => undefined);
  if (isObject(trace) && isHex(trace.to)) return sumTracedCoins(trace, account);
  const transaction = await provider.request({ method: 'eth_getTransactionByHash', params: [txHash] });
  const { to, value } = isObject(transaction) ? transaction : {};
  if (isHex(to) && isSameHex(to, account)) return readAmount(value);
  const before = `0x${(BigInt(blockNumber) - 1n).toString(16)}`;
  const balances = [before, blockNumber].map((block) => readBalance(money, block));
  const [old, now] = await Promise.all(balances).catch(() => []);
  return old !== undefined && now !== undefined && now > old ? now - old : undefined;
}

/** Skips reverted calls. Calls can be nested to any depth, so this works without recursion. */
function sumTracedCoins(trace: unknown, account: Hex): bigint {
  let sum = 0n;
  const open = [trace];
  while (open.length > 0) {
    const call = open.pop();
    if (!isObject(call) || call.error) continue;
    if (isHex(call.to) && isSameHex(call.to, account) && call.type !== 'DELEGATECALL')
      sum += readAmount(call.value) ?? 0n;
    if (Array.isArray(call.calls)) open.push(...call.calls);
  }
  return sum;
}
