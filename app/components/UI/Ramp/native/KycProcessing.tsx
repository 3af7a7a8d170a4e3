import { Icon, IconColor, Spinner, useTailwind } from '@nembra/design-system';
import { useEffect, useEffectEvent } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { StepScreen } from './StepScreen';
import { KYC_PROCESSING_TEST_IDS as ids } from './testIds';
import type { QuotedNativePurchase } from './types';
import { useIdentityCheck } from './useIdentityCheck';
import { useNativeStep } from './useNativeStep';

const { RAMP } = RouteNames;

/** Waits until the provider has verified the user's identity, then continues the purchase. */
export function KycProcessing() {
  const tw = useTailwind();
  const { purchase, quoteId } = useParams<QuotedNativePurchase>();
  const { navigation, isBusy, error, run, resume } = useNativeStep(purchase.headlessSessionId);
  const requirement = useIdentityCheck(quoteId, () => navigation.advance(RAMP.ENTER_EMAIL, purchase));
  const outcome = requirement?.isAllowedToPlaceOrder
    ? 'approved'
    : requirement?.status === 'REJECTED'
      ? 'rejected'
      : 'pending';
  // The provider may need documents only after it has checked the details.
  const needsDocuments = outcome === 'pending' && requirement?.status === 'ADDITIONAL_FORMS_REQUIRED';
  const askForDocuments = useEffectEvent(() => navigation.advance(RAMP.ADDITIONAL_VERIFICATION, { purchase, quoteId }));
  useEffect(() => {
    if (needsDocuments) askForDocuments();
  }, [needsDocuments]);

  return (
    <StepScreen
      onBack={navigation.goBack}
      title={strings(`deposit.kyc_processing.${outcome}.title`)}
      description={strings(`deposit.kyc_processing.${outcome}.description`)}
      error={error}
      action={
        outcome === 'approved'
          ? {
              label: strings('deposit.basic_info.continue'),
              isLoading: isBusy,
              onPress: () => void run(() => resume(purchase)),
            }
          : { label: strings('deposit.kyc_processing.leave'), onPress: navigation.dismissFlow }
      }
    >
      {outcome === 'pending' ? (
        <View testID={ids.ACTIVITY_INDICATOR} style={tw('items-start')}>
          <Spinner />
        </View>
      ) : (
        <View
          style={tw(
            'h-10 w-10 items-center justify-center rounded-full',
            outcome === 'approved' ? 'bg-success-muted' : 'bg-error-muted',
          )}
        >
          <Icon
            name={outcome === 'approved' ? 'Check' : 'Close'}
            color={outcome === 'approved' ? IconColor.SuccessDefault : IconColor.ErrorDefault}
          />
        </View>
      )}
    </StepScreen>
  );
}
