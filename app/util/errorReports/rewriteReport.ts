import { redactAddresses, redactUrls } from '@nembra/redaction';
import { ReduxService } from '~/core/redux/ReduxService';
import { groupDiskSpaceSentryReport, isDiskSpaceSentryReport } from './diskSpaceSentry';
import { extractEthjsErrorMessage } from './extractEthjsErrorMessage';
import { maskObject } from './maskObject';
import { stateMask } from './stateMask';
import type { ErrorReport } from './types';

/** Takes out of an error report what is nobody's business, and adds the state in which the app was. */
export function rewriteReport(report: ErrorReport): ErrorReport {
  if (isDiskSpaceSentryReport(report)) groupDiskSpaceSentryReport(report);
  removeSES(report);
  simplifyErrorMessages(report);
  sanitizeUrlsFromErrorMessages(report);
  sanitizeAddressesFromErrorMessages(report);
  removeDeviceTimezone(report);
  removeDeviceName(report);
  // Before there is a store its absence is no failure: reported as one, it would come back here for ever.
  const state = ReduxService.hasStore ? ReduxService.store.getState() : undefined;
  report.contexts = { ...report.contexts, appState: maskObject(state, stateMask) };
  return report;
}

/** The frames of the sandbox around foreign code stand on top of every stack, and hide where it failed. */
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
