import { Screen, useTailwind } from '@nembra/design-system';
import type { Nft } from '@nembra/nft-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { NftMediaView } from '~/components/UI/NftMedia';
import { useParams } from '~/util/navigation/navUtils';
import { NftTestIds } from '../testIds';

/** The uncropped image, in full-screen size. */
export function NftDetailsFullImage() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { collectible } = useParams<{ collectible: Nft }>();
  return (
    <Screen onBack={goBack} isScrollable={false} hasGutter={false} testID={NftTestIds.FULL_IMAGE}>
      <View style={tw('flex-1 pb-8')}>
        <NftMediaView collectible={collectible} cover isFullRatio style={FULL} />
      </View>
    </Screen>
  );
}

const FULL = { flex: 1, aspectRatio: undefined, borderWidth: 0, borderRadius: 0, backgroundColor: 'transparent' };
