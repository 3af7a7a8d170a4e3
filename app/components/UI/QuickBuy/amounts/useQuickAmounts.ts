import { tryParseJson } from '@nembra/primitives';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { openFastStorage } from '~/platform/fast-storage';
import { selectConversionRateBySymbol, selectCurrentCurrency } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';
import {
  type CurrencyContext,
  getDefaultQuickAmounts,
  QUICK_BUY_EDIT_AMOUNT_COUNT,
  type QuickBuyAmounts,
  validateQuickBuyEditAmounts,
} from './quickAmounts';

const KEY = 'amounts';

/**
 * The amounts that can be entered with one press. Saved amounts only apply to the currency in which they were chosen.
 */
export function useQuickAmounts(): {
  amounts: QuickBuyAmounts;
  context: CurrencyContext;
  save(next: QuickBuyAmounts): void;
} {
  const currency = useSelector(selectCurrentCurrency);
  const usdToCurrentCurrencyRate = useSelector((state: RootState) => selectConversionRateBySymbol(state, 'usd'));
  const context = { currency, usdToCurrentCurrencyRate };
  const [chosen, setChosen] = useState(() => readStored(context));
  return {
    context,
    amounts: chosen ?? getDefaultQuickAmounts(context),
    save(next) {
      openStorage().set(KEY, JSON.stringify({ ...next, currency }));
      setChosen(next);
    },
  };
}

const openStorage = () => openFastStorage('quick-buy');

function readStored(context: CurrencyContext): QuickBuyAmounts | undefined {
  const stored = tryParseJson(openStorage().get(KEY) ?? '') as
    | (Partial<QuickBuyAmounts> & { currency?: string })
    | undefined;
  const { buyAmounts, sellPercents, currency } = stored ?? {};
  const isWhole = [buyAmounts, sellPercents].every(
    (list) => Array.isArray(list) && list.length === QUICK_BUY_EDIT_AMOUNT_COUNT,
  );
  if (!isWhole || !buyAmounts || !sellPercents) return undefined;
  const known = {
    ...getDefaultQuickAmounts(context),
    sellPercents,
    ...(currency === context.currency && { buyAmounts }),
  };
  return validateQuickBuyEditAmounts(known.buyAmounts, known.sellPercents, context).isValid ? known : undefined;
}
