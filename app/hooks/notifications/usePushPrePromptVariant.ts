import { useSelector } from 'react-redux';
import { useABTest } from '~/hooks/useABTest';
import {
  selectIsNembraNotificationsEnabled,
  selectIsNembraPushNotificationsEnabled,
  selectIsPushPrePromptAnswered,
  selectPrePushPromptEnabled,
} from '~/selectors/notificationServices';
import { selectShouldShowWalletHomeOnboardingSteps } from '~/selectors/onboarding';
import { hasUserTurnedOffNotificationsOnce } from '~/util/notifications';

const PRE_PUSH_PROMPT_EXPERIMENT = 'prePushPromptVariant';
/** "pre_prompt" explains notifications first, "push_permission" shows the phone's prompt immediately. */
const VARIANTS = { control: 'pre_prompt', push_permission: 'push_permission' } as const;
export type PushPrePromptVariant = (typeof VARIANTS)[keyof typeof VARIANTS];

/**
 * How the user is asked about notifications. Undefined if the user has already answered or has ever switched them off,
 * and during the first steps of a new wallet, which include their own question.
 */
export function usePushPrePromptVariant(): { variant: PushPrePromptVariant | undefined } {
  const isFeatureOn = useSelector(selectPrePushPromptEnabled);
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  const isPushEnabled = useSelector(selectIsNembraPushNotificationsEnabled);
  const isAnswered = useSelector(selectIsPushPrePromptAnswered);
  const isLed = useSelector(selectShouldShowWalletHomeOnboardingSteps);
  const isWon = isEnabled && isPushEnabled;
  const isOpen = isFeatureOn && !isLed && !isWon && !isAnswered && !hasUserTurnedOffNotificationsOnce();
  const { variant } = useABTest(PRE_PUSH_PROMPT_EXPERIMENT, VARIANTS, { trackExposure: isOpen });
  return { variant: isOpen ? variant : undefined };
}
