/*
 * Prices a trade with each suitable provider and remembers what was quoted. `quote` asks the
 * exchanges and the solver for a trade within a chain, and the bridges otherwise. Each takes off
 * the fees, works out the bought amount, prepares what the account has to sign and hands it all to
 * `issue`; a provider that can't make the trade returns undefined instead. `issue` stores one
 * record under two ids, through which the books of orders, statuses and transfers find it again,
 * so a quote must be issued here before its order or status is accepted. Amounts are in smallest
 * units.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import type { BridgeAsset, FeeData, Quote, QuoteResponseV1 } from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { type Address, encodeFunctionData, type Hex, toHex } from 'viem';
import { swapContracts } from '../../chain/swapPlaces';
import type { Surroundings } from '../backend';
import { createPrices } from '../prices';
import { createFeeDesk } from '../vigilo/FeeDesk';
import { routerAbi } from './abis';
import { APPROVAL_GAS, approve } from './approve';
import type { Ask } from './ask';
import { findEnd } from './ends';
import { DEPOSIT_GAS } from './ends/createEvmEnd';
import { feeCollector } from './feeCollector';
import { findRoute } from './findRoute';
import { INTENT_PROTOCOL, type OrderMessage, toIntent, toOrderMessage } from './intents';

/**
 * In percent of the total, for an ask that names no fee. The quote reports it in basis points:
 * 0.875 becomes 87.5.
 */
const DEFAULT_FEE_PERCENT = 0.875;
const DEFAULT_SLIPPAGE_PERCENT = 2;
/** How long a quote can be submitted. */
const LIFETIME_S = 1200;
/**
 * The gas limit of a swap, and also the amount of gas that is priced when the trade pays for it.
 */
const SWAP_GAS = 300_000;

/** Each exchange trades over the pools of its own market. */
const exchanges = [
  { id: 'quayside', market: 0n },
  { id: 'millrace', market: 1n },
];

/** `causeway` is slower and keeps less, but charges a fee in the chain's coin (`carriageWei`) for tokens. */
const bridges = [
  { id: 'ferry', keepsPercent: 0.1, carriageWei: 0n, seconds: 30 },
  { id: 'causeway', keepsPercent: 0.02, carriageWei: 200_000_000_000_000n, seconds: 180 },
];

/** The margin that the solver keeps against price changes before it fills an order. */
const SOLVER_KEEPS_PERCENT = 0.5;

/** An issued quote, with what is needed to settle it once its deposit arrives. */
export type Issued = Terms & { ask: Ask; order?: OrderMessage; response: QuoteResponseV1 };

type Terms = {
  /** The amount that is traded, after fees. */
  amount: bigint;
  /**
   * Comes on top of `amount`, except for a signed order, whose `amount` includes it.
   */
  fee: bigint;
  /**
   * What the account can expect: gas taken from the bought token and the share that a solver or
   * bridge keeps are already off.
   */
  bought: bigint;
  /**
   * `bought` less the slippage, the least that the account accepts.
   */
  minimum: bigint;
  /** The gas cost, where the trade pays for it. */
  gas?: FeeData;
};

type Offer = {
  ask: Ask;
  terms: Terms;
  provider: string;
  seconds: number;
  /**
   * Set when the deposit already carries an id; otherwise `issue` draws a random one.
   */
  requestId?: Hex;
  order?: OrderMessage;
} & Pick<QuoteResponseV1, 'approval' | 'trade'>;

/** Makes quotes from the current pools, prices and allowances on the chains. */
export function createQuoteDesk(world: Surroundings) {
  const prices = world.use(createPrices);
  const fees = world.use(createFeeDesk);
  const issued = new Map<string, Issued>();

  // Undefined for an asset without a price. The division by the decimals turns smallest units into
  // whole coins: 2,500,000 units with 6 decimals at a price of 1 are 2.5 dollars.
  const dollarsOf = ({ assetId, decimals }: BridgeAsset, amount: bigint) => {
    const price = prices.dollarsOf(assetId);
    return price && (price * Number(amount)) / 10 ** decimals;
  };

  /** The price impact, in percent. */
  const findImpact = ({ amount, bought }: Terms, { srcAsset, destAsset }: Ask) => {
    // Compares the amount after fees with the bought amount, so the product's fee doesn't count as
    // impact. Giving 200 dollars for 199 yields 0.5, and a gain yields a negative number. Without
    // both values there is no impact to report.
    const [given, taken] = [dollarsOf(srcAsset, amount), dollarsOf(destAsset, bought)];
    return given && taken ? Number(((1 - taken / given) * 100).toFixed(4)) : undefined;
  };

  const issue = (offer: Offer): QuoteResponseV1 => {
    const { ask, terms, provider, seconds, approval, trade, requestId = toHex(randomBytes(32)), order } = offer;
    const { srcAsset, destAsset, srcChainId, destChainId, walletAddress, fee = DEFAULT_FEE_PERCENT } = ask;
    const quoteId = randomUUID();
    const ends = { srcChainId, destChainId, srcAsset, destAsset };
    const ways = fees.findWays(srcChainId, ask);
    // A sponsored chain needs no gas payment in the terms; elsewhere gas counts as included only
    // if `priceGas` found a token to pay it with.
    const isSponsored = (ways.gasIncluded || ways.gasIncluded7702) && fees.isSponsored(srcChainId);
    const isIncluded = isSponsored || terms.gas !== undefined;
    const quote: Quote = {
      requestId,
      bridgeId: provider,
      bridges: [provider],
      ...ends,
      srcTokenAmount: String(terms.amount),
      destTokenAmount: String(terms.bought),
      minDestTokenAmount: String(terms.minimum),
      feeData: {
        nembrabridge: { amount: String(terms.fee), asset: srcAsset, quoteBpsFee: fee * 100 },
        txFee: terms.gas,
      },
      steps: [{ action: srcChainId === destChainId ? 'swap' : 'bridge', ...ends }],
      priceData: { priceImpact: findImpact(terms, ask) },
      gasIncluded: isIncluded && ways.gasIncluded,
      gasIncluded7702: isIncluded && ways.gasIncluded7702,
      gasSponsored: isSponsored,
      intent: order && toIntent(srcChainId, walletAddress as Address, order),
    };
    const response: QuoteResponseV1 = {
      quoteId,
      quote,
      estimatedProcessingTimeInSeconds: seconds,
      approval,
      trade,
    };
    // The spread terms matter later: the transfer book compares `amount` with the deposit and pays
    // out `bought`, and the order book takes `fee` off again.
    const record = { ...terms, ask, order, response };
    // Both ids lead to the same record: deposits and orders name the request, status reports name
    // the quote.
    issued.set(requestId, record);
    issued.set(quoteId, record);
    return response;
  };

  /**
   * In seconds since 1970. Counts from the later of now and the newest block: the block of an idle chain is old, that
   * of a busy chain can be ahead of now.
   */
  const findDeadline = async (chainId: number) => {
    const { timestamp } = await world.chain(chainId).getBlock();
    return Math.max(Number(timestamp), Math.floor(world.now() / 1000)) + LIFETIME_S;
  };

  /** The gas cost in whichever token of the trade the relays accept. */
  const priceGas = async (ask: Ask, gas: number): Promise<FeeData | undefined> => {
    const { srcAsset, destAsset, srcChainId, destChainId } = ask;
    const { gasIncluded, gasIncluded7702 } = fees.findWays(srcChainId, ask);
    if (!(gasIncluded || gasIncluded7702) || fees.isSponsored(srcChainId)) return undefined;
    // Within a chain the bought token can pay for the gas too, but the sold one is tried first.
    // Across chains only the sold token is on the chain where the gas is spent.
    const ends = srcChainId === destChainId ? [srcAsset, destAsset] : [srcAsset];
    const asset = ends.find(({ address }) => fees.accepts(srcChainId, address));
    if (!asset) return undefined;
    // Includes the gas of an approval, whether or not this trade turns out to need one.
    const { amount, maxFeePerGas, maxPriorityFeePerGas } = await fees.priceGas({
      chainId: srcChainId,
      token: asset.address as Address,
      decimals: asset.decimals,
      gas: BigInt(gas + APPROVAL_GAS),
    });
    const prices = { maxFeePerGas: String(maxFeePerGas), maxPriorityFeePerGas: String(maxPriorityFeePerGas) };
    return { amount: String(amount), asset, ...prices };
  };

  /** Takes the product's fee and the gas off the amount. `lateGasFee` is taken from the bought token. */
  const takeFees = async (ask: Ask, gasLimit: number) => {
    const fee = feeOf(ask);
    const gas = await priceGas(ask, gasLimit);
    const gasAmount = BigInt(gas?.amount ?? 0);
    // Comparing by identity works because `priceGas` returns one of the ask's own asset objects.
    // Without a gas cost both parts are zero.
    const [gasFee, lateGasFee] = gas?.asset === ask.srcAsset ? [gasAmount, 0n] : [0n, gasAmount];
    // Can be zero or negative when the fees eat up a small total, so callers check it before they
    // trade.
    return { gas, fee, gasFee, lateGasFee, amount: ask.total - fee - gasFee };
  };

  const quoteSwap = async (ask: Ask, { id, market }: (typeof exchanges)[number]) => {
    const { chainId, from, sellToken, buyToken, receiver } = saleOf(ask);
    const { amount, fee, gas, gasFee, lateGasFee } = await takeFees(ask, SWAP_GAS);
    if (amount <= 0n) return undefined;
    const route = await findRoute(world, { chainId, sellToken, buyToken, market, amount });
    // Gas paid in the bought token lowers what the account gets, and so the minimum: of 5,000
    // bought with 40 for gas, 4,960 remain, and 2 percent slippage gives a minimum of 4,860.
    const bought = route.bought - lateGasFee;
    if (bought <= 0n) return undefined;
    const terms = { amount, fee, gas, bought, minimum: lessSlippage(bought, ask) };
    const order = {
      market,
      path: route.path,
      amount,
      cuts: [
        { to: feeCollector, amount: fee },
        { to: fees.collector, amount: gasFee },
      ],
      lateCuts: [{ to: fees.collector, amount: lateGasFee }],
      minimum: terms.minimum,
      recipient: receiver,
      deadline: BigInt(await findDeadline(chainId)),
    };
    const { router: to } = swapContracts;
    // `amount` and the two cuts add up to `ask.total`, so the whole total is sent along for the
    // chain's coin, or approved for a token.
    const value = toHex(sellToken === ZERO_ADDRESS ? ask.total : 0n);
    const data = encodeFunctionData({ abi: routerAbi, functionName: 'trade', args: [order] });
    const approval = await approve(world, { chainId, from, token: sellToken, spender: to, amount: ask.total });
    const trade = { chainId, from, to, value, data, gasLimit: SWAP_GAS };
    return issue({ ask, terms, provider: id, seconds: 15, approval, trade });
  };

  /** Quotes a signed order, which a solver fills: the account pays no gas. */
  const quoteIntent = async (ask: Ask) => {
    const { total } = ask;
    const { chainId, from, sellToken, buyToken, receiver } = saleOf(ask);
    // The chain's coin can't be sold this way, as the order draws on an allowance and the account
    // sends no transaction.
    if (sellToken === ZERO_ADDRESS) return undefined;
    const fee = feeOf(ask);
    const route = await findRoute(world, { chainId, sellToken, buyToken, market: 0n, amount: total - fee });
    // If the pools give 1,000,000, the quote says 995,000 and the order's minimum is 975,100. The
    // price can fall by that gap before the order book can no longer fill it.
    const bought = lessPercent(route.bought, SOLVER_KEEPS_PERCENT);
    if (bought === 0n) return undefined;
    // The order sells the fee too.
    const terms = { amount: total, fee, bought, minimum: lessSlippage(bought, ask) };
    const validTo = await findDeadline(chainId);
    const amounts = { sellAmount: total, buyAmount: terms.minimum };
    const order = toOrderMessage({ sellToken, buyToken, receiver, ...amounts, validTo });
    // The allowance goes to the till, while the settlement contract is the one that takes the
    // order.
    const { settlement: to, till: spender } = swapContracts;
    const approval = await approve(world, { chainId, from, token: sellToken, spender, amount: total });
    // Empty on purpose: the account signs the order in `intent` rather than sending a transaction.
    const trade = { chainId, from, to, value: '0x0', data: '0x', gasLimit: 0 } as const;
    return issue({ ask, terms, provider: INTENT_PROTOCOL, seconds: 20, approval, trade, order });
  };

  const quoteBridge = async (ask: Ask, { id, keepsPercent, carriageWei, seconds }: (typeof bridges)[number]) => {
    const { srcAsset, destAsset, srcChainId: chainId, destChainId, walletAddress: from } = ask;
    const { amount, fee, gas, gasFee } = await takeFees(ask, DEPOSIT_GAS);
    const [given, taken] = [prices.dollarsOf(srcAsset.assetId), prices.dollarsOf(destAsset.assetId)];
    if (amount <= 0n || !given || !taken) return undefined;
    // A bigint can't hold a fraction, so the price ratio is scaled by 1e12; the 12 in the next
    // divisor takes that out again. One coin with 18 decimals at 2,000 dollars, for a token with 6
    // decimals at 1 dollar, is worth 2,000,000,000 units, of which `ferry` passes on
    // 1,998,000,000.
    const rate = BigInt(Math.round((given / taken) * 1e12));
    const worth = (amount * rate * 10n ** BigInt(destAsset.decimals)) / 10n ** BigInt(srcAsset.decimals + 12);
    const bought = lessPercent(worth, keepsPercent);
    if (bought === 0n) return undefined;
    // Drawn before the deposit is built, since the deposit carries it, and passed to `issue` so
    // that the mined deposit leads back to this quote.
    const requestId = toHex(randomBytes(32));
    const carriage = srcAsset.address === ZERO_ADDRESS ? 0n : carriageWei;
    const isSwap = chainId === destChainId;
    const order = {
      ...{ requestId, chainId, from, token: srcAsset.address, amount, fee, gasFee, carriage },
      ...(isSwap && { bought }),
    };
    const transactions = await findEnd(world, chainId)!.deposit(order);
    const terms = { amount, fee, gas, bought, minimum: lessSlippage(bought, ask) };
    return issue({ ask, terms, provider: id, seconds, requestId, ...transactions });
  };

  return {
    /** Finds an issued quote by its id or its request's id. */
    find: (id: string) => issued.get(id),

    /** Yields each quote as soon as its provider has answered. */
    async *quote(ask: Ask): AsyncGenerator<QuoteResponseV1> {
      const { aggIds = [], bridgeIds = [] } = ask;
      // A chain whose end swaps by deposit goes to the bridges even for a trade within the chain.
      const isSwap = ask.srcChainId === ask.destChainId && !findEnd(world, ask.srcChainId)?.swapsByDeposit;
      const providers = isSwap
        ? [
            ...exchanges.map((exchange) => ({ id: exchange.id, quote: () => quoteSwap(ask, exchange) })),
            { id: INTENT_PROTOCOL, quote: () => quoteIntent(ask) },
          ]
        : bridges.map((bridge) => ({ id: bridge.id, quote: () => quoteBridge(ask, bridge) }));
      const asked = isSwap ? aggIds : bridgeIds;
      for (const { id, quote } of providers) {
        // An empty list asks every provider of the kind. They are asked in turn, each only when
        // the reader wants the next quote.
        const response = asked.length === 0 || asked.includes(id) ? await quote() : undefined;
        if (response) yield response;
      }
    },
  };
}

/** The terms of a trade within one EVM chain. */
const saleOf = ({ srcChainId, srcAsset, destAsset, walletAddress, destWalletAddress }: Ask) => ({
  chainId: srcChainId,
  from: walletAddress as Address,
  sellToken: srcAsset.address as Address,
  buyToken: destAsset.address as Address,
  receiver: destWalletAddress as Address,
});

/**
 * Subtracting the rounded-down rest rounds the fee up: 1,000,000 at 0.875 percent costs 8,750, and
 * a total of 10 costs 1.
 */
const feeOf = ({ total, fee = DEFAULT_FEE_PERCENT }: Ask) => total - lessPercent(total, fee);
const lessSlippage = (amount: bigint, { slippage = DEFAULT_SLIPPAGE_PERCENT }: Ask) => lessPercent(amount, slippage);

function lessPercent(amount: bigint, percent: number): bigint {
  // Six decimals of the percentage survive the step to integers: 0.875 becomes 99,125,000 of
  // 100,000,000. The division rounds down, so a tiny amount can become zero, which the callers
  // check for.
  return (amount * BigInt(Math.round((100 - percent) * 1e6))) / 100_000_000n;
}
