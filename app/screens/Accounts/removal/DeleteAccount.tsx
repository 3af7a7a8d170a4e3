import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { getWalletTypeOfKeyring } from '~/core/HardwareWallets';
import { removeAccount } from '~/core/Wallets';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectAccountGroupWithInternalAccounts } from '~/selectors/accountTreeController';
import { selectIsSecretBackedUp } from '~/selectors/seedlessOnboardingController';
import { useParams } from '~/util/navigation/navUtils';
import { DetailsRow } from '../details/DetailsRow';
import { hasPrivateKey } from '../keys/exportPrivateKeys';
import { RemovalScreen } from './RemovalScreen';

/** Removes an account that does not come from a recovery phrase. */
export function DeleteAccount() {
  const { navigate } = useNavigation<NavigationReference>();
  const { accountId } = useParams<{ accountId: string }>();
  const groups = useSelector(selectAccountGroupWithInternalAccounts);
  // Kept in state, because the screen stays for a moment after the account is removed.
  const [group] = useState(() => groups.find(({ accounts }) => accounts.some(({ id }) => id === accountId)));
  const account = group?.accounts.find(({ id }) => id === accountId);
  const isBackedUp = useSelector(selectIsSecretBackedUp(account?.address));
  if (!group || !account) return null;
  const isOnDevice = getWalletTypeOfKeyring(account.metadata.keyring.type) !== undefined;

  return (
    <RemovalScreen
      name={group.metadata.name}
      description={strings(
        isOnDevice
          ? 'multichain_accounts.delete_account.device_description'
          : 'multichain_accounts.delete_account.description',
      )}
      warning={
        isOnDevice
          ? undefined
          : {
              title: strings('multichain_accounts.delete_account.warning_title'),
              description: strings('multichain_accounts.delete_account.warning_description'),
            }
      }
      address={account.address}
      isBackedUp={isBackedUp}
      remove={() => removeAccount(account)}
    >
      {hasPrivateKey(account) ? (
        <DetailsRow
          label={strings('multichain_accounts.delete_account.see_key')}
          onPress={() => navigate(RouteNames.MULTICHAIN_ACCOUNTS.PRIVATE_KEY_LIST, { groupId: group.id })}
        />
      ) : null}
    </RemovalScreen>
  );
}
