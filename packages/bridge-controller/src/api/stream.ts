import { type FetchFunction, withTimeLimit } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import { createParser } from 'eventsource-parser';
import * as v from 'valibot';
import type { FeatureId } from '../enums';
import type { QuoteResponse } from '../quotes/types';
import {
  type QuoteStreamComplete,
  QuoteStreamCompleteSchema,
  QuoteStreamEvent,
  type TokenFeature,
  TokenFeatureSchema,
} from '../schemas';
import type { BridgeQuoteRequest } from '../types';
import { formatQueryParams, getClientHeaders, readQuote } from './client';

export type QuoteStreamHandlers = {
  onQuoteValidationFailure(keys: string[]): void;
  onValidQuoteReceived(item: QuoteResponse): Promise<void>;
  onTokenWarning(warning: TokenFeature): void;
  onComplete(record: QuoteStreamComplete): void;
  /** Called after the last event of a complete stream. */
  onClose(): Promise<void>;
};

const LONGEST_SILENCE_MS = 30_000;
const MOST_EVENTS = 200;
const LONGEST_STREAM = 5_000_000;

/** Reads quotes as they arrive. Throws if the stream ends before its "complete" event. */
export async function fetchBridgeQuoteStream(
  fetchFn: FetchFunction,
  request: BridgeQuoteRequest,
  signal: AbortSignal | null,
  featureId: FeatureId | undefined,
  clientId: string,
  jwt: string | undefined,
  baseUrl: string,
  handlers: QuoteStreamHandlers,
  clientVersion?: string,
): Promise<void> {
  const headers = { ...getClientHeaders({ clientId, clientVersion, jwt }), Accept: 'text/event-stream' };
  const silence = () => {
    throw new Error('The stream of quotes fell silent');
  };
  const response = await withTimeLimit(
    fetchFn(`${baseUrl}/getQuoteStream?${formatQueryParams(request)}`, { headers, signal, credentials: 'omit' }),
    LONGEST_SILENCE_MS,
    silence,
  );
  const reader = response.ok ? response.body?.getReader() : undefined;
  if (!reader) throw new Error('The service streams no quotes');

  let isComplete = false;
  let eventCount = 0;
  let length = 0;
  const parser = createParser({
    onEvent({ event, data }) {
      eventCount += 1;
      // Late events of an aborted request must not reach the next one.
      if (signal?.aborted || isComplete || eventCount > MOST_EVENTS) return;
      const value = tryParseJson(data);
      if (event === QuoteStreamEvent.QUOTE) {
        const { quote, validationFailures } = readQuote(value, request, featureId);
        if (validationFailures.length > 0) handlers.onQuoteValidationFailure([...new Set(validationFailures)]);
        // A quote whose fees cannot be calculated is skipped; the others still arrive.
        if (quote) handlers.onValidQuoteReceived(quote).catch(() => undefined);
      } else if (event === QuoteStreamEvent.TOKEN_WARNING && v.is(TokenFeatureSchema, value)) {
        handlers.onTokenWarning(value);
      } else if (event === QuoteStreamEvent.COMPLETE && v.is(QuoteStreamCompleteSchema, value)) {
        isComplete = true;
        handlers.onComplete(value);
      }
    },
  });
  const decoder = new TextDecoder();
  try {
    while (!isComplete) {
      const { done, value } = await withTimeLimit(reader.read(), LONGEST_SILENCE_MS, silence);
      if (done) break;
      length += value.length;
      if (length > LONGEST_STREAM) throw new Error('The stream of quotes is too long');
      parser.feed(decoder.decode(value, { stream: true }));
    }
  } finally {
    reader.cancel().catch(() => undefined);
  }
  if (signal?.aborted) throw new Error('Nobody waits for these quotes any more');
  if (!isComplete) throw new Error('The stream of quotes broke off');
  await handlers.onClose();
}
