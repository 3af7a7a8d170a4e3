import { createProjectLogger, type TraceAttributes, type TraceRequest, type TraceSpan } from '@nembra/controller-host';
import { getCachedConsent, onConsentChange } from '~/util/errorReports/consent';
import { TraceName, TraceOperation } from './names';
import { isMachineStep, OnboardingMachineTime } from './OnboardingMachineTime';
import { performanceMetrics } from './performanceMetrics';
import { Span } from './Span';

const log = createProjectLogger('trace');

const DEFAULT_ID = 'default';
/** A step that takes longer is ended automatically. */
export const TRACES_CLEANUP_INTERVAL = 5 * 60 * 1000;
const MAX_BUFFERED = 200;

export type EndTraceRequest = {
  name: string;
  id?: string;
  /** Milliseconds since the epoch; now when absent. */
  timestamp?: number;
  data?: Record<string, unknown>;
};

type PendingTrace = { request: TraceRequest; startTime: number; span: Span; timer: ReturnType<typeof setTimeout> };

/** A call from before the user's consent, with its original time. */
type BufferedCall =
  | { type: 'start'; request: TraceRequest & { startTime: number }; parentTraceName?: string }
  | { type: 'end'; request: EndTraceRequest & { timestamp: number } };

const pendingTraces = new Map<string, PendingTrace>();
const machineTime = new OnboardingMachineTime();
let buffer: BufferedCall[] = [];
let callbackCount = 0;

onConsentChange((consent) => {
  if (consent === 'refused') buffer = [];
});

/**
 * Starts measuring a step, or measures a callback and returns its result. Steps are buffered until the user consents;
 * after a refusal nothing is sent.
 */
export function trace<Result>(request: TraceRequest, callback: (span?: TraceSpan) => Result): Result;
export function trace(request: TraceRequest): TraceSpan | undefined;
export function trace<Result>(
  request: TraceRequest,
  callback?: (span?: TraceSpan) => Result,
): Result | TraceSpan | undefined {
  if (callback) return traceCallback(request, callback);
  performanceMetrics.start(keyOf(request), { name: request.name, startTime: request.startTime ?? Date.now() });
  return startTrace(request);
}

/** Ends the step that was started with the same name and id. */
export function endTrace(request: EndTraceRequest): void {
  performanceMetrics.end(keyOf(request), request.timestamp ?? Date.now());
  endMeasured(request);
}

function endMeasured(request: EndTraceRequest): void {
  const { name, data, timestamp: endTime = Date.now() } = request;
  const key = keyOf(request);
  const pending = pendingTraces.get(key);
  if (!pending) {
    if (getCachedConsent() === 'given') log('No pending trace found', key);
    else keep({ type: 'end', request: { ...request, timestamp: endTime } });
    return;
  }
  if (data) pending.span.setAttributes(data);
  if (name === TraceName.OnboardingJourneyOverall) {
    if (isSuccess(request)) addOpenMachineTime(endTime);
    pending.span.setAttributes(machineTime.toAttributes());
  }
  finish(key, pending, endTime);
  const duration = endTime - pending.startTime;
  if (isMachineStep(name) && isSuccess(request)) machineTime.add(duration);
  log('Finished trace', key, duration);
}

/** Reports the steps that were buffered before the user's consent, with their original times. */
export async function flushBufferedTraces(): Promise<void> {
  const calls = buffer;
  buffer = [];
  const spans = new Map<string, TraceSpan>();
  for (const call of calls) {
    const key = keyOf(call.request);
    if (call.type === 'end') {
      endMeasured(call.request);
      spans.delete(key);
      continue;
    }
    const parentContext = [...spans].find(([parentKey]) => nameOf(parentKey) === call.parentTraceName)?.[1];
    const span = startTrace({ ...call.request, parentContext });
    if (span) spans.set(key, span);
  }
}

/** The running step with this name and id, for use as a parent. */
export function getTraceContext(request: { name: string; id?: string }): TraceSpan | undefined {
  const key = keyOf(request);
  const pending = pendingTraces.get(key);
  if (pending) return pending.span;
  // A buffered step is found by its name when the buffer is flushed.
  return buffer.findLast((call) => keyOf(call.request) === key)?.type === 'start' ? { name: request.name } : undefined;
}

/** Adds attributes to a step, such as `success: false` and the name of the error. */
export function annotateTrace(span: TraceSpan | undefined, attributes: TraceAttributes): void {
  if (span instanceof Span) span.setAttributes(attributes);
}

let uiStartup: { span: TraceSpan | undefined } | undefined;

/** The step from the app's start to its first screen. The first call sets the start time. */
export function getUIStartupSpan(startTime?: number): TraceSpan | undefined {
  uiStartup ??= { span: trace({ name: TraceName.UIStartup, op: TraceOperation.UIStartup, startTime }) };
  return uiStartup.span;
}

/** The milliseconds that the user has waited for the app in steps that are still in the buffer. */
export function harvestBufferedOnboardingMachineTime(): number {
  const startTimes = new Map<string, number>();
  let total = 0;
  for (const { type, request } of buffer.filter((call) => isMachineStep(call.request.name))) {
    const key = keyOf(request);
    if (type === 'start') {
      startTimes.set(key, request.startTime);
    } else if (isSuccess(request) && startTimes.has(key)) {
      total += Math.max(request.timestamp - (startTimes.get(key) as number), 0);
    }
  }
  return total;
}

function startTrace(request: TraceRequest): TraceSpan | undefined {
  const { name, startTime = Date.now() } = request;
  if (name === TraceName.OnboardingJourneyOverall) machineTime.begin(request.tags?.account_type);
  if (getCachedConsent() !== 'given') {
    keep({ type: 'start', request: { ...request, startTime }, parentTraceName: request.parentContext?.name });
    return undefined;
  }
  const key = keyOf(request);
  const replaced = pendingTraces.get(key);
  if (replaced) {
    log('Replacing pending trace with duplicate key', key);
    finish(key, replaced, Math.max(startTime, replaced.startTime));
  }
  const span = new Span(request, startTime);
  const timer = setTimeout(() => timeOut(key, span), startTime + TRACES_CLEANUP_INTERVAL - Date.now());
  pendingTraces.set(key, { request, startTime, span, timer });
  log('Started trace', key);
  return span;
}

function traceCallback<Result>(request: TraceRequest, callback: (span?: TraceSpan) => Result): Result {
  const startTime = request.startTime ?? Date.now();
  const span = getCachedConsent() === 'given' ? new Span(request, startTime) : undefined;
  // Give each run its own id, so that concurrent runs in the buffer do not end each other.
  const { name } = request;
  const id = `${request.id ?? DEFAULT_ID} ${++callbackCount}`;
  if (!span) startTrace({ ...request, id, startTime });
  const metricKey = keyOf({ name, id });
  performanceMetrics.start(metricKey, { name, startTime });
  const end = () => {
    performanceMetrics.end(metricKey, Date.now());
    if (span) span.end(Date.now());
    else endMeasured({ name, id });
  };

  let result: Result;
  try {
    result = callback(span);
  } catch (error) {
    end();
    throw error;
  }
  if (result instanceof Promise) result.then(end, end);
  else end();
  return result;
}

function finish(key: string, { span, timer }: PendingTrace, endTime: number): void {
  clearTimeout(timer);
  pendingTraces.delete(key);
  span.end(endTime);
}

function timeOut(key: string, span: Span): void {
  const pending = pendingTraces.get(key);
  if (pending?.span !== span) return;
  log('Trace cleanup due to timeout', key);
  span.setError('deadline_exceeded');
  span.setAttributes({ 'trace.timed_out': true });
  finish(key, pending, pending.startTime + TRACES_CLEANUP_INTERVAL);
}

function keep(call: BufferedCall): void {
  // When the buffer is full, drop new calls: the older ones are their parents.
  if (getCachedConsent() !== 'refused' && buffer.length < MAX_BUFFERED) buffer.push(call);
}

function addOpenMachineTime(journeyEnd: number): void {
  for (const { request, startTime } of pendingTraces.values()) {
    if (isMachineStep(request.name)) {
      machineTime.add(Math.min(journeyEnd, startTime + TRACES_CLEANUP_INTERVAL) - startTime);
    }
  }
}

function isSuccess({ data }: EndTraceRequest): boolean {
  return data?.success !== false;
}

function keyOf({ name, id = DEFAULT_ID }: { name: string; id?: string }): string {
  return `${name}:${id}`;
}

function nameOf(key: string): string {
  return key.slice(0, key.indexOf(':'));
}
