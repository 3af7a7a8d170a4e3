import { PERPS_EVENT_PROPERTY as PROPERTY, PERPS_EVENT_VALUE as VALUE } from '@nembra/perps-controller';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useDispatch } from 'react-redux';
import { updateConfirmationMetric } from '~/actions/confirmationMetrics';
import { useTransactionPayQuoteState } from '~/components/UI/TransactionPay';
import { KestlyticsEvents } from '~/core/Analytics';
import { RouteNames } from '~/navigation/routes';
import { AlertKeys, useAlerts, useTransactionMetadataRequest } from '~/screens/Confirmations';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { findOrderOfDeposit } from '../trading/orderRecords';

const { INTERACTION_TYPE, STATUS } = VALUE;
/** After this delay, a newly chosen token has replaced the old one. */
const PICK_MS = 500;

type PayToken = { symbol?: string; chainId?: string; address?: string } | undefined;
const markerOf = (token: PayToken) => [token?.chainId, token?.address].join(':').toLowerCase();

/** Reports the quotes for an order paid with another token, and whether the user changed the token. */
export function usePayReports(): void {
  useQuoteReport();
  useTokenListReport();
}

function useQuoteReport(): void {
  const { track } = usePerpsAnalyticsTracker();
  const { payToken, isLoading, totals } = useTransactionPayQuoteState();
  const id = useTransactionMetadataRequest()?.id ?? '';
  const { alerts } = useAlerts();
  const startedAt = useRef<number>(undefined);
  const last = useRef<string>(undefined);
  const error = alerts.find(({ key, isBlocking }) => key === AlertKeys.NoPayTokenQuotes && isBlocking);

  useEffect(() => {
    if (isLoading) {
      startedAt.current ??= Date.now();
      return;
    }
    const latency = startedAt.current === undefined ? 0 : Date.now() - startedAt.current;
    startedAt.current = undefined;
    if (!totals && !error) return;
    const { symbol: asset, size: amount } = findOrderOfDeposit(id) ?? {};
    const { key: errorKey, message } = error ?? {};
    const errorMessage = typeof message === 'string' ? message : undefined;
    const token = payToken ? `${payToken.symbol ?? ''}:${payToken.chainId ?? ''}` : null;
    const signature = JSON.stringify({ asset, amount, payToken: token, payTotals: totals, errorKey, errorMessage });
    if (signature === last.current) return;
    last.current = signature;
    track(KestlyticsEvents.PERPS_TRADE_QUOTE_RECEIVED, {
      [PROPERTY.ASSET]: asset,
      [PROPERTY.STATUS]: error ? STATUS.FAILED : STATUS.SUCCESS,
      [PROPERTY.QUOTE_LATENCY_MS]: latency,
      ...(errorMessage && { [PROPERTY.ERROR_MESSAGE]: errorMessage }),
      ...(errorKey && { [PROPERTY.ERROR_REASON]: errorKey }),
    });
  }, [id, isLoading, totals, error, payToken, track]);
}

function useTokenListReport(): void {
  const { track } = usePerpsAnalyticsTracker();
  const dispatch = useDispatch();
  const { payToken } = useTransactionPayQuoteState();
  const id = useTransactionMetadataRequest()?.id;
  const isFocused = useIsFocused();
  const before = useRef<string>(undefined);

  const open = useEffectEvent(() => {
    if (!id || !isRouteOpen(RouteNames.CONFIRMATION_PAY_WITH_BOTTOM_SHEET)) return;
    dispatch(updateConfirmationMetric({ id, params: { properties: { qx_pay_token_list_opened: true } } }));
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PROPERTY.INTERACTION_TYPE]: INTERACTION_TYPE.PAYMENT_TOKEN_SELECTOR,
    });
    before.current = markerOf(payToken);
  });
  const close = useEffectEvent(() => {
    const marker = before.current;
    before.current = undefined;
    if (marker === undefined || marker !== markerOf(payToken)) return;
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PROPERTY.INTERACTION_TYPE]: INTERACTION_TYPE.PAYMENT_TOKEN_SELECTOR_DISMISSED,
      [PROPERTY.CURRENT_TOKEN]: payToken?.symbol,
    });
  });
  useEffect(() => {
    if (!isFocused) {
      open();
      return;
    }
    const timer = setTimeout(() => close(), PICK_MS);
    return () => clearTimeout(timer);
  }, [isFocused]);
}
