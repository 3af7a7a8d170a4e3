/*
 * Explains a failed wallet setup and offers ways out of it. Retrying and sending a report both run
 * through `leaveAfter`, which admits one at a time and returns to the landing screen only if the
 * work succeeded. Contacting support goes through the consent question instead and does not reset
 * the navigation. The error comes in the route params, and `metricsEnabled` decides both the
 * description and whether a report can still be sent.
 */
import { Box, ButtonVariant, Screen, Text, TextColor, TextVariant, ToastSeverity, toast } from '@nembra/design-system';
import { redactSecrets } from '@nembra/redaction';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { useSupportConsent } from '~/components/UI/Consent';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { AccountType, WalletCreationErrorCtaType as Cta } from '~/constants/onboarding';
import { HelpLinks } from '~/constants/urls';
import { KestlyticsEvents } from '~/core/Analytics';
import { Authentication, messageOf } from '~/core/Authentication';
import { strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { canSendErrorReport, sendErrorReport } from '~/util/errorReports';
import { AppLogger } from '~/util/logger';
import { createLandingState } from '~/util/navigation/createLandingState';
import { useParams } from '~/util/navigation/navUtils';
import { openHelpLink } from '~/util/openHelpLink';
import { WalletCreationErrorSelectorsIDs as IDs } from '../testIds';
import { trackOnboardingStep } from '../tracking/trackOnboarding';

/** If `metricsEnabled` is true, the error has already been reported. */
type ErrorParams = { metricsEnabled?: boolean; error: unknown; accountType?: AccountType };

const REPORT_TAGS = { view: 'WalletCreationError', context: 'User manually sent error report - SRP flow' };

/** Shown after any failed creation or import. */
export function WalletCreationError() {
  const navigation = useNavigation<NavigationReference>();
  // The account type is used for tracking only.
  const { metricsEnabled, error, accountType = AccountType.Nembra } = useParams<ErrorParams>();
  const { openSupportWithConsent } = useSupportConsent();
  // Serves as the lock for `leaveAfter` and also tells which button shows that it is loading.
  const [runningCta, setRunningCta] = useState<string>();

  const track = (cta: string) =>
    trackOnboardingStep(KestlyticsEvents.WALLET_CREATION_ERROR_SCREEN_CTA_CLICKED, {
      cta_type: cta,
      account_type: accountType,
    });

  async function leaveAfter(cta: string, work: () => Promise<void>, failureKey: TextKey): Promise<void> {
    // Comes before `track`, so an ignored press is not counted as a click.
    if (runningCta) return;
    track(cta);
    setRunningCta(cta);
    try {
      await work();
      // A reset, unlike a normal navigation, drops this screen and the error held in its params.
      // The toast flag is true only after a report, so a retry returns without that message.
      navigation.reset(createLandingState({ showErrorReportSentToast: cta === Cta.SendErrorReport }));
    } catch (failure) {
      // This logs the new failure of the way out, not the `error` that brought the user here.
      AppLogger.error(failure, 'The way out of a failed setup failed too');
      toast({ title: strings(failureKey), severity: ToastSeverity.Danger });
      // Releases the lock only after a failure, so the user can choose again. After a success the
      // screen is being left, and the buttons stay locked until then.
      setRunningCta(undefined);
    }
  }

  // Does not repeat the failed setup by itself: it deletes the wallet, and the user then starts
  // again from the landing screen.
  const retry = () => leaveAfter(Cta.Retry, () => Authentication.deleteWallet(), 'wallet_creation_error.retry_failed');
  const report = () =>
    leaveAfter(
      Cta.SendErrorReport,
      () => sendErrorReport(error, { tags: REPORT_TAGS }),
      'wallet_creation_error.report_failed',
    );
  // Stays outside `leaveAfter`, so it neither waits for a running way out nor takes the lock.
  const contactSupport = () => {
    track(Cta.ContactSupport);
    openSupportWithConsent(openHelpLink, HelpLinks.SUPPORT);
  };

  // The error may be of any type, so it is turned into a message first. The message then passes
  // through `redactSecrets`, as the user can select and copy what is shown.
  return (
    <Screen
      testID={IDs.CONTAINER}
      footer={
        <>
          <NoticeAction
            label={strings('wallet_creation_error.try_again')}
            isLoading={runningCta === Cta.Retry}
            onPress={retry}
            testID={IDs.RETRY_BUTTON}
          />
          {!metricsEnabled && canSendErrorReport() ? (
            <NoticeAction
              label={strings('wallet_creation_error.send_error_report')}
              variant={ButtonVariant.Secondary}
              isLoading={runningCta === Cta.SendErrorReport}
              onPress={report}
              testID={IDs.REPORT_BUTTON}
            />
          ) : null}
          <NoticeAction
            label={strings('wallet_creation_error.contact_support')}
            variant={ButtonVariant.Tertiary}
            onPress={contactSupport}
          />
        </>
      }
    >
      <PageTitle
        title={strings('wallet_creation_error.title')}
        description={strings(
          metricsEnabled ? 'wallet_creation_error.reported_description' : 'wallet_creation_error.description',
        )}
      />
      <Box twClassName="gap-1 rounded-2xl bg-section p-5">
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('wallet_creation_error.details')}
        </Text>
        <Text variant={TextVariant.BodySm} selectable>
          {String(redactSecrets(messageOf(error)))}
        </Text>
      </Box>
    </Screen>
  );
}
