import { memo } from 'react';
import Svg, { Path } from 'react-native-svg';
import { useThemeColors } from '../../theme/useThemeColors';
import { describeDrawing } from '../describeDrawing';

export type LogoProps = {
  /** The height in points. */
  size?: number;
  color?: string;
  accessibilityLabel?: string;
  testID?: string;
};

/** The product's mark: five bars that hang from one edge and form a V. */
export const Mark = memo(function Mark({ size = 48, color, accessibilityLabel, testID }: LogoProps) {
  const ink = useThemeColors()['text-default'];
  return (
    <Svg
      width={size}
      height={size}
      viewBox="0 0 48 48"
      fill="none"
      testID={testID}
      {...describeDrawing(accessibilityLabel)}
    >
      <Path d="M6 8v9M15 8v20M24 8v32M33 8v20M42 8v9" stroke={color ?? ink} strokeWidth={4.5} strokeLinecap="round" />
    </Svg>
  );
});
