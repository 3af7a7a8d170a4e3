import { AvatarNetwork, ListItem } from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectNetworkName } from '~/selectors/accountAddresses';
import { EXTERNAL_ACCOUNT_CELL_TEST_IDS } from '../testIds';

export type ExternalAccountCellProps = {
  address: string;
  chainId: string;
  isSelected: boolean;
  isDisabled: boolean;
  onPress: () => void;
};

/** An address that is not one of the wallet's own. */
export function ExternalAccountCell({ address, chainId, isSelected, isDisabled, onPress }: ExternalAccountCellProps) {
  const networkName = useSelector(selectNetworkName(chainId));
  return (
    <ListItem
      testID={EXTERNAL_ACCOUNT_CELL_TEST_IDS.CONTAINER}
      isInteractive
      isSelected={isSelected}
      isDisabled={isDisabled}
      onPress={onPress}
      avatar={<AvatarNetwork name={networkName} size="lg" testID={EXTERNAL_ACCOUNT_CELL_TEST_IDS.NETWORK_AVATAR} />}
      title={renderShortAddress(address)}
      description={isDisabled ? strings('multichain_accounts.invalid_address') : networkName}
      accessibilityLabel={address}
    />
  );
}
