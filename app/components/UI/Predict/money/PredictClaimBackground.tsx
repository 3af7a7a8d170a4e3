import { useThemeColors } from '@nembra/design-system';
import { useWindowDimensions, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';

const SPAN = 100;
const TICKS = 60;
const EVERY_LONG = 5;

// The ticks of a half circle, as one path.
const RAYS = Array.from({ length: TICKS + 1 }, (_, index) => {
  const angle = Math.PI * (index / TICKS);
  const [outer, inner] = [SPAN / 2, index % EVERY_LONG === 0 ? SPAN * 0.36 : SPAN * 0.42];
  const at = (radius: number) => `${SPAN / 2 - radius * Math.cos(angle)} ${SPAN / 2 - radius * Math.sin(angle)}`;
  return `M${at(outer)}L${at(inner)}`;
}).join('');

/** The background of the claim confirmation. */
export function PredictClaimBackground() {
  const { width, height } = useWindowDimensions();
  const { 'success-muted': color } = useThemeColors();
  return (
    <View aria-hidden style={{ width, height: height * 0.5, marginLeft: -16 }} testID="predict-claim-background">
      <Svg width="100%" height="100%" viewBox={`0 0 ${SPAN} ${SPAN / 2}`}>
        <Path d={RAYS} stroke={color} strokeWidth={0.6} strokeLinecap="round" />
      </Svg>
    </View>
  );
}
