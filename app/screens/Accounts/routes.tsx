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

/** The screens of this room, for the navigator that holds them. */
export const ACCOUNT_SCREENS: ScreenTable = {
  [MULTICHAIN_ACCOUNTS.ACCOUNT_SELECTOR]: AccountSelectorScreen,
  [MULTICHAIN_ACCOUNTS.ADDRESS_LIST]: AddressList,
  [MULTICHAIN_ACCOUNTS.SHARE_ADDRESS_QR]: ShareAddressQR,
  [MULTICHAIN_ACCOUNTS.ACCOUNT_GROUP_DETAILS]: AccountGroupDetails,
  [MULTICHAIN_ACCOUNTS.ACCOUNT_DETAILS]: AccountDetails,
  [MULTICHAIN_ACCOUNTS.WALLET_DETAILS]: WalletDetails,
  [MULTICHAIN_ACCOUNTS.EDIT_ACCOUNT_NAME]: EditMultichainAccountName,
  [MULTICHAIN_ACCOUNTS.PRIVATE_KEY_LIST]: PrivateKeyList,
  [MULTICHAIN_ACCOUNTS.DELETE_ACCOUNT]: DeleteAccount,
  [MULTICHAIN_ACCOUNTS.DELETE_WALLET]: DeleteWallet,
  [MULTICHAIN_ACCOUNTS.INTRO]: MultichainAccountsIntroModal,
  SmartAccountDetails: SmartAccountModal,
  [RouteNames.CONFIRMATION_SWITCH_ACCOUNT_TYPE]: { component: SwitchAccountTypeModal, options: asSheet },
  [RouteNames.MULTI_SRP.IMPORT]: ImportNewSecretRecoveryPhrase,
  ImportPrivateKeyView: createStack({ ImportPrivateKey, ImportPrivateKeySuccess }),
};
