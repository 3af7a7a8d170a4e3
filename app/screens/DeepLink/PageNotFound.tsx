import { useThemeColors } from '@nembra/design-system';
import Svg, { Path } from 'react-native-svg';

/** The app's mark with a part broken off. */
export function PageNotFound() {
  const colors = useThemeColors();
  const stroke = { strokeWidth: 4.5, strokeLinecap: 'round' as const };
  return (
    <Svg width={72} height={72} viewBox="0 0 48 48" fill="none" aria-hidden>
      <Path d="M6 8v9M15 8v20M24 8v32M42 8v9" stroke={colors['text-default']} {...stroke} />
      <Path d="M30 41l15-6" stroke={colors['error-default']} {...stroke} />
    </Svg>
  );
}
