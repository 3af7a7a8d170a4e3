import type { WebData3WsEvent } from '@nktkas/hyperliquid';
import * as v from 'valibot';
import type { Socket } from '../backend';
import type { Exchange } from './Exchange';
import {
  type Ask,
  describeBook,
  describeContext,
  describeSpot,
  describeState,
  INTERVAL_MS,
  listCandles,
  listCapped,
  listMids,
  listOpenOrders,
  marketsOf,
} from './info';

const PAUSE_MS = 100;

const MessageSchema = v.variant('method', [
  v.object({ method: v.literal('ping') }),
  v.object({ method: v.picklist(['subscribe', 'unsubscribe']), subscription: v.looseObject({ type: v.string() }) }),
  v.object({
    method: v.literal('post'),
    id: v.number(),
    request: v.object({
      type: v.picklist(['info', 'action']),
      payload: v.looseObject({ type: v.optional(v.string()) }),
    }),
  }),
]);

type Answers = { info(body: unknown): unknown; action(body: unknown): Promise<unknown> };
type Feed = { key: string; read(): unknown; last?: string };

/** Serves one web socket: sends updates of its subscriptions, and answers requests sent as messages. */
export function serveSocket({
  exchange,
  socket,
  answers,
  count,
}: {
  exchange: Exchange;
  socket: Socket;
  answers: Answers;
  /** Called with the change in the number of subscriptions. */
  count(change: number): void;
}): void {
  const feeds = new Map<string, Feed & { channel: string }>();
  let timer: NodeJS.Timeout | undefined;

  const tell = (feed: Feed & { channel: string }) => {
    const data = feed.read();
    if (data === undefined) return;
    // Ignore the time of an answer: it differs every time.
    const content = JSON.stringify(data, (name, value) =>
      name === 'time' || name === 'serverTime' ? undefined : value,
    );
    if (content === feed.last) return;
    feed.last = content;
    socket.send({ channel: feed.channel, data });
  };
  const stopListening = exchange.onChange(() => {
    timer ??= setTimeout(() => {
      timer = undefined;
      for (const feed of feeds.values()) tell(feed);
    }, PAUSE_MS);
  });
  socket.onClose(() => {
    stopListening();
    clearTimeout(timer);
    count(-feeds.size);
    feeds.clear();
  });

  socket.onMessage(async (message) => {
    const parsed = v.safeParse(MessageSchema, message);
    if (!parsed.success) {
      socket.send({
        channel: 'error',
        data: `Error parsing JSON into valid websocket request: ${JSON.stringify(message)}`,
      });
      return;
    }
    const asked = parsed.output;
    if (asked.method === 'ping') return socket.send({ channel: 'pong' });
    if (asked.method === 'post') {
      const { type, payload } = asked.request;
      const response = await (type === 'info'
        ? answerPost(() => ({ type, payload: { type: payload.type, data: answers.info(payload) } }))
        : answerPost(async () => ({ type, payload: await answers.action(payload) })));
      return socket.send({ channel: 'post', data: { id: asked.id, response } });
    }

    const { method, subscription } = asked;
    // After a reconnect, the client sends the same fields in a different order.
    const key = JSON.stringify(Object.fromEntries(Object.entries(subscription).sort()));
    const isKnown = feeds.has(key);
    if (isKnown === (method === 'subscribe')) {
      return socket.send({ channel: 'error', data: `Already ${method}d: ${key}` });
    }
    const confirm = () => socket.send({ channel: 'subscriptionResponse', data: { method, subscription } });
    if (method === 'unsubscribe') {
      feeds.delete(key);
      count(-1);
      return confirm();
    }
    const read = createReader(exchange, subscription as Ask);
    if (!read) return socket.send({ channel: 'error', data: `Invalid subscription ${key}` });
    const feed = { key, channel: subscription.type, read };
    feeds.set(key, feed);
    count(1);
    confirm();
    exchange.advance();
    tell(feed);
  });
}

async function answerPost(answer: () => unknown): Promise<unknown> {
  try {
    return await answer();
  } catch (error) {
    return { type: 'error', payload: String(error) };
  }
}

/** Returns a function that reads a channel's newest data; undefined for unknown channels. */
function createReader(exchange: Exchange, ask: Ask): (() => unknown) | undefined {
  const { type, dex = '' } = ask;
  const user = ask.user?.toLowerCase() ?? '';
  const account = () => exchange.find(user);
  const market = exchange.findMarket(ask.coin ?? '');
  const needsUser = ['webData3', 'clearinghouseState', 'openOrders', 'userFills', 'spotState'].includes(type);
  const needsMarket = ['activeAssetCtx', 'bbo', 'l2Book', 'candle'].includes(type);
  if ((needsUser && !/^0x[\da-f]{40}$/.test(user)) || (needsMarket && !market)) return undefined;

  switch (type) {
    case 'webData3':
      return (): WebData3WsEvent => {
        const mode = account()?.mode;
        return {
          userState: {
            agentAddress: null,
            agentValidUntil: null,
            cumLedger: '0.0',
            serverTime: exchange.now(),
            isVault: false,
            user: user as `0x${string}`,
            ...(mode && mode !== 'default' && { abstraction: mode }),
          },
          perpDexStates: exchange.dexes.map(({ name }) => ({
            totalVaultEquity: '0.0',
            perpsAtOpenInterestCap: listCapped(exchange, name),
          })),
        };
      };
    case 'clearinghouseState':
      return () => ({ dex, user, clearinghouseState: describeState(exchange, account(), dex) });
    case 'openOrders':
      return () => ({ dex, user, orders: listOpenOrders(account(), dex) });
    case 'spotState':
      return () => ({ user, spotState: describeSpot(exchange, account()) });
    case 'userFills':
      return createFillsReader(exchange, user);
    case 'assetCtxs':
      return () => ({ dex, ctxs: marketsOf(exchange, dex).map((one) => describeContext(exchange, one)) });
    case 'allMids':
      return () => ({ mids: listMids(exchange, dex), ...(dex && { dex }) });
    case 'activeAssetCtx':
      return () => ({ coin: ask.coin, ctx: describeContext(exchange, market!) });
    case 'l2Book':
      return () => describeBook(exchange, ask);
    case 'bbo':
      return () => {
        const book = describeBook(exchange, { type, coin: ask.coin });
        return book && { coin: book.coin, time: book.time, bbo: book.levels.map(([best]) => best ?? null) };
      };
    case 'candle': {
      const interval = String(ask.interval);
      if (!Object.hasOwn(INTERVAL_MS, interval)) return undefined;
      return () => {
        const now = exchange.now();
        return listCandles({ exchange, market: market!, interval, startTime: now, endTime: now }).at(-1);
      };
    }
    default:
      return undefined;
  }
}

/** Reads all fills at first, then only the new ones. */
function createFillsReader(exchange: Exchange, user: string): () => unknown {
  let told: number | undefined;
  return () => {
    const fills = exchange.find(user)?.fills ?? [];
    const isSnapshot = told === undefined;
    const fresh = fills.slice(0, fills.length - (told ?? 0));
    told = fills.length;
    if (isSnapshot) return { user, fills: fresh, isSnapshot };
    return fresh.length > 0 ? { user, fills: fresh } : undefined;
  };
}
