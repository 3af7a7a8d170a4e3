/*
 * Draws a centred line with a translated lead-in and the provider's name, which is written out
 * here because it is the same in all languages; RewardsBenefitsView puts it below a list that
 * isn't empty.
 */
import { FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

/** Names the partner who provides the benefits. */
export function TheMiracleFooter() {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center justify-center gap-1.5 py-4')}>
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
        {strings('rewards.benefits.powered_by')}
      </Text>
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Bold}>
        The Miracle
      </Text>
    </View>
  );
}
