import { KeyringTypes } from '@nembra/keyring-controller';
import type { InternalAccount } from '@nembra/primitives';
import {
  createSampleAccount,
  sampleAccount,
  sampleSolanaAccount,
  sampleStellarAccount,
  secondSampleAccount,
  TEST_ENTROPY_SOURCE,
  thirdSampleAccount,
} from '@nembra/test-kit';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import {
  cacheENSName,
  getAddressAccountType,
  getInternalAccountByAddress,
  getLabelTextByInternalAccount,
  isDefaultAccountName,
  isHardwareAccount,
  isQRHardwareAccount,
  isValidAddressInputViaQRCode,
  renderAccountName,
} from './index';

const SECOND_PHRASE = '01JSECONDPHRASE';
const hd = (id: string, ...accounts: string[]) => ({ type: KeyringTypes.hd, accounts, metadata: { id, name: '' } });
const other = (type: string, ...accounts: string[]) => ({ type, accounts, metadata: { id: type, name: '' } });

function hold(keyrings: object[]) {
  const AccountsController = {
    state: {
      internalAccounts: { accounts: { [sampleAccount.id]: sampleAccount } },
      accountIdByAddress: { [sampleAccount.address.toLowerCase()]: sampleAccount.id },
    },
  };
  const NetworkController = {
    state: { selectedNetworkClientId: 'mainnet' },
    getNetworkClientById: () => ({ configuration: { chainId: '0x1' } }),
  };
  const context = { AccountsController, KeyringController: { state: { keyrings } }, NetworkController };
  EngineHolder.hold({ context } as unknown as RunningEngine);
}

beforeEach(() =>
  hold([
    hd(TEST_ENTROPY_SOURCE, sampleAccount.address.toLowerCase()),
    other(KeyringTypes.qr, secondSampleAccount.address),
    hd(SECOND_PHRASE),
  ]),
);
afterEach(() => EngineHolder.hold(undefined));

const from = (type: string, entropySource?: string): InternalAccount =>
  createSampleAccount({ options: entropySource ? { entropySource } : {}, metadata: { keyring: { type } } });

it('tells where an account comes from', () => {
  const label = getLabelTextByInternalAccount;
  expect(label(from(KeyringTypes.hd, SECOND_PHRASE))).toBe('Recovery phrase 2');
  expect(label(from(KeyringTypes.moxel, SECOND_PHRASE))).toBe('Recovery phrase 2');
  expect(label(from(KeyringTypes.moxel))).toBe('Moxel');
  expect(label(from(KeyringTypes.simple))).toBe('Imported');
  expect(label(from(KeyringTypes.money))).toBeNull();
  hold([hd(TEST_ENTROPY_SOURCE)]);
  expect(label(from(KeyringTypes.hd, TEST_ENTROPY_SOURCE))).toBeNull();
});

it('finds the keyring of an address in any case', () => {
  expect(getInternalAccountByAddress(sampleAccount.address)).toBe(sampleAccount);
  expect(getAddressAccountType(sampleAccount.address)).toBe('Nembra');
  expect(getAddressAccountType(`eip155:1:${secondSampleAccount.address.toLowerCase()}`)).toBe('QR Hardware');
  expect(isQRHardwareAccount(secondSampleAccount.address.toLowerCase())).toBe(true);
  expect(isHardwareAccount(secondSampleAccount.address, [KeyringTypes.ledger])).toBe(false);
  // The recovery phrase signs for every account that it derives, even if a hardware device also holds the account.
  hold([other(KeyringTypes.ledger, sampleAccount.address), hd(SECOND_PHRASE, sampleAccount.address)]);
  expect(isHardwareAccount(sampleAccount.address)).toBe(false);
  const { address } = thirdSampleAccount;
  expect(() => getAddressAccountType(address)).toThrow(`The address: ${address} is not imported`);
  expect(() => getAddressAccountType('0x12')).toThrow('Invalid address: 0x12');
});

const { address } = sampleAccount;
const misread = address.replace('f39F', 'F39F');

it.each([
  [address, true],
  [address.toLowerCase(), true],
  [`ethereum:${address}@137?value=1e18`, true],
  [sampleStellarAccount.address, true],
  [misread, false],
  [`ethereum:${misread}@1`, false],
  [`https://ethereum.org/${address}`, false],
  ['', false],
])('the scanned text %s can be sent to: %s', (text, isAccepted) => {
  expect(isValidAddressInputViaQRCode(text)).toBe(isAccepted);
});

it('shows names', () => {
  expect(renderAccountName(address.toLowerCase(), [sampleSolanaAccount, sampleAccount])).toBe('Account 1');
  expect(renderAccountName(address.toLowerCase(), [])).toBe('0xf39F…2266');
  cacheENSName(address, '0x1', 'harbor.eth');
  expect(renderAccountName(address.toLowerCase(), [sampleAccount])).toBe('harbor.eth');
  const named = { ...sampleAccount, metadata: { ...sampleAccount.metadata, name: 'Savings' } };
  expect(renderAccountName(address, [named])).toBe('Savings');
  expect(
    ['Account 12', 'Imported account 1', 'Savings 1', 'Account', 'Savings account 1'].map(isDefaultAccountName),
  ).toEqual([true, true, false, false, false]);
});
