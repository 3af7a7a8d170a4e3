import { CardProviderIds } from '@nembra/card-controller';
import { Text, TextButton, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { View } from 'react-native';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { TextField } from '~/components/UI/FormSteps';
import { keepOnboardingProgress } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { getOnboardingLegalDocuments, getRegionByCode } from '../../util/legalDocuments';
import { useApplicant } from '../hooks/Applicant';
import { useEmailVerificationSend } from '../hooks/useCardOperation';
import { useCardRegions, useImmersveSupportedRegions } from '../hooks/useCardRegions';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { useRegionChoice } from '../hooks/useRegionChoice';
import { getErrorMessage } from '../rules/issuerErrors';
import { validateEmail, validatePassword } from '../rules/validateApplicant';
import { CardOnboardingSelectors as ids } from '../testIds';
import { LegalDocuments } from './LegalDocuments';
import { OnboardingStep } from './OnboardingStep';

const { CARD } = RouteNames;

/** The first step: email address and country. The country decides which issuer handles the application. */
export function SignUp() {
  const tw = useTailwind();
  const navigation = useOnboardingNavigation();
  const { setCredentials } = useApplicant();
  const { regions, load, isLoading, isIncomplete } = useCardRegions();
  const immersve = useImmersveSupportedRegions();
  const [country, setCountry] = useState(() =>
    EngineHolder.context.CardController.state.selectedCountry?.toUpperCase(),
  );
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [errors, setErrors] = useState<{ email?: string; password?: string }>({});
  const [isStarting, setIsStarting] = useState(false);
  const [failure, setFailure] = useState<string>();
  const { sendEmailVerification, isLoading: isSending, error } = useEmailVerificationSend();
  const region = regions.find(({ key }) => key === country);
  const issuer = useQuery({
    queryKey: ['card', 'dashboard', 'issuer', region?.key],
    queryFn: () => EngineHolder.context.CardController.resolveProviderIdForCountry(region?.key ?? ''),
    enabled: region !== undefined,
  });
  const chooseCountry = useRegionChoice({ load, selectedKey: country, onChoose: ({ key }) => setCountry(key) });

  const isImmersve = issuer.data === CardProviderIds.Immersve;
  const isWaitlist = issuer.data === null;
  const isBaanx = issuer.data === CardProviderIds.Baanx;
  const documents = getOnboardingLegalDocuments(getRegionByCode(immersve.data, country));

  const continueWithImmersve = async () => {
    if (!region) return;
    setIsStarting(true);
    setFailure(undefined);
    try {
      await EngineHolder.context.CardController.setSelectedCountry(region.key, issuer.data ?? undefined);
      navigation.open(CARD.ONBOARDING.IMMERSVE);
    } catch (reason) {
      setFailure(getErrorMessage(reason));
    } finally {
      setIsStarting(false);
    }
  };
  const continueWithBaanx = async () => {
    if (!region) return;
    const address = email.trim();
    const found = {
      ...(!validateEmail(address) && { email: strings('card.card_onboarding.sign_up.email_invalid') }),
      ...(!validatePassword(password) && { password: strings('card.card_onboarding.sign_up.password_rules') }),
    };
    setErrors(found);
    if (Object.keys(found).length > 0) return;
    try {
      await EngineHolder.context.CardController.setSelectedCountry(region.key, issuer.data ?? undefined);
      const { contactVerificationId } = await sendEmailVerification(address);
      await keepOnboardingProgress({ contactVerificationId, country: region.key, onboardingId: undefined });
      setCredentials({ email: address, password });
      navigation.open(CARD.ONBOARDING.CONFIRM_EMAIL);
    } catch {
      // The step itself shows the issuer's error.
    }
  };
  const submit = () => {
    if (isImmersve) return void continueWithImmersve();
    if (isWaitlist && region) return navigation.open(CARD.ONBOARDING.WAITLIST, { country: region.key });
    void continueWithBaanx();
  };

  const isReady = isImmersve ? documents.length > 0 : isWaitlist || (isBaanx && email !== '' && password !== '');
  return (
    <OnboardingStep
      step={1}
      onBack={navigation.goBack}
      title={strings('card.card_onboarding.sign_up.title')}
      description={strings('card.card_onboarding.sign_up.description')}
      error={failure ?? error ?? (issuer.isError ? getErrorMessage(issuer.error) : undefined)}
      action={{
        label: isWaitlist ? strings('card.card_onboarding.sign_up.join_waitlist') : undefined,
        onPress: issuer.isError ? () => void issuer.refetch() : submit,
        isDisabled: !isReady && !issuer.isError,
        isLoading: (isStarting || isSending || issuer.isFetching) && !isWaitlist,
        testID: ids.SIGN_UP_CONTINUE,
      }}
      footer={
        <View style={tw('items-center')}>
          <TextButton testID={ids.SIGN_UP_HAS_ACCOUNT} onPress={() => navigation.leaveFor(CARD.AUTHENTICATION)}>
            {isImmersve
              ? strings('card.card_onboarding.sign_up.i_already_have_an_account_immersve')
              : strings('card.card_onboarding.sign_up.i_already_have_an_account')}
          </TextButton>
        </View>
      }
    >
      <LabeledField
        label={strings('card.card_onboarding.sign_up.country')}
        error={isIncomplete ? strings('card.card_onboarding.sign_up.countries_missing') : undefined}
      >
        <FieldButton
          testID={ids.SIGN_UP_COUNTRY}
          label={strings('card.card_onboarding.sign_up.country')}
          value={region && `${region.emoji} ${region.name}`}
          placeholder={strings('card.card_onboarding.choose_country')}
          isDisabled={isLoading}
          onPress={chooseCountry}
        />
      </LabeledField>
      {isBaanx ? (
        <>
          <TextField
            testID={ids.SIGN_UP_EMAIL}
            label={strings('card.card_onboarding.sign_up.email')}
            value={email}
            onChangeText={setEmail}
            error={errors.email}
            placeholder="name@example.com"
            autoCapitalize="none"
            autoComplete="email"
            inputMode="email"
          />
          <TextField
            testID={ids.SIGN_UP_PASSWORD}
            label={strings('card.card_onboarding.sign_up.password')}
            value={password}
            onChangeText={setPassword}
            error={errors.password}
            secureTextEntry
            autoCapitalize="none"
            autoComplete="new-password"
          />
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('card.card_onboarding.sign_up.marketing')}
          </Text>
        </>
      ) : null}
      {isImmersve ? (
        <LegalDocuments
          documents={documents}
          isLoading={immersve.isFetching}
          onRetry={() => void immersve.refetch().catch(() => {})}
        />
      ) : null}
      {isWaitlist ? (
        <Text color={TextColor.TextAlternative}>{strings('card.card_onboarding.sign_up.not_served')}</Text>
      ) : null}
    </OnboardingStep>
  );
}
