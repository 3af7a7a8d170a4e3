import type { Hex } from '@nembra/primitives';
import {
  decodeAbiParameters,
  decodeFunctionData,
  encodeAbiParameters,
  encodeFunctionData,
  parseAbi,
  parseAbiParameters,
  zeroAddress,
} from 'viem';
import { privateKeyToAccount } from 'viem/accounts';
import { expect, it, vi } from 'vitest';
import { createRecord, playNeighbours, RECIPIENT, SENDER } from '../testSetUp';
import { hashDelegationContract } from '../utils/flags';
import { recoverAuthorizationAuthority, signAuthorizationList } from './authorizations';
import {
  ERC_7821_ABI,
  generateEIP7702BatchTransaction,
  isRedeemedWithoutDelegation,
  updateEIP7702BatchData,
} from './batchData';
import { getDelegationAddress, isAccountUpgradedToEIP7702 } from './delegation';

const CONTRACT = '0xabcdefabcdefabcdefabcdefabcdefabcdefabcd';
const network = { networkClientId: 'mainnet' };

it('encodes calls as ERC-7821 defines, and replaces single ones', () => {
  const calls = [{}, { to: RECIPIENT, value: '0x5', data: '0x12', type: 'simpleSend' }] as const;
  const decode = (data: Hex) => {
    const { args } = decodeFunctionData({ abi: ERC_7821_ABI, data });
    const [decoded] = decodeAbiParameters(parseAbiParameters('(address, uint256, bytes)[]'), args[1]);
    return { mode: args[0], calls: decoded };
  };
  expect(decode(generateEIP7702BatchTransaction(SENDER, [...calls]).data)).toEqual({
    mode: `0x01${'0'.repeat(62)}`,
    calls: [
      [zeroAddress, 0n, '0x'],
      [RECIPIENT, 5n, '0x12'],
    ],
  });
  expect(decode(generateEIP7702BatchTransaction(SENDER, [...calls], { atomic: false }).data).mode).toMatch(
    /^0x0101000/,
  );

  const update = (...indices: number[]) =>
    updateEIP7702BatchData({
      from: SENDER,
      transactions: [...calls],
      updates: indices.map((transactionIndex) => ({ transactionIndex, transactionData: '0x34' })),
    });
  expect(update(1).nestedTransactions).toEqual([{}, { ...calls[1], data: '0x34' }]);
  expect(() => update(0, 0)).toThrow('Duplicate nested transaction index - 0');
  expect(() => update(3)).toThrow('Nested transaction not found with index - 3');
});

const DELEGATIONS = parseAbiParameters('(address, address, bytes32, (address, bytes, bytes)[], uint256, bytes)[]');
const encodeDelegations = (count: number) => {
  const delegation = [RECIPIENT, SENDER, `0x${'f'.repeat(64)}`, [], 1n, '0x12'] as const;
  return encodeAbiParameters(DELEGATIONS, [Array.from({ length: count }, () => delegation)]);
};

it.each([
  { name: 'what others have granted', contexts: [encodeDelegations(1), encodeDelegations(2)], runsOwnCalls: false },
  { name: 'nothing', contexts: [encodeDelegations(1), '0x'], runsOwnCalls: true },
  { name: 'an empty list', contexts: [encodeDelegations(0)], runsOwnCalls: true },
] as const)('the delegation manager runs the sender’s own calls for $name: $runsOwnCalls', (given) => {
  const abi = parseAbi(['function redeemDelegations(bytes[], bytes32[], bytes[])']);
  const data = encodeFunctionData({ abi, args: [given.contexts, [], []] });
  expect(isRedeemedWithoutDelegation(data)).toBe(given.runsOwnCalls);
});

it('signs the unsigned authorizations, each with the nonce that the account has by then', async () => {
  const account = privateKeyToAccount(`0x${'01'.repeat(32)}`);
  const { root, messenger } = playNeighbours();
  const sign = vi.fn(async ({ contractAddress, chainId, nonce }) => {
    const { r, s, yParity } = await account.signAuthorization({ address: contractAddress, chainId, nonce });
    return `${r}${s.slice(2)}0${yParity}`;
  });
  root.answer({ 'KeyringController:signEip7702Authorization': sign });
  const signedBefore = { address: CONTRACT, chainId: '0x1', nonce: '0x0', r: '0x1', s: '0x1', yParity: '0x0' } as const;
  const signed = await signAuthorizationList({
    authorizationList: [
      { address: CONTRACT },
      signedBefore,
      { address: CONTRACT },
      { address: CONTRACT, nonce: '0x99' },
    ],
    messenger,
    transactionMeta: createRecord({ txParams: { nonce: '0x5' } }),
  });
  expect(signed.map(({ nonce }) => nonce)).toEqual(['0x6', '0x0', '0x8', '0x99']);
  expect(sign).toHaveBeenCalledTimes(3);
  expect(await recoverAuthorizationAuthority(signed[0]!)).toBe(account.address.toLowerCase());
  expect(await recoverAuthorizationAuthority({ ...signedBefore, r: '0x0' })).toBeUndefined();
});

it.each([
  { name: 'a delegation in capitals', code: `0xEF0100${CONTRACT.slice(2).toUpperCase()}`, address: CONTRACT },
  { name: 'a contract that begins like one', code: `0xef0100${CONTRACT.slice(2)}00`, address: undefined },
  { name: 'no code', code: '0x', address: undefined },
])('reads $name', async ({ code, address }) => {
  const { messenger } = playNeighbours({ answers: { eth_getCode: code } });
  expect(await getDelegationAddress(SENDER, { messenger, ...network })).toBe(address);
});

it('accepts a contract only for the chain and with the signature of the built-in key', async () => {
  const signer = privateKeyToAccount(`0x${'02'.repeat(32)}`);
  const sign = (chainId: Hex) => signer.sign({ hash: hashDelegationContract({ address: CONTRACT, chainId }) });
  const ask = async (chainId: Hex, publicKey: Hex) => {
    const { messenger } = playNeighbours({
      answers: { eth_getCode: `0xef0100${CONTRACT.slice(2)}` },
      flags: { eip7702: { contracts: { '0x1': [{ address: CONTRACT, signature: await sign(chainId) }] } } },
    });
    return isAccountUpgradedToEIP7702({ address: SENDER, chainId: '0x1', publicKey, messenger, ...network });
  };
  const delegated = { delegationAddress: CONTRACT };
  expect(await ask('0x1', signer.publicKey)).toEqual({ ...delegated, isSupported: true });
  expect(await ask('0x2', signer.publicKey)).toEqual({ ...delegated, isSupported: false });
  expect(await ask('0x1', privateKeyToAccount(`0x${'03'.repeat(32)}`).publicKey)).toEqual({
    ...delegated,
    isSupported: false,
  });
});
