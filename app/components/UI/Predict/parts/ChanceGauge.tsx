/*
 * Draws a half circle of ticks in two colours, split at the tick that the price reaches, with the
 * percentage set into its opening. Both parts come from the same function with adjoining ranges,
 * so no tick is missing or drawn twice. Without a valid price, all ticks stay in the resting
 * colour and a dash replaces the number.
 */
import { FontWeight, Text, TextColor, TextVariant, useTailwind, useThemeColors } from '@nembra/design-system';
import { formatPercentage, isValidPrice } from '@nembra/predict-controller';
import { memo } from 'react';
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { strings } from '~/locales/i18n';

const WIDTH = 60;
const HEIGHT = 34;
const GRADUATIONS = 25;

/** The ticks of a part of the half circle, as one path. */
function drawGraduations(from: number, to: number): string {
  let path = '';
  for (let at = from; at < to; at++) {
    // Runs from the left end at tick 0 to the right end at tick 24. There are 24 steps between 25
    // ticks, hence the minus one.
    const angle = Math.PI * (1 - at / (GRADUATIONS - 1));
    // Ticks 0, 6, 12, 18 and 24 reach further inwards and so look longer.
    const reach = at % 6 === 0 ? 20 : 23;
    const [x, y] = [Math.cos(angle), Math.sin(angle)];
    // The centre is at 30, 30, and y is subtracted because it grows downwards in SVG. Tick 0
    // becomes M1.0 30.0L10.0 30.0.
    const place = (radius: number) => `${(WIDTH / 2 + radius * x).toFixed(1)} ${(HEIGHT - 4 - radius * y).toFixed(1)}`;
    path += `M${place(29)}L${place(reach)}`;
  }
  return path;
}

/** The chance of an outcome, taken from its price, as a half circle that fills. */
export const YesPercentageGauge = memo(function YesPercentageGauge({ price }: { price: number | undefined }) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const chance = isValidPrice(price) ? Math.min(1, price) : undefined;
  // A valid price fills at least one tick: 0.01 rounds to 0 and is raised to 1, while 0.5 gives
  // 12.5 and fills 13.
  const reached = chance === undefined ? 0 : Math.max(1, Math.round(chance * GRADUATIONS));
  return (
    <View style={[tw('items-center'), { minWidth: WIDTH }]}>
      <View aria-hidden style={{ height: HEIGHT }}>
        <Svg width={WIDTH} height={HEIGHT}>
          <Path d={drawGraduations(reached, GRADUATIONS)} stroke={colors['tick-default']} strokeWidth={2} />
          <Path d={drawGraduations(0, reached)} stroke={colors['primary-default']} strokeWidth={2} />
        </Svg>
      </View>
      <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium} style={{ marginTop: -16 }}>
        {chance === undefined ? '—' : formatPercentage(chance * 100, { truncate: true })}
      </Text>
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
        {strings('predict.card.chance')}
      </Text>
    </View>
  );
});
