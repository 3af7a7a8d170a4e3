import { fromTokenMinimalUnit } from '@nembra/primitives';
import { useDispatch, useSelector } from 'react-redux';
import { setSourceAmount, setSourceAmountAsMax } from '~/actions/bridge';
import {
  NUMPAD_QUICK_ACTIONS_AB_KEY,
  NUMPAD_QUICK_ACTIONS_NO_MAX_VARIANTS,
  NUMPAD_QUICK_ACTIONS_VARIANTS,
} from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import type { LatestBalance } from '~/hooks/useLatestBalance';
import { strings } from '~/locales/i18n';
import { selectSourceToken } from '~/selectors/bridge';
import { trimTrailingZeros } from '~/util/swaps';
import { MAX_INPUT_LENGTH, normalizeSourceAmountToMaxLength } from './normalizeSourceAmountToMaxLength';
import type { QuickPickOption } from './QuickPickButtons';
import { useShouldRenderMaxOption } from './useShouldRenderMaxOption';

/** Buttons for shares of the balance. "Max" is included only if the whole balance can be sent. */
export function useQuickPickOptions(balance: LatestBalance | undefined): QuickPickOption[] {
  const dispatch = useDispatch();
  const token = useSelector(selectSourceToken);
  const hasMax = useShouldRenderMaxOption(token, balance?.displayBalance);
  const { variantName } = useABTest(NUMPAD_QUICK_ACTIONS_AB_KEY, NUMPAD_QUICK_ACTIONS_VARIANTS);
  const presets = (hasMax ? NUMPAD_QUICK_ACTIONS_VARIANTS : NUMPAD_QUICK_ACTIONS_NO_MAX_VARIANTS)[variantName];
  if (!token || !balance || balance.atomicBalance === 0n) return [];

  return presets.map((preset) => ({
    label: preset === 'MAX' ? strings('amount_entry.max') : strings('amount_entry.percent', { percent: preset }),
    onPress() {
      // A maximum keeps every digit, so that nothing is left over.
      if (preset === 'MAX') dispatch(setSourceAmountAsMax(trimTrailingZeros(balance.displayBalance)));
      else {
        const share = fromTokenMinimalUnit((balance.atomicBalance * BigInt(preset)) / 100n, token.decimals);
        dispatch(setSourceAmount(normalizeSourceAmountToMaxLength(share, MAX_INPUT_LENGTH)));
      }
    },
  }));
}
