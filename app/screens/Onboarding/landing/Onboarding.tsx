/*
 * Shows the landing screen and leads a new user into creating or importing a wallet, either with a
 * recovery phrase or through a social login. Both buttons call choose, which starts the phrase
 * route directly when seedless onboarding is off and otherwise opens a sheet that offers the
 * handlers in ways. While a social login is pending, waitingFor names its provider, blocks the
 * buttons and adds a line of text. On arrival the screen also starts the tracking journey, looks
 * for a vault backup and shows a toast if the route parameters ask for one.
 */
import {
  Box,
  ButtonSize,
  ButtonVariant,
  FontWeight,
  MarkRuler,
  prepareSheets,
  Screen,
  Text,
  TextColor,
  TextVariant,
  ToastSeverity,
  toast,
  useTextScale,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useWindowDimensions } from 'react-native';
import { useDispatch } from 'react-redux';
import { clearSeedlessOnboarding } from '~/actions/onboarding';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { ScreenshotDeterrent } from '~/components/UI/RecoveryPhrase';
import { AuthConnection } from '~/core/OAuthService';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { SEEDLESS_ONBOARDING_ENABLED } from '~/platform/build-settings';
import { DeviceTraits } from '~/util/device';
import { hasTestOverrides } from '~/util/environment';
import { navigateWithDetails, useParams } from '~/util/navigation/navUtils';
import { whenIdle } from '~/util/whenIdle';
import { FastOnboarding } from '../social/FastOnboarding';
import { createOnboardingSheetNavDetails } from '../social/OnboardingSheet';
import { PROVIDERS } from '../social/providers';
import { useSocialLogin } from '../social/useSocialLogin';
import { OnboardingSelectorIDs as IDs } from '../testIds';
import { startJourney } from '../tracking/journey';
import { startSetup } from './startSetup';
import { useVaultRecoveryCheck } from './useVaultRecoveryCheck';

/**
 * The parameters of this route can be undefined as a whole, so NonNullable is needed before single
 * fields can be read from the type.
 */
type LandingParams = NonNullable<RouteParams[typeof RouteNames.ONBOARDING.ONBOARDING]>;

/** The first screen for new users. */
export function Onboarding() {
  const navigation = useNavigation<NavigationReference>();
  // The parameter is called delete, a reserved word that cannot name a variable, hence the new
  // name.
  const { delete: wasDeleted, showErrorReportSentToast } = useParams<LandingParams>();
  const dispatch = useDispatch();
  const { waitingFor, continueWith } = useSocialLogin();
  const { height } = useWindowDimensions();
  // Larger text leaves less room for the ruler. At height 800 and scale 1 it gets 800 - 500 = 300.
  // At scale 1.5 the result is 50, which is raised to 80, and at height 900 and scale 1 the result
  // of 400 is cut to 320.
  const textScale = useTextScale();
  // The empty list keeps later renders from starting another journey. startSetup adds its
  // annotations to this one through getJourney.
  useEffect(startJourney, []);
  // The first press opens one of these sheets, so load them in advance.
  useEffect(() => whenIdle(prepareSheets), []);
  // The check can replace this screen with the restore screen. After a deletion it stays off, so
  // that a remaining backup does not bring the user straight back to the deleted wallet.
  useVaultRecoveryCheck({ enabled: !wasDeleted && !hasTestOverrides });

  useEffect(() => {
    // An ordinary visit has neither parameter and shows no toast. If both are set, the message
    // about the error report wins.
    if (!showErrorReportSentToast && !wasDeleted) return;
    const [title, description] = showErrorReportSentToast
      ? ([
          'wallet_creation_error.error_report_sent_title',
          'wallet_creation_error.error_report_sent_description',
        ] as const)
      : (['onboarding.success', 'onboarding.your_wallet'] as const);
    toast({ title: strings(title), description: strings(description), severity: ToastSeverity.Success });
  }, [showErrorReportSentToast, wasDeleted]);

  // FastOnboarding and the sheet share these handlers. The phrase handlers have their way fixed,
  // while the social ones are told by the caller whether to create a wallet.
  const ways = {
    onPressCreate: () => void startSetup(navigation, 'create'),
    onPressImport: () => void startSetup(navigation, 'import'),
    onPressContinueWithGoogle: (createWallet: boolean) => void continueWith(AuthConnection.Google, createWallet),
    onPressContinueWithApple: (createWallet: boolean) => void continueWith(AuthConnection.Apple, createWallet),
    onPressContinueWithTelegram: (createWallet: boolean) => void continueWith(AuthConnection.Telegram, createWallet),
  };

  function choose(createWallet: boolean): void {
    // Without seedless onboarding there is a single way for each button, so a sheet would have
    // nothing to offer.
    if (!SEEDLESS_ONBOARDING_ENABLED) {
      void startSetup(navigation, createWallet ? 'create' : 'import');
      return;
    }
    // Dispatched before the sheet opens, so that the sheet does not start from the state of an
    // earlier attempt.
    dispatch(clearSeedlessOnboarding());
    navigateWithDetails(navigation, createOnboardingSheetNavDetails({ ...ways, createWallet }));
  }

  const size = DeviceTraits.isMediumDevice() ? ButtonSize.Md : ButtonSize.Lg;
  return (
    <Screen
      testID={IDs.CONTAINER_ID}
      footer={
        <>
          <NoticeAction
            label={strings('onboarding.start_exploring_now')}
            size={size}
            isLoading={waitingFor !== undefined}
            onPress={() => choose(true)}
            testID={IDs.NEW_WALLET_BUTTON}
          />
          <NoticeAction
            label={strings('onboarding.import_using_srp')}
            size={size}
            variant={ButtonVariant.Secondary}
            isDisabled={waitingFor !== undefined}
            onPress={() => choose(false)}
            testID={IDs.EXISTING_WALLET_BUTTON}
          />
        </>
      }
    >
      <ScreenshotDeterrent />
      <FastOnboarding {...ways} />
      <MarkRuler isAnimated height={Math.min(320, Math.max(80, height - 500 * textScale))} />
      <Box twClassName="grow justify-end gap-2 pb-2 pt-8">
        <Text color={TextColor.TextAlternative} testID={IDs.SCREEN_DESCRIPTION}>
          {strings('onboarding.app_name')}
        </Text>
        <Text
          variant={TextVariant.DisplayLg}
          fontWeight={FontWeight.Medium}
          accessibilityRole="header"
          testID={IDs.SCREEN_TITLE}
        >
          {strings('onboarding.title')}
        </Text>
        {waitingFor ? (
          <Text color={TextColor.TextAlternative} accessibilityLiveRegion="polite">
            {strings('onboarding.waiting_for_login', { provider: PROVIDERS[waitingFor].name })}
          </Text>
        ) : null}
      </Box>
    </Screen>
  );
}
