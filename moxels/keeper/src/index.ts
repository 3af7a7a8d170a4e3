import { type RequestHandler, Text } from '@nembra/moxel-sdk';
import { secp256k1 } from '@noble/curves/secp256k1';
import { keccak_256 } from '@noble/hashes/sha3';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';

/*
 * An example of a Moxel that manages an account without declaring capabilities. It reports the account itself, and
 * returns signatures later than requested. The key is derived from the wallet's recovery phrase each time it is used.
 */

const ID = '6b656570-6572-4111-8111-111111111111';
const ask = <Result>(method: string, params?: unknown) => moxel.request({ method, params }) as Promise<Result>;
const tell = (method: string, params: unknown) => ask('moxel_manageAccounts', { method, params });
const getKey = async () => hexToBytes((await ask<string>('moxel_getEntropy', { version: 1 })).slice(2));

async function getAccount() {
  const publicKey = secp256k1.getPublicKey(await getKey(), false).slice(1);
  const address = `0x${bytesToHex(keccak_256(publicKey)).slice(-40)}`;
  return { id: ID, address, type: 'eip155:eoa', scopes: ['eip155:0'], methods: ['personal_sign'], options: {} };
}

/** The method for sites: it asks the wallet to add the account. */
export const onRpcRequest: RequestHandler = async ({ request: { method } }) => {
  if (method !== 'addAccount') throw new Error(`The Keeper has no method "${method}"`);
  const account = await getAccount();
  await tell('notify:accountCreated', { account, accountNameSuggestion: 'Keeper' });
  return account.address;
};

type SigningRequest = { id: string; request: { method: string; params: [data: string, address: string] } };

export const onKeyringRequest: RequestHandler = async ({ request: { method, params } }) => {
  switch (method) {
    case 'keyring_listAccounts':
      return [await getAccount()];
    case 'keyring_createAccount':
      return getAccount();
    case 'keyring_deleteAccount':
      return null;
    case 'keyring_submitRequest':
      void decide(params as SigningRequest);
      return { pending: true };
    default:
      throw new Error(`The Keeper does not answer "${method}"`);
  }
};

async function decide({ id, request }: SigningRequest): Promise<void> {
  const message = hexToBytes(request.params[0].slice(2));
  const content = Text({ children: `Sign "${new TextDecoder().decode(message)}"?` });
  // The wallet closes the dialog when the signature is no longer needed. The request must still be ended.
  const askUser = () => ask('moxel_dialog', { type: 'confirmation', content }).catch(() => false);
  const isAgreed = request.method === 'personal_sign' && (await askUser());
  if (!isAgreed) return void (await tell('notify:requestRejected', { id }));
  const prefix = utf8ToBytes(`\x19Ethereum Signed Message:\n${message.length}`);
  const signature = secp256k1.sign(keccak_256(concatBytes(prefix, message)), await getKey());
  const result = `0x${signature.toCompactHex()}${(27 + signature.recovery).toString(16)}`;
  await tell('notify:requestApproved', { id, result });
}
