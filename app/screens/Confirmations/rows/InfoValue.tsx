import { FontWeight, getFigureScale, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { selectIsNativeFirst } from '~/selectors/settings';

/** An amount in two forms. If the first is missing (there is no price), the second takes its place. */
export function InfoValue({ primary, secondary }: { primary?: string; secondary?: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('shrink items-end')}>
      <Text
        fontWeight={FontWeight.Medium}
        maxFontSizeMultiplier={getFigureScale(primary ?? secondary)}
        twClassName="text-right"
      >
        {primary ?? secondary}
      </Text>
      {primary && secondary ? (
        <Text
          variant={TextVariant.BodySm}
          color={TextColor.TextAlternative}
          maxFontSizeMultiplier={getFigureScale(secondary)}
          twClassName="text-right"
        >
          {secondary}
        </Text>
      ) : null}
    </View>
  );
}

/** A cost in fiat and in coins; the user's setting decides which comes first. */
export function CostValue({ fiat, native }: { fiat?: string; native?: string }) {
  const isNativeFirst = useSelector(selectIsNativeFirst);
  return isNativeFirst ? (
    <InfoValue primary={native} secondary={fiat} />
  ) : (
    <InfoValue primary={fiat} secondary={native} />
  );
}
