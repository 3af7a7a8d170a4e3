import * as v from 'valibot';
import type { Hex } from 'viem';
import { type Account, equityOf, marginOf } from './Account';
import { divideUp, least, readUnits, USD_DECIMALS, writeUnits, writeUsd } from './amounts';
import type { OrderWish } from './checkOrder';
import type { Exchange, Outcome } from './Exchange';
import type { Market } from './Market';
import { spotTokens } from './marketSeeds';
import { type Builder, isActive, isOpen, type Order } from './Order';
import { isForNetwork, recoverSigner, type Signed, SignedSchema } from './signatures';

const HOUR_MS = 3_600_000;
const MAX_NONCES = 100;

/** What the exchange offers its actions besides trading. */
export type Desk = {
  exchange: Exchange;
  withdraw(payment: { to: Hex; amount: bigint }): void;
  /** Returns and clears the refusal that a test has set for an element. */
  takeRefusal(index: number): string | undefined;
};

type Answer = { status: 'ok'; response: object } | { status: 'err'; response: string };

class Refused extends Error {}

/** Answers `POST /exchange`: recovers the signer and carries out the action on their account. */
export function createActions(desk: Desk): (body: unknown) => Promise<Answer> {
  const { exchange } = desk;
  const nonces = new Map<string, Set<number>>();

  const spendNonce = (signer: string, nonce: number) => {
    const used = nonces.get(signer) ?? new Set();
    nonces.set(signer, used);
    // Nonces follow the wallet's clock, which is the machine's and not the simulated one.
    const now = Date.now();
    const oldest = used.size < MAX_NONCES ? 0 : Math.min(...used);
    if (used.has(nonce) || nonce <= oldest || nonce < now - 48 * HOUR_MS || nonce > now + 24 * HOUR_MS) {
      throw new Refused(`Invalid nonce: ${nonce} has been used or is out of range`);
    }
    used.add(nonce);
    if (used.size > MAX_NONCES) used.delete(Math.min(...used));
  };

  return async (body) => {
    const signed = v.parse(SignedSchema, body);
    const { action, nonce, expiresAfter } = signed;
    try {
      if (!isForNetwork(signed, exchange.network)) throw new Refused('The action is for another network');
      if (action.type in SIGNED_NONCES && action[SIGNED_NONCES[action.type]!] !== nonce) {
        throw new Refused('The nonce is not the one that was signed');
      }
      const signer = (await recoverSigner(signed, exchange.network)).toLowerCase();
      const account = exchange.find(signer);
      if (!account) throw new Refused(`User or API Wallet ${signer} does not exist.`);
      if (typeof expiresAfter === 'number' && expiresAfter < Date.now()) throw new Refused('The action has expired');
      if (signed.vaultAddress) throw new Refused(`Vault not registered: ${signed.vaultAddress}`);
      spendNonce(signer, nonce);
      const perform = Object.hasOwn(ACTIONS, action.type) ? ACTIONS[action.type] : undefined;
      if (!perform) throw new Refused(`Unknown action ${action.type}`);
      exchange.advance();
      const response = perform({ desk, account, action, signed });
      exchange.changed();
      return { status: 'ok', response };
    } catch (error) {
      if (error instanceof Refused) return { status: 'err', response: error.message };
      throw error;
    }
  };
}

const SIGNED_NONCES: Record<string, string> = {
  withdraw3: 'time',
  sendAsset: 'nonce',
  approveBuilderFee: 'nonce',
  userSetAbstraction: 'nonce',
};

type Call = { desk: Desk; account: Account; action: Signed['action']; signed: Signed };

const DONE = { type: 'default' };
const AddressSchema = v.pipe(
  v.string(),
  v.regex(/^0x[\da-f]{40}$/i),
  v.transform((address) => address.toLowerCase() as Hex),
);

const OrderSchema = v.object({
  a: v.number(),
  b: v.boolean(),
  p: v.string(),
  s: v.string(),
  r: v.boolean(),
  t: v.union([
    v.object({ limit: v.object({ tif: v.picklist(['Gtc', 'Ioc', 'Alo', 'FrontendMarket']) }) }),
    v.object({
      trigger: v.object({ isMarket: v.boolean(), triggerPx: v.string(), tpsl: v.picklist(['tp', 'sl']) }),
    }),
  ]),
  c: v.optional(v.pipe(v.string(), v.regex(/^0x[\da-f]{32}$/i))),
});
type OrderInput = v.InferOutput<typeof OrderSchema>;

const ACTIONS: Record<string, (call: Call) => object> = {
  order({ desk, account, action }) {
    const { orders, grouping, builder } = v.parse(
      v.object({
        orders: v.pipe(v.array(OrderSchema), v.minLength(1)),
        grouping: v.picklist(['na', 'normalTpsl', 'positionTpsl']),
        builder: v.optional(v.object({ b: AddressSchema, f: v.pipe(v.number(), v.integer(), v.minValue(0)) })),
      }),
      action,
    );
    const { exchange } = desk;
    const paid: Builder | undefined = builder && { address: builder.b, tenthsBps: BigInt(builder.f) };
    if (paid && paid.tenthsBps > (account.builderFees.get(paid.address) ?? -1n)) {
      throw new Refused('Builder fee has not been approved.');
    }
    let parent: Order | undefined;
    const outcomes = orders.map((input, index): Outcome => {
      const refusal = desk.takeRefusal(index);
      if (refusal) return { error: refusal };
      const wish = readOrder(exchange, input);
      if (typeof wish === 'string') return { error: wish };
      if (grouping === 'normalTpsl' && index > 0) {
        return parent ? exchange.attach(parent, wish) : { error: `The parent order was refused. asset=${input.a}` };
      }
      const isPositionTpsl = grouping === 'positionTpsl';
      const outcome = exchange.place(account, { ...wish, builder: paid, isPositionTpsl });
      if (!outcome.error) parent = outcome.order;
      return outcome;
    });
    if (grouping === 'normalTpsl' && parent) exchange.releaseChildren(parent);
    return { type: 'order', data: { statuses: outcomes.map(describeOutcome) } };
  },

  modify({ desk: { exchange }, account, action }) {
    const { oid, order: input } = v.parse(
      v.object({ oid: v.union([v.number(), v.string()]), order: OrderSchema }),
      action,
    );
    const old = findOrder(account, oid);
    if (!old || !isOpen(old)) throw new Refused('Cannot modify canceled or filled order');
    const wish = readOrder(exchange, input);
    if (typeof wish === 'string') throw new Refused(wish);
    exchange.cancel(old);
    const { error } = exchange.place(account, { ...wish, builder: old.builder, isPositionTpsl: old.isPositionTpsl });
    if (error) throw new Refused(error);
    return DONE;
  },

  cancel({ desk, account, action }) {
    const { cancels } = v.parse(v.object({ cancels: v.array(v.object({ a: v.number(), o: v.number() })) }), action);
    const statuses = cancels.map(({ a, o }, index) => {
      const order = findOrder(account, o);
      const refusal = desk.takeRefusal(index);
      if (refusal) return { error: refusal };
      if (!order || !isOpen(order) || order.market.assetId !== a) {
        return { error: `Order was never placed, already canceled, or filled. asset=${a}` };
      }
      desk.exchange.cancel(order);
      return 'success';
    });
    return { type: 'cancel', data: { statuses } };
  },

  twapOrder({ desk: { exchange }, account, action }) {
    const { twap } = v.parse(
      v.object({
        twap: v.object({
          a: v.number(),
          b: v.boolean(),
          s: v.string(),
          r: v.boolean(),
          m: v.number(),
          t: v.boolean(),
        }),
      }),
      action,
    );
    const answer = (status: object) => ({ type: 'twapOrder', data: { status } });
    const market = findTraded(exchange, twap.a);
    const size = market && readUnits(twap.s, market.seed.szDecimals);
    if (!market || !size || size < 0n) return answer({ error: `Order has invalid size. asset=${twap.a}` });
    if (twap.m < 5 || twap.m > 1440) return answer({ error: `Invalid TWAP duration: ${twap.m} min(s)` });
    if (market.worth(size) < 10_000_000n) {
      return answer({ error: `Order must have minimum value of $10. asset=${twap.a}` });
    }
    const wish = { account, market, isBuy: twap.b, size, reduceOnly: twap.r, minutes: twap.m };
    return answer({ running: { twapId: exchange.twaps.start(wish).id } });
  },

  twapCancel({ desk: { exchange }, account, action }) {
    const { a, t } = v.parse(v.object({ a: v.number(), t: v.number() }), action);
    const twap = exchange.twaps.all.find((one) => one.id === t && one.account === account && one.market.assetId === a);
    const isRunning = twap?.state === 'activated';
    if (isRunning) twap.state = 'terminated';
    const status = isRunning ? 'success' : { error: 'TWAP was never placed, already canceled, or filled.' };
    return { type: 'twapCancel', data: { status } };
  },

  /** Only uses up its nonce. */
  noop: () => DONE,

  updateLeverage({ desk: { exchange }, account, action }) {
    const schema = v.object({ asset: v.number(), isCross: v.boolean(), leverage: v.pipe(v.number(), v.integer()) });
    const { asset, isCross, leverage } = v.parse(schema, action);
    const market = findTraded(exchange, asset);
    if (!market) throw new Refused(`Unknown asset ${asset}`);
    if (leverage < 1 || leverage > market.seed.maxLeverage) throw new Refused(`Invalid leverage value. asset=${asset}`);
    if (isCross && market.seed.marginMode)
      throw new Refused(`Cross margin is not allowed for this asset. asset=${asset}`);
    const value = BigInt(leverage);
    const position = account.positions.get(market);
    if (position) {
      if (position.isCross !== isCross) throw new Refused('Cannot switch leverage type with open position.');
      const needed = divideUp(market.worth(position.size), value);
      const missing = needed - (isCross ? marginOf(position) : equityOf(position));
      if (missing > account.free(market.dex)) throw new Refused('Insufficient margin to change leverage');
      if (!isCross && missing > 0n) {
        position.cash += missing;
        account.addCash(market.dex, -missing);
        account.settle();
      }
      position.leverage = value;
    }
    account.leverages.set(market, { isCross, value });
    return DONE;
  },

  updateIsolatedMargin({ desk: { exchange }, account, action }) {
    const schema = v.object({ asset: v.number(), isBuy: v.boolean(), ntli: v.pipe(v.number(), v.safeInteger()) });
    const { asset, ntli } = v.parse(schema, action);
    const market = findTraded(exchange, asset);
    const position = market && account.positions.get(market);
    if (!position || position.isCross) throw new Refused('There is no isolated position to change the margin of');
    const amount = BigInt(ntli);
    // The initial margin has to stay, and at least a tenth of the position's value.
    const kept = divideUp(market.worth(position.size), least(position.leverage, 10n));
    const spare = market.seed.marginMode === 'strictIsolated' ? 0n : equityOf(position) - kept;
    const isTooMuch = amount > 0n ? amount > account.withdrawable(market.dex) : -amount > spare;
    if (isTooMuch) throw new Refused('Insufficient margin');
    position.cash += amount;
    account.addCash(market.dex, -amount);
    account.settle();
    return DONE;
  },

  withdraw3({ desk, account, action }) {
    const schema = v.object({ destination: AddressSchema, amount: v.string(), time: v.number() });
    const { destination, amount, time } = v.parse(schema, action);
    const { exchange } = desk;
    const dollars = readUnits(amount, USD_DECIMALS);
    if (!dollars || dollars <= WITHDRAWAL_FEE) throw new Refused('Withdrawal amount must be more than the fee of $1');
    const balance = account.withdrawable(exchange.findDex()!);
    if (dollars > balance) {
      throw new Refused(`Insufficient balance for withdrawal. wallet_balance=${writeUsd(balance)}`);
    }
    account.addDollars(-dollars);
    account.ledger.push({
      time: exchange.now(),
      hash: exchange.newHash(),
      delta: { type: 'withdraw', usdc: writeUsd(dollars - WITHDRAWAL_FEE), nonce: time, fee: writeUsd(WITHDRAWAL_FEE) },
    });
    desk.withdraw({ to: destination, amount: dollars - WITHDRAWAL_FEE });
    return DONE;
  },

  sendAsset({ desk: { exchange }, account, action }) {
    const { destination, sourceDex, destinationDex, token, amount, nonce } = v.parse(
      v.object({
        destination: AddressSchema,
        sourceDex: v.string(),
        destinationDex: v.string(),
        token: v.string(),
        amount: v.string(),
        nonce: v.number(),
      }),
      action,
    );
    const index = spotTokens.findIndex(({ name, tokenId }) => token === `${name}:${tokenId}`);
    const units = readUnits(amount, USD_DECIMALS);
    if (index === -1 || !units || units < 0n) throw new Refused('Invalid token or amount');
    const isOwn = destination === account.address;
    if (isOwn && account.isUnified) throw new Refused('Cannot transfer with DEX abstraction enabled');
    const placeOf = (name: string) => {
      const dex = name === 'spot' ? undefined : exchange.findDex(name);
      if (name !== 'spot' && dex?.collateralToken !== index) throw new Refused(`"${name}" does not take ${token}`);
      return dex;
    };
    const [from, to] = [placeOf(sourceDex), placeOf(destinationDex)];
    const balance = from ? account.withdrawable(from) : (account.spot.get(index) ?? 0n);
    if (units > balance) throw new Refused(`Insufficient balance. balance=${writeUsd(balance)}`);
    const receiver = exchange.open(destination);
    if (from) account.addCash(from, -units);
    else account.addSpot(index, -units);
    if (to) receiver.addCash(to, units);
    else receiver.addSpot(index, units);
    for (const one of new Set([account, receiver])) {
      one.settle();
      one.ledger.push({
        time: exchange.now(),
        hash: exchange.newHash(),
        delta: {
          type: 'send',
          user: account.address,
          destination,
          sourceDex,
          destinationDex,
          token: spotTokens[index]!.name,
          amount: writeUsd(units),
          usdcValue: writeUsd(units),
          fee: '0.0',
          nativeTokenFee: '0.0',
          nonce,
          feeToken: '',
        },
      });
    }
    if (!isOwn) {
      account.paidIn -= units;
      receiver.paidIn += units;
    }
    return DONE;
  },

  approveBuilderFee({ account, action }) {
    const schema = v.object({ builder: AddressSchema, maxFeeRate: v.pipe(v.string(), v.endsWith('%')) });
    const { builder, maxFeeRate } = v.parse(schema, action);
    // A thousandth of a percent equals a tenth of a basis point.
    const rate = readUnits(maxFeeRate.slice(0, -1), 3);
    if (rate === undefined || rate < 0n || rate > 100n) throw new Refused('Builder fee is too high');
    account.builderFees.set(builder, rate);
    return DONE;
  },

  setReferrer({ account, action }) {
    const { code } = v.parse(v.object({ code: v.string() }), action);
    if (account.referrerCode) throw new Refused('Referrer already set.');
    if (code.toUpperCase() !== LOCAL_REFERRAL_CODE) throw new Refused('Referral code does not exist.');
    account.referrerCode = LOCAL_REFERRAL_CODE;
    return DONE;
  },

  userSetAbstraction({ desk: { exchange }, account, action }) {
    const schema = v.object({
      user: AddressSchema,
      abstraction: v.picklist(['disabled', 'unifiedAccount', 'portfolioMargin']),
    });
    const { user, abstraction } = v.parse(schema, action);
    if (user !== account.address) throw new Refused('The account is not the signer’s');
    setMode(exchange, account, abstraction);
    return DONE;
  },

  agentSetAbstraction({ desk: { exchange }, account, action }) {
    const { abstraction } = v.parse(v.object({ abstraction: v.picklist(['i', 'u', 'p']) }), action);
    setMode(exchange, account, ({ i: 'disabled', u: 'unifiedAccount', p: 'portfolioMargin' } as const)[abstraction]);
    return DONE;
  },
};

const WITHDRAWAL_FEE = 1_000_000n;
/** The only valid referral code. */
export const LOCAL_REFERRAL_CODE = 'LOCAL';

function setMode(exchange: Exchange, account: Account, mode: 'disabled' | 'unifiedAccount' | 'portfolioMargin'): void {
  const wasUnified = account.isUnified;
  if (wasUnified && mode === 'disabled') {
    if (account.positions.size > 0) throw new Refused('Close all positions before changing the account mode');
    account.addCash(exchange.findDex()!, account.spot.get(0) ?? 0n);
    account.spot.set(0, 0n);
  }
  account.mode = mode;
  account.settle();
}

function findTraded(exchange: Exchange, assetId: number): Market | undefined {
  return exchange.markets.find((market) => market.assetId === assetId);
}

export function findOrder(account: Account, id: number | string): Order | undefined {
  if (typeof id === 'number') return account.orders.find((order) => order.id === id);
  return account.orders.findLast((order) => order.clientId?.toLowerCase() === id.toLowerCase());
}

/** Converts an order into whole units, or returns the reason why it is invalid. */
function readOrder(exchange: Exchange, { a, b, p, s, r, t, c }: OrderInput): OrderWish | string {
  const market = findTraded(exchange, a);
  if (!market) return `Unknown asset ${a}`;
  const size = readUnits(s, market.seed.szDecimals);
  if (size === undefined || size < 0n) return `Order has invalid size. asset=${a}`;
  const trigger = 'trigger' in t ? t.trigger : undefined;
  const [price, triggerPrice] = [p, trigger?.triggerPx ?? p].map((text) => readUnits(text, market.priceDecimals));
  if (price === undefined || triggerPrice === undefined) return `Price must be divisible by tick size. asset=${a}`;
  return {
    market,
    isBuy: b,
    price,
    size,
    reduceOnly: r,
    tif: 'limit' in t ? t.limit.tif : null,
    trigger: trigger && { price: triggerPrice, isMarket: trigger.isMarket, kind: trigger.tpsl, hasFired: false },
    clientId: c as Hex | undefined,
  };
}

function describeOutcome({ order, error }: Outcome) {
  if (error !== undefined) return { error };
  const id = { oid: order.id, ...(order.clientId && { cloid: order.clientId }) };
  if (order.parent) return isActive(order) ? 'waitingForTrigger' : 'waitingForFill';
  if (order.isPositionTpsl) return 'waitingForTrigger';
  const traded = order.originalSize - order.size;
  if (traded === 0n || (isOpen(order) && order.trigger)) return { resting: id };
  const fills = order.account!.fills.filter(({ oid }) => oid === order.id);
  const { market } = order;
  const spent = fills.reduce(
    (total, { px, sz }) => total + readUnits(px, market.priceDecimals)! * readUnits(sz, market.seed.szDecimals)!,
    0n,
  );
  // Like the real exchange, report a partly filled limit order as resting.
  if (isOpen(order)) return { resting: id };
  return {
    filled: {
      totalSz: writeUnits(traded, market.seed.szDecimals),
      avgPx: writeUnits(spent / traded, market.priceDecimals),
      ...id,
    },
  };
}
