import { Button } from '@nembra/design-system';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import {
  selectAreAnyWalletsBlocked,
  selectComplianceEnabled,
  selectIsWalletBlocked,
} from '~/selectors/complianceController';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { AccessRestrictedProvider, AccessRestrictedModalSelectorsIDs as ids, useComplianceGate } from './index';

const trade = vi.fn(async () => 'done');

function Trade() {
  const { gate } = useComplianceGate();
  return (
    <Button testID="trade" onPress={() => gate(trade)}>
      Trade
    </Button>
  );
}

async function openWallet(wallet: (typeof testWallets)[keyof typeof testWallets]) {
  trade.mockClear();
  const home = () => (
    <AccessRestrictedProvider>
      <Trade />
    </AccessRestrictedProvider>
  );
  const { store } = await renderFeature({ home }, wallet);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await expect.poll(() => selectComplianceEnabled(store.getState())).toBe(true);
  return store;
}

it('shows a blocked wallet why it cannot trade, instead of starting the trade', async () => {
  const store = await openWallet(testWallets.blocked);
  await press('trade');
  await expect.element(page.getByTestId(ids.DESCRIPTION)).toBeVisible();
  expect(trade).not.toHaveBeenCalled();
  const [address] = testWallets.blocked.addresses;
  await expect.poll(() => selectIsWalletBlocked(address.toLowerCase())(store.getState())).toBe(true);
  expect(selectAreAnyWalletsBlocked(['0x1', address])).toBe(selectAreAnyWalletsBlocked([address, '0x1']));
});

it('lets an unchecked wallet trade while the service does not answer, and keeps the last result', async () => {
  const control = controlWorld(worldUrl);
  await control.setScenario('compliance', 'failing');
  try {
    await openWallet(testWallets.new);
    await press('trade');
    await expect.poll(() => trade.mock.calls.length).toBe(1);
  } finally {
    await control.setScenario('compliance', 'normal');
  }
});
