import type { TraceAttributes, TraceRequest, TraceSpan } from '@nembra/controller-host';
import { crypto } from '~/platform/crypto';
import { reportPerformance } from '~/util/errorReports/client';
import { excludeEvents } from './excludeEvents';

const DEFAULT_OPERATION = 'custom';

/** A measured step of a trace. It is reported when it ends. */
export class Span implements TraceSpan {
  readonly name: string;
  readonly traceId: string;
  readonly spanId = createId(16);
  readonly #request: TraceRequest;
  readonly #startTime: number;
  readonly #parent: Span | undefined;
  readonly #attributes: Record<string, unknown>;
  #error: string | undefined;
  #hasEnded = false;

  constructor(request: TraceRequest, startTime: number) {
    this.name = request.name;
    this.#request = request;
    this.#startTime = startTime;
    this.#parent = request.parentContext instanceof Span ? request.parentContext : undefined;
    this.#attributes = { ...request.data };
    // Steps without a parent share the session's trace id, unless they request their own.
    this.traceId = this.#parent?.traceId ?? (request.forceTransaction ? createId(32) : sessionTraceId);
  }

  setAttributes(attributes: TraceAttributes | Record<string, unknown>): void {
    Object.assign(this.#attributes, attributes);
  }

  setError(message: string): void {
    this.#error = message;
  }

  end(endTime: number): void {
    if (this.#hasEnded) return;
    this.#hasEnded = true;
    const event = excludeEvents({
      type: 'transaction',
      transaction: this.name,
      start_timestamp: this.#startTime / 1000,
      timestamp: endTime / 1000,
      tags: { ...this.#request.tags },
      contexts: {
        trace: {
          trace_id: this.traceId,
          span_id: this.spanId,
          parent_span_id: this.#parent?.spanId,
          op: this.#request.op || DEFAULT_OPERATION,
          status: this.#error ?? 'ok',
          data: this.#attributes,
        },
      },
    });
    if (event) reportPerformance(event);
  }
}

const sessionTraceId = createId(32);

function createId(length: number): string {
  return crypto.randomUuid().replaceAll('-', '').slice(0, length);
}
