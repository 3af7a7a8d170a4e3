import { useThemeColors } from '@nembra/design-system';
import Svg, { Path } from 'react-native-svg';

/** Five bars that are longest in the middle, like a crown. */
export function VipIcon({ size = 14, color }: { size?: number; color?: string }) {
  const colors = useThemeColors();
  return (
    <Svg width={size} height={size} viewBox="0 0 14 14" aria-hidden>
      <Path
        d="M2 12V6M4.5 12V7.5M7 12V2.5M9.5 12V7.5M12 12V6"
        stroke={color ?? colors['text-default']}
        strokeWidth={1.4}
        strokeLinecap="round"
      />
    </Svg>
  );
}
