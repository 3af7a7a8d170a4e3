import { useTailwind } from '@nembra/design-system';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSelector } from 'react-redux';
import { selectMultichainWallets } from '~/selectors/accountTreeController';
import { SRPListItem } from './SRPListItem';
import { SRPListSelectorsIDs as IDs } from './testIds';

export type SRPListProps = {
  onKeyringSelect: (keyringId: string) => void;
  containerStyle?: StyleProp<ViewStyle>;
  showArrowName?: boolean;
};

/** Lists the wallet's recovery phrases, to choose one. */
export function SRPList({ onKeyringSelect, containerStyle, showArrowName = true }: SRPListProps) {
  const tw = useTailwind();
  const wallets = useSelector(selectMultichainWallets);
  return (
    <View style={[tw('gap-3'), containerStyle]} testID={IDs.SRP_LIST}>
      {wallets.map(({ id, metadata }) => {
        const keyringId = metadata.entropy?.id;
        if (!keyringId) return null;
        return (
          <SRPListItem
            key={id}
            name={metadata.name}
            keyringId={keyringId}
            showArrowName={showArrowName}
            onPress={() => onKeyringSelect(keyringId)}
          />
        );
      })}
    </View>
  );
}
