/*
 * Runs the controller against the real service with a fake `fetch`, so that an answer passes
 * through schema, messenger and conversion to a location code. `setUp` builds a new pair for each
 * case with `DE` stored, and the tests then follow the state through success and failure.
 */
import { Messenger } from '@nembra/controller-host';
import { TestRootMessenger } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import {
  GeolocationApiService,
  type GeolocationApiServiceActions,
  GeolocationController,
  type GeolocationControllerActions,
  type GeolocationControllerEvents,
} from './index';

function setUp(answer: unknown, status = 200) {
  const root = new TestRootMessenger<
    GeolocationControllerActions | GeolocationApiServiceActions,
    GeolocationControllerEvents
  >();
  // Constructed for its effect alone: it registers the action that the controller calls, so
  // nothing has to hold the instance.
  new GeolocationApiService({
    messenger: new Messenger({ namespace: 'GeolocationApiService', parent: root }),
    url: 'https://geo.test',
    fetch: async () => Response.json(answer, { status }),
  });
  const controller = new GeolocationController({
    messenger: root.createChild('GeolocationController', { actions: ['GeolocationApiService:fetchGeolocationData'] }),
    state: { location: 'DE' },
  });
  return { root, controller };
}

it('is complete when it starts with a stored location', () => {
  expect(setUp({}).controller.state).toEqual({ location: 'DE', status: 'complete' });
});

it.each([
  [{ country: 'US', region: 'ny' }, 'US-NY'],
  [{ country: 'jp' }, 'JP'],
  [{}, 'UNKNOWN'],
])('reads %j as the location %s', async (answer, location) => {
  const { root, controller } = setUp(answer);
  const asked = root.call('GeolocationController:getGeolocation');
  // Holds before the answer arrives, because `getGeolocation` sets the status before it first
  // waits.
  expect(controller.state.status).toBe('loading');
  expect(await asked).toBe(location);
  expect(controller.state).toEqual({ location, status: 'complete' });
});

it.each([
  [{ country: 7 }, 200],
  [{}, 404],
])('keeps the last location when the answer is %j with status %s', async (answer, status) => {
  // The 200 case fails in the schema because `country` is a number. The 404 case has a body that
  // the schema would accept, so its status alone makes it fail.
  const { controller } = setUp(answer, status);
  // Unreadable answers are retried, and the pauses in between take real time.
  await expect(controller.getGeolocation()).rejects.toThrow();
  expect(controller.state).toEqual({ location: 'DE', status: 'error' });
});
