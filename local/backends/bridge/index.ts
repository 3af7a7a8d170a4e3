import { QuoteStreamCompleteReason, QuoteStreamEvent } from '@nembra/bridge-controller';
import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { isHash } from 'viem';
import { type Answer, type Backend, command, notFound, type Respond, type Surroundings } from '../backend';
import { eventStream } from '../eventStream';
import { endpoints } from '../route';
import { readAsk } from './ask';
import { createOrderBook } from './createOrderBook';
import { createQuoteDesk } from './createQuoteDesk';
import { createStatusBook } from './createStatusBook';
import { createTransferBook } from './createTransferBook';
import { listAssets } from './ends';
import { findWarnings } from './findWarnings';
import { movePrice } from './movePrice';
import { type Play, quoteScenarios } from './quoteScenarios';
import { sellBatch } from './sellBatch';
import { listPopularTokens, searchTokens } from './tokenLists';

/** The swap and bridge service: quotes from the pools on the local chains, and settles what users have deposited. */
export function createBridge(world: Surroundings) {
  const desk = world.use(createQuoteDesk);
  const transfers = world.use(createTransferBook);
  const orders = world.use(createOrderBook);
  const statuses = world.use(createStatusBook);
  if (world.isLively) world.every(2000, transfers.advanceAll);

  async function* quote(query: Record<string, string>, { alter, reason }: Play) {
    const ask = reason ? undefined : await readAsk(world, query);
    if (!ask) return;
    let index = 0;
    for await (const response of desk.quote(ask)) yield alter ? alter(response, index++) : response;
  }

  async function* stream(query: Record<string, string>, play: Play) {
    const ask = await readAsk(world, query);
    for (const data of ask ? findWarnings(ask) : []) yield { event: QuoteStreamEvent.TOKEN_WARNING, data };
    let quoteCount = 0;
    for await (const data of quote(query, play)) {
      yield { event: QuoteStreamEvent.QUOTE, data };
      quoteCount++;
      if (play.breaksOff) throw new Error('The stream breaks off');
    }
    const hasQuotes = quoteCount > 0;
    const reason = play.reason ?? (hasQuotes ? undefined : QuoteStreamCompleteReason.TOKEN_NOT_SUPPORTED);
    yield { event: QuoteStreamEvent.COMPLETE, data: { quoteCount, hasQuotes, reason } };
  }

  const answer = (play: Play): Respond =>
    endpoints({
      'GET /getTokens': async ({ query }) => ({ body: await listAssets(world, Number(query.chainId)) }),
      'POST /getTokens/popular': async ({ body }) => ({ body: await listPopularTokens(world, body) }),
      'POST /getTokens/search': async ({ body }) => ({ body: await searchTokens(world, body) }),
      'GET /getQuote': async ({ query }) => ({ body: await collect(quote(query, play)) }),
      'GET /getQuoteStream': ({ query }) => eventStream(stream(query, play)),
      'POST /obtainGaslessBatch': async ({ body }) => ({ body: await sellBatch(world, body) }),
      'GET /getTxStatus': async ({ query: { srcChainId, srcTxHash = '' } }) => {
        if (!isHash(srcTxHash) && !isSolanaSignature(srcTxHash)) return notAHash;
        return { body: await transfers.describe({ chainId: Number(srcChainId), txHash: srcTxHash }) };
      },
      'POST /submitOrder': async ({ body }) => ({ body: await orders.submit(body) }),
      'GET /getOrderStatus': async ({ query }) => {
        const order = await orders.find(query.id ?? '');
        return order ? { body: order } : notFound;
      },
      'POST /updateQuoteStatus': ({ body }) => statuses.update(body),
      'GET /getQuoteStatus': async ({ query }) => ({ body: await statuses.find(query.quoteId ?? '') }),
    });

  return {
    scenarios: {
      normal: answer({}),
      ...Object.fromEntries(Object.entries(quoteScenarios).map(([name, play]) => [name, answer(play)])),
    },
    commands: {
      /**
       * Raises a token's price by a percentage, or lowers it with a negative one, in all its pools with the chain's
       * coin.
       */
      movePrice: command({
        input: v.object({
          chainId: v.number(),
          token: AddressSchema,
          percent: v.pipe(v.number(), v.gtValue(-100)),
        }),
        run: (move) => movePrice(world, move),
        button: { label: 'Move a price by percent', example: { chainId: 1, token: '0x…', percent: -10 } },
      }),
    },
  } satisfies Backend;
}

const isSolanaSignature = (text: string) => /^[1-9A-HJ-NP-Za-km-z]{80,90}$/.test(text);
const notAHash: Answer = { status: 400, body: { error: 'srcTxHash is not a hash' } };

async function collect<Item>(items: AsyncIterable<Item>): Promise<Item[]> {
  const all: Item[] = [];
  for await (const item of items) all.push(item);
  return all;
}
