import { BannerAlert } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { SendReviewSelectorsIDs } from '../testIds';
import { useSendNetworkName } from '../useSendNetworkName';

/** `isUncertain`: it is not known whether the payment was sent. */
export function ReviewFailure({ isUncertain = false }: { isUncertain?: boolean }) {
  const network = useSendNetworkName();
  return (
    <BannerAlert
      severity="danger"
      testID={SendReviewSelectorsIDs.FAILURE}
      title={strings(isUncertain ? 'send.uncertain_title' : 'send.failed_title')}
      description={
        isUncertain ? strings('send.uncertain_description') : strings('send.failed_description', { network })
      }
    />
  );
}
