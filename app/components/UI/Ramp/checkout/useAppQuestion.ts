import { useRef } from 'react';
import { SECOND } from '~/constants/time';
import { strings } from '~/locales/i18n';
import { links } from '~/platform/links';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';

const ASK_AGAIN_MS = 3 * SECOND;

/**
 * Returns a function that asks before a provider's page opens another app, such as a banking app. Only one question is
 * open at a time.
 */
export function useAppQuestion(): (url: string) => void {
  const isAsking = useRef(false);
  return (url) => {
    // A page may try again and again.
    if (isAsking.current) return;
    isAsking.current = true;
    const answer = (task?: () => void) => () => {
      // A pause between questions gives the user time to leave the page.
      setTimeout(() => {
        isAsking.current = false;
      }, ASK_AGAIN_MS);
      task?.();
    };
    const open = () =>
      void links.open(url).catch((failure) => AppLogger.error(failure, 'Checkout: no other app could be opened'));
    showAlert({
      title: strings('fiat_on_ramp_aggregator.checkout.open_app'),
      message: strings('fiat_on_ramp_aggregator.checkout.open_app_description'),
      cancelable: false,
      onDropped: answer(),
      buttons: [
        { text: strings('fiat_on_ramp_aggregator.checkout.stay'), style: 'cancel', onPress: answer() },
        { text: strings('fiat_on_ramp_aggregator.checkout.open'), onPress: answer(open) },
      ],
    });
  };
}
