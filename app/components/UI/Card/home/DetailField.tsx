import { FontWeight, Text, TextVariant } from '@nembra/design-system';
import { View } from 'react-native';

/** A detail on the card's face, which is dark in every theme. */
export const DetailField = ({ label, value, testID }: { label: string; value: string; testID?: string }) => (
  <View>
    <Text variant={TextVariant.BodyXs} style={{ color: 'rgba(255, 255, 255, 0.7)' }}>
      {label}
    </Text>
    <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Bold} style={{ color: '#FFFFFF' }} testID={testID}>
      {value}
    </Text>
  </View>
);
