import { Button, ButtonSize } from '@nembra/design-system';
import { StyleSheet, View } from 'react-native';

/** The label tells one button of a row from another. */
export type QuickPickOption = { label: string; onPress: () => void };

export const quickPickButtonsStyles = StyleSheet.create({
  container: { flexDirection: 'row', width: '100%', gap: 12 },
  button: { flexGrow: 1, flexShrink: 1, flexBasis: 0, minWidth: 0 },
});

/** Amounts that one press enters. */
export function QuickPickButtons({ show, options }: { show: boolean; options: readonly QuickPickOption[] }) {
  if (!show) return null;
  return (
    <View style={quickPickButtonsStyles.container}>
      {options.map(({ label, onPress }) => (
        <View key={label} style={quickPickButtonsStyles.button}>
          <Button variant="secondary" size={ButtonSize.Lg} isFullWidth onPress={onPress} twClassName="h-12 px-1">
            {label}
          </Button>
        </View>
      ))}
    </View>
  );
}
