import { useSelector } from 'react-redux';
import { useABTest } from '~/hooks/useABTest';
import {
  selectIsNembraNotificationsEnabled,
  selectIsNembraPushNotificationsEnabled,
  selectIsPushPrePromptAnswered,
  selectPrePushPromptEnabled,
} from '~/selectors/notificationServices';
import { hasUserTurnedOffNotificationsOnce } from '~/util/notifications';

export const PRE_PUSH_PROMPT_EXPERIMENT = 'prePushPromptVariant';
/** "pre_prompt" explains first, "push_permission" has the phone ask at once. */
const VARIANTS = { control: 'pre_prompt', push_permission: 'push_permission' } as const;
export type PushPrePromptVariant = (typeof VARIANTS)[keyof typeof VARIANTS];

/** How somebody is won for notifications. Nobody is who has answered once, or has ever switched them off. */
export function usePushPrePromptVariant(): { variant: PushPrePromptVariant | undefined } {
  const isFeatureOn = useSelector(selectPrePushPromptEnabled);
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  const isPushEnabled = useSelector(selectIsNembraPushNotificationsEnabled);
  const isAnswered = useSelector(selectIsPushPrePromptAnswered);
  const isWon = isEnabled && isPushEnabled;
  const isOpen = isFeatureOn && !isWon && !isAnswered && !hasUserTurnedOffNotificationsOnce();
  const { variant } = useABTest(PRE_PUSH_PROMPT_EXPERIMENT, VARIANTS, { trackExposure: isOpen });
  return { variant: isOpen ? variant : undefined };
}
