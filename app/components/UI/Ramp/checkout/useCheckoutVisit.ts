import { useEffect, useEffectEvent, useRef } from 'react';
import { trackEvent } from '~/core/Ramps';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { buildBaseProps, extractHostname, redactUrlForAnalytics } from '~/util/ramps';
import { judgePageError } from './judgePageError';
import type { CheckoutParams } from './types';

/** Records and tracks one visit to a provider's page. */
export function useCheckoutVisit(params: CheckoutParams) {
  const { url: initialUrl, orderId } = params;
  const visit = useRef({
    checkoutSessionId: '',
    startTime: 0,
    urls: [] as string[],
    failedUrls: new Set<string>(),
    closeSource: undefined as string | undefined,
    isCallbackReached: false,
  }).current;
  const getBaseProps = () => buildBaseProps({ ...params, checkoutSessionId: visit.checkoutSessionId });

  const reportClose = useEffectEvent(() => {
    const [current, previous] = [visit.urls.at(-1), visit.urls.at(-2)];
    trackEvent('RAMPS_CHECKOUT_CLOSED', {
      ...getBaseProps(),
      close_source: visit.closeSource ?? 'background',
      ...(orderId && { order_id: orderId }),
      ...(current && { last_url_hostname: extractHostname(current), last_url_path: redactUrlForAnalytics(current) }),
      ...(previous && {
        previous_url_hostname: extractHostname(previous),
        previous_url_path: redactUrlForAnalytics(previous),
      }),
      callback_reached: visit.isCallbackReached,
      step_index: visit.urls.length,
      time_on_screen_ms: Date.now() - visit.startTime,
    });
  });
  useEffect(() => {
    visit.checkoutSessionId = crypto.randomUUID();
    visit.startTime = Date.now();
    return () => reportClose();
  }, [visit]);

  return {
    visit,
    noteUrl(url: string): void {
      if (visit.urls.at(-1) !== url) visit.urls.push(url);
    },
    /**
     * Returns the text of an error that ends the checkout; undefined for an error in a part that the page can do
     * without.
     */
    takeHttpError({ url, statusCode }: { url: string; statusCode: number }): string | undefined {
      // After the return the user has paid, and only the order tells the result.
      if (visit.isCallbackReached) return undefined;
      const isInitial = url === initialUrl;
      const text = strings('fiat_on_ramp_aggregator.webview_received_error', { code: statusCode });
      visit.failedUrls.add(url);
      trackEvent('RAMPS_CHECKOUT_HTTP_ERROR_RECEIVED', {
        ...getBaseProps(),
        url_path: redactUrlForAnalytics(url),
        status_code: statusCode,
        is_initial_url: isInitial,
        error_message: text,
      });
      if (judgePageError(url, initialUrl) === 'failed') {
        visit.closeSource = 'http_error';
        return text;
      }
      AppLogger.log(`Checkout: HTTP error ${statusCode} for auxiliary resource: ${redactUrlForAnalytics(url)}`);
      return undefined;
    },
  };
}
