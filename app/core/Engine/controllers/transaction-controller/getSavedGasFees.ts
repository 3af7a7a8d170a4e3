/*
 * Reads the user's saved gas fees from the preferences, keyed by chain and lower-case address, and
 * reduces them to the fields that apply.
 */
import type { Hex } from '@nembra/primitives';
import { type SavedGasFees, type TransactionMeta, UserFeeLevel } from '@nembra/transaction-controller';
import type { PublishHooksMessenger } from '~/core/RelayedPayments';

/** Returns the fees that the user saved for the sender on this chain. For a chain id, those of the selected account. */
export function getSavedGasFees(
  transactionOrChainId: TransactionMeta | Hex,
  messenger: PublishHooksMessenger,
): SavedGasFees | undefined {
  const { chainId, txParams } =
    typeof transactionOrChainId === 'string'
      ? { chainId: transactionOrChainId, txParams: undefined }
      : transactionOrChainId;
  // A chain id carries no sender, and a transaction may lack one too. Both cases use the selected
  // account, and if there is none the result is undefined.
  const address = txParams?.from || messenger.call('AccountsController:getSelectedAccount')?.address;
  if (!address) return undefined;

  const { advancedGasFee } = messenger.call('PreferencesController:getState');
  const saved = advancedGasFee[chainId]?.[address.toLowerCase()];
  if (!saved) return undefined;
  const { gasPrice, maxBaseFee, priorityFee, userFeeLevel } = saved;
  // A named level is returned alone, even if old custom values are still stored: medium with
  // maxBaseFee 9 gives { level: 'medium' }.
  if (userFeeLevel !== UserFeeLevel.CUSTOM) return { level: userFeeLevel };
  if (gasPrice) return { gasPrice, level: userFeeLevel };
  // Both values are needed, so maxBaseFee 9 without a priorityFee gives undefined and not half a
  // setting.
  return maxBaseFee && priorityFee ? { maxBaseFee, priorityFee, level: userFeeLevel } : undefined;
}
