import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { AddressList } from './addresses/AddressList';
import { ShareAddressQR } from './addresses/ShareAddressQR';
import { AccountDetails } from './details/AccountDetails';
import { AccountGroupDetails } from './details/AccountGroupDetails';
import { EditMultichainAccountName } from './details/EditMultichainAccountName';
import { WalletDetails } from './details/WalletDetails';
import { ImportNewSecretRecoveryPhrase } from './import/ImportNewSecretRecoveryPhrase';
import { ImportPrivateKey } from './import/ImportPrivateKey';
import { ImportPrivateKeySuccess } from './import/ImportPrivateKeySuccess';
import { MultichainAccountsIntroModal } from './intro/MultichainAccountsIntroModal';
import { PrivateKeyList } from './keys/PrivateKeyList';
import { DeleteAccount } from './removal/DeleteAccount';
import { DeleteWallet } from './removal/DeleteWallet';
import { AccountSelectorScreen } from './selector/AccountSelectorScreen';
import { SmartAccountModal } from './smart/SmartAccountModal';
import { SwitchAccountTypeModal } from './smart/SwitchAccountTypeModal';

const { MULTICHAIN_ACCOUNTS } = RouteNames;

const ImportPrivateKeyFlow = createStack({
  ImportPrivateKey: { getComponent: () => ImportPrivateKey },
  ImportPrivateKeySuccess: { getComponent: () => ImportPrivateKeySuccess },
});

/** The screens of this feature folder, for the navigator. */
export const ACCOUNT_SCREENS: ScreenTable = {
  [MULTICHAIN_ACCOUNTS.ACCOUNT_SELECTOR]: { getComponent: () => AccountSelectorScreen },
  [MULTICHAIN_ACCOUNTS.ADDRESS_LIST]: { getComponent: () => AddressList },
  [MULTICHAIN_ACCOUNTS.SHARE_ADDRESS_QR]: { getComponent: () => ShareAddressQR },
  [MULTICHAIN_ACCOUNTS.ACCOUNT_GROUP_DETAILS]: { getComponent: () => AccountGroupDetails },
  [MULTICHAIN_ACCOUNTS.ACCOUNT_DETAILS]: { getComponent: () => AccountDetails },
  [MULTICHAIN_ACCOUNTS.WALLET_DETAILS]: { getComponent: () => WalletDetails },
  [MULTICHAIN_ACCOUNTS.EDIT_ACCOUNT_NAME]: { getComponent: () => EditMultichainAccountName },
  [MULTICHAIN_ACCOUNTS.PRIVATE_KEY_LIST]: { getComponent: () => PrivateKeyList },
  [MULTICHAIN_ACCOUNTS.DELETE_ACCOUNT]: { getComponent: () => DeleteAccount },
  [MULTICHAIN_ACCOUNTS.DELETE_WALLET]: { getComponent: () => DeleteWallet },
  [MULTICHAIN_ACCOUNTS.INTRO]: { getComponent: () => MultichainAccountsIntroModal },
  SmartAccountDetails: { getComponent: () => SmartAccountModal },
  [RouteNames.CONFIRMATION_SWITCH_ACCOUNT_TYPE]: { getComponent: () => SwitchAccountTypeModal, options: asSheet },
  [RouteNames.MULTI_SRP.IMPORT]: { getComponent: () => ImportNewSecretRecoveryPhrase },
  ImportPrivateKeyView: { getComponent: () => ImportPrivateKeyFlow },
};
