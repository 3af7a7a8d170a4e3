/** Stores the keys, encrypted while the wallet is locked, and makes every signature. */

export { createLocalKeyringBuilders, createLocalKeyringV2Builders, type LocalKeyringOptions } from './builders';
export {
  isKeyringNotFoundError,
  KeyringControllerError,
  type KeyringControllerErrorCode,
  KeyringControllerErrorMessage,
  walletLocked,
} from './errors';
export { findKeyringOfAccount } from './findKeyringOfAccount';
export { KeyringController, type KeyringControllerOptions } from './KeyringController';
export {
  deriveMoxelEntropy,
  deriveMoxelStateEntropy,
  deriveNode,
  getEvmDerivationPathForIndex,
  MOXEL_ENTROPY_PURPOSE,
} from './keyrings/derivation';
export { HdKeyring, type HdKeyringOptions } from './keyrings/HdKeyring';
export { isMoneyKeyring, MONEY_DERIVATION_PATH, MoneyKeyring } from './keyrings/MoneyKeyring';
export { SimpleKeyring } from './keyrings/SimpleKeyring';
export {
  createMnemonic,
  invalidPhrase,
  isValidMnemonic,
  mnemonicPhraseToBytes,
  uint8ArrayToMnemonic,
} from './mnemonic';
/**
 * The hash that is signed for typed data; throws for a value that does not fit its type. The other two help to show the
 * same data.
 */
export { hashTypedMessage, toInteger as toSignedInteger, withDomainType } from './signing/hashTypedMessage';
export {
  AccountCreationType,
  AccountImportStrategy,
  type CreateAccountOptions,
  type DeviceSignature,
  type Eip7702AuthorizationToSign,
  EthKeyringMethod,
  type Keyring,
  type KeyringBuilder,
  type KeyringCapabilities,
  type KeyringControllerAccess,
  type KeyringControllerActions,
  type KeyringControllerEvents,
  type KeyringControllerMessenger,
  type KeyringControllerMethods,
  type KeyringControllerState,
  type KeyringCrypto,
  type KeyringEntry,
  type KeyringMetadata,
  type KeyringRequest,
  type KeyringResponse,
  type KeyringSelector,
  KeyringType,
  KeyringTypes,
  type KeyringV2,
  type KeyringV2Builder,
  type MessageToSign,
  type MnemonicBytes,
  PrivateKeyEncoding,
  type SelectedKeyring,
  type SignedTransaction,
  type SigningGate,
  type TypedMessageToSign,
  type TypedMessageVersion,
  type VaultCredentials,
} from './types';
export {
  EthKeyringV1AccountNotFoundError,
  EthKeyringV1Adapter,
  EthKeyringV1MethodNotSupportedError,
  KeyringV1Adapter,
} from './v2/KeyringV1Adapter';
export { getUUIDFromAddressOfNormalAccount, getUUIDOptionsFromAddressOfNormalAccount } from './v2/normalAccountId';
export { answerSigningRequest, getAddressOfAccount } from './v2/signing';
export { HdKeyringV2, MoneyKeyringV2, SimpleKeyringV2 } from './v2/views';
