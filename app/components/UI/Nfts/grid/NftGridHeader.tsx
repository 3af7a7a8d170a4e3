import { useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { MAINNET } from '~/constants/network';
import { selectProviderType } from '~/selectors/networkController';
import { selectUseNftDetection } from '~/selectors/preferencesController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { CollectibleDetectionModal } from '../detection/CollectibleDetectionModal';

export function NftGridHeader() {
  const tw = useTailwind();
  const isMainnet = useSelector(selectProviderType) === MAINNET;
  const isOn = useSelector(selectUseNftDetection);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  if (!isMainnet || isOn || !mayAsk) return null;
  return (
    <View style={tw('pb-4')}>
      <CollectibleDetectionModal />
    </View>
  );
}
