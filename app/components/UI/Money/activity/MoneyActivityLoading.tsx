import { Spinner, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { MoneyActivityLoadingTestIds as ids } from '../testIds';

export function MoneyActivityLoading() {
  const tw = useTailwind();
  return (
    <View style={tw('items-center py-8')} testID={ids.CONTAINER}>
      <Spinner spinnerIconProps={{ size: 'xl' }} />
    </View>
  );
}
