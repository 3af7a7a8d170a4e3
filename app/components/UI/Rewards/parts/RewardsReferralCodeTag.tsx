import { FontFamily, Icon, Text, TextVariant, useTailwind, useThemeColors } from '@nembra/design-system';
import { View } from 'react-native';

type RewardsReferralCodeTagProps = { referralCode: string; backgroundColor?: string; color?: string; testID?: string };

/** Shows a referral code in a pill that fits its width. */
export function RewardsReferralCodeTag({ referralCode, backgroundColor, color, testID }: RewardsReferralCodeTagProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const shown = color ?? colors['primary-default'];
  return (
    <View
      testID={testID}
      style={[
        tw('flex-row items-center gap-1.5 self-start rounded-full px-3 py-1'),
        { backgroundColor: backgroundColor ?? colors['background-muted'] },
      ]}
    >
      <Icon name="People" size="sm" style={{ color: shown }} />
      <Text variant={TextVariant.BodySm} fontFamily={FontFamily.Mono} style={{ color: shown }}>
        {referralCode}
      </Text>
    </View>
  );
}
