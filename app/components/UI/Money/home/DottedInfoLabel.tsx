/*
 * Draws a label whose dotted underline is an SVG line as wide as the text. The width is known only
 * after layout, so the text renders first, reports its width into state, and the line follows in
 * the next render.
 */
import { Text, TextColor, TextVariant, Touchable, useTailwind, useThemeColors } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import Svg, { Line } from 'react-native-svg';

type DottedInfoLabelProps = { children: string; onPress?: () => void; testID?: string; accessibilityLabel: string };

/**
 * Zero-length dashes with round caps appear as dots of this diameter, one every DOT * 3 = 4.5. For
 * a width of 20 the line runs from 2.25 to 19.25, with dots centred at 2.25, 6.75, 11.25 and
 * 15.75.
 */
const DOT = 1.5;
const HEIGHT = 4;

/** A label with a dotted underline. A press explains it. */
export function DottedInfoLabel({ children, onPress, testID, accessibilityLabel }: DottedInfoLabelProps) {
  const tw = useTailwind();
  const color = useThemeColors()['text-alternative'];
  const [width, setWidth] = useState(0);
  return (
    <Touchable
      accessibilityLabel={accessibilityLabel}
      isDisabled={!onPress}
      onPress={onPress}
      drawnSize={28}
      testID={testID}
      style={tw('self-start')}
      pressedStyle={tw('opacity-50')}
    >
      <View style={tw('items-start')}>
        <Text
          variant={TextVariant.BodyMd}
          color={TextColor.TextAlternative}
          onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        >
          {children}
        </Text>
        {width > 0 ? (
          <Svg width={width} height={HEIGHT} aria-hidden>
            <Line
              x1={DOT * 1.5}
              x2={width - DOT / 2}
              y1={HEIGHT / 2}
              y2={HEIGHT / 2}
              stroke={color}
              strokeWidth={DOT}
              strokeLinecap="round"
              strokeDasharray={`0 ${DOT * 3}`}
            />
          </Svg>
        ) : null}
      </View>
    </Touchable>
  );
}
