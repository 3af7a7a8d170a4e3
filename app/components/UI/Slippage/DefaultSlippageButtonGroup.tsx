import { Button, ButtonSize, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import type { SlippageOption } from './slippageConfig';
import { SlippageSelectorsIDs } from './testIds';

export function DefaultSlippageButtonGroup({ options }: { options: readonly SlippageOption[] }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row flex-wrap gap-2')}>
      {options.map(({ id, label, onPress, selected }) => (
        // As wide as the label needs: with equal widths, a long label would break within a word.
        <View key={id} style={tw('min-w-16 grow')}>
          <Button
            size={ButtonSize.Lg}
            isFullWidth
            variant={selected ? 'primary' : 'secondary'}
            aria-selected={selected}
            onPress={onPress}
            testID={SlippageSelectorsIDs.option(id)}
            twClassName="px-3"
          >
            {label}
          </Button>
        </View>
      ))}
    </View>
  );
}
