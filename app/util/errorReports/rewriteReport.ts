import { redactAddresses, redactUrls } from '@nembra/redaction';
import { ReduxService } from '~/core/redux/ReduxService';
import { groupDiskSpaceSentryReport, isDiskSpaceSentryReport } from './diskSpaceSentry';
import { extractEthjsErrorMessage } from './extractEthjsErrorMessage';
import { maskObject } from './maskObject';
import { stateMask } from './stateMask';
import type { ErrorReport } from './types';

/** Removes private data from an error report, and adds the masked state of the app. */
export function rewriteReport(report: ErrorReport): ErrorReport {
  if (isDiskSpaceSentryReport(report)) groupDiskSpaceSentryReport(report);
  removeSES(report);
  simplifyErrorMessages(report);
  sanitizeUrlsFromErrorMessages(report);
  sanitizeAddressesFromErrorMessages(report);
  removeDeviceTimezone(report);
  removeDeviceName(report);
  // Check that the store exists: reading it too early throws, and reporting that error would lead here again without
  // end.
  const state = ReduxService.hasStore ? ReduxService.store.getState() : undefined;
  report.contexts = { ...report.contexts, appState: maskObject(state, stateMask) };
  return report;
}

/** Removes the stack frames of the sandbox (SES), which hide the function that failed. */
export function removeSES(report: ErrorReport): void {
  for (const { stacktrace } of report.exception?.values ?? []) {
    if (stacktrace)
      stacktrace.frames = stacktrace.frames.filter(({ filename }) => !/\b(ses|lockdown)\b/.test(filename ?? ''));
  }
}

export function simplifyErrorMessages(report: ErrorReport): void {
  rewriteMessages(report, extractEthjsErrorMessage);
}

export function sanitizeUrlsFromErrorMessages(report: ErrorReport): void {
  rewriteMessages(report, redactUrls);
}

export function sanitizeAddressesFromErrorMessages(report: ErrorReport): void {
  rewriteMessages(report, redactAddresses);
}

export function removeDeviceTimezone(report: ErrorReport): void {
  for (const context of [report.contexts?.device, report.contexts?.culture]) delete context?.timezone;
}

export function removeDeviceName(report: ErrorReport): void {
  delete report.contexts?.device?.name;
}

function rewriteMessages(report: ErrorReport, rewrite: (message: string) => string): void {
  if (report.message) report.message = rewrite(report.message);
  for (const exception of report.exception?.values ?? []) {
    if (exception.value) exception.value = rewrite(exception.value);
  }
}
