/*
 * Tests the path of the flags from the service's answer through the controller's schedule to the
 * published state. Most tests replace the service with a stub and move a stopped clock, so that
 * fetches happen at known moments. The later tests call updateRemoteFeatureFlags directly, without
 * starting the schedule, to check overrides and split flags.
 */
import type { Json } from '@nembra/primitives';
import { stopClock, TestRootMessenger } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import {
  ClientConfigApiService,
  ClientType,
  DistributionType,
  EnvironmentType,
  type FeatureFlags,
  RemoteFeatureFlagController,
  type RemoteFeatureFlagControllerActions,
  type RemoteFeatureFlagControllerEvents,
  type RemoteFeatureFlagControllerOptions,
} from './index';

const clock = stopClock();
const HOUR = 3_600_000;

/**
 * The options come last, so a test can replace any default, including the user id and the stored
 * state.
 */
function setUp(flags: FeatureFlags, options: Partial<RemoteFeatureFlagControllerOptions> = {}) {
  const root = new TestRootMessenger<RemoteFeatureFlagControllerActions, RemoteFeatureFlagControllerEvents>();
  const fetchRemoteFeatureFlags = vi.fn(async () => flags);
  const controller = new RemoteFeatureFlagController({
    messenger: root.createChild('RemoteFeatureFlagController'),
    clientConfigApiService: { fetchRemoteFeatureFlags },
    getKestlyticsId: () => 'a user',
    fetchInterval: HOUR,
    ...options,
  });
  return { root, controller, fetchRemoteFeatureFlags };
}

it('identifies the app to the service, and accepts only a record', async () => {
  const answers = [Response.json({ a: [1] }), Response.json(['a'])];
  // Each request takes the next answer, so the second one gets the list that the schema refuses.
  const fetch = vi.fn(async (_url: string) => answers.shift()!);
  const config = {
    client: ClientType.Mobile,
    distribution: DistributionType.Main,
    environment: EnvironmentType.Production,
  };
  const service = new ClientConfigApiService({ url: 'https://flags.test/v1', fetch, config });
  expect(await service.fetchRemoteFeatureFlags()).toEqual({ a: [1] });
  expect(fetch.mock.calls[0]?.[0]).toBe('https://flags.test/v1?client=mobile&distribution=main&environment=prod');
  await expect(service.fetchRemoteFeatureFlags()).rejects.toThrow();
});

it('fetches on schedule, keeps the old flags after a failure, and stops when it is destroyed', async () => {
  const { root, controller, fetchRemoteFeatureFlags } = setUp({ a: 1 });
  controller.start();
  // Without stored flags the timestamp is 0, so the computed delay is negative and is raised to 0.
  await clock.advance(0);
  expect(root.call('RemoteFeatureFlagController:getState').remoteFeatureFlags).toEqual({ a: 1 });
  fetchRemoteFeatureFlags.mockRejectedValueOnce(new Error('offline'));
  await clock.advance(HOUR);
  expect(controller.state.remoteFeatureFlags).toEqual({ a: 1 });
  // The retry comes 5 minutes after the failure and is the third call. Its success sets the next
  // fetch an hour later, outside this half hour.
  await clock.advance(HOUR / 2);
  expect(fetchRemoteFeatureFlags).toHaveBeenCalledTimes(3);
  controller.destroy();
  await clock.advance(3 * HOUR);
  expect(fetchRemoteFeatureFlags).toHaveBeenCalledTimes(3);
});

it.each([
  { prevClientVersion: '1.0.0', calls: 0 },
  { prevClientVersion: '0.9.0', calls: 1 },
])(
  'sends $calls requests at a start with recent flags of version $prevClientVersion',
  async ({ prevClientVersion, calls }) => {
    // The flags are one second old, so the same version waits for the rest of the hour. Another
    // version resets the timestamp to 0 and fetches at once.
    const state = { remoteFeatureFlags: { a: 1 }, cacheTimestamp: Date.now() - 1000 };
    const { controller, fetchRemoteFeatureFlags } = setUp({}, { state, clientVersion: '1.0.0', prevClientVersion });
    controller.start();
    await clock.advance(1);
    expect(fetchRemoteFeatureFlags).toHaveBeenCalledTimes(calls);
    controller.destroy();
  },
);

it('neither fetches nor applies flags while it is disabled', async () => {
  const state = { remoteFeatureFlags: { a: 1 }, rawRemoteFeatureFlags: { a: 1 }, cacheTimestamp: Date.now() };
  const { controller, fetchRemoteFeatureFlags } = setUp({ a: 2 }, { state, disabled: true });
  controller.start();
  await clock.advance(2 * HOUR);
  expect(controller.state.remoteFeatureFlags).toEqual({});
  expect(fetchRemoteFeatureFlags).not.toHaveBeenCalled();
  controller.setDisabled(false);
  // The stored raw flags are applied synchronously, before any request. They are two hours old by
  // now, so the restarted schedule then fetches without delay.
  expect(controller.state.remoteFeatureFlags).toEqual({ a: 1 });
  await clock.advance(0);
  expect(controller.state.remoteFeatureFlags).toEqual({ a: 2 });
  controller.setDisabled(true);
  expect(controller.state).toMatchObject({ remoteFeatureFlags: {}, rawRemoteFeatureFlags: { a: 2 } });
  controller.destroy();
});

it('applies overrides until they are removed', async () => {
  const { controller } = setUp({ a: 1, b: 1 }, { defaultFeatureFlags: { b: 0, c: 0 } });
  await controller.updateRemoteFeatureFlags();
  controller.setFlagOverride('a', { enabled: true });
  controller.setFlagOverride('d', 4);
  // Overrides win over fetched flags, and those win over defaults: b is 1 rather than 0, while c
  // has only its default.
  expect(controller.state.remoteFeatureFlags).toEqual({ a: { enabled: true }, b: 1, c: 0, d: 4 });
  controller.removeFlagOverride('d');
  // Another fetch computes the flags anew, which shows that the override of a outlasts it and that
  // d does not return.
  await controller.updateRemoteFeatureFlags();
  expect(controller.state.remoteFeatureFlags).toEqual({ a: { enabled: true }, b: 1, c: 0 });
  controller.clearAllFlagOverrides();
  expect(controller.state.remoteFeatureFlags).toEqual({ a: 1, b: 1, c: 0 });
});

it('assigns each user permanently to a group of a split flag, in proportion to its share', async () => {
  // The share is an upper limit, not a size: with 0.3 and 1, control gets the numbers below 0.3
  // and treatment the rest.
  const group = (name: string, share: number, extra?: Record<string, Json>) => ({
    name,
    scope: { type: 'threshold', value: share },
    value: `for ${name}`,
    ...extra,
  });
  // No number is below 0, so "nobody" matches no group and is left out. A list of strings does not
  // have the form of groups and passes through unchanged.
  const flags = {
    test: [group('control', 0.3), group('treatment', 1)],
    direct: [group('all', 1, { thresholdVersion: 2 })],
    nobody: [group('control', 0)],
    list: ['plain'],
  };
  const groupOf = async (id: string) => {
    const { controller } = setUp(flags, { getKestlyticsId: () => id });
    await controller.updateRemoteFeatureFlags();
    return controller.state;
  };
  const { remoteFeatureFlags, featureFlagThresholdGroups } = await groupOf('user 1');
  const name = featureFlagThresholdGroups?.test;
  expect(remoteFeatureFlags).toEqual({ test: { name, value: `for ${name}` }, direct: 'for all', list: ['plain'] });
  const users = await Promise.all(Array.from({ length: 400 }, (_, index) => groupOf(`user ${index}`)));
  const inControl = users.filter((user) => user.featureFlagThresholdGroups?.test === 'control').length;
  // One decimal digit allows a difference of less than 0.05, so between 101 and 139 of the 400
  // users may be in control. The ids are fixed, so the count is the same in every run.
  expect(inControl / 400).toBeCloseTo(0.3, 1);
  // Without an id no group is chosen, not even for "direct", whose threshold of 1 includes every
  // number.
  expect((await groupOf('')).remoteFeatureFlags).toEqual({ list: ['plain'] });
});
