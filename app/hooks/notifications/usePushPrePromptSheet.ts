import { useSelector } from 'react-redux';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';
import { usePushPrePromptVariant } from './usePushPrePromptVariant';

/** The sheet that is to ask about pushes: for somebody who has the list in the app already, or for a new user. */
export function usePushPrePromptSheet(): 'existing-user' | 'new-user' | undefined {
  const { variant } = usePushPrePromptVariant();
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  if (variant !== 'pre_prompt') return undefined;
  return isEnabled ? 'existing-user' : 'new-user';
}
