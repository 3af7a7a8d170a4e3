import { randomUUID } from 'node:crypto';
import { type Address, encodeFunctionData, erc20Abi, type Hex } from 'viem';
import { parseUnits } from 'viem/utils';
import { accountOf } from '../../chain/keys';
import { RequestError } from '../../http';
import type { Surroundings } from '../backend';
import { createPrices } from '../prices';
import { dollarRates } from '../prices/markets';
import { BANK_TRANSFER, findRampAsset, findRampProvider, type RampAsset, type RampProviderEntry } from './catalogue';

export type RampStatus =
  'PRECREATED' | 'CREATED' | 'PENDING' | 'COMPLETED' | 'FAILED' | 'CANCELLED' | 'ID_EXPIRED' | 'UNKNOWN';

export type RampAsk = {
  direction: 'buy' | 'sell';
  /** With or without "/providers/". */
  provider: string;
  assetId: string;
  /** The currency, such as "usd". */
  fiat: string;
  paymentMethod: string;
  /** Of money for a purchase, of the asset for a sale. */
  amount: number;
};

/** In the order's currency, but for `cryptoAmount`. */
export type RampPrice = {
  fiatAmount: number;
  /** In whole units, and exactly what changes hands. */
  cryptoAmount: number;
  providerFee: number;
  networkFee: number;
  totalFees: number;
  /** Money for one unit. */
  exchangeRate: number;
};

export type BookedOrder = RampPrice & {
  code: string;
  direction: 'buy' | 'sell';
  provider: RampProviderEntry;
  asset: RampAsset;
  fiat: string;
  paymentMethod: string;
  /** The user's. */
  wallet: Address;
  region: string;
  status: RampStatus;
  statusDescription?: string;
  createdAt: number;
  /** An order nobody has paid until then is no longer known. */
  expiresAt: number;
  /** Where a sale's asset has to arrive. */
  depositWallet: Address;
  txHash?: Hex;
  /** The user says that a bank transfer is under way. */
  isTransferSent?: boolean;
};

const TREASURY = 'ramp treasury';
const CHECKOUT_MS = 30 * 60_000;
const NETWORK_FEE_DOLLARS = 0.5;
const FINAL: readonly RampStatus[] = ['COMPLETED', 'FAILED', 'CANCELLED', 'ID_EXPIRED'];
const UNPAID: readonly RampStatus[] = ['PRECREATED', 'CREATED'];

/**
 * Every purchase and sale for money, whichever road it came by, and the one treasury that delivers them. A paid purchase
 * waits for `move`; under `npm start` it moves on by itself.
 */
export function createRampBook(world: Surroundings) {
  const prices = world.use(createPrices);
  const orders = new Map<string, BookedOrder>();
  const partnerNames = new Map<string, string>();
  const failingProviders = new Set<string>();
  /** By deposit wallet in lower case, the transaction that came last. */
  const deposits = new Map<string, Hex>();
  let turn: Promise<unknown> = Promise.resolve();

  world.followBlocks(({ block, receipts }) => {
    for (const { to, value, hash } of block.transactions) if (to && value > 0n) deposits.set(to.toLowerCase(), hash);
    for (const { logs } of receipts) {
      for (const { topics, transactionHash } of logs) {
        if (topics.length === 3) deposits.set(`0x${topics[2]!.slice(26)}`, transactionHash);
      }
    }
  });

  const rateOf = (fiat: string): number => {
    const rate = dollarRates[fiat.toLowerCase()];
    if (!rate) throw new RequestError(400, `Unknown currency: ${fiat}`);
    return rate;
  };

  const price = ({ direction, assetId, fiat, amount, ...ask }: RampAsk): RampPrice => {
    const [provider, asset] = [findRampProvider(ask.provider), findRampAsset(assetId)];
    const dollars = asset && prices.dollarsOf(asset.assetId);
    if (!provider?.supported[direction] || !provider.payments.includes(ask.paymentMethod) || !asset || !dollars) {
      throw new RequestError(400, 'This is not on offer');
    }
    const exchangeRate = dollars * rateOf(fiat);
    const gross = direction === 'buy' ? amount : amount * exchangeRate;
    const { minAmount, maxAmount } = provider;
    if (!(gross >= minAmount))
      throw new RequestError(400, `The minimum purchase is ${minAmount} ${fiat.toUpperCase()}`);
    if (gross > maxAmount) throw new RequestError(400, `The maximum purchase is ${maxAmount} ${fiat.toUpperCase()}`);
    const providerFee = toCents((gross * provider.feePercent) / 100);
    const networkFee = toCents(NETWORK_FEE_DOLLARS * rateOf(fiat));
    const totalFees = toCents(providerFee + networkFee);
    const fees = { providerFee, networkFee, totalFees, exchangeRate };
    return direction === 'buy'
      ? { ...fees, fiatAmount: amount, cryptoAmount: cut((amount - totalFees) / exchangeRate, asset) }
      : { ...fees, fiatAmount: toCents(gross - totalFees), cryptoAmount: cut(amount, asset) };
  };

  const unitsOf = ({ cryptoAmount, asset }: BookedOrder) =>
    parseUnits(cryptoAmount.toFixed(Math.min(asset.decimals, DIGITS)), asset.decimals);

  const deliver = async (order: BookedOrder): Promise<void> => {
    const { asset, wallet } = order;
    const { chainId, token } = asset;
    const value = unitsOf(order);
    if (!token) {
      order.txHash = await world.sendAs(TREASURY, { chainId, to: wallet, value });
      return;
    }
    await world.chain(chainId).mint({ token, to: accountOf(TREASURY).address, amount: value });
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [wallet, value] });
    order.txHash = await world.sendAs(TREASURY, { chainId, to: token, data });
  };

  /** Takes from the chain and the clock what they say of an order. */
  const refresh = async (order: BookedOrder): Promise<void> => {
    if (FINAL.includes(order.status)) return;
    const { asset, txHash, direction, depositWallet } = order;
    if (UNPAID.includes(order.status) && world.now() > order.expiresAt) order.status = 'ID_EXPIRED';
    if (direction === 'sell' && UNPAID.includes(order.status)) {
      const chain = world.chain(asset.chainId);
      const arrived = asset.token
        ? await chain.readContract({
            address: asset.token,
            abi: erc20Abi,
            functionName: 'balanceOf',
            args: [depositWallet],
          })
        : await chain.getBalance({ address: depositWallet });
      if (arrived !== unitsOf(order)) return;
      order.txHash = deposits.get(depositWallet.toLowerCase());
      order.status = 'COMPLETED';
    }
    if (direction === 'buy' && order.status === 'PENDING' && txHash) {
      const receipt = await world
        .chain(asset.chainId)
        .getTransactionReceipt({ hash: txHash })
        .catch(() => undefined);
      if (receipt?.status === 'success') order.status = 'COMPLETED';
    }
  };

  /** One after another, or one order would be delivered twice. */
  const inTurn = <Result>(task: () => Promise<Result>): Promise<Result> => {
    const done = turn.then(task);
    turn = done.catch(() => {});
    return done;
  };

  /** By the provider's code, or by the name that its partner has given it. */
  const lookUp = (name: string): BookedOrder | undefined => orders.get(partnerNames.get(name) ?? name);

  const need = (code: string): BookedOrder => {
    const order = lookUp(code);
    if (!order) throw new RequestError(404, 'There is no such order');
    return order;
  };

  const end = (code: string, status: RampStatus, statusDescription?: string): Promise<BookedOrder> =>
    inTurn(async () => {
      const order = need(code);
      await refresh(order);
      if (FINAL.includes(order.status) || order.txHash) throw new RequestError(409, 'The order has ended already');
      return Object.assign(order, { status, statusDescription });
    });

  const advance = (order: BookedOrder): Promise<BookedOrder> =>
    inTurn(async () => {
      await refresh(order);
      if (order.direction === 'buy' && order.status === 'PENDING' && !order.txHash) await deliver(order);
      await refresh(order);
      return order;
    });

  const book = {
    /** What an ask costs now. Refuses with 400 what is not on offer, too small or too large. */
    price,

    /** Opens an order that is not paid yet. `code` is the wallet's own name for it, where the provider takes one. */
    open({
      wallet,
      region = '',
      code = randomUUID(),
      status = 'CREATED',
      ...ask
    }: RampAsk & {
      wallet: Address;
      region?: string;
      code?: string;
      /** PRECREATED while the user only looks at the checkout. */
      status?: 'PRECREATED' | 'CREATED';
    }): BookedOrder {
      if (orders.has(code)) throw new RequestError(409, 'This order id is taken');
      const order: BookedOrder = {
        ...price(ask),
        code,
        direction: ask.direction,
        provider: findRampProvider(ask.provider)!,
        asset: findRampAsset(ask.assetId)!,
        fiat: ask.fiat.toLowerCase(),
        paymentMethod: ask.paymentMethod,
        wallet,
        region,
        status,
        createdAt: world.now(),
        expiresAt: world.now() + CHECKOUT_MS,
        depositWallet: accountOf(`ramp sale ${code}`).address,
      };
      orders.set(code, order);
      return order;
    },

    /** The order as it stands now, once the chain has been looked at. */
    find: (code: string): Promise<BookedOrder | undefined> =>
      inTurn(async () => {
        const order = lookUp(code);
        if (order) await refresh(order);
        return order;
      }),

    namePartnerOrder(name: string, code: string): void {
      partnerNames.set(name, code);
    },

    /** Without a look at the chain. */
    list: (): BookedOrder[] => [...orders.values()],

    /** The user has paid by card, or has said that a bank transfer is under way. Paid twice counts once. */
    pay: (code: string): Promise<BookedOrder> =>
      inTurn(async () => {
        const order = need(code);
        await refresh(order);
        if (order.direction === 'sell') throw new RequestError(409, 'A sale is paid on its chain');
        if (order.status === 'ID_EXPIRED') throw new RequestError(409, 'The order has expired');
        if (order.paymentMethod === BANK_TRANSFER && UNPAID.includes(order.status)) {
          Object.assign(order, { isTransferSent: true, status: 'CREATED' });
        } else if (UNPAID.includes(order.status)) order.status = 'PENDING';
        return order;
      }),

    /** The money of a bank transfer is there. */
    receiveTransfer: (code: string): Promise<BookedOrder> =>
      inTurn(async () => {
        const order = need(code);
        if (UNPAID.includes(order.status)) order.status = 'PENDING';
        return order;
      }),

    /** One step on: a paid purchase is delivered, once, and has ended when that is mined. */
    move: (code: string): Promise<BookedOrder> => advance(need(code)),

    fail: (code: string, description = 'The payment was declined') => end(code, 'FAILED', description),
    cancel: (code: string, description = 'Cancelled by the customer') => end(code, 'CANCELLED', description),
    expire: (code: string) => end(code, 'ID_EXPIRED'),

    /** A provider that fails quotes nothing. */
    setProviderFailing(id: string, isFailing: boolean): void {
      const { code } = findRampProvider(id) ?? { code: id };
      if (isFailing) failingProviders.add(code);
      else failingProviders.delete(code);
    },
    isProviderFailing: (id: string) => failingProviders.has(findRampProvider(id)?.code ?? id),

    /** The page where the user pays an order, or says where the money of a sale shall go. */
    checkoutUrl({ provider, code }: BookedOrder, query: Record<string, string> = {}): string {
      const search = new URLSearchParams(query).toString();
      return `${world.originOf(`${provider.code}.checkout`)}/orders/${encodeURIComponent(code)}${search && `?${search}`}`;
    },
  };

  if (world.isLively) {
    world.every(3000, async () => {
      for (const order of orders.values()) {
        if (FINAL.includes(order.status)) continue;
        if (order.isTransferSent) await book.receiveTransfer(order.code);
        await advance(order);
      }
    });
  }
  return book;
}

export type RampBook = ReturnType<typeof createRampBook>;

/** A number holds this many behind the point exactly enough to be written out again. */
const DIGITS = 8;

function cut(amount: number, { decimals }: RampAsset): number {
  const scale = 10 ** Math.min(decimals, DIGITS);
  // A hair more, since 0.29 * 100 is 28.999999999999996.
  return Math.floor(amount * scale + 1e-6) / scale;
}

function toCents(amount: number): number {
  return Math.round(amount * 100) / 100;
}
