import { BannerAlert } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { SendReviewSelectorsIDs } from '../testIds';
import { useSendNetworkName } from '../useSendNetworkName';

export function ReviewFailure() {
  const network = useSendNetworkName();
  return (
    <BannerAlert
      severity="danger"
      testID={SendReviewSelectorsIDs.FAILURE}
      title={strings('send.failed_title')}
      description={strings('send.failed_description', { network })}
    />
  );
}
