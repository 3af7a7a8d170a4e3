/*
 * Builds the controller that fetches remote feature flags and keeps it in step with the basic
 * functionality setting. The instance options are made first, from the root messenger and the
 * persisted state, and init then joins them with the controller's own state and messenger and
 * starts it. In a production build that is not a release candidate, the stored state passes
 * through withoutOverrides on the way. The Redux store is read at the time of each check, because
 * it may not exist yet when the options are built.
 */
import type { AnalyticsControllerActions } from '@nembra/analytics-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  ClientConfigApiService,
  ClientType,
  RemoteFeatureFlagController,
  type RemoteFeatureFlagControllerMessenger,
  type RemoteFeatureFlagControllerOptions,
  type RemoteFeatureFlagControllerState,
  toBaseVersion,
} from '@nembra/remote-feature-flag-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { appInfo } from '~/platform/app-info';
import { buildSettings, environmentKind, isRc } from '~/platform/build-settings';
import {
  FEATURE_FLAGS_API,
  getFeatureFlagAppDistribution,
  getFeatureFlagAppEnvironment,
} from '~/util/remoteFeatureFlag';
import type { PersistedState } from '../../types';

type InstanceOptions = Omit<RemoteFeatureFlagControllerOptions, 'messenger' | 'state'>;

export const remoteFeatureFlagController = {
  name: 'RemoteFeatureFlagController',
  getMessenger: (parent: RootMessenger): RemoteFeatureFlagControllerMessenger =>
    new Messenger({ namespace: 'RemoteFeatureFlagController', parent }),
  getInstanceOptions: getRemoteFeatureFlagControllerInstanceOptions,
  init: ({
    options,
    ...request
  }: {
    state?: Partial<RemoteFeatureFlagControllerState>;
    messenger: RemoteFeatureFlagControllerMessenger;
    options: InstanceOptions;
  }) => {
    // The order of the spreads matters: the cleaned state comes last, so it replaces the one in
    // request. In other builds the condition is false, and spreading false adds nothing, so the
    // stored overrides stay.
    const controller = new RemoteFeatureFlagController({
      ...options,
      ...request,
      ...(environmentKind === 'production' && !isRc && { state: withoutOverrides(request.state) }),
    });
    controller.start();
    return controller;
  },
} as const;

export function getRemoteFeatureFlagControllerInstanceOptions(
  parent: RootMessenger,
  persistedState: PersistedState,
): InstanceOptions {
  // A separate messenger under its own namespace serves the options, so the controller's own
  // messenger needs no access to analytics.
  const messenger: Messenger<'RemoteFeatureFlagControllerInit', AnalyticsControllerActions> = new Messenger({
    namespace: 'RemoteFeatureFlagControllerInit',
    parent,
  });
  parent.delegate({ messenger, actions: ['AnalyticsController:getState'] });
  // This is the version stored by the last run, and it is missing on a first start. Persisted data
  // has no guaranteed shape, hence the string check below.
  const previousVersion = persistedState.AppMetadataController?.currentAppVersion;
  return {
    clientConfigApiService: new ClientConfigApiService({
      url: buildSettings.flagsUrl,
      // The wrapper looks up the global fetch at each request, so a later replacement of it takes
      // effect here too.
      fetch: (...args) => fetch(...args),
      config: {
        client: ClientType.Mobile,
        environment: getFeatureFlagAppEnvironment(),
        distribution: getFeatureFlagAppDistribution(),
      },
    }),
    // The id is read when it is asked for, not while the options are built, so the analytics
    // controller need not be ready at that point.
    getKestlyticsId: () => messenger.call('AnalyticsController:getState').analyticsId,
    clientVersion: toBaseVersion(appInfo.version),
    prevClientVersion: typeof previousVersion === 'string' ? toBaseVersion(previousVersion) : undefined,
    fetchInterval: FEATURE_FLAGS_API.DEFAULT_FETCH_INTERVAL,
    disabled: isDisabled(),
    // The value of disabled above is a snapshot, and this keeps it current. The listener runs
    // after every store update, even when the setting is unchanged, so it must tolerate repeated
    // values. Without a store nothing is subscribed, and the returned function does nothing.
    watchDisabled: (listener) =>
      ReduxService.hasStore ? ReduxService.store.subscribe(() => listener(isDisabled())) : () => undefined,
  };
}

/** With basic functionality off, the wallet contacts only the nodes. */
function isDisabled(): boolean {
  // Only an explicit false disables the flags. A missing store or missing settings count as
  // enabled.
  return ReduxService.hasStore && ReduxService.store.getState().settings?.basicFunctionalityEnabled === false;
}

/**
 * Removes a developer's overrides, which must not reach a release build. The flags that they replaced are fetched
 * again.
 */
export function withoutOverrides(
  state: Partial<RemoteFeatureFlagControllerState> = {},
): Partial<RemoteFeatureFlagControllerState> {
  const { localOverrides = {}, remoteFeatureFlags = {} } = state;
  // With no overrides the same object is returned, so the cached flags and their timestamp survive
  // a normal start.
  if (Object.keys(localOverrides).length === 0) return state;
  // A flag with an override may hold the developer's value here, so it is dropped. For example,
  // overrides { a: true } with flags { a: true, b: 1 } leave { b: 1 }.
  const delivered = Object.entries(remoteFeatureFlags).filter(([name]) => !Object.hasOwn(localOverrides, name));
  // The zero timestamp makes the remaining cache count as old, which brings back the dropped flags
  // with the next fetch.
  return { ...state, localOverrides: {}, remoteFeatureFlags: Object.fromEntries(delivered), cacheTimestamp: 0 };
}
