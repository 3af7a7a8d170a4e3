/*
 * Lists what can be done with the keys of one account: reveal its recovery phrase, show private
 * keys, open the smart account screen or remove the account. Each row has its own condition, so an
 * account may show several of them. The conditions are worked out from the account and the login
 * flow, and the rows pass ids or the address to the screen they open. The caller must pass an
 * account that a keyring holds, since the keyring lookup throws otherwise.
 */
import { ActionListItem, SectionDivider } from '@nembra/design-system';
import { KeyringTypes } from '@nembra/keyring-controller';
import type { InternalAccount } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createRevealCredentialNavDetails } from '~/screens/RevealCredential';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { isHDOrFirstPartyMoxelAccount } from '~/util/address';
import { hasPrivateKey } from '../keys/exportPrivateKeys';
import { canBeSmartAccount } from '../smart/canBeSmartAccount';
import { AccountDetailsIds as ids } from '../testIds';
import { DetailsRow } from './DetailsRow';
import { useKeyringId } from './useKeyringId';

const { MULTICHAIN_ACCOUNTS } = RouteNames;

/** The actions for an account's keys that its keyring type allows. */
export function AccountRows({ account, groupId }: { account: InternalAccount; groupId: string }) {
  const { navigate } = useNavigation<NavigationReference>();
  // Looked up for every account, including those without a phrase row, because a hook can't be
  // called conditionally. The id tells the reveal screen which recovery phrase is meant.
  const keyringId = useKeyringId(account);
  const isSocialLogin = useSelector(selectSeedlessOnboardingLoginFlow);
  const isOfPhrase = isHDOrFirstPartyMoxelAccount(account);
  // The backup of a social login would restore an imported key after its removal.
  const isBackedUp = isSocialLogin && account.metadata.keyring.type === KeyringTypes.simple;
  // A simple keyring account can be removed without a social login, but not with one. An account
  // that isHDOrFirstPartyMoxelAccount accepts can't be removed here under either login. An account
  // of another keyring type can be removed under both, as the backup rule concerns simple
  // keyrings.
  const canBeRemoved = !isOfPhrase && !isBackedUp;

  return (
    <>
      {isOfPhrase ? (
        <DetailsRow
          testID={ids.SECRET_RECOVERY_PHRASE_LINK}
          label={strings('account_details.recovery_phrase')}
          onPress={() => navigate(...createRevealCredentialNavDetails({ keyringId }))}
        />
      ) : null}
      {hasPrivateKey(account) ? (
        <DetailsRow
          testID={ids.PRIVATE_KEYS_LINK}
          label={strings('multichain_accounts.private_key_list.title')}
          onPress={() => navigate(MULTICHAIN_ACCOUNTS.PRIVATE_KEY_LIST, { groupId })}
        />
      ) : null}
      {canBeSmartAccount(account) ? (
        <DetailsRow
          testID={ids.SMART_ACCOUNT_LINK}
          label={strings('multichain_accounts.smart_account.title')}
          onPress={() => navigate('SmartAccountDetails', { address: account.address })}
        />
      ) : null}
      {canBeRemoved ? (
        <>
          <SectionDivider />
          <ActionListItem
            testID={ids.REMOVE_ACCOUNT_BUTTON}
            isDanger
            label={strings('multichain_accounts.delete_account.title')}
            onPress={() => navigate(MULTICHAIN_ACCOUNTS.DELETE_ACCOUNT, { accountId: account.id })}
          />
        </>
      ) : null}
    </>
  );
}
