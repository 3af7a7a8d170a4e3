import { ButtonRow, layout, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

export function FooterSkeleton() {
  const tw = useTailwind();
  const place = [tw('rounded-xl bg-muted'), { height: layout.button }];
  return (
    <ButtonRow>
      <View style={place} />
      <View style={place} />
    </ButtonRow>
  );
}
