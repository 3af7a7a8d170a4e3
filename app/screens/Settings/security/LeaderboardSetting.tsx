/*
 * Shows a switch that puts the user on the traders' leaderboard or takes them off it. The hook
 * receives the stored value and a function that sends a change to the social controller, and it
 * supplies the value to display. The switch appears only when both feature selectors allow it.
 */
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { useOptimisticToggleValue } from '~/hooks/notifications/useOptimisticToggleValue';
import { strings } from '~/locales/i18n';
import {
  selectIsOnLeaderboard,
  selectSocialLeaderboardEnabled,
  selectSocialLeaderboardOptFlowEnabled,
} from '~/selectors/socialLeaderboard';
import { SecurityOptionToggle } from '../controls/Setting';
import { tellUnchanged } from '../notifications/tellUnchanged';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

/** Whether other users can find this user on the traders' leaderboard. */
export function LeaderboardSetting() {
  const isOffered = useSelector(selectSocialLeaderboardEnabled);
  const maySettle = useSelector(selectSocialLeaderboardOptFlowEnabled);
  const { value, onValueChange } = useOptimisticToggleValue({
    remoteValue: useSelector(selectIsOnLeaderboard),
    // The error is thrown again after the user has been told, so that the hook also learns that
    // the change was not kept.
    async onPersist(isOn) {
      const { SocialController } = EngineHolder.context;
      try {
        await (isOn ? SocialController.optInToLeaderboard() : SocialController.optOutOfLeaderboard());
      } catch (error) {
        tellUnchanged();
        throw error;
      }
    },
  });
  // This return has to stay below the hooks, since React needs them to run in the same order on
  // every render, even when nothing is shown.
  if (!isOffered || !maySettle) return null;
  return (
    <View testID={ids.TOP_TRADERS_SECTION}>
      <SecurityOptionToggle
        switchTestID={ids.SHOW_ACCOUNT_ON_LEADERBOARD_TOGGLE}
        title={strings('social_leaderboard.on_leaderboard.title')}
        description={strings('social_leaderboard.on_leaderboard.description')}
        value={value}
        onOptionUpdated={onValueChange}
      />
    </View>
  );
}
