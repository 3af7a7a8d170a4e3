import { isTerminalOrderStatus, RampsOrderStatus } from '@nembra/ramps-controller';
import { type NavigationProp, StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { parseUserFacingError, readReturnedOrder } from '~/components/UI/Ramp';
import { EngineHolder } from '~/core/Engine/holder';
import {
  emitOrderConfirmedAnalyticsFromCallback,
  emitTerminalOrderAnalyticsFromCallback,
  showV2OrderToast,
} from '~/core/Ramps';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import {
  endRampsBuyCufTrace,
  isBailedOrderStatus,
  RAMPS_BUY_CUF_BOUNDARY,
  RAMPS_BUY_CUF_END_REASON,
  RAMPS_BUY_CUF_TAG,
  redactUrlForAnalytics,
} from '~/util/ramps';

const { RAMP } = RouteNames;
const { BOUNDARY, REASON, SUCCESS } = RAMPS_BUY_CUF_TAG;

export type CallbackParams = {
  callbackUrl?: string;
  providerCode?: string;
  walletAddress?: string;
  cryptocurrency?: string;
};

/** Reads the order behind a provider's return link once. After that, the screen uses the order's id. */
export function useCallbackOrder({ callbackUrl, providerCode, walletAddress, cryptocurrency = '' }: CallbackParams) {
  const navigation = useNavigation<NavigationProp<Record<string, object | undefined>>>();
  const [error, setError] = useState<string>();
  const taken = useRef<string>(undefined);
  const isThere = useRef(true);
  useEffect(() => {
    isThere.current = true;
    return () => {
      isThere.current = false;
    };
  }, []);

  const take = useEffectEvent(async () => {
    if (!callbackUrl || !providerCode || !walletAddress || taken.current === callbackUrl) return;
    taken.current = callbackUrl;
    setError(undefined);
    const { RampsController } = EngineHolder.context;
    try {
      const order = await readReturnedOrder(() =>
        RampsController.getOrderFromCallback(providerCode, callbackUrl, walletAddress),
      );
      if (!order || isBailedOrderStatus(order.status)) {
        // The provider may still report a payment later, so keep polling this order.
        if (order?.status === RampsOrderStatus.Precreated) RampsController.addOrder(order);
        endRampsBuyCufTrace({ [SUCCESS]: false, [REASON]: RAMPS_BUY_CUF_END_REASON.BAILED });
        // Nothing was paid, so return to the amount, unless the user has already left the screen. Back must not lead to
        // this screen again, which has no order to show.
        if (!isThere.current) return;
        const amount = { screen: RAMP.TOKEN_SELECTION_ROOT, params: { screen: RAMP.AMOUNT_INPUT } };
        // Without the target, a screen that the user has opened above this one would be replaced, such as the backup.
        const target = navigation.getState().key;
        navigation.dispatch({ ...StackActions.replace(RAMP.TOKEN_SELECTION, amount), target });
        return;
      }
      RampsController.addOrder(order);
      if (isTerminalOrderStatus(order.status)) emitTerminalOrderAnalyticsFromCallback(order);
      else emitOrderConfirmedAnalyticsFromCallback(order, { rampType: 'UNIFIED_BUY_2' });
      endRampsBuyCufTrace({ [SUCCESS]: true, [BOUNDARY]: RAMPS_BUY_CUF_BOUNDARY.ORDER_DETAILS });
      // With the order's id, this is the order's own page, above which no toast appears.
      navigation.setParams({
        orderId: order.providerOrderId,
        callbackUrl: undefined,
        providerCode: undefined,
        walletAddress: undefined,
      });
      showV2OrderToast({
        orderId: order.providerOrderId,
        cryptocurrency: order.cryptoCurrency?.symbol ?? cryptocurrency,
        cryptoAmount: order.cryptoAmount,
        status: order.status,
      });
    } catch (failure) {
      AppLogger.error(failure, {
        message: 'RampsOrderDetails: error fetching order from callback URL',
        callbackUrl: redactUrlForAnalytics(callbackUrl),
      });
      const text = failure instanceof Error ? failure.message : '';
      setError(parseUserFacingError(text, strings('ramps_order_details.error_message')));
    }
  });
  useEffect(() => {
    if (callbackUrl) void take();
  }, [callbackUrl]);

  return {
    error,
    retry: () => {
      taken.current = undefined;
      void take();
    },
  };
}
