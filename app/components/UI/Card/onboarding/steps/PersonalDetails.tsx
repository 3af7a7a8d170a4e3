import { CardProviderIds } from '@nembra/card-controller';
import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { TextField } from '~/components/UI/FormSteps';
import { locale, strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { DateTimePicker } from '~/platform/date-time-picker';
import { selectOnboardingCountry, selectOnboardingId } from '~/selectors/card';
import { CardActions } from '~/util/card';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { trackCardButton } from '../../util/trackCardButton';
import { storeOnboardingUser } from '../hooks/storeOnboardingUser';
import { useRegisterPersonalDetails } from '../hooks/useCardOperation';
import { useCardRegions } from '../hooks/useCardRegions';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { useRegionChoice } from '../hooks/useRegionChoice';
import { useRegistration } from '../hooks/useRegistration';
import { APPLICATION_UNKNOWN, isIssuerSaying } from '../rules/issuerErrors';
import { formatDateOfBirth, validateDateOfBirth, validateSsn } from '../rules/validateApplicant';
import { CardOnboardingSelectors as ids } from '../testIds';
import { OnboardingStep } from './OnboardingStep';

const FIRST_PROPOSED_DAY = new Date(1990, 0, 1, 12);

/** Asks for the applicant's personal data. They go only to the issuer, and are not stored. */
export function PersonalDetails() {
  const navigation = useOnboardingNavigation();
  const onboardingId = useSelector(selectOnboardingId);
  const country = useSelector(selectOnboardingCountry);
  const known = useRegistration().data;
  const { regions, load } = useCardRegions();
  const [firstName, setFirstName] = useState(known?.firstName ?? '');
  const [lastName, setLastName] = useState(known?.lastName ?? '');
  const [dateOfBirth, setDateOfBirth] = useState('');
  const [nationality, setNationality] = useState<string>();
  const [ssn, setSsn] = useState('');
  const [ssnError, setSsnError] = useState<string>();
  const [isChoosingDay, setIsChoosingDay] = useState(false);
  const { registerPersonalDetails, isLoading, error } = useRegisterPersonalDetails();
  const region = regions.find(({ key }) => key === nationality);
  const chooseNationality = useRegionChoice({
    load,
    selectedKey: nationality,
    onChoose: ({ key }) => setNationality(key),
  });
  const needsSsn = country === 'US';
  const isTooYoung = dateOfBirth !== '' && !validateDateOfBirth(Number(dateOfBirth));
  const isComplete = firstName.trim() && lastName.trim() && dateOfBirth && nationality && (ssn || !needsSsn);

  const submit = async () => {
    if (!onboardingId || !isComplete || isTooYoung || ssnError) return;
    if (needsSsn && !validateSsn(ssn)) {
      setSsnError(strings('card.card_onboarding.personal_details.ssn_invalid'));
      return;
    }
    trackCardButton(CardProviderIds.Baanx, {
      action: CardActions.PERSONAL_DETAILS_BUTTON,
      country_of_residence: country,
    });
    try {
      const { user } = await registerPersonalDetails({
        onboardingId,
        firstName: firstName.trim(),
        lastName: lastName.trim(),
        dateOfBirth: formatDateOfBirth(dateOfBirth),
        countryOfNationality: nationality,
        ...(needsSsn && { ssn }),
      });
      if (!user) return;
      storeOnboardingUser(onboardingId, user);
      navigation.startAt(RouteNames.CARD.ONBOARDING.PHYSICAL_ADDRESS);
    } catch (failure) {
      if (isIssuerSaying(failure, APPLICATION_UNKNOWN)) await navigation.startOver();
    }
  };

  return (
    <OnboardingStep
      step={4}
      onBack={navigation.goBack}
      title={strings('card.card_onboarding.personal_details.title')}
      description={strings('card.card_onboarding.personal_details.description')}
      error={error}
      action={{ onPress: () => void submit(), isDisabled: !isComplete || isTooYoung, isLoading }}
    >
      <TextField
        testID={ids.FIRST_NAME}
        label={strings('card.card_onboarding.personal_details.first_name')}
        value={firstName}
        onChangeText={setFirstName}
        autoComplete="given-name"
      />
      <TextField
        testID={ids.LAST_NAME}
        label={strings('card.card_onboarding.personal_details.last_name')}
        value={lastName}
        onChangeText={setLastName}
        autoComplete="family-name"
      />
      <LabeledField
        label={strings('card.card_onboarding.personal_details.date_of_birth')}
        error={isTooYoung ? strings('card.card_onboarding.personal_details.too_young') : undefined}
      >
        <FieldButton
          testID={ids.DATE_OF_BIRTH}
          label={strings('card.card_onboarding.personal_details.date_of_birth')}
          value={
            dateOfBirth
              ? getIntlDateTimeFormatter(locale, { dateStyle: 'long' }).format(Number(dateOfBirth))
              : undefined
          }
          placeholder={strings('card.card_onboarding.personal_details.choose_day')}
          onPress={() => setIsChoosingDay(true)}
        />
        {isChoosingDay ? (
          <DateTimePicker
            mode="date"
            accessibilityLabel={strings('card.card_onboarding.personal_details.choose_day')}
            value={dateOfBirth ? new Date(Number(dateOfBirth)) : FIRST_PROPOSED_DAY}
            minimumDate={new Date(1900, 0, 1)}
            maximumDate={new Date()}
            onChange={({ type }, day) => {
              setIsChoosingDay(false);
              if (type === 'set' && day) setDateOfBirth(String(day.getTime()));
            }}
          />
        ) : null}
      </LabeledField>
      <LabeledField label={strings('card.card_onboarding.personal_details.nationality')}>
        <FieldButton
          testID={ids.NATIONALITY}
          label={strings('card.card_onboarding.personal_details.nationality')}
          value={region && `${region.emoji} ${region.name}`}
          placeholder={strings('card.card_onboarding.choose_country')}
          onPress={chooseNationality}
        />
      </LabeledField>
      {needsSsn ? (
        <TextField
          testID={ids.SSN}
          label={strings('card.card_onboarding.personal_details.ssn')}
          value={ssn}
          onChangeText={(text) => {
            setSsnError(undefined);
            setSsn(text);
          }}
          error={ssnError}
          secureTextEntry
          inputMode="numeric"
          autoComplete="off"
        />
      ) : null}
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('card.card_onboarding.personal_details.privacy')}
      </Text>
    </OnboardingStep>
  );
}
