import { Button, ButtonSize, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import type { SlippageOption } from './slippageConfig';
import { SlippageSelectorsIDs } from './testIds';

export function DefaultSlippageButtonGroup({ options }: { options: readonly SlippageOption[] }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row justify-center gap-2')}>
      {options.map(({ id, label, onPress, selected }) => (
        <View key={id} style={tw('flex-1')}>
          <Button
            size={ButtonSize.Lg}
            isFullWidth
            variant={selected ? 'primary' : 'secondary'}
            aria-selected={selected}
            onPress={onPress}
            testID={SlippageSelectorsIDs.option(id)}
            twClassName="px-1"
          >
            {label}
          </Button>
        </View>
      ))}
    </View>
  );
}
