/*
 * Draws the welcome text, a large icon and a button to accept. It stores nothing itself: onAccept
 * leaves that to the caller, and going back accepts nothing, so the screen appears again on the
 * next visit.
 */
import { Button, ButtonSize, Screen, Text, TextColor, TitleStandard, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { VipIcon } from '~/components/UI/RewardsBadge';
import { strings } from '~/locales/i18n';

/**
 * The test id marks the screen and is also the prefix for that of the button.
 */
type VipSplashProps = { title: string; description: string; onAccept(): void; testID: string };

/** The welcome screen for a VIP, which is shown once. */
export function VipSplash({ title, description, onAccept, testID }: VipSplashProps) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  return (
    <Screen
      onBack={goBack}
      testID={testID}
      footer={
        <Button size={ButtonSize.Lg} isFullWidth onPress={onAccept} testID={`${testID}-accept`}>
          {strings('rewards.vip.splash.accept')}
        </Button>
      }
    >
      <TitleStandard title={title} />
      <Text color={TextColor.TextAlternative} twClassName="pt-3">
        {description}
      </Text>
      <View style={tw('grow items-center justify-center')}>
        <VipIcon size={120} />
      </View>
    </Screen>
  );
}
