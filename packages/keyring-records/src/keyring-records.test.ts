/*
 * Feeds the record schemas valid values and near misses, and checks what they accept, refuse or
 * repair. Most cases are rows of one table, which pairs a schema with a list of values to accept
 * and a list to refuse. The helper `failure` turns a throw of `assertStruct` into its message, so
 * a row can compare results as plain values. The last two tests look at the wording of an error,
 * and at how `readKeyringTransactions` repairs text that a Moxel supplies.
 */
import { SolScope } from '@nembra/primitives';
import { sampleAccount, sampleSolanaAccount, sampleStellarAccount } from '@nembra/test-kit';
import type * as v from 'valibot';
import { expect, it } from 'vitest';
import {
  AccountCreatedEventStruct,
  AssetStruct,
  assertStruct,
  CreateAccountOptionsStruct,
  DerivationPathStruct,
  KeyringAccountStruct,
  KeyringRequestStruct,
  KeyringResponseStruct,
  readKeyringTransactions,
  SolAddressStruct,
  SolDataAccountStruct,
  TrxAddressStruct,
  XlmAccountStruct,
  XlmAddressStruct,
} from './index';

/**
 * The account schemas are strict, so `metadata` has to go before the samples pass. The untouched
 * `sampleAccount` serves below as a value to refuse.
 */
const { metadata: _, ...account } = sampleAccount;
const { metadata: __, ...solanaAccount } = sampleSolanaAccount;
const { metadata: ___, ...stellarAccount } = sampleStellarAccount;
/**
 * An account without `scopes` is refused as an account, but still accepted inside the event of a
 * new account.
 */
const { scopes: ____, ...accountV1 } = account;
const SOL = solanaAccount.address;
const XLM = stellarAccount.address;
const id = account.id;
const request = { id, scope: '', account: id, origin: 'nembra', request: { method: 'eth_sign' } };

const failure = (value: unknown, struct: v.GenericSchema): string | undefined => {
  try {
    assertStruct(value, struct);
  } catch (error) {
    return (error as Error).message;
  }
};

// The Solana row tries both sides of the length limit: 32 characters pass, while 31 and 45 do not.
it.each<[string, v.GenericSchema, unknown[], unknown[]]>([
  ['an account', KeyringAccountStruct, [account, solanaAccount], [accountV1, { ...account, id: '1' }, sampleAccount]],
  ['a Solana account', SolDataAccountStruct, [solanaAccount], [account, { ...solanaAccount, scopes: [] }]],
  ['a Stellar account', XlmAccountStruct, [stellarAccount], [{ ...stellarAccount, methods: ['signIn'] }]],
  ['a Solana address', SolAddressStruct, [SOL, SOL.slice(0, 32)], [SOL.slice(0, 31), `${SOL}${SOL}`.slice(0, 45)]],
  ['a Tron address', TrxAddressStruct, [`T${'a'.repeat(33)}`], [`A${'a'.repeat(33)}`, `T${'a'.repeat(32)}`]],
  ['a Stellar address', XlmAddressStruct, [XLM], [XLM.toLowerCase()]],
  ['a path', DerivationPathStruct, ["m/44'/60'/0'/0/0"], ['m', "44'/60'", 'm/x', 'm/']],
  ['a request', KeyringRequestStruct, [request, { ...request, originMetadata: null }], [{ ...request, extra: 1 }]],
  ['a response', KeyringResponseStruct, [{ pending: true }, { pending: false, result: null }], [{ pending: false }]],
  [
    'an asset',
    AssetStruct,
    [{ fungible: true, type: 'eip155:1/slip44:60', amount: '1.5', unit: 'ETH' }],
    [{ type: 'eip155:1/slip44:60', amount: '1.5', unit: 'ETH' }, 'ETH', { fungible: false }],
  ],
  [
    'the options of a new account',
    CreateAccountOptionsStruct,
    [
      { type: 'custom', addressIndex: 3 },
      { type: 'bip44:derive-index', entropySource: 'a', groupIndex: 0 },
    ],
    [{ type: 'bip44:derive-index', entropySource: 'a', groupIndex: 0, more: 1 }, { type: 'other' }],
  ],
  [
    'the event of a new account',
    AccountCreatedEventStruct,
    [account, accountV1].map((either) => ({ method: 'notify:accountCreated', params: { account: either } })),
    [{ method: 'notify:accountCreated', params: {} }],
  ],
])('accepts %s, and refuses similar values', (_what, struct, valid, invalid) => {
  // Comparing lists of messages, not booleans, makes a failed run show why a valid value was
  // refused.
  expect(valid.map((value) => failure(value, struct))).toEqual(valid.map(() => undefined));
  for (const value of invalid) expect(failure(value, struct)).toBeDefined();
});

it('names the invalid field, but not its value', () => {
  // The key sits in an array, so its type is wrong. The message may name the field and the
  // expected type, but must not repeat the key.
  const options = { type: 'private-key:import', privateKey: ['5ecre7'], encoding: 'hexadecimal' };
  expect(failure(options, CreateAccountOptionsStruct)).toBe('privateKey: expected string');
});

it('removes a text in place of an address, and shortens a very long name', () => {
  const asset = {
    fungible: true,
    type: `${SolScope.Mainnet}/token:${SOL}`,
    unit: 'A\u202e'.repeat(10_000),
    amount: '1',
  };
  // The second address contains spaces and punctuation, so it becomes an empty string while its
  // participant stays in the list.
  const from = [SOL, 'Your wallet. Call us!'].map((address) => ({ address, asset }));
  const told = { id: '5', chain: SolScope.Mainnet, account: sampleAccount.id, status: 'confirmed', timestamp: 1, from };
  const [transaction] = readKeyringTransactions([told]);
  expect(transaction?.from.map(({ address }) => address)).toEqual([SOL, '']);
  expect(transaction?.from[0]?.asset?.unit).toMatch(/^A{1,200}$/);
});
