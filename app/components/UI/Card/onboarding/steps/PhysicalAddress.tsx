import { useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { ChoiceSheet, TextField } from '~/components/UI/FormSteps';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectOnboardingCountry, selectOnboardingId } from '~/selectors/card';
import { useRegistrationSettings } from '../../hooks/useRegistrationSettings';
import { storeOnboardingUser } from '../hooks/storeOnboardingUser';
import { useRegisterPhysicalAddress } from '../hooks/useCardOperation';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { APPLICATION_UNKNOWN, isIssuerSaying } from '../rules/issuerErrors';
import { CardOnboardingSelectors as ids } from '../testIds';
import { OnboardingStep } from './OnboardingStep';

const EMPTY = { addressLine1: '', addressLine2: '', city: '', zip: '' };

/** Asks where the applicant lives. */
export function PhysicalAddress() {
  const tw = useTailwind();
  const navigation = useOnboardingNavigation();
  const onboardingId = useSelector(selectOnboardingId);
  const needsState = useSelector(selectOnboardingCountry) === 'US';
  const states = useRegistrationSettings()?.usStates.filter(({ canSignUp }) => canSignUp !== false) ?? [];
  const [form, setForm] = useState(EMPTY);
  const [usState, setUsState] = useState<string>();
  const [isChoosing, setIsChoosing] = useState(false);
  const { registerAddress, isLoading, error } = useRegisterPhysicalAddress();
  const isComplete = form.addressLine1.trim() && form.city.trim() && form.zip.trim() && (usState || !needsState);

  const fieldOf = (name: keyof typeof EMPTY) => ({
    value: form[name],
    onChangeText: (text: string) => setForm((before) => ({ ...before, [name]: text })),
  });
  const submit = async () => {
    if (!onboardingId || !isComplete) return;
    const { addressLine1, addressLine2, city, zip } = form;
    try {
      const { user } = await registerAddress({
        onboardingId,
        addressLine1: addressLine1.trim(),
        ...(addressLine2.trim() && { addressLine2: addressLine2.trim() }),
        city: city.trim(),
        zip: zip.trim(),
        ...(needsState && { usState }),
      });
      if (user) storeOnboardingUser(onboardingId, user);
      navigation.startAt(RouteNames.CARD.ONBOARDING.CONSENT);
    } catch (failure) {
      if (isIssuerSaying(failure, APPLICATION_UNKNOWN)) await navigation.startOver();
    }
  };

  const stateLabel = strings('card.card_onboarding.physical_address.state');
  return (
    <View style={tw('flex-1')}>
      <OnboardingStep
        step={5}
        onBack={navigation.goBack}
        title={strings('card.card_onboarding.physical_address.title')}
        description={strings('card.card_onboarding.physical_address.description')}
        error={error}
        action={{ onPress: () => void submit(), isDisabled: !isComplete, isLoading }}
      >
        <TextField
          {...fieldOf('addressLine1')}
          testID={ids.ADDRESS_LINE_1}
          label={strings('card.card_onboarding.physical_address.line_1')}
          autoComplete="address-line1"
        />
        <TextField
          {...fieldOf('addressLine2')}
          testID={ids.ADDRESS_LINE_2}
          label={strings('card.card_onboarding.physical_address.line_2')}
          autoComplete="address-line2"
        />
        <TextField
          {...fieldOf('city')}
          testID={ids.CITY}
          label={strings('card.card_onboarding.physical_address.city')}
        />
        {needsState ? (
          <LabeledField label={stateLabel}>
            <FieldButton
              testID={ids.STATE}
              label={stateLabel}
              value={states.find(({ postalAbbreviation }) => postalAbbreviation === usState)?.name}
              placeholder={strings('card.card_onboarding.physical_address.choose_state')}
              onPress={() => setIsChoosing(true)}
            />
          </LabeledField>
        ) : null}
        <TextField
          {...fieldOf('zip')}
          testID={ids.ZIP}
          label={strings('card.card_onboarding.physical_address.zip')}
          autoComplete="postal-code"
        />
      </OnboardingStep>
      {isChoosing ? (
        <ChoiceSheet
          title={stateLabel}
          choices={states.map(({ name, postalAbbreviation }) => ({
            key: postalAbbreviation,
            label: name,
            isSelected: postalAbbreviation === usState,
            choose: () => setUsState(postalAbbreviation),
          }))}
          onClose={() => setIsChoosing(false)}
        />
      ) : null}
    </View>
  );
}
