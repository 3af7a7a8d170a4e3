import type { Answer } from './backend';

/** Answers with server-sent events: each is sent when it is yielded, with its data as JSON. */
export function eventStream(events: AsyncIterable<{ event?: string; data: unknown }>): Answer {
  async function* write() {
    for await (const { event, data } of events) {
      yield `${event ? `event: ${event}\n` : ''}data: ${JSON.stringify(data)}\n\n`;
    }
  }
  return { headers: { 'content-type': 'text/event-stream', 'cache-control': 'no-cache' }, body: write() };
}
