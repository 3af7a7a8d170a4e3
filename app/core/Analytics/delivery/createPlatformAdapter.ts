/*
 * Turns analytics calls into single POST requests, with no queue, retry or stored state.
 * Identifying a user and viewing a screen become ordinary named events, so the collector receives
 * one body shape, `{ event, properties }`.
 */
import type { AnalyticsPlatformAdapter, AnalyticsProperties } from '@nembra/analytics-controller';
import { sendRequest } from '@nembra/controller-host';
import { reportSettings } from '~/platform/build-settings';

export const E2E_KESTLYTICS_TRACK_URL = reportSettings.analyticsUrl;

/** Sends every call at once to the local collector, and ignores failures. */
export function createPlatformAdapter(): AnalyticsPlatformAdapter {
  return {
    track: send,
    identify: (userId, traits) => send('User Identified', { userId, ...traits }),
    view: (screenName, properties) => send('Screen Viewed', { screen_name: screenName, ...properties }),
    onSetupCompleted: () => undefined,
  };
}

/**
 * The default keeps `properties` in the body when a caller passes none, as JSON would leave out an
 * undefined value.
 */
function send(event: string, properties: AnalyticsProperties = {}): void {
  sendRequest(E2E_KESTLYTICS_TRACK_URL, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ event, properties }),
  }).catch(() => undefined);
}
