import type { TransactionMeta } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { useMemo } from 'react';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { KestlyticsEvents, MonetizedPrimitive } from '~/core/Analytics';
import { reactQueryService } from '~/core/ReactQueryService';
import { ReduxService } from '~/core/redux/ReduxService';
import type { TextKey } from '~/locales/i18n';
import { selectHasCardholderAccounts } from '~/selectors/cardController';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { AnalyticsEventBuilder, type AnalyticsProperties, analytics } from '~/util/analytics';
import { isMoneyDepositTx, isMoneyWithdrawTx, MoneyAccountBalanceServiceQueryKeys } from '~/util/money';
import { selectIsCardLinkedToMoneyAccount } from '../card/selectMoneyCardState';
import { resolveTrackingLabel, withRedirectType } from './redirects';

/** Where the user pressed something. */
type Place = { screenName?: string; componentName?: string; bottomSheetName?: string };
type Label = { label_key?: TextKey; label_en?: string; label_localized?: string };
type Press = Label & {
  button_type: string;
  button_intent: string;
  redirect_target?: string;
  component_name?: string;
};
type TokenPress = Press & {
  token_symbol: string;
  token_position_in_list: number;
  token_chain_id: string;
  tokens_in_list: number;
  token_has_balance: boolean;
};
type OnboardingStep = {
  step: number;
  step_title: string;
  total_steps: number;
  step_action: string;
  redirect_target?: string;
};
type TransactionPress = { transaction: TransactionMeta; component_name?: string; redirect_target?: string };

/** Analytics for presses on the money screens. The returned functions stay the same while the place does. */
export function useMoneyAnalytics({ screenName, componentName, bottomSheetName }: Place = {}) {
  return useMemo(() => {
    const place = {
      ...(screenName && { screen_name: screenName }),
      ...(componentName && { component_name: componentName }),
      ...(bottomSheetName && { bottom_sheet_name: bottomSheetName }),
    };
    const track = (name: MoneyEventName, properties: AnalyticsProperties) => {
      const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents[name]);
      const all = { ...place, ...getAccountProperties(), ...withRedirectType(properties) };
      analytics.trackEvent(event.addProperties(all).build());
    };
    const withLabel = ({ label_key: key, ...properties }: Press) => ({
      ...(key && { label_key: key, ...resolveTrackingLabel(key) }),
      ...properties,
    });
    return {
      trackButtonClicked: (press: Press) => track('MONEY_BUTTON_CLICKED', withLabel(press)),
      trackTokenButtonClicked: (press: TokenPress) => track('MONEY_TOKEN_BUTTON_CLICKED', withLabel(press)),
      trackSurfaceClicked: (surface: { component_name: string; redirect_target: string }) =>
        track('MONEY_SURFACE_CLICKED', surface),
      trackTooltipClicked: (tooltip: { tooltip_name: string; tooltip_type: string; component_name: string }) =>
        track('MONEY_TOOLTIP_CLICKED', tooltip),
      trackOnboardingEvent: (step: OnboardingStep) => track('MONEY_ONBOARDING_STEP', step),
      trackTransactionSurfaceClicked: ({ transaction, ...properties }: TransactionPress) =>
        track('MONEY_SURFACE_CLICKED', { ...properties, ...describeTransaction(transaction) }),
    };
  }, [screenName, componentName, bottomSheetName]);
}

type MoneyEventName = Extract<keyof typeof KestlyticsEvents, `MONEY_${string}`>;

function getAccountProperties() {
  const state = ReduxService.store.getState();
  return {
    is_card_linked_to_money_account: selectIsCardLinkedToMoneyAccount(state),
    is_card_holder: selectHasCardholderAccounts(state),
    ...getBalanceProperties(selectPrimaryMoneyAccount(state)?.address),
  };
}

/** Reads the balance from the query cache: an analytics event must not cause a request. */
function getBalanceProperties(address: string | undefined) {
  const queryKey = [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, address];
  const query = reactQueryService.queryClient.getQueryState<{ totalBalance?: string }>(queryKey);
  const isFetching = query ? query.fetchStatus === 'fetching' : address !== undefined;
  const balance =
    query?.status === 'success' ? new BigNumber(query.data?.totalBalance ?? 0).shiftedBy(-KUSD_DECIMALS) : undefined;
  const isLoading = isFetching && !balance;
  return {
    is_money_balance_loading: isLoading,
    is_account_funded: isLoading ? null : balance?.isGreaterThan(0) === true,
  };
}

function describeTransaction(transaction: TransactionMeta): AnalyticsProperties {
  const { type = '', status, chainId, nembraPay } = transaction;
  const kind = isMoneyDepositTx(transaction)
    ? 'moneyAccountDeposit'
    : isMoneyWithdrawTx(transaction)
      ? 'moneyAccountWithdraw'
      : type;
  const other = nembraPay?.chainId ?? chainId;
  return {
    transaction_type: kind.replace(/([a-z\d])([A-Z])/g, '$1_$2').toLowerCase(),
    transaction_status: status,
    chain_id_source: nembraPay?.isPostQuote ? chainId : other,
    chain_id_destination: nembraPay?.isPostQuote ? other : chainId,
    monetized_primitive: MonetizedPrimitive.MoneyAccount,
  };
}
