/*
 * Checks which failures lead to another request, and which requests leave at all. `start` gives
 * each test its own service, wired to a fixed token and a fake fetch. Tests change the shared
 * `answer` object between calls to play a refusing, failing or recovered back end.
 */
import { TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { SocialService, type SocialServiceMessenger } from './SocialService';

function start() {
  const root: TestRootMessengerOf<SocialServiceMessenger> = new TestRootMessenger();
  root.answer({ 'AuthenticationController:getBearerToken': async () => 'token' });
  const messenger = root.createChild('SocialService', { actions: ['AuthenticationController:getBearerToken'] });
  const answer = { status: 200, body: '{"following":[]}' };
  // A response body can be read only once, so each call builds a new one from the current
  // `answer`.
  const fetchFunction = vi.fn(async () => new Response(answer.body, { status: answer.status }));
  const options = { baseUrl: 'https://social.test', fetchFunction, policyOptions: { backoffMs: () => 0 } };
  return { service: new SocialService({ messenger, ...options }), fetchFunction, answer };
}

it('does not retry after a refusal or an invalid answer', async () => {
  const { service, fetchFunction, answer } = start();
  Object.assign(answer, { status: 404 });
  await expect(service.fetchPositionById({ positionId: 'gone' })).rejects.toMatchObject({ status: 404 });
  Object.assign(answer, { status: 200, body: '{"following":7}' });
  await expect(service.fetchFollowing()).rejects.toMatchObject({ code: 'FETCH_FOLLOWING_INVALID_RESPONSE' });
  // Two calls made two requests, so neither failure was retried.
  expect(fetchFunction).toHaveBeenCalledTimes(2);
});

it('sends a request on each call, however often the service has failed', async () => {
  const { service, answer } = start();
  Object.assign(answer, { status: 503 });
  for (let press = 0; press < 5; press += 1) {
    await expect(service.fetchFollowing()).rejects.toMatchObject({ status: 503 });
  }
  // The body is still the empty list from `start`, so changing the status is enough for success.
  Object.assign(answer, { status: 200 });
  expect(await service.fetchFollowing()).toEqual({ following: [] });
});

it('sends no request for an id that would change the path', async () => {
  const { service, fetchFunction } = start();
  // Encoding leaves dots as they are, so `..` is refused before sending. `../me` becomes the
  // single segment `..%2Fme`, which is sent, and then fails because the answer has no `profileId`.
  await expect(service.fetchTraderProfile({ addressOrId: '..' })).rejects.toMatchObject({ status: 404 });
  await expect(service.fetchTraderProfile({ addressOrId: '../me' })).rejects.toThrow();
  expect(fetchFunction.mock.calls).toEqual([
    [expect.stringContaining('/v1/traders/..%2Fme/profile'), expect.anything()],
  ]);
});
