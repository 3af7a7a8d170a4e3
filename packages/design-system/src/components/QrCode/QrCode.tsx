import encodeQR from 'qr';
import { memo, useMemo } from 'react';
import { View, type ViewProps } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useTailwind } from '../../classes/useTailwind';
import { lightTheme } from '../../tokens/themes';

/** The white border that a camera needs around the code, in squares. */
const QUIET_ZONE = 4;

export type QrCodeProps = ViewProps & {
  value: string;
  /** Describes the code's content for screen readers. */
  accessibilityLabel: string;
};

/** A QR code. It is dark on white in every theme, since many cameras cannot read other colours. */
export const QrCode = memo(function QrCode({ value, accessibilityLabel, style, ...props }: QrCodeProps) {
  const tw = useTailwind();
  const { side, path } = useMemo(() => drawQrCode(value), [value]);
  return (
    <View
      {...props}
      accessible
      accessibilityRole="image"
      accessibilityLabel={accessibilityLabel}
      style={[
        tw('w-full rounded-3xl border border-muted'),
        { aspectRatio: 1, backgroundColor: lightTheme.colors.background.default },
        style,
      ]}
    >
      <Svg width="100%" height="100%" viewBox={`0 0 ${side} ${side}`}>
        <Path d={path} fill={lightTheme.colors.text.default} />
      </Svg>
    </View>
  );
});

/** Draws each run of dark squares in a row as one shape: separate squares would have hairlines between them. */
export function drawQrCode(value: string): { side: number; path: string } {
  const rows = encodeQR(value, 'raw', { ecc: 'medium', border: QUIET_ZONE });
  const runs = rows.flatMap((row, y) =>
    row.flatMap((isDark, x) => {
      if (!isDark || row[x - 1]) return [];
      const end = row.indexOf(false, x);
      const length = (end === -1 ? row.length : end) - x;
      return `M${x} ${y}h${length}v1h-${length}z`;
    }),
  );
  return { side: rows.length, path: runs.join('') };
}
