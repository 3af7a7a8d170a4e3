import { AvatarToken, useTailwind } from '@nembra/design-system';
import { View, type ViewProps } from 'react-native';

type Sizes = { medium?: boolean; big?: boolean; biggest?: boolean };

const SIDES = { sm: 24, md: 32, lg: 40, xl: 48 };
const getSize = ({ medium, big, biggest }: Sizes) => (biggest ? 'xl' : big ? 'lg' : medium ? 'md' : 'sm');

/**
 * The first letter of a token's symbol as its icon. A logo looked up by symbol would vouch for any token that uses it.
 */
export function TokenSymbolIcon({
  symbol,
  medium,
  big,
  biggest,
  style,
  testID,
}: ViewProps & Sizes & { symbol?: string }) {
  const sizes = { medium, big, biggest };
  if (!symbol) return <EmptyIcon {...sizes} style={style} testID={testID} />;
  return (
    <View style={style} testID={testID}>
      <AvatarToken name={symbol} size={getSize(sizes)} />
    </View>
  );
}

function EmptyIcon({ medium, big, biggest, style, ...props }: ViewProps & Sizes) {
  const tw = useTailwind();
  const side = SIDES[getSize({ medium, big, biggest })];
  return <View {...props} style={[tw('rounded-full bg-muted'), { width: side, height: side }, style]} />;
}
