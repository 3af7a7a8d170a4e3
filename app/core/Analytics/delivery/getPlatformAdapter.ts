/*
 * Chooses where analytics go and wraps the collection client in the adapter's interface. Events
 * tracked through the client pass the version and privacy plugins, and its queue is kept by the
 * persistor, so a later start can send what an earlier one couldn't.
 */
import { type AnalyticsPlatformAdapter, CollectionClient } from '@nembra/analytics-controller';
import { environmentKind, reportSettings } from '~/platform/build-settings';
import { crypto } from '~/platform/crypto';
import { AppVersionSegmentPlugin } from './AppVersionSegmentPlugin';
import { createPlatformAdapter } from './createPlatformAdapter';
import { KestlyticsPrivacySegmentPlugin } from './KestlyticsPrivacySegmentPlugin';
import { segmentPersistor } from './segmentPersistor';

/**
 * Lets callers track without checking whether a collector is set up.
 */
const SILENT: AnalyticsPlatformAdapter = {
  track: () => undefined,
  identify: () => undefined,
  view: () => undefined,
  onSetupCompleted: () => undefined,
};

/**
 * Returns the adapter for this build's collector: the collection service if its key is set, the local collector, or
 * none.
 */
export function getPlatformAdapter(analyticsId: string): AnalyticsPlatformAdapter {
  const { analyticsUrl: url, analyticsKey: writeKey } = reportSettings;
  // Both values are needed. A URL without a key leads to the local collector in a local build and
  // to silence in any other; a key without a URL is silent everywhere.
  if (url && writeKey) return createCollectionAdapter({ url, writeKey, analyticsId });
  return environmentKind === 'local' && url ? createPlatformAdapter() : SILENT;
}

export function createCollectionAdapter({
  url,
  writeKey,
  analyticsId,
}: {
  url: string;
  writeKey: string;
  analyticsId: string;
}): AnalyticsPlatformAdapter {
  const client = new CollectionClient({
    url,
    writeKey,
    // Looks up the global `fetch` at each call, so a replacement made after the client was created
    // takes effect, as the tests rely on.
    fetch: (...args) => fetch(...args),
    persistor: segmentPersistor,
    createId: () => crypto.randomUuid(),
    plugins: [new AppVersionSegmentPlugin(), new KestlyticsPrivacySegmentPlugin(analyticsId)],
  });
  return {
    track: (eventName, properties) => client.track(eventName, properties),
    identify: (userId, traits) => client.identify(userId, traits),
    view: (screenName, properties) => client.screen(screenName, properties),
    // Sends events left over from an earlier run.
    onSetupCompleted: () => void client.flush(),
    onOptOut: () => void client.end(),
    discard: () => void client.clear(),
  };
}
