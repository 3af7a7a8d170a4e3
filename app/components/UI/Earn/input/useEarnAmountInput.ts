import { useState } from 'react';
import type { KeypadChange } from '~/components/UI/AmountEntry';
import { changeByKey, type EarnRate, NO_AMOUNT, takeShare } from './earnAmount';

/** The amount that one screen asks for. `balance` is what may be taken, in smallest units. */
export function useEarnAmountInput({ balance = 0n, ...rate }: EarnRate & { balance?: bigint }) {
  const [amount, setAmount] = useState(NO_AMOUNT);
  return {
    ...amount,
    onKeypadChange: (change: KeypadChange) => setAmount((current) => changeByKey(current, change, rate)),
    /** `value` is a share of the balance; 1 takes all of it. */
    onQuickAmountPress: ({ value }: { value: number }) =>
      setAmount((current) => takeShare(current, Math.round(value * 100), balance, rate)),
    onCurrencySwitch: () => setAmount((current) => ({ ...current, isFiat: !current.isFiat })),
  };
}
