import { formatWithThreshold } from '@nembra/primitives';
import { locale } from '~/locales/i18n';

const LEAST_SHOWN = 0.00001;

/** The asset that stands for staked TRX, for energy and bandwidth together. */
export function createStakedTrxAsset<Asset extends object>(
  asset: Asset,
  stakedForEnergy?: number | string,
  stakedForBandwidth?: number | string,
) {
  const total = toNumber(stakedForEnergy) + toNumber(stakedForBandwidth);
  const digits = { minimumFractionDigits: 0, maximumFractionDigits: 5 };
  const balance = formatWithThreshold(total, LEAST_SHOWN, locale, digits);
  return { ...asset, name: 'Staked TRX', symbol: 'sTRX', ticker: 'sTRX', isStaked: true, balance };
}

const toNumber = (amount: number | string | undefined) => Number(amount) || 0;
