import type { Hex } from '@nembra/primitives';
import { readApproval, type TransactionMeta } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi, numberToHex, parseAbi } from 'viem';
import { expect, it, onTestFinished } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { listAllowances, readAllowance } from './openAllowances';

const from = '0x00000000000000000000000000000000000000a1';
const token = '0x00000000000000000000000000000000000000b1';
const service = '0x00000000000000000000000000000000000000c1';
const permit2 = '0x000000000022d473030f116ddee9f6b43ac78ba3';

const approve = (spender: Hex, amount: bigint) => ({
  to: token as Hex,
  data: encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, amount] }),
});
const step = (txParams: object, changes: Partial<TransactionMeta> = {}) =>
  ({ chainId: '0x1', status: 'confirmed', txParams: { from, ...txParams }, ...changes }) as TransactionMeta;

it('lists each allowance of a payment once, also within a batch, with the call that revokes it', () => {
  const batch = step(
    { to: from },
    { nestedTransactions: [approve(service, 50n), { to: service, data: '0x12345678' }] },
  );
  const [given, ...others] = listAllowances([batch, step(approve(service, 7n)), step(approve(permit2, 7n))]);
  expect(given).toMatchObject({ owner: from, spender: service, token });
  expect(readApproval(given?.revocation)).toMatchObject({ spender: service, value: 0n });
  expect(others).toEqual([]);
  expect(listAllowances([step(approve(service, 0n)), step(approve(service, 7n), { status: 'submitted' })])).toEqual([]);
});

it('revokes an allowance that was raised by setting it to zero', () => {
  const abi = parseAbi(['function increaseAllowance(address, uint256)']);
  const [given] = listAllowances([step({ to: token, data: encodeFunctionData({ abi, args: [service, 50n] }) })]);
  expect(given?.revocation).toEqual(approve(service, 0n));
});

it('reads an allowance at Permit2 there, until it expires', async () => {
  const abi = parseAbi([
    'function approve(address token, address spender, uint160 amount, uint48 expiration)',
    'function allowance(address owner, address token, address spender)',
  ]);
  const data = encodeFunctionData({ abi, functionName: 'approve', args: [token, service, 50n, 1_000] });
  const [given] = listAllowances([step({ to: permit2, data })]);
  expect(given).toMatchObject({ token, spender: service, revocation: { to: permit2 } });
  expect(readApproval(given?.revocation)).toMatchObject({ tokenAddress: token, spender: service, value: 0n });

  let timestamp = 1_000;
  const asked = encodeFunctionData({ abi, functionName: 'allowance', args: [from, token, service] });
  const request = async ({ method, params }: { method: string; params: [{ to: Hex; data: Hex }] }) => {
    if (method === 'eth_getBlockByNumber') return { timestamp: numberToHex(timestamp) };
    const isRight = params[0].to.toLowerCase() === permit2 && params[0].data === asked;
    return `0x${[isRight ? 50 : 0, 1_000, 3].map((value) => value.toString(16).padStart(64, '0')).join('')}`;
  };
  const getNetworkClientById = () => ({ provider: { request } });
  EngineHolder.hold({ context: { NetworkController: { getNetworkClientById } } } as never);
  onTestFinished(() => EngineHolder.hold(undefined));
  expect(await readAllowance(given!)).toBe('50');
  timestamp = 1_001;
  expect(await readAllowance(given!)).toBe('0');
});
