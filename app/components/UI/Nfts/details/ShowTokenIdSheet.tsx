import { Text, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { NftTestIds } from '../testIds';

/** Shows all digits of an NFT's number. */
export function ShowTokenIdSheet() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { tokenId } = useParams<{ tokenId: string }>();
  return (
    <TitledSheet title={strings('nft_details.token_id')} goBack={goBack}>
      <View style={tw('px-4 pb-2')}>
        <Text selectable twClassName="text-center" testID={NftTestIds.FULL_TOKEN_ID}>
          {tokenId}
        </Text>
      </View>
    </TitledSheet>
  );
}
