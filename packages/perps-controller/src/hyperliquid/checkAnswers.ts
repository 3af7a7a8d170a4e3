import type { HttpTransport, WebSocketTransport } from '@nktkas/hyperliquid';
import * as v from 'valibot';
import { actionSchema, feedSchemas, infoSchemas } from './answerSchemas';

/** On phones, requests would send the cookies of visited web pages, including the exchange's own. */
export const FETCH_OPTIONS = { credentials: 'omit' } as const;

type Request = HttpTransport['request'];
type Subscribe = WebSocketTransport['subscribe'];

/** Validates a transport's answers. An invalid one fails like a connection error. */
export function checkAnswers(transport: { isTestnet: boolean; request: Request }) {
  return {
    isTestnet: transport.isTestnet,
    async request<Answer>(endpoint: Parameters<Request>[0], payload: unknown, signal?: AbortSignal): Promise<Answer> {
      const answer = await transport.request<unknown>(endpoint, payload, signal).catch(withoutRequest);
      const schema = endpoint === 'exchange' ? actionSchema : schemaOf(infoSchemas, Object(payload).type);
      return (schema ? read(schema, answer, endpoint) : answer) as Answer;
    },
  };
}

/** Errors are logged, and this one contains the request: its signature may still be usable. */
function withoutRequest(error: unknown): never {
  if (error instanceof Error) Reflect.deleteProperty(error, 'request');
  throw error;
}

/** Validates the messages of live feeds. Invalid ones are skipped and reported. */
export function checkFeeds(
  transport: { isTestnet: boolean; subscribe: Subscribe },
  report: (error: Error, channel: string) => void,
) {
  return {
    isTestnet: transport.isTestnet,
    subscribe<Told>(
      channel: string,
      payload: unknown,
      listener: (event: CustomEvent<Told>) => void,
      options?: Parameters<Subscribe>[3],
    ): ReturnType<Subscribe> {
      const schema = schemaOf(feedSchemas, channel);
      const listen = (event: CustomEvent<Told>) => {
        const told = schema && v.safeParse(schema, event.detail);
        if (told && !told.success) report(describe(told.issues, channel), channel);
        else listener(told ? ({ type: event.type, detail: told.output } as CustomEvent<Told>) : event);
      };
      return transport.subscribe(channel, payload, listen, options);
    },
  };
}

const schemaOf = (schemas: Readonly<Record<string, v.GenericSchema>>, name: unknown): v.GenericSchema | undefined =>
  typeof name === 'string' && Object.hasOwn(schemas, name) ? schemas[name] : undefined;

function read(schema: v.GenericSchema, answer: unknown, what: string): unknown {
  const result = v.safeParse(schema, answer);
  if (!result.success) throw describe(result.issues, what);
  return result.output;
}

/** Names the invalid field but not its value. */
function describe([issue]: [v.BaseIssue<unknown>, ...v.BaseIssue<unknown>[]], what: string): Error {
  return new Error(`The exchange's answer (${what}) cannot be read at ${v.getDotPath(issue) ?? 'its top'}`);
}
