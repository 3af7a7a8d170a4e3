/*
 * Looks after the wallets behind a card, from proof of ownership to purchases and payouts. Adding
 * one takes two calls: challenge hands out a token and a nonce, then addWallet consumes the token,
 * checks the signature and the approval on the chain, and registers the wallet. A purchase tries
 * the wallets by priority and collects through the spender contract of the user's region. Solana
 * wallets take their own branch through the purse at each step. Results are written straight into
 * the CardUser that the caller passes in, while open challenges and the wallet counter stay in the
 * Money object.
 */
import { randomBytes, randomInt, randomUUID } from 'node:crypto';
import {
  type Address,
  encodeFunctionData,
  erc20Abi,
  formatUnits,
  type Hex,
  isHex,
  parseUnits,
  verifyMessage,
} from 'viem';
import { parseSiweMessage } from 'viem/siwe';
import { baseDollar, cardContracts, cardNetworks, cardSpendersOnSolana } from '../../chain/cardPlaces';
import { readContract } from '../../chain/contracts';
import { foreignAssets } from '../../chain/foreignAssets';
import { moneyContracts, vaultShares } from '../../chain/moneyPlaces';
import type { LocalToken } from '../../chain/tokens';
import type { Surroundings } from '../backend';
import { createCardholders } from '../card/createCardholders';
import { createMoneyBooks } from '../money-account/createMoneyBooks';
import { createSolanaPurse, isSolanaProof } from './createSolanaPurse';
import { BaanxRefusal } from './refusal';
import type { CardPurchase, CardUser, CardWallet, NetworkName } from './Users';

type Challenge = { nonce: string; address: string; network: string; expiresAt: number };

const { solanaDollar } = foreignAssets;
const CHALLENGE_LIFETIME_MS = 10 * 60_000;
/**
 * A divisor, not a percentage: a purchase earns one hundredth of its amount.
 */
const CASHBACK_SHARE = 100n;

/** The wallets that pay for cards. Balances and allowances are always read from the chain. */
export class Money {
  readonly #world: Surroundings;
  readonly #challenges = new Map<string, Challenge>();
  readonly #solana: ReturnType<typeof createSolanaPurse>;
  /**
   * Counts across all users, so two users never get the same wallet id from one Money object.
   */
  #lastWalletId = 0;

  constructor(world: Surroundings) {
    this.#world = world;
    this.#solana = createSolanaPurse(world);
  }

  /**
   * Names the contract that a wallet has to approve, which depends on the region. Tokens are keyed
   * by lower-case symbol, the spelling that addWallet expects as the currency.
   */
  describeSettings(region: CardUser['region']) {
    const environment = 'production';
    const { symbol, address, decimals } = solanaDollar;
    return {
      networks: [
        ...Object.entries(cardNetworks).map(([network, { chainId, tokens }]) => ({
          network,
          chainId: String(chainId),
          delegationContract: spenderOf(region),
          environment,
          tokens: Object.fromEntries(
            tokens.map(({ symbol, address, decimals }) => [symbol.toLowerCase(), { symbol, address, decimals }]),
          ),
        })),
        {
          network: 'solana',
          chainId: '1',
          delegationContract: cardSpendersOnSolana[region],
          environment,
          tokens: { usdc: { symbol, address, decimals } },
        },
      ],
    };
  }

  /**
   * The token finds the challenge again, while the nonce has to appear in the signed message. The
   * address is kept as sent and later compared letter for letter, so the same address in another
   * case does not match.
   */
  challenge(network: string, address: string) {
    if (network !== 'solana') requireNetwork(network);
    const token = randomUUID();
    const challenge = {
      nonce: randomBytes(12).toString('hex'),
      address,
      network,
      expiresAt: this.#world.now() + CHALLENGE_LIFETIME_MS,
    };
    this.#challenges.set(token, challenge);
    return { token, nonce: challenge.nonce, expiresAt: new Date(challenge.expiresAt).toISOString() };
  }

  /** Ends all open challenges: users have to request a new one to prove their address. */
  endChallenges(): void {
    this.#challenges.clear();
  }

  /** Adds a wallet to a card, once its owner has signed the challenge and approved the amount on the chain. */
  async addWallet(user: CardUser, sent: Record<string, string>): Promise<void> {
    const {
      address = '',
      network = '',
      currency = '',
      amount = '',
      txHash,
      sigHash,
      sigMessage = '',
      token = '',
    } = sent;
    const challenge = this.#challenges.get(token);
    // Removed before any check, so a token allows one attempt; after a refusal the client needs a
    // new challenge.
    this.#challenges.delete(token);
    if (!challenge || challenge.expiresAt < this.#world.now() || challenge.address !== address) {
      throw new BaanxRefusal(400, 'Invalid or expired delegation token', 'INVALID_DELEGATION_TOKEN');
    }
    // The challenge was opened for a known network, so a match here also proves that the name is
    // known.
    if (challenge.network !== network) throw new BaanxRefusal(400, 'Unknown network');
    if (network === 'solana') {
      const { nonce } = challenge;
      if (!isSolanaProof({ message: sigMessage, signature: sigHash, address, nonce })) {
        throw new BaanxRefusal(400, 'Invalid signature', 'INVALID_SIGNATURE');
      }
      if (currency !== 'usdc') throw new BaanxRefusal(400, 'Unknown currency');
      const { region } = user;
      const approved = await this.#solana.readApproval({ txHash: txHash ?? '', owner: address, region });
      // Undefined means that no such transaction was found; an approval of another amount is left
      // to checkAmount.
      if (approved === undefined) throw new BaanxRefusal(400, 'Transaction not found', 'TRANSACTION_NOT_FOUND');
      checkAmount(approved, amount, solanaDollar.decimals);
      this.register(user, { address, network, currency });
      return;
    }
    // Throws on a bad signature, so the chain is not searched for an owner who has proved nothing.
    await this.#checkMessage({ sigMessage, sigHash, address: address as Address, challenge });
    const { chainId, tokens } = requireNetwork(network);
    const paid = tokens.find(({ symbol }) => symbol.toLowerCase() === currency);
    // The currency has to be the lower-case symbol of a token on this network. Testing with isHex
    // also narrows txHash to the type that #readApproval takes.
    if (!paid || !isHex(txHash)) throw new BaanxRefusal(400, 'Unknown currency');
    const approved = await this.#readApproval({ chainId, txHash, token: paid, owner: address as Address, user });
    checkAmount(approved, amount, paid.decimals);
    this.register(user, { address, network: network as NetworkName, currency });
  }

  /**
   * Does not test ownership or approval: addWallet does so before the call, and any other caller
   * has to vouch for the wallet. Registering the same address, network and currency again changes
   * no wallet, but the same address with another currency becomes a second one.
   */
  register(user: CardUser, { address, network, currency }: Pick<CardWallet, 'address' | 'network' | 'currency'>): void {
    this.#world.use(createCardholders).add(address);
    const isKnown = user.wallets.some(
      (one) => one.address === address && one.network === network && one.currency === currency,
    );
    if (!isKnown) {
      this.#lastWalletId += 1;
      // A new wallet goes last: with two present, it gets priority 3. Lower numbers are charged
      // first.
      user.wallets.push({ id: this.#lastWalletId, address, network, currency, priority: user.wallets.length + 1 });
    }
    // A verified user gets the card along with a wallet. A frozen or blocked card still counts as
    // a card, so it is not replaced here.
    if (!user.card && user.verificationState === 'VERIFIED') issueCard(user);
  }

  async describeWallets(user: CardUser) {
    // Reads the wallets in parallel but keeps the order of the list, which is not sorted by
    // priority. One failed read rejects the whole call.
    return Promise.all(
      user.wallets.map(async (wallet) => {
        const { token, balance, allowance } = await this.#read(wallet, user);
        const { address, currency, network } = wallet;
        const toText = (value: bigint) => formatUnits(value, token.decimals);
        return { address, currency, network, balance: toText(balance), allowance: toText(allowance) };
      }),
    );
  }

  /** Charges a card purchase to the first wallet with enough balance and allowance. */
  async purchase(
    user: CardUser,
    { amount, merchant, category }: { amount: string; merchant: string; category: string },
  ): Promise<CardPurchase> {
    const { card } = user;
    if (!card) throw new BaanxRefusal(404, 'User has no card');
    const purchase: CardPurchase = {
      id: randomUUID(),
      sign: 'DEBIT',
      status: 'DECLINED',
      dateTime: new Date(this.#world.now()).toISOString(),
      amountInTransactionCurrency: amount,
      transactionCurrency: 'USD',
      merchantNameLocation: merchant,
      merchantType: category === 'ATM' ? 'ATM' : 'RETAIL',
      mccCategory: category,
      transactionId: String(randomInt(1e9)),
      panLast4: card.panLast4,
      fundingSources: [],
    };
    // Stored before the outcome is known, newest first, and then changed in place. A declined
    // purchase therefore stays on record, and so does one whose chain calls throw, still as
    // DECLINED.
    user.purchases.unshift(purchase);
    if (card.status !== 'ACTIVE') {
      purchase.declineReason = card.status === 'FROZEN' ? 'Card is frozen' : 'Card is blocked';
      return purchase;
    }
    // The reason unless a wallet gives a better one. Once a wallet has the balance but not the
    // allowance, the limit becomes the reason and stays so, even if later wallets lack the
    // balance.
    purchase.declineReason = 'Insufficient funds';
    // Sorts a copy, because sort would reorder user.wallets itself. One wallet has to cover the
    // whole amount: with 6 dollars in one and 5 in another, a purchase of 10 is declined.
    for (const wallet of [...user.wallets].sort((left, right) => left.priority - right.priority)) {
      const { token, balance, allowance } = await this.#read(wallet, user);
      // Converted for each wallet, because the decimals and the worth of a unit depend on its
      // token.
      const value = await this.#toUnits(amount, token);
      if (balance >= value && allowance < value) purchase.declineReason = 'Spending limit reached';
      if (balance < value || allowance < value) continue;
      const txHash = await this.#collect(user, wallet, token, value);
      purchase.status = 'COMPLETED';
      purchase.declineReason = undefined;
      purchase.fundingSources = [
        { txHash, address: wallet.address, network: wallet.network, amount, currency: wallet.currency },
      ];
      // Reckoned from the dollar amount, not from token units. A purchase of 25.00 gives
      // 25_000_000n / 100n = 250_000n millionths, or 0.25 dollars; the division drops any
      // fraction.
      user.cashback += parseUnits(amount, baseDollar.decimals) / CASHBACK_SHARE;
      return purchase;
    }
    return purchase;
  }

  /** Pays out cashback or credit to the wallet with the highest priority. */
  async payOut(user: CardUser, amount: string, owed: 'cashback' | 'credit') {
    const [wallet] = [...user.wallets].sort((left, right) => left.priority - right.priority);
    if (!wallet) throw new BaanxRefusal(400, 'No wallet to withdraw to');
    const value = parseUnits(amount, baseDollar.decimals);
    // Amount and balance are both in the base dollar's smallest units. Refusing zero, negative and
    // larger amounts keeps the balance from falling below zero.
    if (value <= 0n || value > user[owed]) throw new BaanxRefusal(400, 'Insufficient balance', 'INSUFFICIENT_BALANCE');
    // Nothing is awaited between the check and this line, so a second payout that arrives during
    // the transfer already meets the reduced balance.
    user[owed] -= value;
    if (wallet.network === 'solana') {
      return { id: randomUUID(), txHash: await this.#solana.pay(wallet.address, value) };
    }
    const { chainId, tokens } = cardNetworks[wallet.network];
    // Payouts use the first token that cardNetworks lists for the network, so the order of that
    // list matters.
    const [token] = tokens;
    const { abi } = await readContract('Token');
    const units = await this.#toUnits(amount, token!);
    // A payout mints new units to the wallet. The same call data goes to either target below, so
    // the Teller has to accept mint with these arguments too.
    const data = encodeFunctionData({ abi, functionName: 'mint', args: [wallet.address, units] });
    // Only the Teller gives out shares.
    const to = token === vaultShares ? moneyContracts.teller : token!.address;
    const txHash = await this.#world.sendAs('baanx', { chainId, to, data });
    return { id: randomUUID(), txHash };
  }

  /** Converts dollars into units of the token: a share of the money account's vault is worth more than a dollar. */
  async #toUnits(amount: string, token: { address: string; decimals: number }): Promise<bigint> {
    const value = parseUnits(amount, token.decimals);
    // Any other token counts as one dollar, so its decimals alone decide the units.
    if (token.address !== vaultShares.address) return value;
    const rate = await this.#world.use(createMoneyBooks).readRate();
    // The rate is the price of a share in millionths of a dollar. Adding rate - 1 rounds up, so
    // the shares are worth at least the amount: 10 dollars at 6 decimals and a rate of 1_050_000n
    // give 9_523_810n, not 9_523_809n.
    return (value * 1_000_000n + rate - 1n) / rate;
  }

  /**
   * Ties the signature to the challenge: the message must carry its nonce and the same address,
   * and be signed by that address. The message's own expiry is tested last, so a wrong signature
   * is reported as such even in an outdated message.
   */
  async #checkMessage({
    sigMessage,
    sigHash,
    address,
    challenge,
  }: {
    sigMessage: string;
    sigHash: unknown;
    address: Address;
    challenge: Challenge;
  }): Promise<void> {
    const { nonce, expirationTime, address: named } = parseSiweMessage(sigMessage);
    // An error from verifyMessage counts as a wrong signature, so malformed input ends in the same
    // 400.
    const isRight =
      nonce === challenge.nonce &&
      named === address &&
      isHex(sigHash) &&
      (await verifyMessage({ address, message: sigMessage, signature: sigHash }).catch(() => false));
    if (!isRight) throw new BaanxRefusal(400, 'Invalid signature', 'INVALID_SIGNATURE');
    // A message that names no expiry is refused too.
    if (!expirationTime || expirationTime.getTime() < this.#world.now()) {
      throw new BaanxRefusal(400, 'Signature message has expired', 'MESSAGE_EXPIRED');
    }
  }

  async #readApproval(given: { chainId: number; txHash: Hex; token: LocalToken; owner: Address; user: CardUser }) {
    const { chainId, txHash, token, owner, user } = given;
    const chain = this.#world.chain(chainId);
    const receipt = await chain.getTransactionReceipt({ hash: txHash }).catch(() => undefined);
    if (receipt?.status !== 'success') throw new BaanxRefusal(400, 'Transaction not found', 'TRANSACTION_NOT_FOUND');
    // Asks for the events of the whole block, then picks the first from this transaction. The
    // filter on token, owner and spender leaves out approvals for anything else; without a match
    // the result is undefined, which checkAmount refuses.
    const approvals = await chain.getContractEvents({
      abi: erc20Abi,
      address: token.address,
      eventName: 'Approval',
      args: { owner, spender: spenderOf(user.region) },
      blockHash: receipt.blockHash,
    });
    return approvals.find(({ transactionHash }) => transactionHash === txHash)?.args.value;
  }

  /**
   * Balance and allowance come in the token's smallest units, and the token comes along so that
   * callers can convert them.
   */
  async #read(wallet: CardWallet, user: CardUser) {
    if (wallet.network === 'solana') {
      return { token: solanaDollar, ...(await this.#solana.read(wallet.address, user.region)) };
    }
    const owner = wallet.address as Address;
    const { chainId, tokens } = cardNetworks[wallet.network];
    // The assertion holds because addWallet has matched the currency against this same list. A
    // wallet registered by another way needs a lower-case symbol from it too.
    const token = tokens.find(({ symbol }) => symbol.toLowerCase() === wallet.currency)!;
    const shared = { abi: erc20Abi, address: token.address } as const;
    const chain = this.#world.chain(chainId);
    const [balance, allowance] = await Promise.all([
      chain.readContract({ ...shared, functionName: 'balanceOf', args: [owner] }),
      chain.readContract({ ...shared, functionName: 'allowance', args: [owner, spenderOf(user.region)] }),
    ]);
    return { token, balance, allowance };
  }

  async #collect(user: CardUser, wallet: CardWallet, token: { address: string }, value: bigint): Promise<string> {
    if (wallet.network === 'solana') {
      return this.#solana.collect({ owner: wallet.address, value, region: user.region });
    }
    const { chainId } = cardNetworks[wallet.network];
    const { abi } = await readContract('card/CardSpender');
    const data = encodeFunctionData({ abi, functionName: 'collect', args: [token.address, wallet.address, value] });
    // The call goes to the same spender whose allowance #read has checked.
    const hash = await this.#world.sendAs('baanx', { chainId, to: spenderOf(user.region), data });
    // A hash says only that the transaction was sent, and a mined one can still have reverted.
    // Waiting and throwing here keeps purchase from marking it as completed.
    const { status } = await this.#world.chain(chainId).waitForTransactionReceipt({ hash });
    if (status !== 'success') throw new Error('The money for a purchase was not given');
    return hash;
  }
}

/**
 * Approvals are looked up, allowances read and money collected with this one address, so the three
 * have to agree. Every region but 'us' gets the global contract.
 */
export const spenderOf = (region: CardUser['region']): Address =>
  region === 'us' ? cardContracts.us : cardContracts.global;

/**
 * Replaces a card that the user already has; register looks for one before it calls.
 */
export function issueCard(user: CardUser): void {
  // Sixteen digits: a 4, fourteen random digits padded with zeros, and a fixed 1. A draw of 42
  // gives 4000000000000421, with 0421 as the last four.
  const pan = `4${String(randomInt(1e14)).padStart(14, '0')}1`;
  // Padded to four digits, so 7 becomes 0007.
  const pin = String(randomInt(10_000)).padStart(4, '0');
  user.card = { id: randomUUID(), status: 'ACTIVE', type: 'VIRTUAL', pan, panLast4: pan.slice(-4), pin };
}

/**
 * The approval has to be exact, neither lower nor higher: 100 at 6 decimals needs 100_000_000n. An
 * undefined approval equals no amount and is refused as well.
 */
function checkAmount(approved: bigint | undefined, amount: string, decimals: number): void {
  if (approved === parseUnits(amount, decimals)) return;
  throw new BaanxRefusal(400, 'The approval is not of this amount', 'APPROVAL_MISMATCH');
}

/**
 * Compares with the object's own keys instead of indexing with the client's text, so an inherited
 * name such as 'constructor' is not found.
 */
function requireNetwork(network: string) {
  const found = Object.entries(cardNetworks).find(([name]) => name === network);
  if (!found) throw new BaanxRefusal(400, 'Unknown network');
  return found[1];
}
