import type { GasFeePreference } from '@nembra/preferences-controller';
import { hexWEIToDecGWEI, isHex } from '@nembra/primitives';
import { type TransactionMeta, UserFeeLevel } from '@nembra/transaction-controller';
import { Engine } from '~/core/Engine';

/** Returns a function that saves a fee choice (in hex wei) for the account's next transactions on the chain. */
export function usePersistGasFeePreference() {
  return persistGasFeePreference;
}

export function hasValidCustomGasFeePreferences({ gasPrice, maxBaseFee, priorityFee }: GasFeePreference): boolean {
  if (gasPrice) return isHex(gasPrice) && BigInt(gasPrice) > 0n;
  return (
    isHex(maxBaseFee) && isHex(priorityFee) && BigInt(maxBaseFee) > 0n && BigInt(priorityFee) <= BigInt(maxBaseFee)
  );
}

function persistGasFeePreference({ chainId, txParams }: TransactionMeta, preference: GasFeePreference): void {
  if (!txParams.from || !chainId) return;
  if (preference.userFeeLevel === UserFeeLevel.CUSTOM && !hasValidCustomGasFeePreferences(preference)) return;
  const gasFeePreferences = normalizeGasFeePreferences(preference);
  Engine.context.PreferencesController.setAdvancedGasFee({ account: txParams.from, chainId, gasFeePreferences });
}

function normalizeGasFeePreferences(preference: GasFeePreference): GasFeePreference {
  const saved = { ...preference };
  for (const field of ['maxBaseFee', 'priorityFee', 'gasPrice'] as const) {
    const hexWei = preference[field];
    if (hexWei) saved[field] = hexWEIToDecGWEI(hexWei);
  }
  return saved;
}
