import {
  Box,
  ButtonSize,
  ButtonVariant,
  FontWeight,
  MarkRuler,
  Screen,
  Text,
  TextColor,
  TextVariant,
  ToastSeverity,
  toast,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useWindowDimensions } from 'react-native';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { ScreenshotDeterrent } from '~/components/UI/RecoveryPhrase';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { DeviceTraits } from '~/util/device';
import { useParams } from '~/util/navigation/navUtils';
import { OnboardingSelectorIDs as IDs } from '../testIds';
import { startJourney } from '../tracking/journey';
import { startSetup } from './startSetup';
import { useVaultRecoveryCheck } from './useVaultRecoveryCheck';

type LandingParams = NonNullable<RouteParams[typeof RouteNames.ONBOARDING.ONBOARDING]>;

/** Where every new user starts. */
export function Onboarding() {
  const navigation = useNavigation<NavigationReference>();
  const { delete: wasDeleted, showErrorReportSentToast, onboardingType, existing } = useParams<LandingParams>();
  const { height } = useWindowDimensions();
  useEffect(startJourney, []);
  useVaultRecoveryCheck({ enabled: !wasDeleted });

  useEffect(() => {
    if (!showErrorReportSentToast && !wasDeleted) return;
    const [title, description] = showErrorReportSentToast
      ? ([
          'wallet_creation_error.error_report_sent_title',
          'wallet_creation_error.error_report_sent_description',
        ] as const)
      : (['onboarding.success', 'onboarding.your_wallet'] as const);
    toast({ title: strings(title), description: strings(description), severity: ToastSeverity.Success });
  }, [showErrorReportSentToast, wasDeleted]);

  // A link may choose the way in place of a press.
  useEffect(() => {
    if (onboardingType === 'srp') startSetup(navigation, existing === 'true' ? 'import' : 'create');
  }, [onboardingType, existing, navigation]);

  const size = DeviceTraits.isMediumDevice() ? ButtonSize.Md : ButtonSize.Lg;
  return (
    <Screen
      testID={IDs.CONTAINER_ID}
      footer={
        <>
          <NoticeAction
            label={strings('onboarding.start_exploring_now')}
            size={size}
            onPress={() => startSetup(navigation, 'create')}
            testID={IDs.NEW_WALLET_BUTTON}
          />
          <NoticeAction
            label={strings('onboarding.import_using_srp')}
            size={size}
            variant={ButtonVariant.Secondary}
            onPress={() => startSetup(navigation, 'import')}
            testID={IDs.EXISTING_WALLET_BUTTON}
          />
        </>
      }
    >
      <ScreenshotDeterrent />
      <MarkRuler isAnimated height={Math.min(320, Math.max(80, height - 500))} />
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
      </Box>
    </Screen>
  );
}
