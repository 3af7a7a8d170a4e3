import * as v from 'valibot';
import type { Hex } from 'viem';
import { parseUnits } from 'viem/utils';
import { perpsBridges } from '../../chain/perpsBridges';
import { RequestError } from '../../http';
import { testWallets } from '../../wallets';
import { type Answer, type Backend, type BackendRequest, command, type Surroundings } from '../backend';
import { createActions, LOCAL_REFERRAL_CODE } from './actions';
import { readUnits } from './amounts';
import { createBridge } from './createBridge';
import { Exchange } from './Exchange';
import { answerInfo, localBuilder } from './info';
import type { Market } from './Market';
import { serveSocket } from './subscriptions';

const NETWORKS = ['mainnet', 'testnet'] as const;
type Network = (typeof NETWORKS)[number];

/** The first balance of the ready account, and of each funded one. */
const FIRST_DOLLARS = '1000';

/** Info requests that concern one DEX: the main one, unless they name another. */
const DEX_INFO = ['clearinghouseState', 'frontendOpenOrders', 'meta', 'metaAndAssetCtxs', 'allMids'];

/** The exchange for perpetuals. Below /mainnet and /testnet it serves `info`, `exchange` and the web socket `ws`. */
export function createHyperliquid(world: Surroundings) {
  const failingDexes = new Set<string>();
  const refusals: { index: number; error: string }[] = [];

  let extraMarkets = 0;
  let stirred = 0;
  const openNetwork = (network: Network) => {
    const exchange = new Exchange(network, world.now, world.isLively, extraMarkets);
    const bridge = createBridge(world, exchange);
    for (const address of testWallets.funded.addresses) exchange.credit(address, toUsd(FIRST_DOLLARS));
    const perform = createActions({
      exchange,
      withdraw: bridge.withdraw,
      takeRefusal(index) {
        const place = refusals.findIndex((refusal) => refusal.index === index);
        return place === -1 ? undefined : refusals.splice(place, 1)[0]!.error;
      },
    });
    const info = (body: unknown) => {
      const { type, dex = '' } = Object(body);
      if (DEX_INFO.includes(type) && failingDexes.has(dex)) throw new RequestError(500, `The DEX "${dex}" is down`);
      const read = answerInfo(exchange, body);
      if (!read) throw new RequestError(422, 'Failed to deserialize the JSON body into the target type');
      return read.answer;
    };
    world.every(1_000, () => {
      bridge.release();
      exchange.advance();
    });
    return { exchange, info, perform, subscriptions: 0 };
  };
  const opened = new Map<Network, ReturnType<typeof openNetwork>>();
  const open = (network: Network = 'mainnet') => {
    const known = opened.get(network) ?? openNetwork(network);
    opened.set(network, known);
    return known;
  };

  const serve = async ({ method, path, body }: BackendRequest): Promise<Answer> => {
    const { network, door } = readPath(path);
    if (method !== 'POST' || !['info', 'exchange'].includes(door)) return { status: 404 };
    const { info, perform } = open(network);
    payFundedWallet();
    return answerJson(async () => (door === 'info' ? info(body) : await perform(body)));
  };

  const find = ({ coin, network }: { coin: string; network?: Network }): Market => {
    const market = open(network).exchange.findMarket(coin);
    if (!market) throw new RequestError(400, `There is no market ${coin}`);
    return market;
  };
  /** Gives a wallet dollars on the bridge's chain, for deposits. */
  const payOnChain = async ({ wallet, network = 'mainnet' }: { wallet: string; network?: Network }) => {
    const { chainId, token } = perpsBridges[network];
    const amount = parseUnits(FIRST_DOLLARS, token.decimals);
    await world.chain(chainId).mint({ token: token.address, to: wallet as Hex, amount });
  };
  // Fund the ready wallet with its first request: funding starts a chain.
  let isFundedPaid = !world.isLively;
  const payFundedWallet = () => {
    if (isFundedPaid) return;
    isFundedPaid = true;
    for (const wallet of testWallets.funded.addresses) payOnChain({ wallet }).catch(console.error);
  };

  return {
    scenarios: {
      normal: serve,
      /** Deposits and withdrawals don't arrive until the scenario ends. */
      held: serve,
      /** A network without markets and balances. */
      empty: async (request) => {
        if (readPath(request.path).door !== 'info') return serve(request);
        const { type } = Object(request.body);
        return answerJson(() => (Object.hasOwn(EMPTY_ANSWERS, type) ? EMPTY_ANSWERS[type] : []));
      },
      wrong: () => answerJson(() => ({ universe: 'none', status: 7 })),
    },
    onSocket(socket, { path }) {
      const { network, door } = readPath(path);
      if (door !== 'ws') throw new RequestError(404, 'Sockets come to /ws');
      const one = open(network);
      const count = (change: number) => {
        one.subscriptions += change;
      };
      serveSocket({ exchange: one.exchange, socket, answers: { info: one.info, action: one.perform }, count });
    },
    exchangeOf: (network: Network) => open(network).exchange,
    /** Credits dollars to an account. Other stand-ins use it for deposits that skip the bridge. */
    credit: ({ wallet, dollars, network }: { wallet: string; dollars: string; network?: Network }) =>
      open(network).exchange.credit(wallet, toUsd(dollars)),
    commands: {
      setPrice: command({
        input: v.object({ coin: v.string(), price: v.pipe(v.number(), v.gtValue(0)), ...OnNetwork }),
        run({ coin, price, network }) {
          open(network).exchange.setPrice(find({ coin, network }), price);
        },
        button: { label: 'Set the price of a perpetual', example: { coin: 'ETH', price: 2600 } },
      }),
      credit: command({
        /** With `dex`, the amount is in that DEX's own collateral. */
        input: v.object({ wallet: AddressSchema, dollars: v.string(), dex: v.optional(v.string()), ...OnNetwork }),
        run({ wallet, dollars, dex, network }) {
          const { exchange } = open(network);
          if (!dex) return exchange.credit(wallet, toUsd(dollars));
          exchange.open(wallet).addCash(exchange.findDex(dex)!, toUsd(dollars));
          exchange.changed();
        },
        button: { label: 'Credit a perps balance', example: { wallet: '0x…', dollars: '100' } },
      }),
      /** Gives a perps balance, and dollars on the bridge's chain for deposits. */
      fund: command({
        input: v.object({ wallet: AddressSchema, ...OnNetwork }),
        async run({ wallet, network }) {
          open(network).exchange.credit(wallet, toUsd(FIRST_DOLLARS));
          await payOnChain({ wallet, network });
          return FIRST_DOLLARS;
        },
      }),
      /** Opens a position on cross margin, as another app of the same user would. A negative size sells. */
      openCross: command({
        input: v.object({ wallet: AddressSchema, coin: v.string(), size: v.string(), ...OnNetwork }),
        run({ wallet, coin, size: text, network }) {
          const { exchange } = open(network);
          const market = find({ coin, network });
          const size = readUnits(text, market.seed.szDecimals) ?? 0n;
          const account = exchange.open(wallet);
          account.leverages.set(market, { isCross: !market.seed.marginMode, value: market.maxLeverage });
          const isBuy = size > 0n;
          const price = market.toPrice(market.toNumber(market.mark) * (isBuy ? 1.1 : 0.9));
          const wish = { market, isBuy, price, size: isBuy ? size : -size, reduceOnly: false } as const;
          const { error } = exchange.place(account, { ...wish, tif: 'FrontendMarket' });
          exchange.changed();
          if (error) throw new RequestError(400, error);
        },
        button: { label: 'Open a cross position', example: { wallet: '0x…', coin: 'BTC', size: '0.01' } },
      }),
      /** Limits the book to `size` coins on each side, "0" for none; without a size it is as deep as usual. */
      thinBook: command({
        input: v.object({ coin: v.string(), size: v.optional(v.string()), ...OnNetwork }),
        run({ coin, size, network }) {
          const market = find({ coin, network });
          market.offeredSize = size === undefined ? undefined : readUnits(size, market.seed.szDecimals);
          market.isQuoteOld = true;
          open(network).exchange.quote(market);
        },
      }),
      capOpenInterest: command({
        input: v.object({ coin: v.string(), isCapped: v.boolean(), ...OnNetwork }),
        run({ coin, isCapped, network }) {
          find({ coin, network }).isAtOpenInterestCap = isCapped;
          open(network).exchange.changed();
        },
      }),
      /** Refuses the element at `index` in the next order or cancel action that has one there. */
      refuseElement: command({
        input: v.object({ index: v.number(), error: v.string() }),
        run: (refusal) => void refusals.push(refusal),
      }),
      /** Makes requests for a DEX fail. The main DEX has an empty name. */
      failDex: command({
        input: v.object({ dex: v.string(), isFailing: v.boolean() }),
        run: ({ dex, isFailing }) => void (isFailing ? failingDexes.add(dex) : failingDexes.delete(dex)),
      }),
      /** Lists `count` more markets. Use it before the first request. */
      crowd: command({
        input: v.object({ count: v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(1_000)) }),
        run({ count }) {
          if (opened.size > 0) throw new RequestError(400, 'The exchange is open already');
          extraMarkets = count;
        },
      }),
      /** Moves the prices of the next `count` of these markets. */
      stir: command({
        input: v.object({ count: v.number() }),
        run({ count }) {
          const { exchange } = open();
          const markets = exchange.markets.filter(({ coin }) => coin.startsWith('CROWD'));
          for (let left = count; left > 0 && markets.length > 0; left--) {
            const market = markets[stirred++ % markets.length]!;
            exchange.setPrice(market, market.seed.price * (1 + (stirred % 7) / 100));
          }
        },
      }),
      countSubscriptions: command({ input: v.object(OnNetwork), run: ({ network }) => open(network).subscriptions }),
    },
    notes: () => ({ 'A builder and its referral code for perps': `${localBuilder} ${LOCAL_REFERRAL_CODE}` }),
  } satisfies Backend;
}

const OnNetwork = { network: v.optional(v.picklist(NETWORKS)) };
const AddressSchema = v.pipe(v.string(), v.regex(/^0x[\da-f]{40}$/i));

function toUsd(dollars: string): bigint {
  const amount = readUnits(dollars, 6);
  if (amount === undefined) throw new RequestError(400, `${dollars} is no amount of dollars`);
  return amount;
}

function readPath(path: string): { network: Network; door: string } {
  const [, name, door = ''] = path.split('/');
  const network = NETWORKS.find((one) => one === name);
  if (!network) throw new RequestError(404, `There is no network ${name}`);
  return { network, door };
}

/** Answers with JSON, also for a text or null. */
async function answerJson(answer: () => unknown): Promise<Answer> {
  try {
    return { headers: { 'content-type': 'application/json' }, body: JSON.stringify(await answer()) };
  } catch (error) {
    if (!v.isValiError(error)) throw error;
    return { status: 422, body: 'Failed to deserialize the JSON body into the target type' };
  }
}

const NOTHING = { accountValue: '0.0', totalNtlPos: '0.0', totalRawUsd: '0.0', totalMarginUsed: '0.0' };

/** The answers of an empty exchange; all other requests get an empty list. */
const EMPTY_ANSWERS: Record<string, unknown> = {
  perpDexs: [null],
  meta: { universe: [], marginTables: [], collateralToken: 0 },
  metaAndAssetCtxs: [{ universe: [], marginTables: [], collateralToken: 0 }, []],
  spotMeta: { universe: [], tokens: [] },
  allMids: {},
  l2Book: null,
  activeAssetData: { leverage: { type: 'cross', value: 20 } },
  clearinghouseState: {
    marginSummary: NOTHING,
    crossMarginSummary: NOTHING,
    crossMaintenanceMarginUsed: '0.0',
    withdrawable: '0.0',
    assetPositions: [],
    time: 0,
  },
  spotClearinghouseState: { balances: [] },
  orderStatus: { status: 'unknownOid' },
  userFees: { userCrossRate: '0.00045', userAddRate: '0.00015' },
  referral: { referredBy: null, referrerState: { stage: 'needToTrade' } },
  userAbstraction: 'default',
  userToMultiSigSigners: null,
  maxBuilderFee: 0,
};
