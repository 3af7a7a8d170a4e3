import { useState } from 'react';
import { DevLogger } from '~/util/logger';
import {
  calculatePriceForRoE,
  calculateRoEForPrice,
  safeParseRoEPercentage,
  sanitizePercentageInput,
  type TpslBasis,
  toExitPrice,
} from '../maths/tpsl';

export type ExitKind = 'takeProfit' | 'stopLoss';

/** One exit: its price, its return on margin in percent, and how it was last entered. */
export type ExitForm = { price: string; percentage: string; preset?: number; inputMethod?: 'keypad' | 'percentage' };

/** Keeps the price and the percentage of both exits in sync. */
export function useTpslForm({
  initialTakeProfitPrice = '',
  initialStopLossPrice = '',
  isEditingPosition,
  basis,
  szDecimals,
}: {
  initialTakeProfitPrice?: string;
  initialStopLossPrice?: string;
  isEditingPosition: boolean;
  basis: TpslBasis;
  szDecimals?: number;
}) {
  const toPercentage = (price: string, isProfit: boolean) =>
    safeParseRoEPercentage(calculateRoEForPrice(price, isProfit, isEditingPosition, basis));
  const [form, setForm] = useState<Record<ExitKind, ExitForm>>(() => ({
    takeProfit: { price: initialTakeProfitPrice, percentage: toPercentage(initialTakeProfitPrice, true) },
    stopLoss: { price: initialStopLossPrice, percentage: toPercentage(initialStopLossPrice, false) },
  }));
  const change = (kind: ExitKind, exit: ExitForm) => setForm((before) => ({ ...before, [kind]: exit }));

  return {
    form,
    changePrice(kind: ExitKind, price: string): void {
      change(kind, { price, percentage: toPercentage(price, kind === 'takeProfit'), inputMethod: 'keypad' });
    },
    changePercentage(kind: ExitKind, text: string): void {
      const percentage = sanitizePercentageInput(text, form[kind].percentage);
      if (percentage === null) return;
      const roe = Number.parseFloat(percentage);
      const price = roe ? calculatePriceForRoE(roe, kind === 'takeProfit', basis) : '';
      change(kind, { price: toExitPrice(price, szDecimals) ?? '', percentage, inputMethod: 'percentage' });
    },
    /** Applies a preset. Nothing changes if it gives no valid price. */
    choosePreset(kind: ExitKind, roe: number): void {
      const side = kind === 'takeProfit' ? 'TP' : 'SL';
      DevLogger.log(`[TPSL Debug] ${side} percentage button clicked:`, { roe, ...basis });
      const price = toExitPrice(calculatePriceForRoE(roe, kind === 'takeProfit', basis), szDecimals);
      if (!price) {
        const name = kind === 'takeProfit' ? 'take profit' : 'stop loss';
        DevLogger.log(`[TPSL Debug] Invalid ${name} price calculated, not updating`);
        return;
      }
      change(kind, { price, percentage: safeParseRoEPercentage(String(roe)), preset: roe, inputMethod: 'percentage' });
    },
    clear: (kind: ExitKind) => change(kind, { price: '', percentage: '' }),
  };
}
