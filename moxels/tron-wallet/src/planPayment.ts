/*
 * Turns a payment order into an unsigned transaction with its fee, or refuses it when the account
 * cannot cover it. The totals from findOpen are the `open` that planPayment and fetchSpendable
 * subtract from balances and free resources, so that coins, tokens or bandwidth taken by
 * unconfirmed transactions are not counted twice. A transaction is built before its fee is known,
 * since bandwidth is priced by its bytes; for tokens, a simulated call supplies the energy as
 * well. No state is kept between calls, and amounts are bigints in minimal units.
 */
import {
  say as coreSay,
  describe,
  type PaymentOrder,
  type Plan,
  Refusal,
  type SentTransaction,
  toFigure,
} from '@nembra/chain-moxel';
import { toTokenMinimalUnit } from '@nembra/primitives';
import { hexToBytes } from '@noble/hashes/utils';
import { type Node, type Prices, type Resources, tokenCalls } from './node';
import { say } from './texts';
import { coin, fetchTokenBalance, toTokenAddress } from './tokens';
import { countBytes, countSignedBytes, readFeeLimit, readRawData, writeCall, writeTransfer } from './transactions';

/** The percentage by which a token's energy may exceed the node's estimate. */
export const ENERGY_MARGIN_PERCENT = 20n;
/** A large amount, since it makes the transaction longer. */
const ANY_AMOUNT = 10n ** 15n;

/**
 * `open` must have been totalled for the same asset as the order, because `open.tokens` is a
 * single sum for one token.
 */
export async function planPayment(node: Node, order: PaymentOrder, open: Open): Promise<Plan> {
  const token = toTokenAddress(order.asset.id);
  return token ? planTokens(node, order, open, token) : planCoins(node, order, open);
}

/** The total of the account's pending transactions. `energyFees`: the highest possible cost of their energy. */
export type Open = { coins: bigint; tokens: bigint; bytes: bigint; energyFees: bigint };
const NOTHING: Open = { coins: 0n, tokens: 0n, bytes: 0n, energyFees: 0n };

async function planCoins(node: Node, { account, asset, to, ...order }: PaymentOrder, open: Open): Promise<Plan> {
  const [block, own, recipient, resources, prices] = await Promise.all([
    node.fetchBlock(),
    node.fetchAccount(account.address),
    node.fetchAccount(to),
    node.fetchResources(account.address),
    node.fetchPrices(),
  ]);
  const opensAccount = !recipient.isOpen;
  const build = (amount: bigint) => writeTransfer({ owner: account.address, to, amount }, block);
  const cost = opensAccount ? prices.openAccount : 0n;
  const feeOf = (unsigned: string) => priceBandwidth({ unsigned, resources, prices, open, opensAccount });
  const has = own.coins - open.coins;
  // The fee is taken for the whole balance, whose transaction is at least as long as one for the
  // smaller result, so the maximum still fits once its own fee is known. With 100000 left, nothing
  // to open and a fee of 268, the maximum is 99732. It can be negative, which the check below
  // refuses.
  const most = has - cost - feeOf(build(has > 0n ? has : ANY_AMOUNT));
  const amount = order.amount === 'max' ? most : order.amount;
  // With an amount of zero or less, a transaction for 1 is built just to get a fee for the
  // refusal; the check below throws before it could be returned.
  const unsigned = build(amount > 0n ? amount : 1n);
  const fee = feeOf(unsigned);
  if (amount <= 0n || amount + cost + fee > has) throw short(asset, most, opensAccount ? cost + fee : 0n);
  return {
    unsigned,
    sends: [{ asset, amount, address: to }],
    fee,
    ...(opensAccount && { costs: [{ label: say('opensAccount'), amount: cost }] }),
  };
}

async function planTokens(node: Node, order: PaymentOrder, open: Open, token: string): Promise<Plan> {
  const { account, asset, to } = order;
  const owner = account.address;
  const [block, own, balance, resources, prices] = await Promise.all([
    node.fetchBlock(),
    node.fetchAccount(owner),
    fetchTokenBalance(node, token, owner),
    node.fetchResources(owner),
    node.fetchPrices(),
  ]);
  const has = balance - open.tokens;
  const amount = order.amount === 'max' ? has : order.amount;
  if (amount <= 0n || amount > has) throw short(asset, has);
  const data = tokenCalls.transfer(to, amount);
  // Simulated with the real amount, and only after the balance check, so a failure here has
  // another cause than a lack of tokens.
  const { energy, hasFailed } = await node.call({ owner, contract: token, data });
  if (hasFailed) throw new Refusal('invalid', say('wouldFail'));
  // Multiplied before dividing, to lose less in rounding. For 1000 energy at a price of 420, the
  // limit is 504000, which pays for 1200 energy.
  const feeLimit = (energy * prices.energy * (100n + ENERGY_MARGIN_PERCENT)) / 100n;
  const unsigned = writeCall({ owner, contract: token, coins: 0n, data: hexToBytes(data), feeLimit }, block);
  const bandwidthFee = priceBandwidth({ unsigned, resources, prices, open });
  const fee = bandwidthFee + priceEnergy(energy, resources, prices, open);
  // Dividing by the price turns the limit back into energy, so that free energy counts here too.
  // If 1100 of those 1200 are free, the fee is 0 and the highest fee is 42000.
  const mostFee = bandwidthFee + priceEnergy(feeLimit / prices.energy, resources, prices, open);
  if (own.coins - open.coins < fee) throw shortForFee(fee);
  return {
    unsigned,
    sends: [{ asset, amount, address: to }],
    fee,
    ...(mostFee > fee && { details: [describeMostFee(mostFee)] }),
  };
}

export const describeMostFee = (fee: bigint) => ({ label: say('feeLimit'), value: describe(coin, fee) });

/**
 * Energy reserved by pending transactions is taken off the free energy first. With 1000 free,
 * pending limits of 42000 and a price of 420, 900 stay free, so a call of 1200 pays for 300, or
 * 126000. When nothing stays free, all of the energy is paid.
 */
export function priceEnergy(energy: bigint, resources: Resources, prices: Prices, { energyFees } = NOTHING): bigint {
  const free = resources.energy - energyFees / prices.energy;
  const paid = free > 0n ? energy - free : energy;
  return paid > 0n ? paid * prices.energy : 0n;
}

/**
 * The cost of the transaction's size and of its memo. Staked bandwidth is used first, then the free daily one. If
 * neither is enough for the whole transaction, coins are charged.
 */
export function priceBandwidth({
  unsigned,
  resources: { bandwidth, freeBandwidth },
  prices,
  open = NOTHING,
  opensAccount = false,
}: {
  unsigned: string;
  resources: Resources;
  prices: Prices;
  open?: Open;
  opensAccount?: boolean;
}): bigint {
  const bytes = BigInt(countBytes(unsigned));
  const memoFee = readRawData(unsigned).memo.length > 0 ? prices.memo : 0n;
  // The two kinds of bandwidth are not added together: 300 bytes with 200 staked and 250 free are
  // paid in full. Pending bytes are held against both, as it is not known here which one they will
  // use.
  if (bandwidth - open.bytes >= bytes) return memoFee;
  // Opening an account costs a fixed price in place of the price by bytes, and the free daily
  // bandwidth is not considered for it.
  if (opensAccount) return memoFee + prices.openAccountBandwidth;
  return memoFee + (freeBandwidth - open.bytes >= bytes ? 0n : bytes * prices.byte);
}

/** The highest amount that can be sent to an activated account. */
export async function fetchSpendable(
  node: Node,
  { account, asset }: Pick<PaymentOrder, 'account' | 'asset'>,
  open: Open,
) {
  const token = toTokenAddress(asset.id);
  const owner = account.address;
  const [block, { coins }, resources, prices] = await Promise.all([
    node.fetchBlock(),
    node.fetchAccount(owner),
    node.fetchResources(owner),
    node.fetchPrices(),
  ]);
  const has = coins - open.coins;
  if (!token) {
    // No recipient is known yet, so the owner's address fills the field; the transaction is only
    // measured.
    const unsigned = writeTransfer({ owner, to: owner, amount: has > 0n ? has : 1n }, block);
    const rest = has - priceBandwidth({ unsigned, resources, prices, open });
    return rest > 0n ? rest : 0n;
  }
  const balance = (await fetchTokenBalance(node, token, owner)) - open.tokens;
  if (balance <= 0n) return 0n;
  const data = tokenCalls.transfer(owner, balance);
  const { energy } = await node.call({ owner, contract: token, data });
  // This one is only measured too, so the large fee limit is never offered for signing and just
  // keeps the size from being underestimated.
  const unsigned = writeCall(
    { owner, contract: token, coins: 0n, data: hexToBytes(data), feeLimit: ANY_AMOUNT },
    block,
  );
  const fee = priceBandwidth({ unsigned, resources, prices, open }) + priceEnergy(energy, resources, prices, open);
  // Tokens without enough coins for the fee are refused with the fee named, while too few coins in
  // the branch above give 0.
  if (has < fee) throw shortForFee(fee);
  return balance;
}

const shortForFee = (fee: bigint) =>
  new Refusal('insufficient-for-fee', coreSay('insufficientForFee', { fee: toFigure(coin, fee), symbol: coin.symbol }));

/**
 * `most` may be negative when fees or pending payments exceed the balance, and is then shown as 0.
 * `costs` are in coins, and above zero they select the text about opening an account.
 */
function short(asset: PaymentOrder['asset'], most: bigint, costs = 0n): Refusal {
  const balance = toFigure(asset, most > 0n ? most : 0n);
  const text =
    costs > 0n
      ? say('shortWithOpening', { balance: `${balance} ${asset.symbol}`, costs: describe(coin, costs) })
      : undefined;
  return new Refusal('insufficient-balance', text ?? coreSay('insufficientBalance', { balance, symbol: asset.symbol }));
}

/** The account's pending transactions and what they will spend. */
export async function findOpen(
  node: Node,
  asset: PaymentOrder['asset'],
  pending: readonly SentTransaction[],
): Promise<Open> {
  const receipts = await Promise.all(pending.map(({ id }) => node.fetchReceipt(id)));
  // A copy, since the sums below would otherwise change the shared default.
  const open = { ...NOTHING };
  for (const [index, { record, text }] of pending.entries()) {
    // Receipts are in the order of `pending`. One that exists, even for a failed transaction,
    // means that it is in a block and no longer pending.
    if (receipts[index]) continue;
    open.bytes += BigInt(countSignedBytes(text));
    open.energyFees += readFeeLimit(text);
    const taken = [...record.from.map((side) => side.asset), ...record.fees.map((fee) => fee.asset)];
    for (const amount of taken) {
      // Coins are tested first, so when the asset is the coin itself everything goes to `coins`
      // and `tokens` stays 0. Other tokens are skipped.
      if (amount?.type === coin.id) open.coins += toTokenMinimalUnit(amount.amount, coin.decimals);
      else if (amount?.type === asset.id) open.tokens += toTokenMinimalUnit(amount.amount, asset.decimals);
    }
  }
  return open;
}
