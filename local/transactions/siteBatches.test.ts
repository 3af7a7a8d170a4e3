import type { KeyringController } from '@nembra/keyring-controller';
import { type Hex, type Json, providerErrors, toHex } from '@nembra/primitives';
import type { TransactionControllerState } from '@nembra/transaction-controller';
import { parseEther } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { type Eip5792Messenger, getCallsStatus, processSendCalls } from '~/core/RPCMethods/eip5792';
import { crypto } from '~/platform/crypto';
import { connectToChain, type LocalWorld, startLocalWorld } from '..';
import { remoteFlags } from '../backends/flags/remoteFlags';
import { openKeyring, startWallet, type TestWalletInUse } from './startWallet';

const SITE = 'https://harbor.example';

let world: LocalWorld;
let keyring: KeyringController;
let chain: ReturnType<typeof connectToChain>;
let addresses: Hex[];
const wallets: TestWalletInUse[] = [];

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'manual' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  [keyring] = await Promise.all([openKeyring(crypto), chain.getBlockNumber()]);
  addresses = (await keyring.getAccounts()).map((address) => address.toLowerCase() as Hex);
  await Promise.all(addresses.map((address) => chain.setBalance({ address, value: parseEther('10') })));
});
afterAll(() => world.stop());
afterEach(() => {
  vi.restoreAllMocks();
  for (const wallet of wallets.splice(0)) wallet.stop();
});

function start(disk?: Partial<TransactionControllerState>): TestWalletInUse {
  const wallet = startWallet({
    worldUrl: world.url,
    keyring,
    flags: remoteFlags as unknown as Record<string, Json>,
    disk,
  });
  wallets.push(wallet);
  return wallet;
}

/** A site pays three new addresses at once, from an account that cannot do so in one transaction. */
async function ask() {
  const from = addresses.shift()!;
  const id = `order-${from}`;
  const shops = [1, 2, 3].map((place) => from.replace(/^0x.{8}/, `0x7777777${place}`) as Hex);
  const wallet = start();
  const answer = processSendCalls(
    {
      getPermittedAccountsForOrigin: () => [from],
      addTransaction: async () => undefined,
      addTransactionBatch: (request) => wallet.transactions.addTransactionBatch(request),
      isAtomicBatchSupported: async () => [],
      getDismissSmartAccountSuggestionEnabled: () => true,
      isAuxiliaryFundsSupported: () => false,
      bringInAsset: async () => true,
      validateSecurity: async () => undefined,
    },
    wallet.root as unknown as Eip5792Messenger,
    { version: '2.0.0', id, chainId: '0x1', calls: shops.map((to) => ({ to, value: toHex(7) })) },
    { id: 1, jsonrpc: '2.0', method: 'wallet_sendCalls', networkClientId: 'mainnet', origin: SITE },
  );
  answer.catch(() => undefined);
  await vi.waitFor(() => expect(wallet.approvals.state.pendingApprovals).not.toEqual({}), 30_000);
  const [question] = Object.keys(wallet.approvals.state.pendingApprovals);
  const confirm = () => void wallet.approvals.acceptRequest(question!).catch(() => undefined);
  const countPaid = async () => {
    const balances = await Promise.all(shops.map((address) => chain.getBalance({ address })));
    return balances.filter((balance) => balance > 0n).length;
  };
  return { answer, confirm, countPaid, id, wallet };
}

const readStatus = (wallet: TestWalletInUse, id: string) =>
  getCallsStatus(wallet.root as unknown as Eip5792Messenger, id, SITE).status;

const mineUntil = (expectation: () => unknown) =>
  vi.waitFor(
    async () => {
      await chain.mine({ blocks: 1 });
      await expectation();
    },
    { timeout: 20_000, interval: 200 },
  );

/** The account signs this many calls. What happens then is up to the test. */
function signOnly(count: number, then: () => Promise<never>) {
  const sign = keyring.signTransaction.bind(keyring);
  let signed = 0;
  return vi.spyOn(keyring, 'signTransaction').mockImplementation((...args) => {
    signed += 1;
    return signed > count ? then() : sign(...args);
  });
}

it.each([
  { signed: 0, status: undefined },
  { signed: 1, status: 600 },
  { signed: 2, status: 600 },
  { signed: 3, status: 200 },
])('tells a site that makes three payments what was paid when $signed are signed', async ({ signed, status }) => {
  const { answer, confirm, countPaid, id, wallet } = await ask();
  signOnly(signed, () => Promise.reject(providerErrors.userRejectedRequest()));
  confirm();
  if (signed === 0) {
    await expect(answer).rejects.toMatchObject({ code: 4001 });
    expect(wallet.transactions.state).toMatchObject({ transactions: [], transactionBatches: [] });
    return;
  }
  // No block is needed for the answer, and nothing has arrived yet.
  expect(await answer).toEqual({ id });
  expect(readStatus(wallet, id)).toBe(100);
  const seen = new Set<number>();
  await mineUntil(() => {
    seen.add(readStatus(wallet, id));
    expect(readStatus(wallet, id)).toBe(status);
  });
  expect([...seen]).toEqual([100, status]);
  expect(await countPaid()).toBe(signed);
  expect(wallet.transactions.state.transactionBatches).toMatchObject(signed < 3 ? [{ hasStopped: true }] : []);
});

it.each([
  { signed: 1, status: 600 },
  { signed: 2, status: 600 },
  { signed: 3, status: 200 },
])('sends nothing more by itself when the app ends after payment $signed of 3', async ({ signed, status }) => {
  const { answer, confirm, countPaid, id, wallet } = await ask();
  const signing = signOnly(signed, () => new Promise<never>(() => {}));
  confirm();
  await answer;
  await mineUntil(() => {
    expect(signing).toHaveBeenCalledTimes(Math.min(signed + 1, 3));
    expect(wallet.transactions.state.transactions.filter(({ submittedTime }) => submittedTime)).toHaveLength(signed);
  });
  const disk = JSON.parse(JSON.stringify(wallet.transactions.state));
  wallet.stop();
  signing.mockRestore();

  const restarted = start(disk);
  expect(restarted.transactions.state.transactionBatches).toMatchObject(signed < 3 ? [{ hasStopped: true }] : []);
  await mineUntil(() => expect(readStatus(restarted, id)).toBe(status));
  expect(await countPaid()).toBe(signed);
  for (const batch of restarted.transactions.state.transactionBatches)
    restarted.transactions.forgetStoppedBatch(batch.id);
  expect(restarted.transactions.state.transactionBatches).toEqual([]);
  expect(readStatus(restarted, id)).toBe(status);
});

it.each([
  { act: 'speedUpTransaction', status: 200, paid: 3 },
  { act: 'stopTransaction', status: 500, paid: 0 },
] as const)('counts a payment once after $act', async ({ act, status, paid }) => {
  const { answer, confirm, countPaid, id, wallet } = await ask();
  confirm();
  await answer;
  await wallet.transactions[act](wallet.transactions.state.transactions[0]!.id);
  expect(readStatus(wallet, id)).toBe(100);
  await mineUntil(() => expect(readStatus(wallet, id)).toBe(status));
  expect(await countPaid()).toBe(paid);
});
