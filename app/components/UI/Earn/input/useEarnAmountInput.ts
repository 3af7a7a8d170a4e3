import { useState } from 'react';
import type { KeypadChange } from '~/components/UI/AmountEntry';
import { changeByKey, type EarnRate, NO_AMOUNT, takeShare } from './earnAmount';

/** State of an amount input. `balance` is the most that can be used, in smallest units. */
export function useEarnAmountInput({ balance = 0n, ...rate }: EarnRate & { balance?: bigint }) {
  const [amount, setAmount] = useState(NO_AMOUNT);
  return {
    ...amount,
    onKeypadChange: (change: KeypadChange) => setAmount((current) => changeByKey(current, change, rate)),
    /** `value` is a fraction of the balance; 1 means all of it. */
    onQuickAmountPress: ({ value }: { value: number }) =>
      setAmount((current) => takeShare(current, Math.round(value * 100), balance, rate)),
    onCurrencySwitch: () => setAmount((current) => ({ ...current, isFiat: !current.isFiat })),
  };
}
