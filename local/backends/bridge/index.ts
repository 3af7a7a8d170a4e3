import { QuoteStreamCompleteReason, QuoteStreamEvent, type QuoteResponseV1 } from '@nembra/bridge-controller';
import { type Backend, type Respond, type Surroundings } from '../backend';
import { eventStream } from '../eventStream';
import { endpoints } from '../route';
import { readAsk } from './ask';
import { listAssets } from './assets';
import { createQuoteDesk } from './createQuoteDesk';

/** Quotes swaps and bridges, and carries out what was paid for. */
export function createBridge(world: Surroundings) {
  const desk = createQuoteDesk(world);

  async function* quote(query: Record<string, string>): AsyncGenerator<QuoteResponseV1> {
    const ask = await readAsk(world, query);
    if (ask) yield* desk.quote(ask);
  }

  async function* stream(query: Record<string, string>) {
    let quoteCount = 0;
    for await (const data of quote(query)) {
      quoteCount++;
      yield { event: QuoteStreamEvent.QUOTE, data };
    }
    const hasQuotes = quoteCount > 0;
    const reason = hasQuotes ? undefined : QuoteStreamCompleteReason.TOKEN_NOT_SUPPORTED;
    yield { event: QuoteStreamEvent.COMPLETE, data: { quoteCount, hasQuotes, reason } };
  }

  const normal: Respond = endpoints({
    'GET /getTokens': async ({ query }) => ({ body: await listAssets(world, Number(query.chainId)) }),
    'GET /getQuote': async ({ query }) => ({ body: await collect(quote(query)) }),
    'GET /getQuoteStream': ({ query }) => eventStream(stream(query)),
  });

  return { scenarios: { normal } } satisfies Backend;
}

async function collect<Item>(items: AsyncIterable<Item>): Promise<Item[]> {
  const all: Item[] = [];
  for await (const item of items) all.push(item);
  return all;
}
