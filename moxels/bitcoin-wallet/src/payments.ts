import {
  type Asset,
  type ChainAccount,
  say as coreSay,
  type PaymentOrder,
  type Plan,
  Refusal,
  toFigure,
} from '@nembra/chain-moxel';
import { toBatches } from '@nembra/primitives';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { Address, NETWORK, OutScript, SigHash, selectUTXO, Transaction } from '@scure/btc-signer';
import type { Coin, Node } from './node';
import { say } from './texts';

/** The confirmation targets for the fee in blocks, in order of preference. */
const TARGETS = ['3', '4', '6', '2', '1'];
const HIGHEST_FEE_RATE = 2_000;
/** Nodes do not relay smaller outputs, for any type of address. */
const DUST = 546n;

export const toScript = (address: string) => OutScript.encode(Address(NETWORK).decode(address));
const isSame = (a: Uint8Array | undefined, b: Uint8Array) => a !== undefined && bytesToHex(a) === bytesToHex(b);
const nameOf = ({ txid, vout }: { txid: string; vout: number }) => `${txid}:${vout}`;

async function fetchFeeRate(node: Node): Promise<bigint> {
  const rates = await node.getFeeRates();
  const rate = Math.ceil(TARGETS.map((target) => rates[target]).find(Number.isFinite) ?? 1);
  if (rate > HIGHEST_FEE_RATE) throw new Error('The node names a fee that cannot be');
  return BigInt(Math.max(rate, 1));
}

/** The weight that each spent coin adds to the signed transaction. */
const COIN_WEIGHT = 272n;
/** Nodes do not relay much larger transactions. */
const MOST_COINS = 1_000;

/**
 * The coins that can be spent: confirmed ones and those from the account's own payments, unless they are already
 * being spent. Coins that cost more than they are worth are left out, since anyone can send them.
 */
async function findCoins(node: Node, { account, pending }: Pick<PaymentOrder, 'account' | 'pending'>) {
  const [found, feePerByte] = await Promise.all([node.getCoins(account.address), fetchFeeRate(node)]);
  const taken = new Set(pending.flatMap(({ uses = [] }) => uses));
  const own = new Set(pending.map(({ id }) => id));
  const all = found.filter((coin) => !taken.has(nameOf(coin)) && 4n * BigInt(coin.value) > COIN_WEIGHT * feePerByte);
  const usable = all.filter(({ txid, status }) => status.confirmed || own.has(txid));
  const coins = usable.sort((left, right) => right.value - left.value).slice(0, MOST_COINS);
  return { coins, feePerByte, isWaiting: usable.length < all.length };
}

const toInput = (coin: Coin, script: Uint8Array) => ({
  txid: hexToBytes(coin.txid),
  index: coin.vout,
  witnessUtxo: { script, amount: BigInt(coin.value) },
});

/** Selects as few coins as possible, and returns the rest as change. */
function select(
  coins: Coin[],
  account: ChainAccount,
  feePerByte: bigint,
  payment: { address: string; amount: bigint },
) {
  const script = toScript(account.address);
  return selectUTXO(
    coins.map((coin) => toInput(coin, script)),
    [payment],
    'accumBiggest',
    { feePerByte, changeAddress: account.address, network: NETWORK, createTx: true, bip69: true },
  );
}

export async function fetchSpendable(node: Node, order: Pick<PaymentOrder, 'account' | 'pending'>): Promise<bigint> {
  const { coins, feePerByte } = await findCoins(node, order);
  const all = sweep(coins, order.account, order.account.address, feePerByte);
  return all?.amount ?? 0n;
}

/** Sends everything to one address, without change. */
function sweep(coins: Coin[], account: ChainAccount, to: string, feePerByte: bigint) {
  if (coins.length === 0) return undefined;
  const total = coins.reduce((sum, { value }) => sum + BigInt(value), 0n);
  const build = (amount: bigint) => {
    const transaction = new Transaction();
    for (const coin of coins) transaction.addInput(toInput(coin, toScript(account.address)));
    transaction.addOutputAddress(to, amount, NETWORK);
    return transaction;
  };
  // The weight of an output is four times its size in bytes; the rest weighs at most 50.
  const weight = 50n + COIN_WEIGHT * BigInt(coins.length) + 4n * BigInt(9 + toScript(to).length);
  const fee = ((weight + 3n) / 4n) * feePerByte;
  const amount = total - fee;
  return amount < DUST ? undefined : { transaction: build(amount), amount, fee };
}

export async function planPayment(node: Node, order: PaymentOrder): Promise<Plan> {
  const { account, asset, to } = order;
  const { coins, feePerByte, isWaiting } = await findCoins(node, order);
  if (order.amount !== 'max' && order.amount < DUST) {
    throw new Refusal('too-small', coreSay('tooSmall', { amount: toFigure(asset, DUST), symbol: asset.symbol }));
  }
  const all = sweep(coins, account, to, feePerByte);
  const short = () => {
    const balance = toFigure(asset, all?.amount ?? 0n);
    const message = isWaiting ? say('waiting') : coreSay('insufficientBalance', { balance, symbol: asset.symbol });
    return new Refusal('insufficient-balance', message);
  };
  if (!all || (order.amount !== 'max' && order.amount > all.amount)) throw short();
  const amount = order.amount === 'max' ? all.amount : order.amount;
  const chosen = amount === all.amount ? undefined : select(coins, account, feePerByte, { address: to, amount });
  // The change would be too small for an output, so it is added to the fee.
  const transaction = chosen?.tx ?? rebuild(all.transaction, to, amount);
  const { fee } = transaction;
  const plan = await finishPlan(node, account, transaction, asset);
  // If a coin is worth more than listed, the difference would be lost to the fee.
  if (plan.fee !== fee) throw new Error('The node lists a coin with another worth than it has');
  return plan;
}

function rebuild(all: Transaction, to: string, amount: bigint): Transaction {
  const transaction = new Transaction();
  for (let index = 0; index < all.inputsLength; index += 1) transaction.addInput(all.getInput(index));
  transaction.addOutputAddress(to, amount, NETWORK);
  return transaction;
}

const MOST_AT_ONCE = 10;

/** The spent outputs, read from their own transactions. */
async function fetchSpent(node: Node, transaction: Transaction) {
  const names = Array.from({ length: transaction.inputsLength }, (_, index) => {
    const { txid, index: vout } = transaction.getInput(index);
    return { txid: bytesToHex(txid!), vout: vout! };
  });
  const parents = new Map<string, Awaited<ReturnType<Node['getOutputs']>>>();
  for (const batch of toBatches([...new Set(names.map(({ txid }) => txid))], MOST_AT_ONCE)) {
    await Promise.all(batch.map(async (txid) => parents.set(txid, await node.getOutputs(txid))));
  }
  return names.map((name) => ({ name, ...parents.get(name.txid)![name.vout]! }));
}

/**
 * Reads the effect from the transaction itself, after checking its inputs against the transactions that they come
 * from.
 */
export async function finishPlan(
  node: Node,
  account: ChainAccount,
  transaction: Transaction,
  asset: Asset,
): Promise<Plan> {
  const script = toScript(account.address);
  const uses: string[] = [];
  const unread: string[] = [];
  let [total, own] = [0n, 0n];
  for (const [index, { name, script: spent, amount }] of (await fetchSpent(node, transaction)).entries()) {
    total += amount;
    if (!isSame(spent, script)) continue;
    own += amount;
    uses.push(nameOf(name));
    const { sighashType = SigHash.ALL } = transaction.getInput(index);
    if (sighashType !== SigHash.ALL) unread.push(say('changeable'));
    // The signature covers the amount, so a wrong amount only makes the signature invalid.
    transaction.updateInput(index, { witnessUtxo: { script, amount } }, true);
  }
  if (own === 0n) throw new Error('This account is not asked to sign');

  let [paid, back] = [0n, 0n];
  const sends: Plan['sends'] = [];
  const details: Plan['details'] = [];
  for (let index = 0; index < transaction.outputsLength; index += 1) {
    const { amount = 0n, script: target = new Uint8Array() } = transaction.getOutput(index);
    paid += amount;
    if (isSame(target, script)) back += amount;
    else if (target[0] === OP_RETURN) {
      details.push({ label: say('data'), value: readData(target) });
      // Coins in a data output are lost permanently.
      if (amount > 0n) sends.push({ asset, amount });
    } else {
      const address = readAddress(target);
      if (!address) unread.push(say('unknownOutput'));
      sends.push({ asset, amount, address });
    }
  }
  const fee = total - paid;
  // When others pay too, the account sends the difference between its inputs and what it gets back.
  const isAlone = own === total;
  return {
    unsigned: bytesToHex(transaction.toPSBT()),
    sends: isAlone ? sends : own > back ? [{ asset, amount: own - back }] : [],
    ...(back > own && { receives: [{ asset, amount: back - own }] }),
    fee: isAlone ? fee : 0n,
    details,
    uses,
    ...(unread.length > 0 && { unread: [...new Set(unread)] }),
  };
}

const OP_RETURN = 0x6a;

function readAddress(script: Uint8Array): string | undefined {
  try {
    return Address(NETWORK).encode(OutScript.decode(script));
  } catch {
    return undefined;
  }
}

function readData(script: Uint8Array): string {
  const bytes = script.subarray(2);
  const text = new TextDecoder().decode(bytes);
  return /^[\x20-\x7e]+$/.test(text) ? text : bytesToHex(bytes);
}
