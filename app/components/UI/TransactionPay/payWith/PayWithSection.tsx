import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { PaymentMethodRow } from './PaymentMethodRow';
import type { PayWithSectionConfig } from './types';

export function PayWithSection({ config }: { config: PayWithSectionConfig }) {
  const tw = useTailwind();
  const { id, title, testID = `pay-with-section-${id}`, rows } = config;
  return (
    <View testID={testID} style={tw('pb-4')}>
      {title ? (
        <Text
          variant={TextVariant.BodySm}
          color={TextColor.TextAlternative}
          testID={`${testID}-title`}
          twClassName="py-2"
        >
          {title.toUpperCase()}
        </Text>
      ) : null}
      <View testID={`${testID}-rows`}>
        {rows.map((row) => (
          <PaymentMethodRow key={row.id} {...row} />
        ))}
      </View>
    </View>
  );
}
