import { say as coreSay, describe, type PaymentOrder, type Plan, Refusal, toFigure } from '@nembra/chain-moxel';
import {
  address,
  appendTransactionMessageInstructions,
  blockhash,
  compileTransaction,
  createNoopSigner,
  createTransactionMessage,
  type Instruction,
  pipe,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
} from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import {
  findAssociatedTokenPda,
  getCreateAssociatedTokenIdempotentInstruction,
  getTransferCheckedInstruction,
} from '@solana-program/token';
import { fetchPriority, payPriority } from './priority';
import { type AccountInfo, CONFIRMED, type Rpc, type WithContext } from './rpc';
import { say } from './texts';
import { findTokenAccounts, getHolderSize, readAccounts, readMint, readTokenAccount } from './tokenAccounts';
import { encodeTransaction, fetchFee, fetchLifetime, type Lifetime } from './transactions';

export const fetchBalance = async (rpc: Rpc, owner: string) =>
  BigInt((await rpc<WithContext<number>>('getBalance', owner, CONFIRMED)).value);
export const fetchRent = async (rpc: Rpc, size: number) =>
  BigInt(await rpc<number>('getMinimumBalanceForRentExemption', size, CONFIRMED));

/** The highest number of compute units: for a payment in coins, and for each instruction of a token payment. */
export const COIN_STEPS = 1_000;
const TOKEN_STEPS = 80_000;
const FEE_DRIFT = 2_000n;

/** Plans a payment of coins or tokens. */
export async function planPayment(rpc: Rpc, order: PaymentOrder, coin: PaymentOrder['asset']): Promise<Plan> {
  return order.asset.id === coin.id ? planCoins(rpc, order) : planTokens(rpc, order, coin);
}

async function planCoins(rpc: Rpc, { account, asset, to, ...order }: PaymentOrder): Promise<Plan> {
  const [balance, rent, [recipient = null], lifetime, price] = await Promise.all([
    fetchBalance(rpc, account.address),
    fetchRent(rpc, 0),
    readAccounts(rpc, [to]),
    fetchLifetime(rpc),
    fetchPriority(rpc, [account.address, to]),
  ]);
  checkIsPerson(recipient);
  const build = (amount: bigint) => {
    const source = createNoopSigner(address(account.address));
    const transfer = getTransferSolInstruction({ source, destination: address(to), amount });
    return encode(account.address, lifetime, [...payPriority(price, COIN_STEPS), transfer]);
  };
  const fee = await fetchFee(rpc, build(1n));
  const most = balance - fee;
  // An amount that was the maximum a moment ago means everything, though the fee has changed since.
  const isAll = order.amount === 'max' || (order.amount > most && order.amount - most <= FEE_DRIFT);
  const amount = isAll ? most : (order.amount as bigint);
  if (amount <= 0n || amount > most) throw short(asset, most > 0n ? most : 0n);
  if (amount !== most && most - amount < rent) {
    throw new Refusal('below-reserve', say('leaveRent', { rent: describe(asset, rent), most: describe(asset, most) }));
  }
  if (BigInt(recipient?.lamports ?? 0) + amount < rent) {
    throw new Refusal('too-small', say('newAccount', { rent: describe(asset, rent) }));
  }
  return { unsigned: build(amount), sends: [{ asset, amount, address: to }], fee, ...validity(lifetime) };
}

async function planTokens(rpc: Rpc, order: PaymentOrder, coin: PaymentOrder['asset']): Promise<Plan> {
  const { account, asset, to } = order;
  const mint = address(asset.id.slice(asset.id.lastIndexOf(':') + 1));
  const [held, balance, rent, [mintInfo, recipientInfo], lifetime, price] = await Promise.all([
    findTokenAccounts(rpc, account.address),
    fetchBalance(rpc, account.address),
    fetchRent(rpc, 0),
    readAccounts(rpc, [mint, to]),
    fetchLifetime(rpc),
    fetchPriority(rpc, [account.address]),
  ]);
  const { program } = readMint(mintInfo ?? null) ?? {};
  if (!program) throw new Refusal('invalid', coreSay('unknownAsset', { chain: 'Solana' }));
  checkIsPerson(recipientInfo ?? null);
  const sources = held.filter((one) => one.mint === mint).sort((a, b) => (a.amount < b.amount ? 1 : -1));
  const total = sources.reduce((sum, one) => sum + one.amount, 0n);
  const amount = order.amount === 'max' ? total : order.amount;
  if (amount <= 0n || amount > total) throw short(asset, total);

  const tokenProgram = address(program);
  const [destination] = await findAssociatedTokenPda({ owner: address(to), tokenProgram, mint });
  const [place = null] = await readAccounts(rpc, [destination]);
  const existing = readTokenAccount(place);
  // The token account's owner may have been tricked into transferring it, and would never receive the tokens.
  if (existing && existing.owner !== to) throw new Refusal('recipient-cannot-receive', say('notTheirs'));
  const deposit = await fetchDeposit(rpc, place, mintInfo ?? null);
  const owner = createNoopSigner(address(account.address));
  const instructions: Instruction[] = [];
  if (!existing) {
    instructions.push(
      getCreateAssociatedTokenIdempotentInstruction({
        payer: owner,
        ata: destination,
        owner: address(to),
        mint,
        tokenProgram,
      }),
    );
  }
  let left = amount;
  for (const source of sources) {
    if (left === 0n) break;
    const isEnough = source.amount >= left;
    const part = isEnough ? left : source.amount;
    left -= part;
    const transfer = { source: address(source.address), mint, destination, authority: owner, amount: part };
    instructions.push(
      getTransferCheckedInstruction({ ...transfer, decimals: asset.decimals }, { programAddress: tokenProgram }),
    );
  }
  const priority = payPriority(price, TOKEN_STEPS * instructions.length);
  const unsigned = encode(account.address, lifetime, [...priority, ...instructions]);
  const fee = await fetchFee(rpc, unsigned);
  checkMeans({ coin, balance, rent, costs: fee + deposit });
  return {
    unsigned,
    sends: [{ asset, amount, address: to }],
    fee,
    ...(deposit > 0n && { costs: [{ label: say('opensAccount'), amount: deposit }] }),
    ...validity(lifetime),
  };
}

/**
 * The deposit for a new token account. Coins that someone has already sent to its address reduce it, but do not
 * create the account.
 */
export async function fetchDeposit(rpc: Rpc, place: AccountInfo, mint: AccountInfo): Promise<bigint> {
  if (readTokenAccount(place)) return 0n;
  const missing = (await fetchRent(rpc, getHolderSize(mint))) - BigInt(place?.lamports ?? 0);
  return missing > 0n ? missing : 0n;
}

/** The coins left after all costs must be zero, or enough to keep the account. */
export function checkMeans(means: { coin: PaymentOrder['asset']; balance: bigint; rent: bigint; costs: bigint }): void {
  const { coin, balance, rent, costs } = means;
  const rest = balance - costs;
  if (rest >= rent || rest === 0n) return;
  throw new Refusal('insufficient-for-fee', say('needForFee', { needed: describe(coin, costs + rent) }));
}

/** Coins or tokens that are sent to a mint or to a token account may be lost permanently. */
function checkIsPerson(recipient: AccountInfo): void {
  if (readTokenAccount(recipient) || readMint(recipient)) throw new Refusal('invalid-address', say('tokenAddress'));
}

const short = (asset: PaymentOrder['asset'], has: bigint) =>
  new Refusal(
    'insufficient-balance',
    coreSay('insufficientBalance', { balance: toFigure(asset, has), symbol: asset.symbol }),
  );
export const validity = ({ lastValidBlockHeight }: Lifetime) => ({ validUntil: lastValidBlockHeight });

export function encode(payer: string, lifetime: Lifetime, instructions: Instruction[]): string {
  const message = pipe(
    createTransactionMessage({ version: 'legacy' }),
    (empty) => setTransactionMessageFeePayer(address(payer), empty),
    (paid) =>
      setTransactionMessageLifetimeUsingBlockhash(
        { blockhash: blockhash(lifetime.blockhash), lastValidBlockHeight: BigInt(lifetime.lastValidBlockHeight) },
        paid,
      ),
    (timed) => appendTransactionMessageInstructions(instructions, timed),
  );
  return encodeTransaction(compileTransaction(message));
}
