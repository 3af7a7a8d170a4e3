/*
 * Checks the signers through SimpleKeyring, so importing, account lookup and hashing are covered
 * together. Expected results come from two sources: fixed vectors, and a viem account that holds
 * the same key. Comparing whole signatures works because ECDSA here is deterministic (RFC 6979):
 * the same key and hash give the same bytes. The last tests cover absent structs and input that
 * must be refused.
 */
import type { Hex } from '@nembra/primitives';
import { createSampleAccount } from '@nembra/test-kit';
import { keccak256, parseTransaction, serializeTransaction, type TransactionSerializable, toHex } from 'viem';
import { privateKeyToAccount } from 'viem/accounts';
import { describe, expect, it } from 'vitest';
import { SimpleKeyring } from '../index';

/**
 * The key and the recipient belong to the EIP-155 example, so the expected raw transaction below
 * holds only for these values.
 */
const KEY = '0x4646464646464646464646464646464646464646464646464646464646464646';
const CONTRACT = '0x3535353535353535353535353535353535353535';

/**
 * Gives every test its own keyring with one imported key, and a viem account of that key as the
 * independent reference.
 */
async function hold(privateKey: Hex) {
  const keyring = new SimpleKeyring();
  const address = keyring.importPrivateKey(privateKey);
  return { keyring, address, reference: privateKeyToAccount(privateKey) };
}

/**
 * The domain type is spelled out here, so it takes precedence over the one that withDomainType
 * derives. The order of the fields matters, because it enters both the type hash and the encoded
 * values.
 */
const mail = {
  types: {
    EIP712Domain: [
      { name: 'name', type: 'string' },
      { name: 'version', type: 'string' },
      { name: 'chainId', type: 'uint256' },
      { name: 'verifyingContract', type: 'address' },
    ],
    Person: [
      { name: 'name', type: 'string' },
      { name: 'wallet', type: 'address' },
    ],
    Mail: [
      { name: 'from', type: 'Person' },
      { name: 'to', type: 'Person' },
      { name: 'contents', type: 'string' },
    ],
  },
  primaryType: 'Mail' as const,
  domain: {
    name: 'Ether Mail',
    version: '1',
    chainId: 1,
    verifyingContract: '0xCcCCccccCCCCcCCCCCCcCcCccCcCCCcCcccccccC' as const,
  },
  message: {
    from: { name: 'Cow', wallet: '0xCD2a3d9F938E13CD947Ec05AbC7FE734Df8DD826' },
    to: { name: 'Bob', wallet: '0xbBbBBBBbbBBBbbbBbbBbbbbBBbBbbbbBbBbbBBbB' },
    contents: 'Hello, Bob!',
  },
};

describe('published test vectors', () => {
  it('EIP-155 transaction', async () => {
    const { keyring, address } = await hold(KEY);
    const signed = await keyring.signTransaction(address, {
      type: 'legacy',
      chainId: 1,
      nonce: 9,
      gasPrice: 20n * 10n ** 9n,
      gas: 21_000n,
      to: CONTRACT,
      value: 10n ** 18n,
    });
    // In the raw transaction the byte 0x25 before r is v: signTransaction returns 27 for recovery
    // 0, and the serializer turns it into 1 * 2 + 35 + 0 = 37 for chain 1.
    expect(serializeTransaction(signed)).toBe(
      '0xf86c098504a817c800825208943535353535353535353535353535353535353535880de0b6b3a76400008025a028ef61340bd939bc2195fe537567866003e1a15d3c71ff63e1590620aa636276a067cbe9d8997f761aecb703304b3800ccf555c9f3dc64214b297fb1966a3b6d83',
    );
  });

  it('EIP-712 mail', async () => {
    const { keyring, address } = await hold(keccak256(toHex('cow')));
    const signature =
      '0x4355c47d63924e8a72e509b65029052eb6c299d53a04e167c5775fd466751c9d07299936d304c153f6443dfa05f40ff007d72911b6f72307f996231605b915621c';
    // V3 and V4 agree on this message because it has neither lists nor absent structs, the two
    // cases that they treat differently.
    expect(await keyring.signTypedData(address, mail, { version: 'V3' })).toBe(signature);
    expect(await keyring.signTypedData(address, mail, { version: 'V4' })).toBe(signature);
  });

  it('personal message', async () => {
    const { keyring, address } = await hold('0x4c0883a69102937d6231471b5dbb6204fe5129617082792ae468d01a3f362318');
    const signature =
      '0xb91467e570a6466aa9e9876cbcd013baba02900b8979d43fe208a4a4f339f5fd6007e74cd82e037b800186422fc2da167c747ef045e5d18a5f5d4300f8e1a0291c';
    // The text and its hex form must give one signature: signPersonalMessage reads the hex as the
    // same nine bytes, so the length in the EIP-191 prefix is also the same. The final byte 1c is
    // 28, which is 27 plus recovery 1.
    expect(await keyring.signPersonalMessage(address, 'Some data')).toBe(signature);
    expect(await keyring.signPersonalMessage(address, toHex('Some data'))).toBe(signature);
  });

  // V1 hashes the packed names and the packed values apart, then both hashes together. In the
  // second case the names form the text "string messageuint8 value", and the number 10 takes a
  // single byte, 0a, not a 32-byte word.
  it.each([
    {
      data: [{ type: 'string', name: 'message', value: 'Hi, Alice!' }],
      hash: '0x14b9f24872e28cc49e72dc104d7380d8e0ba84a3fe2e712704bcac66a5702bd5',
    },
    {
      data: [
        { type: 'string', name: 'message', value: 'Hi, Alice!' },
        { type: 'uint8', name: 'value', value: 10 },
      ],
      hash: '0xf7ad23226db5c1c00ca0ca1468fd49c8f8bbc1489bc1c382de5adc557a69c229',
    },
  ])('version 1 typed data of $data.length values', async ({ data, hash }) => {
    const { keyring, address, reference } = await hold(KEY);
    // These vectors are hashes, not signatures, so the reference account signs the hash directly.
    expect(await keyring.signTypedData(address, data, { version: 'V1' })).toBe(
      await reference.sign({ hash: hash as Hex }),
    );
  });
});

describe('compared with viem', () => {
  const common = { chainId: 59_144, nonce: 0, gas: 90_000n, to: CONTRACT, value: 1n, data: '0xabcdef' } as const;
  const accessList = [{ address: CONTRACT, storageKeys: [toHex(1, { size: 32 })] }] as const;

  // The last case overrides the shared recipient with undefined, which makes it a contract
  // creation, and it also leaves out the priority fee.
  it.each<TransactionSerializable>([
    { ...common, type: 'legacy', gasPrice: 7n },
    { ...common, type: 'eip2930', gasPrice: 7n, accessList },
    { ...common, type: 'eip1559', maxFeePerGas: 9n, maxPriorityFeePerGas: 1n },
    { ...common, type: 'eip1559', maxFeePerGas: 9n, to: undefined },
  ])('a transaction of type $type', async (transaction) => {
    const { keyring, address, reference } = await hold(KEY);
    const expected = await reference.signTransaction(transaction);
    const signed = await keyring.signTransaction(address, transaction);
    expect(serializeTransaction(signed)).toBe(expected);
    // Parsing the raw transaction brings back r, s and yParity. Signing it again gives the same
    // result only if these are dropped before hashing.
    const resigned = await keyring.signTransaction(address, parseTransaction(expected) as TransactionSerializable);
    expect(serializeTransaction(resigned)).toBe(expected);
  });

  it('an authorization, and the transaction that contains it', async () => {
    const { keyring, address, reference } = await hold(KEY);
    const authorization = await reference.signAuthorization({ chainId: 1, contractAddress: CONTRACT, nonce: 0 });
    // The keyring takes the authorization as a tuple of chain id, contract and nonce, whereas viem
    // takes an object. The expected string is r, s and the parity as one byte.
    const signature = await keyring.signEip7702Authorization(address, [1, CONTRACT, 0]);
    expect(signature).toBe(
      `${authorization.r}${authorization.s.slice(2)}${toHex(authorization.yParity!, { size: 1 }).slice(2)}`,
    );
    // The authorization is for chain 1 and the transaction for chain 59144. They are signed
    // separately, so the chain ids need not match for this comparison.
    const transaction = { ...common, type: 'eip7702', maxFeePerGas: 9n, authorizationList: [authorization] } as const;
    const signed = await keyring.signTransaction(address, transaction);
    expect(serializeTransaction(signed)).toBe(await reference.signTransaction(transaction));
  });

  it('typed data with lists, bytes, negative numbers and a domain without a type', async () => {
    const { keyring, address, reference } = await hold(KEY);
    // The domain has no type of its own, so one is derived from the fields present: name, chainId
    // and salt, in that order. The type int16[2][] is taken apart from its right end: a list of
    // any length whose items are pairs. The limit is 2^256 - 1, the largest uint256, given as a
    // string because a number could not hold it exactly.
    const data = {
      types: {
        Order: [
          { name: 'parts', type: 'Part[]' },
          { name: 'grid', type: 'int16[2][]' },
          { name: 'note', type: 'bytes' },
          { name: 'mark', type: 'bytes4' },
          { name: 'isOpen', type: 'bool' },
          { name: 'limit', type: 'uint256' },
        ],
        Part: [{ name: 'owners', type: 'address[]' }],
      },
      primaryType: 'Order' as const,
      domain: { name: 'Shop', chainId: 10, salt: toHex(5, { size: 32 }) },
      message: {
        parts: [{ owners: [CONTRACT] }, { owners: [] }],
        grid: [[-1, 2]],
        note: '0x00ff',
        mark: '0x01020304',
        isOpen: true,
        limit: '115792089237316195423570985008687907853269984665640564039457584007913129639935',
      },
    };
    const expected = await reference.signTypedData(data as never);
    expect(await keyring.signTypedData(address, data, { version: 'V4' })).toBe(expected);
    // The first field, parts, is already a list, which V3 refuses.
    await expect(keyring.signTypedData(address, data, { version: 'V3' })).rejects.toThrow('use V4');
  });
});

it('accepts an absent struct in version 4', async () => {
  const { keyring, address } = await hold(KEY);
  const family = (mother: unknown) => ({
    types: {
      Person: [
        { name: 'name', type: 'string' },
        { name: 'mother', type: 'Person' },
      ],
    },
    primaryType: 'Person',
    domain: {},
    message: { name: 'Jon', mother },
  });
  const sign = (mother: unknown) => keyring.signTypedData(address, family(mother), { version: 'V4' });
  // Both null and undefined are encoded as 32 zero bytes.
  expect(await sign(null)).toBe(await sign(undefined));
  // A mother who is present is encoded as the hash of her struct, even though her own mother is
  // absent, so the signatures must differ.
  expect(await sign({ name: 'Lyanna', mother: null })).not.toBe(await sign(null));
});

// 2 ** 60 is above 2^53 - 1, the largest safe integer. A missing value is refused even in V4,
// where only structs may be absent. A uint8 ends at 255, a limit that viem's encoder checks.
// Person is not among the types, so it is treated as a basic type and matches none.
it.each([
  { what: 'a number that JSON has rounded', field: 'uint256', value: 2 ** 60 },
  { what: 'a missing value', field: 'uint256', value: undefined },
  { what: 'a number out of its range', field: 'uint8', value: 256 },
  { what: 'an unknown type', field: 'Person', value: { name: 'Jon' } },
])('does not sign typed data with $what', async ({ field, value }) => {
  const { keyring, address } = await hold(KEY);
  const data = {
    types: { Order: [{ name: 'value', type: field }] },
    primaryType: 'Order',
    domain: {},
    message: { value },
  };
  await expect(keyring.signTypedData(address, data, { version: 'V4' })).rejects.toThrow();
});

it('refuses transactions that are valid on every chain, and accounts that it does not hold', async () => {
  const { keyring, address } = await hold(KEY);
  // The expected words are part of the error message, so a failure for another reason does not
  // pass.
  await expect(keyring.signTransaction(address, { type: 'legacy', nonce: 1 })).rejects.toThrow('every chain');
  await expect(keyring.signPersonalMessage(createSampleAccount().address, 'hi')).rejects.toThrow('no account');
});
