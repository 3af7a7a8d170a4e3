import { useSelector } from 'react-redux';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';
import { usePushPrePromptVariant } from './usePushPrePromptVariant';

/**
 * Which sheet should ask about push notifications: the one for users who already use the list in the app, or the one
 * for new users.
 */
export function usePushPrePromptSheet(): 'existing-user' | 'new-user' | undefined {
  const { variant } = usePushPrePromptVariant();
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  if (variant !== 'pre_prompt') return undefined;
  return isEnabled ? 'existing-user' : 'new-user';
}
