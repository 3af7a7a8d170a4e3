import { fetchAndRead } from '@nembra/controller-host';
import { redactSecrets, redactText, redactWhereabouts } from '@nembra/redaction';
import { appInfo } from '~/platform/app-info';
import { environmentKind, reportSettings } from '~/platform/build-settings';
import { crypto } from '~/platform/crypto';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { getCachedConsent, onConsentChange } from './consent';
import { deriveSentryEnvironment } from './deriveSentryEnvironment';
import { rewriteReport } from './rewriteReport';
import type { Breadcrumb, ErrorReport, ExceptionValue, PerformanceEvent, ReportTags } from './types';

export type CaptureContext = Pick<ErrorReport, 'tags' | 'extra' | 'fingerprint' | 'contexts'>;

const MAX_BREADCRUMBS = 50;
const MAX_WAITING = 20;
const SEND_TIMEOUT_MS = 15_000;
/** Each measured step is sent as its own request, so only a share of the runs is measured. */
const SHARE_OF_MEASURED_RUNS = environmentKind === 'production' ? 0.05 : 1;
const isRunMeasured = Math.random() < SHARE_OF_MEASURED_RUNS;

const globalTags: ReportTags = {};
/** Secrets are removed when a breadcrumb is added: redacting all of them again for every report would take too long. */
const breadcrumbs: NonNullable<ErrorReport['breadcrumbs']> = [];
let waiting: string[] = [];

onConsentChange((consent) => {
  const envelopes = waiting;
  waiting = [];
  if (consent === 'given') for (const envelope of envelopes) send(envelope);
});

/** Reports an error. Nothing is sent without the user's consent, or if this build has no crash-reporting service. */
export function captureException(error: unknown, context: CaptureContext = {}): void {
  const envelope = toErrorEnvelope(error, context);
  if (envelope) sendOrKeep(envelope);
}

export const canSendErrorReport = isServiceKnown;

/**
 * Sends one error report at the user's request, whatever their choice about reports in general. Rejects if the service
 * does not accept it.
 */
export async function sendErrorReport(error: unknown, context: CaptureContext = {}): Promise<void> {
  const envelope = toErrorEnvelope(error, context);
  if (!envelope || !(await post(envelope)).ok) throw new Error('The report was not accepted');
}

/** Stores the report of an error that ends the app; `sendLastCrash` sends it at the next start. */
export function captureCrash(error: unknown): void {
  const envelope = toErrorEnvelope(error, { tags: { fatal: true } });
  if (envelope && getCachedConsent() !== 'refused') KeyValueStorage.setItemSync(StorageKeyNames.LAST_CRASH, envelope);
}

export function sendLastCrash(): void {
  const envelope = KeyValueStorage.getItemSync(StorageKeyNames.LAST_CRASH);
  if (!envelope) return;
  KeyValueStorage.removeItem(StorageKeyNames.LAST_CRASH);
  sendOrKeep(envelope);
}

/** Adds a line to the log that is sent with later reports. */
export function addBreadcrumb({ message, data, ...rest }: Breadcrumb): void {
  const clean: Breadcrumb = {
    ...rest,
    message: message && redactText(message),
    data: data && (redactSecrets(data) as Breadcrumb['data']),
  };
  breadcrumbs.push({ ...clean, timestamp: Date.now() / 1000 });
  if (breadcrumbs.length > MAX_BREADCRUMBS) breadcrumbs.shift();
}

export function setTag(key: string, value: string | number | boolean): void {
  globalTags[key] = value;
}

export function reportPerformance(event: PerformanceEvent): void {
  if (isRunMeasured && isServiceKnown()) sendOrKeep(toEnvelope('transaction', event));
}

function toErrorEnvelope(error: unknown, context: CaptureContext): string | undefined {
  if (!isServiceKnown()) return undefined;
  const report: ErrorReport = { ...context, exception: { values: [toExceptionValue(error)] } };
  return toEnvelope('event', rewriteReport(report), { breadcrumbs });
}

function toEnvelope(type: 'event' | 'transaction', content: ErrorReport | PerformanceEvent, clean = {}): string {
  const event_id = crypto.randomUuid().replaceAll('-', '');
  // Not only messages, but also breadcrumbs, details and measured steps can contain addresses and links.
  const told = redactWhereabouts({ ...(redactSecrets(content) as object), ...clean }) as typeof content;
  const body = {
    ...told,
    platform: 'javascript',
    environment: deriveSentryEnvironment(__DEV__, environmentKind),
    release: `${appInfo.version}+${appInfo.buildNumber}`,
    tags: { ...globalTags, ...told.tags },
    contexts: { ...told.contexts, os: { name: appInfo.osName, version: appInfo.osVersion } },
  };
  const lines = [{ event_id }, { type }, { event_id, timestamp: Date.now() / 1000, ...body }];
  return lines.map((line) => JSON.stringify(line)).join('\n');
}

function toExceptionValue(error: unknown): ExceptionValue {
  if (!(error instanceof Error)) return { type: 'Error', value: typeof error === 'string' ? error : typeof error };
  const frames = [...(error.stack ?? '').matchAll(/^\s*at (?:(.+?) \()?(?:address at )?([^()\n]*?):(\d+):(\d+)\)?$/gm)];
  return {
    type: error.name,
    value: error.message,
    stacktrace: {
      // The service expects the outermost call first.
      frames: frames.reverse().map(([, name, filename = '', line, column]) => ({
        function: name,
        filename: filename.slice(filename.lastIndexOf('/') + 1),
        lineno: Number(line),
        colno: Number(column),
      })),
    },
  };
}

function sendOrKeep(envelope: string): void {
  const consent = getCachedConsent();
  if (consent === 'given') send(envelope);
  else if (consent === 'unknown' && waiting.length < MAX_WAITING) waiting.push(envelope);
}

function send(envelope: string): void {
  post(envelope).catch(() => undefined);
}

async function post(envelope: string): Promise<Response> {
  const { errorReportsUrl, errorReportsKey } = reportSettings;
  const headers = { 'X-Sentry-Auth': `Sentry sentry_version=7, sentry_key=${errorReportsKey}` };
  const request = { method: 'POST', headers, body: envelope, timeoutMs: SEND_TIMEOUT_MS };
  return fetchAndRead(errorReportsUrl, request, async (response) => response);
}

function isServiceKnown(): boolean {
  return Boolean(reportSettings.errorReportsUrl && reportSettings.errorReportsKey);
}
