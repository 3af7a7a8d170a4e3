/*
 * Renders a single translated paragraph as a tooltip's body. The text lives here because this
 * term's entry in `TOOLTIP_TEXTS` has a title only.
 */
import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

/** Explains why changing a position's exits can replace several orders. */
export function TPSLCountWarningTooltipContent({ testID }: { testID: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row')} testID={testID}>
      <Text variant={TextVariant.BodyMd} color={TextColor.TextAlternative}>
        {strings('perps.tooltips.tpsl_count_warning.content')}
      </Text>
    </View>
  );
}
