import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { removeRecoveryPhrase } from '~/core/Wallets';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createRevealCredentialNavDetails } from '~/screens/RevealCredential';
import { selectIconSeedAddressByAccountGroupId, selectWalletById } from '~/selectors/accountTreeController';
import { selectIsSecretBackedUp } from '~/selectors/seedlessOnboardingController';
import { useParams } from '~/util/navigation/navUtils';
import { DetailsRow } from '../details/DetailsRow';
import { RemovalScreen } from './RemovalScreen';

/** Removes an additional recovery phrase with all its accounts. */
export function DeleteWallet() {
  const { navigate } = useNavigation<NavigationReference>();
  const { walletId } = useParams<{ walletId: string }>();
  // Kept in state, because the screen stays for a moment after the wallet is removed.
  const [wallet] = useState(useSelector(selectWalletById)(walletId));
  const [firstGroupId] = Object.keys(wallet?.groups ?? {});
  const [address] = useState(useSelector(selectIconSeedAddressByAccountGroupId(firstGroupId)));
  const keyringId = wallet?.metadata.entropy?.id;
  const isBackedUp = useSelector(selectIsSecretBackedUp(keyringId));
  if (!wallet || !keyringId) return null;

  return (
    <RemovalScreen
      name={wallet.metadata.name}
      description={strings('multichain_accounts.delete_wallet.description', {
        count: Object.keys(wallet.groups).length,
      })}
      warning={{
        title: strings('multichain_accounts.delete_wallet.warning_title'),
        description: strings('multichain_accounts.delete_wallet.warning_description'),
      }}
      address={address}
      isBackedUp={isBackedUp}
      remove={() => removeRecoveryPhrase(keyringId)}
    >
      <DetailsRow
        label={strings('multichain_accounts.delete_wallet.see_phrase')}
        onPress={() => navigate(...createRevealCredentialNavDetails({ keyringId }))}
      />
    </RemovalScreen>
  );
}
