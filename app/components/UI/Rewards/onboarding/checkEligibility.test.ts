import type { InternalAccount } from '@nembra/primitives';
import { expect, it } from 'vitest';
import { checkEligibility } from './checkEligibility';

const account = (type: string) => ({ metadata: { keyring: { type } } }) as InternalAccount;
const own = account('HD Key Tree');
const device = account('Ledger Hardware');
const foreign = account('Moxel Keyring');
const isOptInSupported = (one: InternalAccount) => one === own;

it.each([
  { geo: null, failed: true, accounts: [own], obstacle: 'geo_check_fail' },
  { geo: true, failed: true, accounts: [own], obstacle: undefined },
  { geo: false, failed: false, accounts: [own], obstacle: 'not_supported_region' },
  { geo: null, failed: false, accounts: [own, foreign], obstacle: undefined },
  { geo: true, failed: false, accounts: [own, device], obstacle: 'not_supported_hardware_account' },
  { geo: true, failed: false, accounts: [foreign], obstacle: 'not_supported_account_type' },
  { geo: true, failed: false, accounts: [], obstacle: 'not_supported_account_type' },
])('region $geo, failed $failed: $obstacle', ({ geo, failed, accounts, obstacle }) => {
  const situation = { optinAllowedForGeo: geo, optinAllowedForGeoError: failed, accounts, isOptInSupported };
  expect(checkEligibility(situation)).toBe(obstacle);
});
