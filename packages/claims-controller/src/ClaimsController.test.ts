/*
 * Checks that claims arriving after `clearState` are not written into the emptied state.
 */
import { Messenger } from '@nembra/controller-host';
import { expect, it } from 'vitest';
import { ClaimsController } from './ClaimsController';
import type { ClaimsControllerMessenger } from './types';

it.each([
  { isErased: true, kept: 0 },
  { isErased: false, kept: 1 },
])('keeps the claims, unless the wallet was erased before the answer: $isErased', async ({ isErased, kept }) => {
  const call = async () => {
    // Clearing here falls between the two moments at which `getClaims` reads its counter.
    // `controller` is declared further down, but is set before this runs.
    if (isErased) controller.clearState();
    return [{ email: 'owner@example.com' }];
  };
  const messenger = Object.assign(new Messenger({ namespace: 'ClaimsController' }), { call });
  const controller: ClaimsController = new ClaimsController({
    messenger: messenger as unknown as ClaimsControllerMessenger,
  });
  await controller.getClaims();
  expect(controller.state.claims).toHaveLength(kept);
});
