/*
 * Turns the mechanics of a campaign into blocks of text in their given order, with a heading only
 * where an entry has a title.
 */
import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { View } from 'react-native';

export function MechanicsText({ campaign }: { campaign: Campaign }) {
  const tw = useTailwind();
  // Title and text together form the key, so the pair must be unique within a campaign.
  return campaign.details.mechanics.map(({ title, text }) => (
    <View key={title + text} style={tw('gap-1')}>
      {title ? (
        <Text variant={TextVariant.SectionHeading} accessibilityRole="header">
          {title}
        </Text>
      ) : null}
      <Text color={TextColor.TextAlternative}>{text}</Text>
    </View>
  ));
}
