import { formatPercent } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import { strings } from '~/locales/i18n';

/** Slippage in percent, by asset id. A key with the value undefined means automatic slippage. */
export type BatchSellSlippages = Readonly<Record<string, string | undefined>>;

export const DEFAULT_BATCH_SELL_SLIPPAGE = String(BuildConstants.SWAPS.DEFAULT_SLIPPAGE);

export const getBatchSellSlippage = (slippages: BatchSellSlippages, assetId: string): string | undefined =>
  Object.hasOwn(slippages, assetId) ? slippages[assetId] : DEFAULT_BATCH_SELL_SLIPPAGE;

export const getSlippageDisplayValue = (slippage: string | undefined): string =>
  slippage === undefined ? strings('batch_sell.auto') : formatPercent(Number(slippage), { maximumFractionDigits: 5 });
