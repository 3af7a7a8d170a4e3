import { BannerAlert } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useSendType } from '../SendContext';
import { SendReviewSelectorsIDs } from '../testIds';
import { useSendNetworkName } from '../useSendNetworkName';

/** `isUncertain`: it is not known whether the payment was sent. */
export function ReviewFailure({ isUncertain = false }: { isUncertain?: boolean }) {
  const network = useSendNetworkName();
  const { isNonEvmSendType } = useSendType();
  // The Moxels of these chains stop when basic functionality is switched off.
  const isSwitchedOff = !useSelector(selectBasicFunctionalityEnabled) && isNonEvmSendType;
  const failure = strings(isSwitchedOff ? 'send.switched_off_description' : 'send.failed_description', { network });
  return (
    <BannerAlert
      severity="danger"
      testID={SendReviewSelectorsIDs.FAILURE}
      title={strings(isUncertain ? 'send.uncertain_title' : 'send.failed_title')}
      description={isUncertain ? strings('send.uncertain_description') : failure}
    />
  );
}
