/*
 * Checks how saved gas fees are chosen and for whom. Each row of the table is saved for the
 * selected account, while a second account holds a fixed high level. The real init messenger is
 * built over a test root that answers the account and preference calls, so its delegation is
 * tested along the way.
 */
import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type {
  GasFeePreference,
  PreferencesControllerActions,
  PreferencesControllerState,
} from '@nembra/preferences-controller';
import { sampleAccount, TestRootMessenger } from '@nembra/test-kit';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { getSavedGasFees } from './getSavedGasFees';
import { getTransactionControllerInitMessenger } from './messengers';

/**
 * The mixed case is deliberate: the fees are stored under the lower-case address, so the lookup
 * succeeds only if the code converts it.
 */
const OTHER = '0xAbCdEf0000000000000000000000000000000000';

// The rows cover a named level that ignores a stored maxBaseFee, a custom gas price, a complete
// custom pair and an incomplete pair, which counts as nothing saved.
it.each<{ saved: GasFeePreference; fees: object | undefined }>([
  { saved: { userFeeLevel: 'medium', maxBaseFee: '9' }, fees: { level: 'medium' } },
  { saved: { userFeeLevel: 'custom', gasPrice: '5' }, fees: { gasPrice: '5', level: 'custom' } },
  {
    saved: { userFeeLevel: 'custom', maxBaseFee: '9', priorityFee: '1' },
    fees: { maxBaseFee: '9', priorityFee: '1', level: 'custom' },
  },
  { saved: { userFeeLevel: 'custom', maxBaseFee: '9' }, fees: undefined },
])('reads $saved as $fees, of the sender or else of the selected account', ({ saved, fees }) => {
  const root = new TestRootMessenger<AccountsControllerActions | PreferencesControllerActions>();
  const byAddress = { [sampleAccount!.address.toLowerCase()]: saved, [OTHER.toLowerCase()]: { userFeeLevel: 'high' } };
  root.answer({
    'AccountsController:getSelectedAccount': () => sampleAccount!,
    'PreferencesController:getState': () =>
      ({ advancedGasFee: { '0x1': byAddress } }) as unknown as PreferencesControllerState,
  });
  const messenger = getTransactionControllerInitMessenger(root);
  // Without an argument the record has no sender, which leads to the selected account.
  const record = (from?: string) => ({ chainId: '0x1', txParams: { from } }) as unknown as TransactionMeta;
  expect(getSavedGasFees('0x1', messenger)).toEqual(fees);
  expect(getSavedGasFees(record(), messenger)).toEqual(fees);
  // The sender's own fees win over those of the selected account.
  expect(getSavedGasFees(record(OTHER), messenger)).toEqual({ level: 'high' });
  // Fees are saved only for 0x1 here, so another chain has none.
  expect(getSavedGasFees('0x89', messenger)).toBeUndefined();
});
