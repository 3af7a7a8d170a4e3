import { Button, ButtonVariant, toast } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { resetSocialLeaderboardOnboardingSeen } from '../frame/openTraders';
import { SocialLeaderboardDeveloperOptionsSectionSelectorsIDs as ids } from '../testIds';

/** Resets the introduction, so that a developer sees it again. */
export function SocialLeaderboardDeveloperOptionsSection() {
  const reset = async () => {
    await resetSocialLeaderboardOnboardingSeen();
    toast({ title: strings('social_leaderboard.developer.done') });
  };
  return (
    <View testID={ids.CONTAINER}>
      <Button
        isFullWidth
        variant={ButtonVariant.Secondary}
        onPress={() => void reset()}
        testID={ids.RESET_ONBOARDING_BUTTON}
      >
        {strings('social_leaderboard.developer.reset')}
      </Button>
    </View>
  );
}
