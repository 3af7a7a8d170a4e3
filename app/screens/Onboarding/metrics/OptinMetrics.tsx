/*
 * Asks for consent to collect usage data, applies the answer and then leaves the screen. Both
 * buttons end in choose, which locks them, waits for applyMetricsChoice and then either calls the
 * onContinue from the route parameters or resets navigation to the success screen. The text
 * consists of two bullet lists, one for what is shared and one for what never is.
 */
import { Box, ButtonVariant, FontWeight, Screen, Text } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { BulletPoint } from '~/component-library/components/Texts/BulletPoint';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import type { AccountType, OnboardingSuccessFlow } from '~/constants/onboarding';
import { ONBOARDING_SUCCESS_FLOW as FLOW } from '~/constants/onboarding';
import { strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { useParams } from '~/util/navigation/navUtils';
import { resetToSuccess } from '../finishSetup';
import { SetupProgress } from '../SetupProgress';
import { OptinMetricsSelectorsIDs as IDs } from '../testIds';
import { applyMetricsChoice } from './applyMetricsChoice';

/**
 * All fields are optional, because the screen can be opened from different flows. Without
 * onContinue, successFlow is what resetToSuccess receives.
 */
type OptinMetricsParams = { onContinue?: () => void; successFlow?: OnboardingSuccessFlow; accountType?: AccountType };

/** Asks whether usage data may be collected. */
export function OptinMetrics() {
  const navigation = useNavigation<NavigationReference>();
  const { onContinue, successFlow, accountType } = useParams<OptinMetricsParams>();
  const [isChosen, setIsChosen] = useState(false);
  // Decides whether the setup progress is shown. Other flows, or a missing successFlow, leave the
  // header empty.
  const isOfNewWallet = successFlow === FLOW.BACKED_UP_SRP || successFlow === FLOW.NO_BACKED_UP_SRP;

  async function choose(isAgreed: boolean): Promise<void> {
    // Set before the wait, so that both buttons are disabled while the choice is applied and a
    // second, opposite answer cannot follow. It is not set back, because the screen is left
    // afterwards.
    setIsChosen(true);
    // Awaited so that the answer is applied before the next screen appears. As this call does not
    // reject, a failure in analytics cannot hold the user here.
    await applyMetricsChoice({ isAgreed, accountType });
    if (onContinue) onContinue();
    else resetToSuccess(navigation, successFlow);
  }

  return (
    <Screen
      testID={IDs.CONTAINER}
      headerEndAccessory={isOfNewWallet ? <SetupProgress step="usageData" /> : null}
      footer={
        <>
          <NoticeAction
            label={strings('optin_metrics.agree')}
            isDisabled={isChosen}
            onPress={() => choose(true)}
            testID={IDs.AGREE_BUTTON}
          />
          <NoticeAction
            label={strings('optin_metrics.decline')}
            variant={ButtonVariant.Secondary}
            isDisabled={isChosen}
            onPress={() => choose(false)}
            testID={IDs.DECLINE_BUTTON}
          />
        </>
      }
    >
      <PageTitle title={strings('optin_metrics.title')} description={strings('optin_metrics.description')} />
      <BulletList
        title="optin_metrics.shared_title"
        points={['optin_metrics.shared_screens', 'optin_metrics.shared_errors', 'optin_metrics.shared_device']}
      />
      <BulletList
        title="optin_metrics.never_title"
        points={['optin_metrics.never_secrets', 'optin_metrics.never_password']}
      />
    </Screen>
  );
}

/**
 * Each text key also serves as the React key, so a list must not contain the same point twice.
 */
function BulletList({ title, points }: { title: TextKey; points: TextKey[] }) {
  return (
    <Box twClassName="mb-8 gap-2">
      <Text fontWeight={FontWeight.Medium}>{strings(title)}</Text>
      {points.map((point) => (
        <BulletPoint key={point}>{strings(point)}</BulletPoint>
      ))}
    </Box>
  );
}
