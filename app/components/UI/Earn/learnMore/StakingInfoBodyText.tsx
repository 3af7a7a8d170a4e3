/*
 * Renders a column of paragraphs; each text doubles as its React key, so the texts passed in must
 * differ from one another.
 */
import { Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

/** Explanatory texts, one paragraph each. */
export function StakingInfoBodyText({ texts }: { texts: readonly string[] }) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-3')}>
      {texts.map((text) => (
        <Text key={text} color={TextColor.TextAlternative}>
          {text}
        </Text>
      ))}
    </View>
  );
}
