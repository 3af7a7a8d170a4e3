import type { FiatCurrency } from '@nembra/on-ramp-sdk';
import { parseAmount } from '@nembra/primitives';
import { useEffect } from 'react';
import { useRampSDK } from '../sdk/RampSDKProvider';

/** Fills in the amount from a link once, as soon as the currency and the token are known. */
export function useIntentAmount(
  setAmount: (text: string) => void,
  currentFiatCurrency: FiatCurrency | undefined,
): void {
  const { intent, isBuy, selectedAsset, setIntent } = useRampSDK();
  const amount = intent?.amount;
  useEffect(() => {
    if (!amount || !currentFiatCurrency || !selectedAsset) return;
    const parsed = parseAmount(String(amount), (isBuy ? currentFiatCurrency.decimals : selectedAsset.decimals) ?? 0);
    if (parsed) setAmount(parsed);
    setIntent((current) => current && { ...current, amount: undefined });
  }, [amount, currentFiatCurrency, selectedAsset, isBuy, setAmount, setIntent]);
}
