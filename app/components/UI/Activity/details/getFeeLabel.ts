import { type ActivityFee, GAS_FEE_SPONSORED, isResourceFee } from '@nembra/activity-formatting';
import { strings, type TextKey } from '~/locales/i18n';

const LABEL_BY_TYPE: Record<string, TextKey> = {
  base: 'activity_details.network_fee',
  [GAS_FEE_SPONSORED]: 'activity_details.network_fee',
  bridge: 'activity_details.bridge_fee',
  gasToken: 'activity_details.gas_token_fee',
};

const LABEL_BY_RESOURCE: Record<string, TextKey> = {
  BANDWIDTH: 'activity_details.bandwidth_fee',
  ENERGY: 'activity_details.energy_fee',
};

export function getFeeLabel(fee: ActivityFee): string {
  const { type, symbol } = fee;
  if (type !== 'base' || !symbol || !isResourceFee(fee)) {
    return strings(LABEL_BY_TYPE[type] ?? 'activity_details.transaction_fee');
  }
  const key = LABEL_BY_RESOURCE[symbol.toUpperCase()];
  return key ? strings(key) : symbol.charAt(0).toUpperCase() + symbol.slice(1).toLowerCase();
}
