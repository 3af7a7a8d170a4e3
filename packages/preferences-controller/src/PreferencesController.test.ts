import { TestRootMessenger } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import {
  getDefaultPreferencesControllerState,
  PreferencesController,
  type PreferencesControllerActions,
  type PreferencesControllerEvents,
} from './index';

it('changes only the given preference, and finds fees by lower-case address', () => {
  const root = new TestRootMessenger<PreferencesControllerActions, PreferencesControllerEvents>();
  new PreferencesController({ messenger: root.createChild('PreferencesController'), state: { privacyMode: true } });
  const fees = { userFeeLevel: 'custom', gasPrice: '7' };
  for (const chainId of ['0x1', '0x89'] as const) {
    root.call('PreferencesController:setAdvancedGasFee', { account: '0xAbC', chainId, gasFeePreferences: fees });
  }
  root.call('PreferencesController:setUseTransactionSimulations', false);
  expect(root.call('PreferencesController:getState')).toEqual({
    ...getDefaultPreferencesControllerState(),
    privacyMode: true,
    useTransactionSimulations: false,
    advancedGasFee: { '0x1': { '0xabc': fees }, '0x89': { '0xabc': fees } },
  });
});
