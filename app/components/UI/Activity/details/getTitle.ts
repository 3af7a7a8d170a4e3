import type { ActivityItem, ActivityKind } from '@nembra/activity-formatting';
import { strings, type TextKey } from '~/locales/i18n';
import { resolveActivityListItemTitle } from '../row/resolveActivityListItemTitle';

const TITLES: Partial<Record<ActivityKind, TextKey>> = {
  moneyAddFunds: 'transaction_details.title.money_account_deposit',
  moneyWithdrawFunds: 'transaction_details.title.money_account_withdraw',
  predictionClaimWinnings: 'transaction_details.title.predict_claim',
  predictionsAddFunds: 'transaction_details.title.predict_deposit',
  predictionsWithdrawFunds: 'transaction_details.title.predict_withdraw',
  perpsAddFunds: 'transaction_details.title.perps_deposit',
  perpsWithdrawFunds: 'transaction_details.title.perps_withdraw',
  convert: 'transaction_details.title.kusd_conversion',
  claimKusdBonus: 'transaction_details.title.kusd_claim',
};

/** The title of an item's page. An item with several steps keeps its name while it is pending. */
export function getTitle(item: ActivityItem): string {
  const key = TITLES[item.type];
  return key ? strings(key) : resolveActivityListItemTitle(item);
}
