import { AvatarAccount, ListItem } from '@nembra/design-system';
import { areAddressesEqual, type Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { getAvatarAccountVariant } from '~/component-library/components/Avatars/getAvatarAccountVariant';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { selectAccountGroupWithInternalAccounts } from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { useParams } from '~/util/navigation/navUtils';
import { SmartAccountNetworkList } from './SmartAccountNetworkList';

export function SwitchAccountTypeModal() {
  const { goBack } = useNavigation();
  const { address } = useParams<{ address: Hex }>();
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  const group = useSelector(selectAccountGroupWithInternalAccounts).find(({ accounts }) =>
    accounts.some((account) => areAddressesEqual(account.address, address)),
  );
  return (
    <TitledSheet
      title={strings('multichain_accounts.smart_account.title')}
      goBack={goBack}
      top={<ListItem avatar={<AvatarAccount address={address} variant={variant} />} title={group?.metadata.name} />}
    >
      <SmartAccountNetworkList address={address} />
    </TitledSheet>
  );
}
