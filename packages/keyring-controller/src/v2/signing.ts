/*
 * Answers an account-based signing request with a keyring that knows only addresses. The account
 * id is resolved first, then the method selects the keyring call and the position of its data in
 * `params`. The signer comes from the account id, and the separate address parameter is not read.
 */
import { EthMethod, type Hex, type Json } from '@nembra/primitives';
import { KeyringControllerError } from '../errors';
import { EthKeyringMethod, type Keyring, type KeyringRequest, type TypedMessageToSign } from '../types';
import { getUUIDFromAddressOfNormalAccount } from './normalAccountId';
import { fromTransactionJson, toSignatureJson } from './transactionJson';

type SigningKeyring = Keyring &
  Required<Pick<Keyring, 'signTransaction' | 'signMessage' | 'signPersonalMessage' | 'signTypedData'>>;

/** Returns the address of a keyring's account by the account's id. */
export async function getAddressOfAccount(keyring: Pick<Keyring, 'getAccounts'>, id: string): Promise<string> {
  // An id is made from a shortened hash and cannot be turned back, so the id of each held address
  // is computed until one matches.
  const address = (await keyring.getAccounts()).find((held) => getUUIDFromAddressOfNormalAccount(held) === id);
  if (!address) throw new KeyringControllerError('The keyring has no account with this id', 'account-not-found');
  return address;
}

/** Signs with the keyring what an account-based request asks for. `methods` are those that its accounts offer. */
export async function answerSigningRequest(
  keyring: SigningKeyring,
  methods: readonly string[],
  { account, request: { method, params } }: KeyringRequest,
): Promise<Json> {
  const address = await getAddressOfAccount(keyring, account);
  const [first, second] = (params ?? []) as [Json, Json];
  // A method outside the list becomes undefined, matches no case and reaches the error at the end,
  // even if the switch has a case for it.
  const offered = methods.includes(method) ? method : undefined;
  switch (offered) {
    case EthMethod.SignTransaction:
      return toSignatureJson(await keyring.signTransaction(address, fromTransactionJson(first)));
    case EthMethod.Sign:
      return keyring.signMessage(address, second as string);
    case EthMethod.PersonalSign:
      return keyring.signPersonalMessage(address, first as string);
    case EthMethod.SignTypedDataV1:
    case EthMethod.SignTypedDataV3:
    case EthMethod.SignTypedDataV4: {
      // The last character of the method's name selects the version: a name ending in 4 gives
      // `V4`.
      const version = ({ 1: 'V1', 3: 'V3', 4: 'V4' } as const)[offered.slice(-1) as '1' | '3' | '4'];
      return keyring.signTypedData(address, second as TypedMessageToSign['data'], { version });
    }
    case EthKeyringMethod.SignEip7702Authorization:
      if (keyring.signEip7702Authorization) {
        return keyring.signEip7702Authorization(address, second as [number, Hex, number]);
      }
  }
  throw new KeyringControllerError(`The keyring does not answer ${method}`, 'unsupported-method');
}
