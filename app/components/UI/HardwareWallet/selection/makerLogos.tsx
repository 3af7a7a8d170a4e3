import { View } from 'react-native';

type MarkProps = { color: string };

const rounded = (color: string, width: number, height: number, radius: number) =>
  ({ width, height, borderRadius: radius, borderWidth: 2, borderColor: color }) as const;

/** We have no rights to the manufacturers' logos, so each mark shows the outline of the device. */
export const LedgerLogo = ({ color }: MarkProps) => (
  <View style={[rounded(color, 28, 12, 6), { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 2 }]}>
    <View style={{ flex: 1, height: 4, marginRight: 3, borderRadius: 1, backgroundColor: color }} />
    <View style={{ width: 5, height: 5, borderRadius: 3, backgroundColor: color }} />
  </View>
);

export const KeystoneLogo = ({ color }: MarkProps) => (
  <View style={[rounded(color, 18, 28, 4), { alignItems: 'center', justifyContent: 'space-between', padding: 2 }]}>
    <View style={{ width: 4, height: 4, borderRadius: 2, backgroundColor: color }} />
    <View style={{ width: 10, height: 13, borderRadius: 1, backgroundColor: color }} />
  </View>
);

export const OneKeyLogo = ({ color }: MarkProps) => (
  <View style={[rounded(color, 18, 28, 4), { alignItems: 'center', justifyContent: 'space-between', padding: 2 }]}>
    <View style={{ width: 10, height: 11, borderRadius: 1, backgroundColor: color }} />
    <View style={{ width: 6, height: 6, borderRadius: 3, borderWidth: 1.5, borderColor: color }} />
  </View>
);
