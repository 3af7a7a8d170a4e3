import type { Quote } from '@nembra/on-ramp-sdk';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { addFiatCustomIdData } from '~/actions/fiatOrders';
import { reportRampsError } from '~/components/UI/Ramp';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { phoneBrowser } from '~/platform/phone-browser';
import { flushSlices } from '~/store/persistSlices';
import { getCallbackBaseUrl } from '../config';
import { createProviderCheckoutNavDetails } from '../navigation';
import { useRampSDK } from '../sdk/RampSDKProvider';
import { leaveFlow } from './leaveFlow';

/** Leads to the page of the provider whose quote was chosen. */
export function useOpenProvider() {
  const navigation = useNavigation<NavigationReference>();
  const dispatch = useThunkDispatch();
  const { isBuy, selectedAddress } = useRampSDK();
  const [isOpening, setOpening] = useState(false);
  const [error, setError] = useState<string>();
  const isBusy = useRef(false);

  async function open(quote: Quote): Promise<void> {
    if (!selectedAddress) throw new Error('No address available for selected asset');
    const action = await (isBuy ? quote.buy?.() : quote.sell?.());
    const widget = await action?.createWidget(getCallbackBaseUrl());
    if (!action || !widget || !/^https?:\/\//i.test(widget.url)) throw new Error('The provider has given no page');
    const customOrderId = widget.orderId?.startsWith('/providers/') ? widget.orderId : undefined;
    if (customOrderId) {
      // Whoever pays and never comes back still finds the order.
      const orderType = isBuy ? 'BUY' : 'SELL';
      const account = selectedAddress;
      dispatch(addFiatCustomIdData({ id: customOrderId, account, orderType, createdAt: Date.now(), expired: false }));
      await flushSlices();
    }
    if ((widget.browser ?? action.browser) === 'IN_APP_OS_BROWSER') {
      await phoneBrowser.open(widget.url);
      leaveFlow(navigation, StackActions.replace(RouteNames.RAMP.ORDERS_LIST));
      return;
    }
    const { id, name } = quote.provider;
    navigation.navigate(
      ...createProviderCheckoutNavDetails({
        url: widget.url,
        provider: { id, name },
        walletAddress: selectedAddress,
        customOrderId,
      }),
    );
  }

  return {
    isOpening,
    error,
    openProvider: async (quote: Quote) => {
      if (isBusy.current) return;
      isBusy.current = true;
      setOpening(true);
      setError(undefined);
      try {
        await open(quote);
      } catch (failure) {
        const message = 'The page of a provider could not be opened';
        setError(reportRampsError(failure, { message }, strings('fiat_on_ramp_aggregator.provider_unavailable')));
      } finally {
        isBusy.current = false;
        setOpening(false);
      }
    },
  };
}
