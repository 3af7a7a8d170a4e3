/*
 * Signs the same inputs through the adapter and directly with the HD keyring beneath it and
 * compares the answers; the other two tests cover refused requests and removal. The tests share
 * one keyring, view and adapter, and the keyring is loaded again before each test.
 * `withheldMethod` is not reset, so the comparison has to run before the test that sets it.
 */
import { EthMethod, type KeyringAccount } from '@nembra/primitives';
import { secondSampleAccount, TEST_MNEMONIC } from '@nembra/test-kit';
import { beforeEach, expect, it } from 'vitest';
import { crypto } from '~/platform/crypto';
import {
  EthKeyringV1AccountNotFoundError,
  EthKeyringV1Adapter,
  EthKeyringV1MethodNotSupportedError,
  HdKeyring,
  HdKeyringV2,
  mnemonicPhraseToBytes,
} from '../index';

const TO = '0x3535353535353535353535353535353535353535';

/**
 * The adapter needs `serialize` and `deserialize`, which `HdKeyringV2` does not declare, so this
 * subclass passes both to the inner keyring.
 */
class StoredView extends HdKeyringV2 {
  withheldMethod = '';
  serialize = () => this.inner.serialize();
  deserialize = (data: unknown) => this.inner.deserialize(data);

  /**
   * The adapter reads `methods` from this record, while `answerSigningRequest` checks its own
   * list, so a method removed here is refused by the adapter and not by the keyring.
   */
  protected override toAccount(address: string): KeyringAccount {
    const account = super.toAccount(address);
    return { ...account, methods: account.methods.filter((method) => method !== this.withheldMethod) };
  }
}

const hd = new HdKeyring({ crypto });
const view = new StoredView(hd, 'source');
const adapter = new EthKeyringV1Adapter(view, { createRequestId: crypto.randomUuid });

beforeEach(async () => {
  await hd.deserialize({ mnemonic: mnemonicPhraseToBytes(TEST_MNEMONIC), numberOfAccounts: 2 });
});

it.each([secondSampleAccount.address, secondSampleAccount.address.toLowerCase()])(
  'returns the same signatures as the wrapped keyring, for %s',
  async (address) => {
    // Zero values, such as this priority fee and the nonce below, have to survive the conversion
    // to JSON and back.
    const fees = { gas: 21_000n, maxFeePerGas: 9n, maxPriorityFeePerGas: 0n };
    const typedData = { types: { Note: [] }, primaryType: 'Note', domain: { chainId: 1 }, message: {} };
    const legacyData = [{ type: 'string', name: 'message', value: 'Hi' }];
    const signAll = async (keyring: typeof hd | typeof adapter) => ({
      transfer: await keyring.signTransaction(address, { type: 'eip1559', chainId: 1, nonce: 0, to: TO, ...fees }),
      legacy: await keyring.signTransaction(address, {
        type: 'legacy',
        chainId: 137,
        nonce: 3,
        gasPrice: 5n,
        data: '0x00',
      }),
      message: await keyring.signMessage(address, '0x1234'),
      personal: await keyring.signPersonalMessage(address, 'Hi'),
      typed: await keyring.signTypedData(address, typedData, { version: 'V4' }),
      legacyTyped: await keyring.signTypedData(address, legacyData, { version: 'V1' }),
      authorization: await keyring.signEip7702Authorization(address, [1, TO, 0]),
    });
    expect(await signAll(adapter)).toEqual(await signAll(hd));
  },
);

it('distinguishes an unknown address from a method that the account does not support', async () => {
  for (const address of [TO, 'no address']) {
    await expect(adapter.signMessage(address, 'Hi')).rejects.toThrow(EthKeyringV1AccountNotFoundError);
  }
  view.withheldMethod = EthMethod.PersonalSign;
  // The rejection becomes the value, so that its class and its fields can both be checked. A
  // returned signature would fail the class check.
  const error = await adapter.signPersonalMessage(secondSampleAccount.address, 'Hi').catch((reason) => reason);
  expect(error).toBeInstanceOf(EthKeyringV1MethodNotSupportedError);
  expect(error).toMatchObject({
    message: `Account ${secondSampleAccount.address} does not support method: personal_sign`,
    method: 'personal_sign',
    address: secondSampleAccount.address,
  });
});

it('removes the account with an address', async () => {
  await adapter.removeAccount(secondSampleAccount.address);
  expect(await adapter.getAccounts()).toHaveLength(1);
  expect(adapter.unwrap()).toBe(view);
});
