/*
 * Wraps the quick-amount and currency-switch handlers of an amount input, so that a press first
 * changes the amount and may then send an analytics event. The token and action go to
 * `useEarnAnalyticsEventLogging`, whose answers choose between the lending event, the unstaking
 * event and none. A ref carries the last quick amount over to `reportReview`, which adds it to the
 * review event.
 */
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { selectStablecoinLendingEnabledFlag } from '~/selectors/featureFlagController/earn';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { getDecimalChainId } from '~/util/networks';
import { EVENT_LOCATIONS, EVENT_PROVIDERS } from '../constants';
import type { EarnToken } from '../earnTokens/types';
import { EARN_INPUT_VIEW_ACTIONS, type EarnInputViewAction } from './actions';
import type { useEarnAmountInput } from './useEarnAmountInput';
import { useEarnAnalyticsEventLogging } from './useEarnAnalyticsEventLogging';

const {
  EARN_INPUT_CURRENCY_SWITCH_CLICKED,
  EARN_INPUT_VALUE_CHANGED,
  EARN_REVIEW_BUTTON_CLICKED,
  UNSTAKE_INPUT_CURRENCY_SWITCH_CLICKED,
  UNSTAKE_INPUT_QUICK_AMOUNT_CLICKED,
} = KestlyticsEvents;

/** The presses on an amount form that are counted in the analytics. */
export function useInputEvents(
  token: EarnToken,
  action: EarnInputViewAction,
  input: ReturnType<typeof useEarnAmountInput>,
) {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const isStablecoinLendingEnabled = useSelector(selectStablecoinLendingEnabledFlag);
  const network = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, token.chainId)?.name);
  // A ref, because the label is only read on review and needs no render. It is undefined until the
  // first quick press, and later typing does not clear it.
  const lastQuickAmount = useRef<string>(undefined);
  const isDeposit = action === EARN_INPUT_VIEW_ACTIONS.DEPOSIT;
  const actionType = isDeposit ? 'deposit' : 'withdrawal';
  const { shouldLogStablecoinEvent, shouldLogStakingEvent } = useEarnAnalyticsEventLogging({
    earnToken: token,
    isStablecoinLendingEnabled,
    token,
    actionType,
  });
  const { balanceFormatted, chainId, experience, symbol } = token;
  // `experience` comes after the spread, so the properties of a single event cannot replace it.
  const track = (event: (typeof KestlyticsEvents)[keyof typeof KestlyticsEvents], properties: object) =>
    trackEvent(
      createEventBuilder(event)
        .addProperties({ ...properties, experience: experience.type })
        .build(),
    );
  const holding = { token: symbol, network, user_token_balance: balanceFormatted };

  return {
    reportReview(amountToken: string): void {
      if (!shouldLogStablecoinEvent()) return;
      track(EARN_REVIEW_BUTTON_CLICKED, {
        ...holding,
        action_type: actionType,
        transaction_value: `${amountToken} ${symbol}`,
        lastQuickAmountButtonPressed: lastQuickAmount.current,
      });
    },

    /** `value` is a fraction of the balance. */
    onQuickAmountPress(value: number): void {
      input.onQuickAmountPress({ value });
      // 0.25 becomes "25%" and 1 becomes "MAX". The lending event sends this label, while the
      // unstaking event sends the plain fraction.
      const label = value === 1 ? 'MAX' : `${value * 100}%`;
      const isMax = value === 1;
      lastQuickAmount.current = label;
      // A staking deposit matches neither branch: the amount changes, but nothing is reported from
      // here.
      if (shouldLogStablecoinEvent()) {
        track(EARN_INPUT_VALUE_CHANGED, { ...holding, action_type: actionType, input_value: label, is_max: isMax });
      } else if (shouldLogStakingEvent() && !isDeposit) {
        // `input` is the snapshot of the last render. That is fine here, because a quick amount
        // leaves `isFiat` as it was.
        const mode = input.isFiat ? 'fiat' : 'native';
        const location = EVENT_LOCATIONS.UNSTAKE_INPUT_VIEW;
        track(UNSTAKE_INPUT_QUICK_AMOUNT_CLICKED, { ...holding, location, amount: value, is_max: isMax, mode });
      }
    },

    onCurrencySwitch(): void {
      input.onCurrencySwitch();
      // The switch above only shows in the next render, so `input.isFiat` still holds the old mode
      // and the currency must be inverted: true means that the user is now going to "native".
      const properties = {
        selected_provider: EVENT_PROVIDERS.TORVANE,
        currency_type: input.isFiat ? 'native' : 'fiat',
        token_symbol: symbol,
        chain_id: getDecimalChainId(chainId),
      };
      // The lending branch has a location for each action; the staking branch only runs for
      // withdrawals, so its location is fixed.
      if (shouldLogStablecoinEvent()) {
        const location = isDeposit ? EVENT_LOCATIONS.EARN_INPUT_VIEW : EVENT_LOCATIONS.EARN_WITHDRAWAL_INPUT_VIEW;
        track(EARN_INPUT_CURRENCY_SWITCH_CLICKED, { ...properties, text: 'Currency Switch Clicked', location });
      } else if (shouldLogStakingEvent() && !isDeposit) {
        const location = EVENT_LOCATIONS.UNSTAKE_INPUT_VIEW;
        track(UNSTAKE_INPUT_CURRENCY_SWITCH_CLICKED, { ...properties, text: 'Currency Switch Trigger', location });
      }
    },
  };
}
