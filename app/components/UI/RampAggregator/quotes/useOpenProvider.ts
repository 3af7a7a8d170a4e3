import { correctedNow } from '@nembra/controller-host';
import type { Quote } from '@nembra/on-ramp-sdk';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { addFiatCustomIdData } from '~/actions/fiatOrders';
import { reportRampsError, visitInBrowser } from '~/components/UI/Ramp';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { flushSlices } from '~/store/persistSlices';
import { getProviderDeeplinkRedirectUrl } from '~/util/ramps';
import { takeReturnedOrder } from '../checkout/takeReturnedOrder';
import { getCallbackBaseUrl } from '../config';
import { createProviderCheckoutNavDetails } from '../navigation';
import { useRampSDK } from '../sdk/RampSDKProvider';
import { leaveFlow } from './leaveFlow';

const IN_BROWSER = 'IN_APP_OS_BROWSER';

/** Opens the page of the selected quote's provider. `walletAddress` is the one for which the quote was made. */
export function useOpenProvider(walletAddress: string) {
  const navigation = useNavigation<NavigationReference>();
  const dispatch = useThunkDispatch();
  const { isBuy } = useRampSDK();
  const [isOpening, setOpening] = useState(false);
  const [error, setError] = useState<string>();
  const isBusy = useRef(false);

  async function open(quote: Quote): Promise<void> {
    const { id, name } = quote.provider;
    const browserReturnUrl = getProviderDeeplinkRedirectUrl(id.slice(id.lastIndexOf('/') + 1));
    const action = await (isBuy ? quote.buy?.() : quote.sell?.());
    const findWidget = async (opensInBrowser: boolean) => {
      const widget = await action?.createWidget(opensInBrowser ? browserReturnUrl : getCallbackBaseUrl());
      if (!widget || !/^https?:\/\//i.test(widget.url)) throw new Error('The provider has given no page');
      return { ...widget, opensInBrowser: opensInBrowser || widget.browser === IN_BROWSER };
    };
    const isForBrowser = action?.browser === IN_BROWSER;
    let widget = await findWidget(isForBrowser);
    // This page returns to an address that a web view cannot open, so use the phone's browser.
    if (widget.opensInBrowser && !isForBrowser) widget = await findWidget(true);

    const customOrderId = widget.orderId?.startsWith('/providers/') ? widget.orderId : undefined;
    if (customOrderId) {
      // Store the order's id now, so that the order is found even if the user pays and never returns.
      const orderType = isBuy ? 'BUY' : 'SELL';
      const account = walletAddress;
      dispatch(
        addFiatCustomIdData({ id: customOrderId, account, orderType, createdAt: correctedNow(), expired: false }),
      );
      await flushSlices();
    }
    const checkout = { walletAddress, customOrderId };
    if (!widget.opensInBrowser) {
      navigation.navigate(
        ...createProviderCheckoutNavDetails({ ...checkout, url: widget.url, provider: { id, name } }),
      );
      return;
    }
    const result = await visitInBrowser(widget.url, browserReturnUrl);
    // A user who has closed the page may want another provider, so the quotes stay.
    if (result.type !== 'returned' || !new URL(result.url).search) return;
    const orderId = await takeReturnedOrder({
      ...checkout,
      callbackUrl: result.url,
      providerId: id,
      isBuy,
      askedSale: quote,
    });
    leaveFlow(navigation, StackActions.replace(RouteNames.RAMP.ORDER_DETAILS, { orderId }));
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
