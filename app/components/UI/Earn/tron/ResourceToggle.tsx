import { SegmentedControl, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import type { TronResource } from '~/core/Moxels';
import { strings } from '~/locales/i18n';

/** Chooses the resource, energy or bandwidth, that a stake of TRX gives. */
export function ResourceToggle({ value, onChange }: { value: TronResource; onChange: (value: TronResource) => void }) {
  const tw = useTailwind();
  const title = strings('earn_amount.resource.title');
  const options = (['energy', 'bandwidth'] as const).map((resource) => ({
    value: resource,
    label: strings(`earn_amount.resource.${resource}`),
    testID: `resource-toggle-${resource}`,
  }));
  return (
    <View style={tw('gap-2')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {title}
      </Text>
      <SegmentedControl options={options} value={value} onChange={onChange} accessibilityLabel={title} />
    </View>
  );
}
