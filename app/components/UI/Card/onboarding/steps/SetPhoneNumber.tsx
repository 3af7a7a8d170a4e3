import { CardProviderIds } from '@nembra/card-controller';
import { Text, Touchable } from '@nembra/design-system';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { TextField } from '~/components/UI/FormSteps';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectContactVerificationId, selectOnboardingCountry } from '~/selectors/card';
import { CardActions } from '~/util/card';
import { dropTrunkZero } from '~/util/dropTrunkZero';
import { useParams } from '~/util/navigation/navUtils';
import { trackCardButton } from '../../util/trackCardButton';
import { usePhoneVerificationSend } from '../hooks/useCardOperation';
import { useCardRegions } from '../hooks/useCardRegions';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { useRegionChoice } from '../hooks/useRegionChoice';
import { CONTACT_EXPIRED, isIssuerSaying } from '../rules/issuerErrors';
import { validatePhoneNumber } from '../rules/validateApplicant';
import { CardOnboardingSelectors as ids } from '../testIds';
import { OnboardingStep } from './OnboardingStep';

/** Asks for the phone to which the issuer sends its codes. */
export function SetPhoneNumber() {
  const navigation = useOnboardingNavigation();
  const { countryKey } = useParams<{ countryKey?: string }>();
  const country = useSelector(selectOnboardingCountry);
  const contactVerificationId = useSelector(selectContactVerificationId);
  const { regions, load } = useCardRegions();
  const [regionKey, setRegionKey] = useState<string>();
  const [typedNumber, setTypedNumber] = useState('');
  const [formatError, setFormatError] = useState<string>();
  const { sendPhoneVerification, isLoading, error, reset } = usePhoneVerificationSend();
  const region = regions.find(({ key }) => key === (regionKey ?? countryKey ?? country));
  const chooseRegion = useRegionChoice({
    load,
    selectedKey: region?.key,
    renderAreaCode: true,
    onChoose: ({ key }) => setRegionKey(key),
  });

  const change = (text: string) => {
    reset();
    setFormatError(undefined);
    // Users type spaces and separators between the digits.
    setTypedNumber(text.replace(/[\s().-]/g, ''));
  };
  const submit = async () => {
    const phoneCountryCode = region?.areaCode;
    if (!typedNumber || !phoneCountryCode || !contactVerificationId) return;
    const phoneNumber = dropTrunkZero(typedNumber, phoneCountryCode);
    if (!validatePhoneNumber(phoneNumber)) {
      setFormatError(strings('card.card_onboarding.set_phone_number.invalid'));
      return;
    }
    trackCardButton(CardProviderIds.Baanx, {
      action: CardActions.SET_PHONE_NUMBER_BUTTON,
      phone_number_country_code: phoneCountryCode,
    });
    try {
      const { success } = await sendPhoneVerification({ phoneCountryCode, phoneNumber, contactVerificationId });
      if (success) {
        navigation.open(RouteNames.CARD.ONBOARDING.CONFIRM_PHONE_NUMBER, { phoneCountryCode, phoneNumber });
      }
    } catch (failure) {
      if (isIssuerSaying(failure, CONTACT_EXPIRED)) await navigation.startOver();
    }
  };

  return (
    <OnboardingStep
      step={2}
      onBack={navigation.goBack}
      title={strings('card.card_onboarding.set_phone_number.title')}
      description={strings('card.card_onboarding.set_phone_number.description')}
      error={error}
      action={{ onPress: () => void submit(), isDisabled: !typedNumber || !region?.areaCode, isLoading }}
    >
      <TextField
        testID={ids.PHONE_INPUT}
        label={strings('card.card_onboarding.set_phone_number.label')}
        value={typedNumber}
        onChangeText={change}
        error={formatError}
        inputMode="tel"
        autoComplete="tel-national"
        startAccessory={
          <Touchable
            testID={ids.PHONE_REGION}
            accessibilityLabel={strings('card.card_onboarding.set_phone_number.country', {
              country: region?.name ?? '',
            })}
            onPress={() => {
              reset();
              chooseRegion();
            }}
            drawnSize={32}
          >
            <Text>{`${region?.emoji ?? ''} +${region?.areaCode ?? ''}`}</Text>
          </Touchable>
        }
      />
    </OnboardingStep>
  );
}
