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
  /** In the fiat currency for a purchase, in the asset for a sale. */
  amount: number;
};

/** In the order's currency, except for `cryptoAmount`. */
export type RampPrice = {
  fiatAmount: number;
  /** The exact amount of the asset, in whole units. */
  cryptoAmount: number;
  providerFee: number;
  networkFee: number;
  totalFees: number;
  /** The fiat price of one unit. */
  exchangeRate: number;
};

export type BookedOrder = RampPrice & {
  code: string;
  direction: 'buy' | 'sell';
  provider: RampProviderEntry;
  asset: RampAsset;
  fiat: string;
  paymentMethod: string;
  /** The user's address. */
  wallet: Address;
  region: string;
  status: RampStatus;
  statusDescription?: string;
  createdAt: number;
  /** An unpaid order is deleted at this time. */
  expiresAt: number;
  /** The address to which the user sends the asset of a sale. */
  depositWallet: Address;
  txHash?: Hex;
  /** Whether the user has reported a bank transfer. */
  isTransferSent?: boolean;
};

const TREASURY = 'ramp treasury';
const CHECKOUT_MS = 30 * 60_000;
const NETWORK_FEE_DOLLARS = 0.5;
const FINAL: readonly RampStatus[] = ['COMPLETED', 'FAILED', 'CANCELLED', 'ID_EXPIRED'];
const UNPAID: readonly RampStatus[] = ['PRECREATED', 'CREATED'];

/**
 * All purchases and sales of all providers, and the treasury that delivers them. A paid purchase waits for `move`;
 * under `npm start` it goes on by itself.
 */
export function createRampBook(world: Surroundings) {
  const prices = world.use(createPrices);
  const orders = new Map<string, BookedOrder>();
  const partnerNames = new Map<string, string>();
  const failingProviders = new Set<string>();
  /** The latest transaction to each deposit wallet, by its address in lower case. */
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

  /** Updates an order from the chain and the clock. */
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

  /** Runs tasks one after another: in parallel, an order could be delivered twice. */
  const inTurn = <Result>(task: () => Promise<Result>): Promise<Result> => {
    const done = turn.then(task);
    turn = done.catch(() => {});
    return done;
  };

  /** Finds an order by the provider's code or by the partner's own id. */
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
    /**
     * The current price of a request. Throws a 400 for assets that are not on offer, and for amounts outside of the
     * limits.
     */
    price,

    /** Opens an unpaid order. `code` is the wallet's own id, where the provider accepts one. */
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
      /** PRECREATED until the user places the order on the checkout page. */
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

    /** The order, updated from the chain. */
    find: (code: string): Promise<BookedOrder | undefined> =>
      inTurn(async () => {
        const order = lookUp(code);
        if (order) await refresh(order);
        return order;
      }),

    namePartnerOrder(name: string, code: string): void {
      partnerNames.set(name, code);
    },

    /** All orders, not updated from the chain. */
    list: (): BookedOrder[] => [...orders.values()],

    /** Marks an order as paid by card, or its bank transfer as reported. A second call changes nothing. */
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

    /** Marks the bank transfer as received. */
    receiveTransfer: (code: string): Promise<BookedOrder> =>
      inTurn(async () => {
        const order = need(code);
        if (UNPAID.includes(order.status)) order.status = 'PENDING';
        return order;
      }),

    /** Advances an order by one step: a paid purchase is delivered once, and is complete when the delivery is mined. */
    move: (code: string): Promise<BookedOrder> => advance(need(code)),

    fail: (code: string, description = 'The payment was declined') => end(code, 'FAILED', description),
    cancel: (code: string, description = 'Cancelled by the customer') => end(code, 'CANCELLED', description),
    expire: (code: string) => end(code, 'ID_EXPIRED'),

    /** Makes a provider return no quotes. */
    setProviderFailing(id: string, isFailing: boolean): void {
      const { code } = findRampProvider(id) ?? { code: id };
      if (isFailing) failingProviders.add(code);
      else failingProviders.delete(code);
    },
    isProviderFailing: (id: string) => failingProviders.has(findRampProvider(id)?.code ?? id),

    /** The page on which the user pays a purchase, or enters the bank account for a sale. */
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

/** The number of decimals that a floating-point number can hold and print exactly. */
const DIGITS = 8;

function cut(amount: number, { decimals }: RampAsset): number {
  const scale = 10 ** Math.min(decimals, DIGITS);
  // Add a tiny amount, since 0.29 * 100 is 28.999999999999996.
  return Math.floor(amount * scale + 1e-6) / scale;
}

function toCents(amount: number): number {
  return Math.round(amount * 100) / 100;
}
