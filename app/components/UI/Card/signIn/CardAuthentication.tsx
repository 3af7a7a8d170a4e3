import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { CardProviderIds } from '@nembra/card-controller';
import {
  Button,
  ButtonVariant,
  HelpText,
  HelpTextSeverity,
  Input,
  ListItem,
  Screen,
  Text,
  TextButton,
  TextColor,
  TitleStandard,
  useTailwind,
} from '@nembra/design-system';
import { EthScope } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { PasswordInput } from '~/components/UI/PasswordInput';
import { SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { AccountSelector } from '~/screens/Accounts';
import { createWebviewNavDetails } from '~/screens/WebPage';
import {
  selectInternalAccountByAccountGroupAndScope,
  selectSelectedAccountGroup,
} from '~/selectors/accountTreeController';
import { selectDetectedCountry } from '~/selectors/geolocationController';
import { CardActions } from '~/util/card';
import { useParams } from '~/util/navigation/navUtils';
import { cardWebUrl } from '../constants';
import { dashboardKeys } from '../queries/cardQueries';
import { CardAuthenticationSelectors as ids } from '../testIds';
import { getRegionByCode } from '../util/legalDocuments';
import { trackCardButton } from '../util/trackCardButton';
import { CardScreenshotDeterrent } from './CardScreenshotDeterrent';
import { type SignInStep, useCardSignIn } from './useCardSignIn';

const { CARD } = RouteNames;
const RESEND_PAUSE_S = 30;

/** Where the card was issued. This decides which issuer, and which of its regions, handles the sign-in. */
type Place = 'US' | 'international' | 'account';
const PLACES = [
  { place: 'international', label: 'card.card_authentication.international', testID: ids.INTERNATIONAL_LOCATION_BOX },
  { place: 'US', label: 'card.card_authentication.us', testID: ids.US_LOCATION_BOX },
  { place: 'account', label: 'card.card_authentication.account', testID: ids.UK_LOCATION_BOX },
] as const;

/** Signs the user in to the card's issuer. */
export function CardAuthentication() {
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [place, setPlace] = useState<Place>('international');
  const signIn = useCardSignIn();
  const { step } = signIn;
  const typed = { country: place, email: email.trim(), password };
  return (
    <>
      <CardScreenshotDeterrent />
      {step.type === 'otp' ? (
        <OneTimeCode step={step} signIn={signIn} submit={(otpCode) => signIn.signIn({ ...typed, otpCode })} />
      ) : (
        <Credentials {...{ email, setEmail, password, setPassword, place, setPlace, signIn }} />
      )}
    </>
  );
}

type SignIn = ReturnType<typeof useCardSignIn>;
type CredentialsProps = {
  email: string;
  setEmail(email: string): void;
  password: string;
  setPassword(password: string): void;
  place: Place;
  setPlace(place: Place): void;
  signIn: SignIn;
};

function Credentials({ email, setEmail, password, setPassword, place, setPlace, signIn }: CredentialsProps) {
  const tw = useTailwind();
  const { navigate, goBack } = useNavigation<NavigationReference & { goBack(): void }>();
  const { showAuthPrompt, postAuthRedirect } = useParams<NonNullable<RouteParams[typeof CARD.AUTHENTICATION]>>();
  const accountCountry = useAccountIssuerCountry();
  const [group, setGroup] = useState<AccountGroupObject>();
  const selected = useSelector(selectSelectedAccountGroup);
  const findAccount = useSelector(selectInternalAccountByAccountGroupAndScope);
  const account = findAccount(EthScope.Mainnet, (group ?? selected)?.id);
  const isByAccount = place === 'account';
  const isReady = isByAccount ? account !== undefined : email.trim() !== '' && password !== '';

  const logIn = () => {
    if (!isReady) return;
    trackCardButton(CardProviderIds.Baanx, { action: CardActions.AUTHENTICATION_LOGIN_BUTTON });
    if (!isByAccount) void signIn.signIn({ country: place, email: email.trim(), password });
    else if (account && accountCountry) {
      void signIn.signInWithAccount({ country: accountCountry, address: account.address });
    }
  };
  const change = (set: (text: string) => void) => (text: string) => {
    signIn.clearError();
    set(text);
  };

  return (
    <Screen
      onBack={goBack}
      footer={
        <>
          {signIn.error ? (
            <HelpText
              severity={HelpTextSeverity.Danger}
              showIcon
              testID={isByAccount ? ids.UK_LOGIN_ERROR_TEXT : ids.LOGIN_ERROR_TEXT}
            >
              {signIn.error}
            </HelpText>
          ) : null}
          <Button
            size="lg"
            isFullWidth
            isDisabled={!isReady}
            isLoading={signIn.isBusy}
            onPress={logIn}
            testID={ids.VERIFY_ACCOUNT_BUTTON}
          >
            {strings('card.card_authentication.sign_in')}
          </Button>
          <Button
            size="lg"
            isFullWidth
            variant={ButtonVariant.Tertiary}
            onPress={() => navigate(CARD.ONBOARDING.ROOT, postAuthRedirect && { postAuthRedirect })}
            testID={ids.SIGNUP_BUTTON}
          >
            {strings('card.card_authentication.sign_up')}
          </Button>
        </>
      }
    >
      <View style={tw('gap-6')}>
        <View style={tw('gap-2')}>
          <TitleStandard title={strings('card.card_authentication.title')} />
          <Text color={TextColor.TextAlternative}>
            {strings(showAuthPrompt ? 'card.card_authentication.prompt' : 'card.card_authentication.description')}
          </Text>
        </View>
        <View accessibilityRole="radiogroup" accessibilityLabel={strings('card.card_authentication.place')}>
          {PLACES.filter((one) => one.place !== 'account' || accountCountry).map(({ place: own, label, testID }) => (
            <ListItem
              key={own}
              variant="one-line"
              title={strings(label)}
              isSelected={place === own}
              isDisabled={signIn.isBusy}
              onPress={() => {
                signIn.clearError();
                setPlace(own);
              }}
              testID={testID}
            />
          ))}
        </View>
        {isByAccount ? (
          <View testID={ids.UK_ACCOUNT_SELECT}>
            <AccountSelector
              label={strings('card.card_spending_limit.account_label')}
              selectedAccountGroup={group ?? selected}
              onSelectAccount={(chosen) => {
                signIn.clearError();
                setGroup(chosen);
              }}
              chainId={EthScope.Mainnet}
            />
          </View>
        ) : (
          <>
            <LabeledField label={strings('card.card_authentication.email')}>
              <Input
                value={email}
                onChangeText={change(setEmail)}
                accessibilityLabel={strings('card.card_authentication.email')}
                placeholder="name@example.com"
                autoCapitalize="none"
                autoCorrect={false}
                autoComplete="email"
                inputMode="email"
                testID={ids.EMAIL_FIELD}
              />
            </LabeledField>
            <LabeledField label={strings('card.card_authentication.password')}>
              <PasswordInput
                value={password}
                onChangeText={change(setPassword)}
                accessibilityLabel={strings('card.card_authentication.password')}
                onSubmitEditing={logIn}
                testID={ids.PASSWORD_FIELD}
                toggleTestID={ids.PASSWORD_VISIBILITY_TOGGLE}
              />
              <TextButton
                twClassName="self-start pt-2"
                onPress={() => navigate(...createWebviewNavDetails({ url: `${cardWebUrl}/reset-password` }))}
                testID={ids.FORGOT_PASSWORD_BUTTON}
              >
                {strings('card.card_authentication.forgot_password')}
              </TextButton>
            </LabeledField>
          </>
        )}
      </View>
    </Screen>
  );
}

/** Returns a country of the issuer that identifies users by their account, or undefined if there is no such issuer. */
function useAccountIssuerCountry(): string | undefined {
  // A user who has begun an application continues with the chosen country and its terms. Another phone does not know
  // that country, but is probably there.
  const [chosen] = useState(EngineHolder.context.CardController.state.selectedCountry);
  const detected = useSelector(selectDetectedCountry);
  const { data } = useQuery({
    queryKey: dashboardKeys.immersveSupportedRegions(),
    queryFn: async () => EngineHolder.context.CardController.getSupportedRegions(CardProviderIds.Immersve),
  });
  return (getRegionByCode(data, chosen) ?? getRegionByCode(data, detected) ?? data?.regions[0])?.code;
}

type OneTimeCodeProps = {
  step: Extract<SignInStep, { type: 'otp' }>;
  signIn: SignIn;
  /** Without a code, the issuer sends a new one. */
  submit(code?: string): Promise<void>;
};

function OneTimeCode({ step, signIn, submit }: OneTimeCodeProps) {
  const tw = useTailwind();
  const [code, setCode] = useState('');
  const [pause, setPause] = useState(RESEND_PAUSE_S);
  useEffect(() => {
    if (pause === 0) return;
    const timer = setTimeout(() => setPause(pause - 1), SECOND);
    return () => clearTimeout(timer);
  }, [pause]);

  const confirm = () => {
    trackCardButton(CardProviderIds.Baanx, { action: CardActions.OTP_AUTHENTICATION_CONFIRM_BUTTON });
    void submit(code);
  };
  return (
    <Screen
      onBack={signIn.backToCredentials}
      footer={
        <>
          {signIn.error ? (
            <HelpText severity={HelpTextSeverity.Danger} showIcon testID={ids.OTP_ERROR_TEXT}>
              {signIn.error}
            </HelpText>
          ) : null}
          <Button
            size="lg"
            isFullWidth
            isDisabled={code === ''}
            isLoading={signIn.isBusy}
            onPress={confirm}
            testID={ids.OTP_CONFIRM_BUTTON}
          >
            {strings('controls.confirm')}
          </Button>
          <Button
            size="lg"
            isFullWidth
            variant={ButtonVariant.Tertiary}
            onPress={signIn.backToCredentials}
            testID={ids.OTP_BACK_TO_LOGIN_BUTTON}
          >
            {strings('card.card_authentication.back_to_login')}
          </Button>
        </>
      }
    >
      <View style={tw('gap-6')}>
        <View style={tw('gap-2')}>
          <TitleStandard title={strings('card.card_authentication.code_title')} />
          <Text color={TextColor.TextAlternative}>
            {strings('card.card_authentication.code_description', { destination: maskDestination(step.destination) })}
          </Text>
        </View>
        <LabeledField label={strings('card.card_authentication.code')}>
          <Input
            value={code}
            onChangeText={(text) => {
              signIn.clearError();
              setCode(text.replace(/\D/g, '').slice(0, 10));
            }}
            accessibilityLabel={strings('card.card_authentication.code')}
            autoFocus
            inputMode="numeric"
            autoComplete="one-time-code"
            isError={signIn.error !== undefined}
            onSubmitEditing={confirm}
            testID={ids.OTP_CODE_FIELD}
          />
        </LabeledField>
        {pause > 0 ? (
          <Text color={TextColor.TextAlternative} testID={ids.OTP_RESEND_VERIFICATION}>
            {strings('card.card_authentication.resend_in', { seconds: pause })}
          </Text>
        ) : (
          <TextButton
            twClassName="self-start"
            onPress={() => {
              setPause(RESEND_PAUSE_S);
              void submit();
            }}
            testID={ids.OTP_RESEND_VERIFICATION}
          >
            {strings('card.card_authentication.resend')}
          </TextButton>
        )}
      </View>
    </Screen>
  );
}

/** Shows enough to recognise the phone or the mailbox. */
const maskDestination = (destination: string) =>
  destination.includes('@') ? destination.replace(/^(.)[^@]*/, '$1•••') : destination.replace(/\d(?=\d{3})/g, '•');
