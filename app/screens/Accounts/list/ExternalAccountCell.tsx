import { AvatarNetwork, ListItem } from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { getNetworkImageSource } from '~/util/networks';
import { EXTERNAL_ACCOUNT_CELL_TEST_IDS } from '../testIds';

export type ExternalAccountCellProps = {
  address: string;
  chainId: string;
  isSelected: boolean;
  isDisabled: boolean;
  onPress: () => void;
};

/** An address that does not belong to this wallet. */
export function ExternalAccountCell({ address, chainId, isSelected, isDisabled, onPress }: ExternalAccountCellProps) {
  const networkName = useSelector(
    (state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name ?? '',
  );
  return (
    <ListItem
      testID={EXTERNAL_ACCOUNT_CELL_TEST_IDS.CONTAINER}
      isInteractive
      isSelected={isSelected}
      isDisabled={isDisabled}
      onPress={onPress}
      avatar={
        <AvatarNetwork
          name={networkName}
          src={getNetworkImageSource({ chainId })}
          size="lg"
          testID={EXTERNAL_ACCOUNT_CELL_TEST_IDS.NETWORK_AVATAR}
        />
      }
      title={renderShortAddress(address)}
      description={isDisabled ? strings('multichain_accounts.invalid_address') : networkName}
      accessibilityLabel={address}
    />
  );
}
