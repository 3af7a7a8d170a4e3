/*
 * Takes signed orders through their whole life: it checks the API key, the signature, the amounts
 * and the wallet's money, matches the order with the market's offers and settles the fill on the
 * chain. `post` runs these steps in a fixed order and keeps a record of each accepted order in a
 * map, which the order and trade routes read. Settlement changes that same record in place, so its
 * status is always current for later requests. Deposit wallets are judged by a cached balance, not
 * by the chain, until a client asks for an update. Amounts are bigints with 6 decimals inside and
 * become text in the answers.
 */
import { randomUUID } from 'node:crypto';
import type { IncomingHttpHeaders } from 'node:http';
import * as v from 'valibot';
import { type Address, encodeFunctionData, erc20Abi, type Hex } from 'viem';
import { formatUnits } from 'viem/utils';
import { POLYGON, POLYMARKET_KEEPER, polymarketContracts } from '../../chain/polymarketContracts';
import { RequestError } from '../../http';
import type { Surroundings } from '../backend';
import { readInput } from '../readInput';
import type { Route } from '../route';
import { depositWalletAbi, depositWalletFactoryAbi, exchangeAbi, outcomeTokensAbi, safeFactoryAbi } from './abis';
import { Credentials } from './credentials';
import { DOLLAR, type Market } from './Market';
import { type Fill, matchOrder, type Side } from './matchOrder';
import { AddressSchema, HexSchema, WholeSchema } from './schemas';
import type { Venue } from './Venue';

const PostedSchema = v.object({
  order: v.object({
    /** Sent as a JSON number: above 2^53 it would differ from the signed value. */
    salt: v.pipe(
      v.number(),
      v.safeInteger(),
      v.minValue(0),
      v.transform((salt) => BigInt(salt)),
    ),
    maker: AddressSchema,
    signer: AddressSchema,
    tokenId: v.pipe(v.string(), v.regex(/^\d+$/)),
    makerAmount: WholeSchema,
    takerAmount: WholeSchema,
    side: v.picklist(['BUY', 'SELL']),
    signatureType: v.picklist([0, 2, 3]),
    /** In seconds or in milliseconds. */
    timestamp: WholeSchema,
    metadata: HexSchema,
    builder: HexSchema,
    signature: HexSchema,
  }),
  owner: v.string(),
  orderType: v.picklist(['FOK', 'FAK'], 'only FOK and FAK orders are taken here'),
});
/**
 * The shape before validation, as a client sends it: the salt is still a number here, not a
 * bigint.
 */
export type PostedOrder = v.InferInput<typeof PostedSchema>;

/** Amounts are in whole dollars and shares. `delayed` orders are matched a little later and have no amounts yet. */
export type OrderAnswer = {
  success: boolean;
  errorMsg: string;
  orderID: Hex;
  status: 'matched' | 'delayed';
  makingAmount: string;
  takingAmount: string;
  transactionsHashes: Hex[];
  tradeIDs: string[];
};

/**
 * Starts as DELAYED, even when it is settled at once, and ends as MATCHED or CANCELED. `owner` is
 * the address behind the API key, while `maker` is the wallet that pays.
 */
export type OrderRecord = {
  id: Hex;
  owner: Address;
  apiKey: string;
  maker: Address;
  market: Market;
  index: 0 | 1;
  side: Side;
  orderType: 'FOK' | 'FAK';
  /**
   * What the order offers. `fill.making` can be less for a FAK order.
   */
  makerAmount: bigint;
  status: 'DELAYED' | 'MATCHED' | 'CANCELED';
  tradeId: string;
  createdAt: number;
  /**
   * Fixed when the order is matched, and set to zeros if the settlement fails.
   */
  fill: Fill;
  /**
   * Only set once the order is settled successfully.
   */
  hash?: Hex;
};

/**
 * How many decimals the taker amount may have, by the market's tick: the finer the tick, the more
 * decimals.
 */
const AMOUNT_DECIMALS: Record<number, number> = { 1000: 3, 100: 4, 10: 5, 1: 6 };
/**
 * One dollar, in units of 6 decimals.
 */
const LEAST_PURCHASE = 1_000_000n;
const DELAY_MS = 3_000;
const END_CURSOR = 'LTE=';

/** Accepts signed orders, matches them with the market maker's offers and settles them on the chain. */
export function createOrderDesk(world: Surroundings, venue: Venue) {
  const credentials = new Credentials();
  // Keyed by the order's hash, which makes a repeated order visible. A map keeps the order of
  // insertion, and `newestMarket` relies on that.
  const orders = new Map<Hex, OrderRecord>();
  /** The cached balance of each deposit wallet. It is read again only on request and after a trade. */
  const believed = new Map<Address, bigint>();
  const chain = () => world.chain(POLYGON);

  const readMoney = async (wallet: Address, spender: Address) => {
    const [balance, allowance] = await Promise.all([
      chain().readContract({
        address: polymarketContracts.pusd,
        abi: erc20Abi,
        functionName: 'balanceOf',
        args: [wallet],
      }),
      chain().readContract({
        address: polymarketContracts.pusd,
        abi: erc20Abi,
        functionName: 'allowance',
        args: [wallet, spender],
      }),
    ]);
    return { balance, allowance };
  };

  // Any failure, from sending to a reverted transaction, cancels the order and reaches the caller
  // as a RequestError. The canceled record stays in the map, so the same signed order can't be
  // posted again.
  const settle = async (record: OrderRecord, data: Hex, exchange: Address) => {
    try {
      const hash = await world.sendAs(POLYMARKET_KEEPER, { chainId: POLYGON, to: exchange, data });
      const { status } = await chain().waitForTransactionReceipt({ hash });
      if (status !== 'success') throw new Error('it was undone');
      Object.assign(record, { status: 'MATCHED', hash });
    } catch {
      record.status = 'CANCELED';
      record.fill = { making: 0n, taking: 0n, fee: 0n };
      throw new RequestError(400, 'the order could not be settled on the chain');
    }
    // Stands outside the try block, so a failing read can't cancel an order that is already
    // settled. Wallets that were never cached stay uncached.
    if (believed.has(record.maker)) believed.set(record.maker, (await readMoney(record.maker, exchange)).balance);
  };

  /** `text` is the exact body that the signature covers. */
  const post = async (given: { body: unknown; text: string; headers: IncomingHttpHeaders }) => {
    // Runs before the body is read, on the raw text, since parsing and writing the JSON again
    // could change what was signed.
    const { owner, apiKey } = credentials.check({
      headers: given.headers,
      method: 'POST',
      path: '/order',
      text: given.text,
    });
    const { order, owner: orderOwner, orderType } = readInput(PostedSchema, given.body);
    // In the body, `owner` is the API key and not an address.
    if (orderOwner !== apiKey) throw new RequestError(400, 'the order owner has to be the owner of the API KEY');
    // The signature isn't part of the signed fields and goes to the contract as its own argument.
    const { signature, ...fields } = order;
    const found = venue.findMarket(order.tokenId);
    const index = found?.market.tokenIds.indexOf(order.tokenId) as 0 | 1 | undefined;
    if (!found || index === undefined || found.market.winner !== undefined) {
      throw new RequestError(400, `the orderbook ${order.tokenId} does not exist`);
    }
    const { market } = found;
    // One choice for the signature check, the order's hash, the allowance and the settlement,
    // which all have to concern the same contract.
    const exchange = market.isNegRisk ? polymarketContracts.negRiskExchange : polymarketContracts.exchange;
    const signed = { ...fields, tokenId: BigInt(order.tokenId), side: order.side === 'BUY' ? 0 : 1 };
    const onExchange = { address: exchange, abi: exchangeAbi } as const;

    // For type 3 the signer is a wallet contract, so its owner has to hold the API key. If the
    // owner can't be read, for instance because no contract is there, the result is undefined and
    // fails the comparison below.
    const signer =
      order.signatureType === 3
        ? await chain()
            .readContract({ address: order.signer, abi: depositWalletAbi, functionName: 'owner' })
            .catch(() => undefined)
        : order.signer;
    // Compares plain strings, so both addresses need the same letter case.
    if (signer !== owner) {
      throw new RequestError(400, 'the order signer address has to be the address of the API KEY');
    }
    const isSigned = await chain().readContract({
      ...onExchange,
      functionName: 'isSignatureValid',
      args: [signed, signature],
    });
    if (!isSigned) throw new RequestError(400, 'invalid signature');
    // The contract works out the id from the signed fields, so the same order always gets the same
    // id.
    const id = await chain().readContract({ ...onExchange, functionName: 'hashOrder', args: [signed] });
    checkAmounts(order, market);
    if (orders.has(id)) throw new RequestError(400, `order ${id} is invalid. Duplicated.`);

    const fill = matchOrder({ market, index, wish: order });
    // If 7 of 10 dollars can be matched, a FOK order is refused here, while a FAK order goes on
    // with the 7.
    if (orderType === 'FOK' && fill.making < order.makerAmount) {
      throw new RequestError(400, "order couldn't be fully filled. FOK orders are fully filled or killed.");
    }
    if (fill.making === 0n || fill.taking === 0n) {
      const reason = 'FAK orders are partially filled or killed if no match is found.';
      throw new RequestError(400, `no orders found to match with FAK order. ${reason}`);
    }
    const record: OrderRecord = {
      id,
      owner,
      apiKey,
      maker: order.maker,
      market,
      index,
      side: order.side,
      orderType,
      makerAmount: order.makerAmount,
      status: 'DELAYED',
      tradeId: randomUUID(),
      createdAt: world.now(),
      fill,
    };
    // Record the order before the next wait, or a repeated request could place it twice.
    orders.set(id, record);
    try {
      await checkMoney({ record, exchange, isDepositWallet: order.signatureType === 3 });
    } catch (error) {
      // Forgets the order, so the same signed order can be sent again once the wallet has enough
      // money and allowance.
      orders.delete(id);
      throw error;
    }

    // The fill is encoded now, so a delayed order is settled with the amounts matched here,
    // whatever the offers are by then.
    const data = encodeFunctionData({
      abi: exchangeAbi,
      functionName: 'settle',
      args: [signed, signature, market.conditionId, fill.making, fill.taking, fill.fee],
    });
    const isDelayed = world.scenarioOf('polymarket') === 'delayed';
    // For a delayed order this promise follows a settlement that starts only after the delay, so
    // callers can wait for both kinds in the same way.
    const settled = isDelayed
      ? new Promise<void>((resolve, reject) => {
          world.after(DELAY_MS, () => settle(record, data, exchange).then(resolve, reject));
        })
      : settle(record, data, exchange);
    // A failed settlement thus rejects `post` itself for an immediate order. For a delayed one it
    // shows only in `settled` and in the record.
    if (!isDelayed) await settled;
    // Callers that don't await the settlement must not get its rejection.
    settled.catch(() => {});
    return { answer: describeAnswer(record), record, settled };
  };

  // Throws unless the maker can pay for the fill, not for the whole order. A buyer pays the fee on
  // top: 5,000,000 plus a fee of 100,000 needs 5,100,000. A seller only needs the shares.
  const checkMoney = async (given: { record: OrderRecord; exchange: Address; isDepositWallet: boolean }) => {
    const { record, exchange, isDepositWallet } = given;
    const { maker, fill, side } = record;
    let [has, allowance] = [0n, 0n];
    const needed = side === 'BUY' ? fill.making + fill.fee : fill.making;
    if (side === 'BUY') {
      const money = await readMoney(maker, exchange);
      // A deposit wallet whose balance was never requested with an update counts as empty, even if
      // it holds money on the chain. The allowance is always read fresh.
      has = isDepositWallet ? (believed.get(maker) ?? 0n) : money.balance;
      allowance = money.allowance;
    } else {
      const onTokens = { address: polymarketContracts.outcomeTokens, abi: outcomeTokensAbi } as const;
      const token = BigInt(record.market.tokenIds[record.index]);
      const [balance, isApproved] = await Promise.all([
        chain().readContract({ ...onTokens, functionName: 'balanceOf', args: [maker, token] }),
        chain().readContract({ ...onTokens, functionName: 'isApprovedForAll', args: [maker, exchange] }),
      ]);
      has = balance;
      // Approval for outcome tokens is all or nothing, so it counts as exactly the needed amount
      // or as zero.
      allowance = isApproved ? needed : 0n;
    }
    if (has < needed) {
      const figures = `balance: ${has}, order amount: ${needed}`;
      throw new RequestError(400, `not enough balance / allowance: the balance is not enough -> ${figures}`);
    }
    if (allowance < needed) {
      const figures = `allowance: ${allowance}, order amount: ${needed}`;
      throw new RequestError(400, `not enough balance / allowance: the allowance is not enough -> ${figures}`);
    }
  };

  /** The owner's trading wallet of the given signature type. */
  const walletOf = async (owner: Address, kind: string | undefined): Promise<Address> => {
    const { depositWalletFactory, safeFactory } = polymarketContracts;
    if (kind === '3') {
      const onFactory = { address: depositWalletFactory, abi: depositWalletFactoryAbi } as const;
      return chain().readContract({ ...onFactory, functionName: 'walletOf', args: [owner] });
    }
    if (kind === '2') {
      const onFactory = { address: safeFactory, abi: safeFactoryAbi } as const;
      return chain().readContract({ ...onFactory, functionName: 'computeProxyAddress', args: [owner] });
    }
    // Any other type, or none, means that the owner trades from their own address.
    return owner;
  };

  // Wraps an answer in the credentials check, so it only runs for a valid key and gets the owner's
  // address from it. The result becomes the body.
  const authorised =
    (answer: (owner: Address, request: Parameters<Route>[0]) => unknown): Route =>
    async (request) => {
      const { headers, method, path, bytes } = request;
      const { owner } = credentials.check({ headers, method, path, text: bytes.toString() });
      return { body: await answer(owner, request) };
    };
  // Missing or empty filters let everything through. Canceled orders are included and appear as
  // failed trades.
  const listTrades = (owner: Address, query: Record<string, string>) =>
    [...orders.values()].filter(
      (order) =>
        order.owner === owner &&
        order.status !== 'DELAYED' &&
        (!query.id || order.tradeId === query.id) &&
        (!query.asset_id || order.market.tokenIds[order.index] === query.asset_id) &&
        (!query.market || order.market.conditionId === query.market),
    );

  const balanceAllowance = (isUpdate: boolean) =>
    authorised(async (owner, { query }) => {
      const wallet = await walletOf(owner, query.signature_type);
      const spenders = [polymarketContracts.exchange, polymarketContracts.negRiskExchange];
      if (query.asset_type === 'CONDITIONAL') {
        // Reads a single token's balance, straight from the chain, so an update makes no
        // difference here.
        const args = [wallet, BigInt(query.token_id ?? 0)] as const;
        const onTokens = { address: polymarketContracts.outcomeTokens, abi: outcomeTokensAbi } as const;
        const balance = await chain().readContract({ ...onTokens, functionName: 'balanceOf', args });
        return { balance: String(balance), allowances: {} };
      }
      // Reads the balance once per spender along with each allowance, and the first balance serves
      // for all.
      const money = await Promise.all(spenders.map((spender) => readMoney(wallet, spender)));
      // This is the only place where a wallet enters the cache, and `checkMoney` depends on it for
      // deposit wallets.
      if (isUpdate) believed.set(wallet, money[0]!.balance);
      const balance = query.signature_type === '3' ? (believed.get(wallet) ?? 0n) : money[0]!.balance;
      const allowances = Object.fromEntries(spenders.map((spender, at) => [spender, String(money[at]!.allowance)]));
      return { balance: String(balance), allowances };
    });

  const routes: Record<string, Route> = {
    'POST /auth/api-key': async ({ headers }) => ({ body: await credentials.create(headers) }),
    'GET /auth/derive-api-key': async ({ headers }) => ({ body: await credentials.derive(headers) }),
    'GET /auth/ban-status/closed-only': authorised(() => ({ closed_only: false })),
    'POST /order': async ({ body, bytes, headers }) => ({
      body: (await post({ body, text: bytes.toString(), headers })).answer,
    }),
    'GET /data/order/:id': authorised((owner, { path }) => {
      const order = orders.get(path.split('/').at(-1) as Hex);
      // A missing order and somebody else's order get the same answer, so it doesn't reveal which
      // ids exist.
      if (order?.owner !== owner) throw new RequestError(404, 'order not found');
      return describeOrder(order);
    }),
    /** Always empty: this venue fills orders at once or not at all. */
    'GET /data/orders': authorised(() => ({ data: [], next_cursor: END_CURSOR, limit: 100, count: 0 })),
    'GET /data/trades': authorised((owner, { query }) => {
      const data = listTrades(owner, query).map(describeTrade);
      return { data, next_cursor: END_CURSOR, limit: 100, count: data.length };
    }),
    'GET /balance-allowance': balanceAllowance(false),
    'GET /balance-allowance/update': balanceAllowance(true),
  };
  // Gives undefined before the first order. Orders dropped by the money check don't count.
  return { routes, post, newestMarket: () => [...orders.values()].at(-1)?.market };
}

/**
 * Refuses prices outside 0 to 1, amounts that are too fine and purchases that are too small.
 */
function checkAmounts(
  { side, makerAmount, takerAmount }: { side: Side; makerAmount: bigint; takerAmount: bigint },
  market: Market,
): void {
  // A buyer gives dollars for shares and a seller the reverse. 6 dollars for 10 shares is a price
  // of 0.6 either way. Zero shares always fail the next check, so later code never meets a zero
  // amount.
  const [dollars, shares] = side === 'BUY' ? [makerAmount, takerAmount] : [takerAmount, makerAmount];
  // The price of a market order is only a limit, so it need not be a multiple of the tick size.
  if (dollars === 0n || dollars >= shares) {
    const price = shares === 0n ? 'none' : Number(dollars) / Number(shares);
    throw new RequestError(
      400,
      `invalid price (${price}), min: ${market.tick / DOLLAR} - max: ${1 - market.tick / DOLLAR}`,
    );
  }
  const decimals = AMOUNT_DECIMALS[market.tick] ?? 6;
  // With 6 decimals in a unit, a multiple of 10,000 has at most 2 decimals. For a tick of 100 the
  // taker amount may have 4, so it has to be a multiple of 100.
  if (makerAmount % 10_000n !== 0n || takerAmount % 10n ** BigInt(6 - decimals) !== 0n) {
    const limits = `maker amount supports a max accuracy of 2 decimals, taker amount a max of ${decimals} decimals`;
    throw new RequestError(400, `invalid amounts, the market ${side.toLowerCase()} orders ${limits}`);
  }
  if (side === 'BUY' && makerAmount < LEAST_PURCHASE) {
    const amount = formatUnits(makerAmount, 6);
    throw new RequestError(400, `invalid amount for a marketable BUY order ($${amount}), min size: $1`);
  }
}

/**
 * Refused orders throw before this, so success is always true. Amounts and trade ids stay empty
 * until the order is matched.
 */
function describeAnswer({ id, status, fill, hash, tradeId }: OrderRecord): OrderAnswer {
  const isMatched = status === 'MATCHED';
  return {
    success: true,
    errorMsg: '',
    orderID: id,
    status: isMatched ? 'matched' : 'delayed',
    makingAmount: isMatched ? formatUnits(fill.making, 6) : '',
    takingAmount: isMatched ? formatUnits(fill.taking, 6) : '',
    transactionsHashes: hash ? [hash] : [],
    tradeIDs: isMatched ? [tradeId] : [],
  };
}

/**
 * Uses the fill, not the requested amounts. Buying 10,000,000 share units for 6,000,000 gives size
 * '10' and price '0.6'. The zeroed fill of a canceled order gives '0' instead of a division by
 * zero.
 */
function sharesAndPrice({ side, fill }: OrderRecord) {
  const [dollars, shares] = side === 'BUY' ? [fill.making, fill.taking] : [fill.taking, fill.making];
  return { size: formatUnits(shares, 6), price: shares === 0n ? '0' : String(Number(dollars) / Number(shares)) };
}

/** `size_matched` is in shares, `price` is the average price of a share without the fee. */
function describeOrder(order: OrderRecord) {
  const { size, price } = sharesAndPrice(order);
  const isMatched = order.status === 'MATCHED';
  // `original_size` is the maker amount, so it is in dollars for a BUY order and in shares for a
  // SELL order.
  return {
    id: order.id,
    status: order.status,
    owner: order.apiKey,
    maker_address: order.maker,
    market: order.market.conditionId,
    asset_id: order.market.tokenIds[order.index],
    side: order.side,
    original_size: formatUnits(order.makerAmount, 6),
    size_matched: isMatched ? size : '0',
    price,
    associate_trades: isMatched ? [order.tradeId] : [],
    outcome: order.market.outcomes[order.index],
    created_at: Math.floor(order.createdAt / 1000),
    expiration: '0',
    order_type: order.orderType,
  };
}

/**
 * Expects an order that is no longer delayed, since one without a hash is shown as failed. Both
 * times are when the order was accepted, not when it was settled.
 */
function describeTrade(order: OrderRecord) {
  const time = String(Math.floor(order.createdAt / 1000));
  return {
    id: order.tradeId,
    taker_order_id: order.id,
    market: order.market.conditionId,
    asset_id: order.market.tokenIds[order.index],
    side: order.side,
    ...sharesAndPrice(order),
    fee_rate_bps: '0',
    status: order.hash ? 'CONFIRMED' : 'FAILED',
    match_time: time,
    last_update: time,
    outcome: order.market.outcomes[order.index],
    bucket_index: 0,
    owner: order.apiKey,
    maker_address: order.maker,
    maker_orders: [],
    transaction_hash: order.hash ?? '',
    trader_side: 'TAKER',
  };
}
