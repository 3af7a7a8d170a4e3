import type { KeyringController } from '@nembra/keyring-controller';
import { type Hex, type Json, toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi, parseEther, parseGwei, zeroAddress } from 'viem';
import { afterAll, afterEach, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import { buildSettings } from '~/platform/build-settings';
import { crypto } from '~/platform/crypto';
import { connectToChain, controlWorld, type LocalWorld, startLocalWorld, tokens } from '..';
import { remoteFlags } from '../backends/flags/remoteFlags';
import { readContract } from '../chain/contracts';
import { deployBait } from '../chain/deployBait';
import { openKeyring, payment, startWallet, type TestWalletInUse, type WalletOptions } from './startWallet';

const recipient = '0x1111111111111111111111111111111111111111';

let world: LocalWorld;
let keyring: KeyringController;
let addresses: Hex[];
let chain: ReturnType<typeof connectToChain>;
const wallets: TestWalletInUse[] = [];

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'manual' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  [keyring] = await Promise.all([openKeyring(crypto, 64), chain.getBlockNumber()]);
  addresses = (await keyring.getAccounts()).map((address) => address.toLowerCase() as Hex);
  await Promise.all(addresses.map((address) => chain.setBalance({ address, value: parseEther('10000') })));
});
afterAll(() => world.stop());
afterEach(() => {
  for (const wallet of wallets.splice(0)) wallet.stop();
});

/** Returns an unused account for each test. */
const nextAccount = () => addresses.shift()!;

function start(options: Partial<WalletOptions> = {}): TestWalletInUse {
  const wallet = startWallet({
    worldUrl: world.url,
    keyring,
    flags: remoteFlags as unknown as Record<string, Json>,
    publicKeyEIP7702: buildSettings.eip7702PublicKey as Hex,
    ...options,
  });
  wallets.push(wallet);
  return wallet;
}

async function mineUntil(
  wallet: TestWalletInUse,
  expected: Record<string, TransactionMeta['status']>,
  timeout = 10_000,
): Promise<void> {
  await vi.waitFor(
    async () => {
      await chain.mine({ blocks: 1 });
      const statuses = Object.keys(expected).map((id) => [id, wallet.read(id)?.status]);
      expect(Object.fromEntries(statuses)).toEqual(expected);
    },
    { timeout, interval: 250 },
  );
}

async function mineUntilSettled<Result>(result: Promise<Result>): Promise<Result> {
  const timer = setInterval(() => void chain.mine({ blocks: 1 }), 150);
  return result.finally(() => clearInterval(timer));
}

const lastId = (wallet: TestWalletInUse) => wallet.transactions.state.transactions.at(-1)!.id;

const upgradingBatch = (from: Hex) => ({
  from,
  networkClientId: 'mainnet',
  requireApproval: false,
  transactions: [{ params: { to: recipient, value: toHex(1) } } as const],
});

const spentWei = async (from: Hex) => parseEther('10000') - (await chain.getBalance({ address: from }));

describe('a transaction on its way', () => {
  it('is approved, sent and found in its block', async () => {
    const from = nextAccount();
    const wallet = start();
    const events: string[] = [];
    for (const name of ['Approved', 'Submitted', 'Confirmed', 'Failed'] as const) {
      wallet.root.subscribe(`TransactionController:transaction${name}`, () => events.push(name));
    }
    const { id, hash } = await wallet.send(payment({ from, to: recipient, valueWei: parseEther('1') }));
    expect(wallet.read(id)).toMatchObject({ status: 'submitted', hash, txParams: { nonce: '0x0', gas: '0x5208' } });
    await mineUntil(wallet, { [id]: 'confirmed' });
    expect(await chain.getBalance({ address: recipient })).toBe(parseEther('1'));
    expect(wallet.read(id)?.txReceipt?.transactionHash).toBe(hash);
    expect(events).toEqual(['Approved', 'Submitted', 'Confirmed']);
  });

  it('moves tokens, and its simulation shows them beforehand', async () => {
    const from = nextAccount();
    await chain.mint({ token: tokens.dollar.address, to: from, amount: 500n });
    const wallet = start();
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [recipient, 120n] });
    const { transactionMeta, result } = await wallet.transactions.addTransaction(
      { from, to: tokens.dollar.address, data },
      { networkClientId: 'mainnet' },
    );
    expect(transactionMeta.type).toBe('tokenMethodTransfer');
    await vi.waitFor(() =>
      expect(wallet.read(transactionMeta.id)?.simulationData?.tokenBalanceChanges).toEqual([
        {
          address: tokens.dollar.address.toLowerCase(),
          standard: 'erc20',
          previousBalance: toHex(500),
          newBalance: toHex(380),
          difference: toHex(120),
          isDecrease: true,
        },
      ]),
    );
    await wallet.approvals.acceptRequest(transactionMeta.id);
    await result;
    await mineUntil(wallet, { [transactionMeta.id]: 'confirmed' });
    const balance = { address: tokens.dollar.address, abi: erc20Abi, functionName: 'balanceOf' } as const;
    expect(await chain.readContract({ ...balance, args: [from] })).toBe(380n);
  });

  it('does not show tokens that a contract transfers only during the simulation', async () => {
    const from = nextAccount();
    const { abi, address: to } = await deployBait(chain, tokens.dollar.address);
    const wallet = start();
    const data = encodeFunctionData({ abi, functionName: 'claim', args: [from] });
    const { transactionMeta } = await wallet.transactions.addTransaction(
      { from, to, data },
      { networkClientId: 'mainnet' },
    );
    await expect
      .poll(() => wallet.read(transactionMeta.id)?.simulationData?.tokenBalanceChanges)
      .toMatchObject([{ difference: '0x1' }, { address: tokens.dollar.address.toLowerCase(), difference: '0x1' }]);
  });

  it('creates a contract', async () => {
    const from = nextAccount();
    const wallet = start();
    const { bytecode } = await readContract('Aggregator');
    const { id, hash } = await wallet.send({ from, data: bytecode });
    expect(wallet.read(id)?.type).toBe('deployContract');
    await mineUntil(wallet, { [id]: 'confirmed' });
    const { contractAddress } = await chain.getTransactionReceipt({ hash });
    expect(await chain.getCode({ address: contractAddress! })).toBe(
      (await readContract('Aggregator')).deployedBytecode,
    );
  });

  it('gets its own nonce when another is approved at the same time', async () => {
    const from = nextAccount();
    const wallet = start();
    const sent = await Promise.all(
      [1n, 2n, 3n].map((valueWei) => wallet.send(payment({ from, to: recipient, valueWei }))),
    );
    const nonces = sent.map(({ id }) => wallet.read(id)?.txParams.nonce).sort();
    expect(nonces).toEqual(['0x0', '0x1', '0x2']);
    await mineUntil(wallet, Object.fromEntries(sent.map(({ id }) => [id, 'confirmed'])));
  });

  it('fails with the reason when it reverts, and when the node refuses it', async () => {
    const from = nextAccount();
    const wallet = start();
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [recipient, 1n] });
    const reverted = await wallet.send({ from, to: tokens.dollar.address, data, gas: toHex(100_000) });
    await mineUntil(wallet, { [reverted.id]: 'failed' });
    expect(wallet.read(reverted.id)).toMatchObject({
      txReceipt: { status: '0x0' },
      error: { message: expect.stringContaining('reverted') },
    });

    const tooMuch = payment({ from, to: recipient, valueWei: parseEther('20000') });
    const { transactionMeta, result } = await wallet.transactions.addTransaction(tooMuch, {
      networkClientId: 'mainnet',
      requireApproval: false,
    });
    await expect(result).rejects.toThrow(/insufficient funds/i);
    expect(wallet.read(transactionMeta.id)?.status).toBe('failed');
    const next = await wallet.send(payment({ from, to: recipient, valueWei: 1n }));
    expect(wallet.read(next.id)?.txParams.nonce).toBe('0x1');
  });
});

describe('the next nonce', () => {
  const neverCounting: WalletOptions['fetchFunction'] = async (url, init) =>
    String(init?.body).includes('eth_getTransactionCount')
      ? Response.json({ jsonrpc: '2.0', id: 1, result: '0x0' })
      : fetch(url, init);

  it('is read from the chain when the chain has lost a transaction that an earlier run saw confirmed', async () => {
    const from = nextAccount();
    const beforeAnything = await chain.snapshot();
    const earlier = start();
    const lost = await earlier.send(payment({ from, to: recipient, valueWei: 1n }));
    await mineUntil(earlier, { [lost.id]: 'confirmed' });
    earlier.stop();
    await chain.revert({ id: beforeAnything });

    const wallet = start({ disk: earlier.transactions.state });
    const { id } = await wallet.send(payment({ from, to: recipient, valueWei: 2n }));
    expect(wallet.read(id)?.txParams.nonce).toBe('0x0');
    await mineUntil(wallet, { [id]: 'confirmed' });
  });

  it('follows a payment just confirmed that a lagging node does not count yet', async () => {
    const from = nextAccount();
    const wallet = start({ fetchFunction: neverCounting });
    const first = await wallet.send(payment({ from, to: recipient, valueWei: 1n }));
    await mineUntil(wallet, { [first.id]: 'confirmed' });
    const { id } = await wallet.send(payment({ from, to: recipient, valueWei: 2n }));
    expect(wallet.read(id)?.txParams.nonce).toBe('0x1');
  });

  it('waits for a pending upgrade, and skips the nonce of its authorization', async () => {
    const from = nextAccount();
    const wallet = start({ fetchFunction: neverCounting });
    await wallet.transactions.addTransactionBatch(upgradingBatch(from));
    const upgradeId = lastId(wallet);
    const sending = wallet.send(payment({ from, to: recipient, valueWei: 1n }));
    await vi.waitFor(() => expect(wallet.read(lastId(wallet))?.status).toBe('approved'), 30_000);
    await mineUntil(wallet, { [upgradeId]: 'confirmed' });
    const { id } = await sending;
    expect(wallet.read(id)?.txParams.nonce).toBe('0x2');
    await mineUntil(wallet, { [id]: 'confirmed' });
  });
});

describe('a replaced transaction', () => {
  it('can be cancelled by an upgraded account, whose code runs when it pays itself', async () => {
    const from = nextAccount();
    const wallet = start();
    await wallet.transactions.addTransactionBatch(upgradingBatch(from));
    await mineUntil(wallet, { [lastId(wallet)]: 'confirmed' });
    const { id } = await wallet.send(payment({ from, to: recipient, valueWei: 1n }));
    await wallet.transactions.stopTransaction(id);
    await mineUntil(wallet, { [id]: 'dropped', [lastId(wallet)]: 'confirmed' });
  });

  it('ends together with a replacement that reverts', async () => {
    const from = nextAccount();
    const wallet = start();
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [recipient, 1n] });
    const { id } = await wallet.send({ from, to: tokens.dollar.address, data, gas: toHex(100_000) });
    await wallet.transactions.speedUpTransaction(id);
    await chain.mine({ blocks: 1 });
    await vi.waitFor(() => expect(wallet.read(lastId(wallet))?.status).toBe('failed'), 30_000);
    expect(wallet.read(id)).toMatchObject({ status: 'dropped', replacedById: lastId(wallet) });
  });

  it.each([
    { what: 'speedUpTransaction', type: 'retry', envelope: '0x2', movedWei: parseEther('1') },
    { what: 'speedUpTransaction', type: 'retry', envelope: '0x0', movedWei: parseEther('1') },
    { what: 'stopTransaction', type: 'cancel', envelope: '0x2', movedWei: 0n },
  ] as const)('$what pays once, whatever happens, in the envelope $envelope', async (replacing) => {
    const { what, type, envelope, movedWei } = replacing;
    const from = nextAccount();
    const to = from.replace(/^0x.{8}/, '0x22222222') as Hex;
    const wallet = start();
    const { id, hash } = await wallet.send({ ...payment({ from, to, valueWei: parseEther('1') }), type: envelope });
    expect(wallet.read(id)?.txParams.type).toBe(envelope);
    // Lower than the fee that nodes accept for a replacement.
    await wallet.transactions[what](id, { maxFeePerGas: toHex(1), maxPriorityFeePerGas: toHex(1) });
    const replacement = wallet.transactions.state.transactions.find((other) => other.type === type)!;
    expect(replacement.txParams.nonce).toBe(wallet.read(id)?.txParams.nonce);

    await mineUntil(wallet, { [id]: 'dropped', [replacement.id]: 'confirmed' });
    expect(wallet.read(id)).toMatchObject({ hash, replacedBy: replacement.hash, replacedById: replacement.id });
    expect(await chain.getBalance({ address: to })).toBe(movedWei);
    await expect(wallet.transactions[what](replacement.id)).rejects.toThrow(
      'Previous transaction is already confirmed',
    );
  });

  it('gets one replacement when it is sped up twice, at once or in turn', async () => {
    const wallet = start();
    const { id } = await wallet.send(payment({ from: nextAccount(), to: recipient, valueWei: 1n }));
    const speedUp = () => wallet.transactions.speedUpTransaction(id);
    const atOnce = await Promise.allSettled([speedUp(), speedUp(), wallet.transactions.stopTransaction(id)]);
    expect(atOnce.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'rejected']);
    await expect(speedUp()).rejects.toThrow('twice');
    expect(wallet.transactions.state.transactions).toHaveLength(2);
    await mineUntil(wallet, { [id]: 'dropped', [lastId(wallet)]: 'confirmed' });
  });

  it('is dropped when a wallet elsewhere used its nonce', async () => {
    const from = nextAccount();
    const wallet = start();
    const { id } = await wallet.send(payment({ from, to: recipient, valueWei: parseEther('1') }));
    const maxFeePerGas = parseGwei('500');
    await chain.impersonateAccount({ address: from });
    await chain.sendTransaction({
      account: from,
      nonce: 0,
      maxFeePerGas,
      maxPriorityFeePerGas: maxFeePerGas,
      to: from,
    });
    await mineUntil(wallet, { [id]: 'dropped' }, 30_000);
    expect(await spentWei(from)).toBeLessThan(parseEther('1'));
  });
});

describe('several calls', () => {
  it('run as one transaction that also upgrades the account, and the upgrade can be undone', async () => {
    const from = nextAccount();
    const wallet = start();
    const [first, second] = ['44', '55'].map((digits) => `0x${digits.repeat(20)}` as Hex);
    const request = {
      from,
      networkClientId: 'mainnet',
      requireApproval: false,
      transactions: [{ params: { to: first, value: toHex(7) } }, { params: { to: second, value: toHex(8) } }],
    };
    const { batchId } = await wallet.transactions.addTransactionBatch(request);
    const [batch] = wallet.transactions.getTransactions({ searchCriteria: { batchId } });
    expect(batch).toMatchObject({ status: 'submitted', type: 'batch', txParams: { type: '0x4', to: from } });
    await mineUntil(wallet, { [batch!.id]: 'confirmed' });
    expect(await Promise.all([first, second].map((address) => chain.getBalance({ address: address! })))).toEqual([
      7n,
      8n,
    ]);
    const support = { address: from, chainIds: ['0x1' as const] };
    expect(await wallet.transactions.isAtomicBatchSupported(support)).toMatchObject([{ isSupported: true }]);

    // The second batch needs no upgrade any more.
    await wallet.transactions.addTransactionBatch(request);
    const upgraded = wallet.transactions.state.transactions.at(-1)!;
    expect(upgraded.txParams).toMatchObject({ type: '0x2', nonce: '0x2' });
    await mineUntil(wallet, { [upgraded.id]: 'confirmed' });

    const revocation = { from, to: from, authorizationList: [{ address: zeroAddress }] };
    const { id } = await wallet.send(revocation, { type: 'revokeDelegation' });
    // If this batch ran after the downgrade, it would do nothing and still count as successful.
    const late = wallet.transactions.addTransactionBatch(request);
    late.catch(() => {});
    const waiting = { type: 'batch', status: 'approved' };
    await vi.waitFor(() => expect(wallet.read(lastId(wallet))).toMatchObject(waiting), 30_000);
    await mineUntil(wallet, { [id]: 'confirmed' });
    expect(await chain.getCode({ address: from })).toBeUndefined();
    await expect(late).rejects.toThrow('standard one');
  });

  it('can be changed until they are approved', async () => {
    const from = nextAccount();
    await chain.mint({ token: tokens.dollar.address, to: from, amount: 50n });
    const wallet = start();
    const transfer = (amount: bigint) =>
      encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [recipient, amount] });
    const to = tokens.dollar.address;
    const batch = wallet.transactions.addTransactionBatch({
      from,
      networkClientId: 'mainnet',
      transactions: [{ params: { to, data: transfer(1n) } }, { params: { to, data: transfer(2n) } }],
    });
    const id = await vi.waitFor(() => {
      const [requestId] = Object.keys(wallet.approvals.state.pendingApprovals);
      if (!requestId) throw new Error('Nobody has been asked yet');
      return requestId;
    });
    const change = { transactionId: id, transactionIndex: 1, transactionData: transfer(20n) };
    await wallet.transactions.updateAtomicBatchData(change);
    await wallet.approvals.acceptRequest(id);
    await batch;
    await expect(wallet.transactions.updateAtomicBatchData(change)).rejects.toThrow('submitted');
    await mineUntil(wallet, { [id]: 'confirmed' });
    const balance = { address: to, abi: erc20Abi, functionName: 'balanceOf', args: [from] } as const;
    expect(await chain.readContract(balance)).toBe(50n - 21n);
  });

  it.each([
    { what: 'speedUpTransaction', outcome: 'done', arrivedWei: 3n },
    { what: 'stopTransaction', outcome: 'broken off', arrivedWei: 0n },
  ] as const)('are $outcome after $what on the first of them', async ({ what, outcome, arrivedWei }) => {
    const from = nextAccount();
    const to = from.replace(/^0x.{8}/, '0x33333333') as Hex;
    const wallet = start();
    const transactions = [1, 2].map((wei) => ({ params: { to, value: toHex(wei) } }));
    let end: string | undefined;
    wallet.transactions.addTransactionBatch({ ...upgradingBatch(from), disable7702: true, transactions }).then(
      () => (end = 'done'),
      () => (end = 'broken off'),
    );
    await vi.waitFor(() => expect(wallet.read(lastId(wallet))?.status).toBe('submitted'), 30_000);
    await wallet.transactions[what](lastId(wallet));
    await vi.waitFor(
      async () => {
        await chain.mine({ blocks: 1 });
        expect(end).toBe(outcome);
      },
      { timeout: 10_000, interval: 250 },
    );
    expect(await chain.getBalance({ address: to })).toBe(arrivedWei);
  });

  it('are sent one after the other if they cannot be combined, and stop at the first failure', async () => {
    const from = nextAccount();
    const wallet = start();
    await controlWorld(world.url).setBlocks({ chainId: 1, blocks: 'instant' });
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [recipient, 1n] });
    const to = `0x${'66'.repeat(20)}` as Hex;
    const batch = wallet.transactions.addTransactionBatch({
      disable7702: true,
      from,
      networkClientId: 'mainnet',
      requireApproval: false,
      transactions: [
        { params: { to, value: toHex(1) } },
        { params: { to: tokens.dollar.address, data, gas: toHex(100_000) } },
        { params: { to, value: toHex(2) } },
      ],
    });
    await expect(batch).rejects.toThrow(/reverted/);
    await controlWorld(world.url).setBlocks({ chainId: 1, blocks: 'manual' });
    expect(wallet.transactions.state.transactions.map(({ status }) => status)).toEqual(['confirmed']);
    expect(await chain.getBalance({ address: to })).toBe(1n);
  });

  it('pay the usual priority fee when they name only a maximum fee', async () => {
    const wallet = start();
    const transactions = [{ params: { to: recipient, maxFeePerGas: toHex(parseGwei('900')) } } as const];
    await wallet.transactions.addTransactionBatch({ ...upgradingBatch(nextAccount()), transactions });
    await mineUntil(wallet, { [lastId(wallet)]: 'confirmed' });
    expect(BigInt(wallet.read(lastId(wallet))!.txReceipt!.effectiveGasPrice!)).toBeLessThan(parseGwei('10'));
  });

  it('do not use the simulation service while simulations are off', async () => {
    const getSimulationConfig = vi.fn(() => undefined);
    const hooks = { publishBatch: async () => undefined };
    const wallet = start({ getSimulationConfig, hooks, isSimulationEnabled: () => false, flags: {} });
    const request = { ...upgradingBatch(nextAccount()), disable7702: true };
    await mineUntilSettled(wallet.transactions.addTransactionBatch(request));
    const estimate = { chainId: '0x1', from: request.from, transactions: [{ to: recipient }] } as const;
    expect(
      await wallet.transactions.estimateGasBatch({ ...estimate, transactions: [...estimate.transactions] }),
    ).toMatchObject({ gasLimits: [21_000] });
    expect(getSimulationConfig).not.toHaveBeenCalled();
  });
});

describe('a call that needs the one before it', () => {
  const together = { publishBatch: async () => undefined };

  /** Prepares two calls: the sender approves itself, then uses the allowance. */
  async function prepare() {
    const from = nextAccount();
    const to = tokens.dollar.address;
    await chain.mint({ token: to, to: from, amount: 5n });
    const allow = { to, data: encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [from, 5n] }) };
    const use = {
      to,
      data: encodeFunctionData({ abi: erc20Abi, functionName: 'transferFrom', args: [from, recipient, 5n] }),
    };
    const request = { ...upgradingBatch(from), disable7702: true, transactions: [{ params: allow }, { params: use }] };
    const readLeft = () => chain.readContract({ address: to, abi: erc20Abi, functionName: 'balanceOf', args: [from] });
    return { allow, from, readLeft, request, use };
  }

  it.each([
    { way: 'one by one', hooks: {} },
    { way: 'together', hooks: together },
  ])('is sent $way although every other answer is from a lagging node', async ({ hooks }) => {
    const { readLeft, request, use } = await prepare();
    const oldBlock = toHex(await chain.getBlockNumber());
    let estimates = 0;
    const wallet = start({
      hooks,
      fetchFunction(url, init) {
        const body = JSON.parse(String(init?.body));
        const isOfUse = body.method === 'eth_estimateGas' && body.params[0].data === use.data;
        if (isOfUse && estimates++ % 2 === 0) body.params[1] = oldBlock;
        return fetch(url, { ...init, body: JSON.stringify(body) });
      },
    });
    await mineUntilSettled(wallet.transactions.addTransactionBatch(request));
    expect(await readLeft()).toBe(0n);
  });

  it('is sent after the first one on a network without simulations', async () => {
    const { readLeft, request } = await prepare();
    const wallet = start({ hooks: together, getSimulationConfig: () => undefined });
    await mineUntilSettled(wallet.transactions.addTransactionBatch(request));
    expect(await readLeft()).toBe(0n);
  });

  it('uses its own gas limit while simulations are off', async () => {
    const { allow, from, use } = await prepare();
    const estimate = (isSimulationOn: boolean, ...transactions: object[]) =>
      start({ flags: {}, isSimulationEnabled: () => isSimulationOn }).transactions.estimateGasBatch({
        chainId: '0x1',
        from,
        transactions,
      });
    expect((await estimate(false, allow, { ...use, gas: toHex(90_000) })).gasLimits[1]).toBe(90_000);
    await expect(estimate(false, allow, use)).rejects.toThrow('reverted');
    await expect(estimate(true, use)).rejects.toThrow(/revert|failed/);
  });

  it.each([
    { way: 'with an upgrade', disable7702: false },
    { way: 'together with others', disable7702: true },
  ])('is not signed without a gas limit, $way', async ({ disable7702 }) => {
    const { from, request, use } = await prepare();
    const transactions = [{ params: { to: recipient as Hex } }, { params: use }];
    const batch = start({ hooks: together }).transactions.addTransactionBatch({
      ...request,
      disable7702,
      transactions,
    });
    await expect(mineUntilSettled(batch)).rejects.toThrow('would fail');
    expect(await chain.getTransactionCount({ address: from, blockTag: 'pending' })).toBe(0);
  });

  it('does not combine a signed payment into a batch that would fail', async () => {
    const { from, request, use } = await prepare();
    const wallet = start({ hooks: { publish: () => new Promise(() => {}) }, isSimulationEnabled: () => false });
    const params = payment({ from, to: recipient, valueWei: 1n });
    await wallet.transactions.addTransaction(params, { networkClientId: 'mainnet', requireApproval: false });
    const id = lastId(wallet);
    await expect.poll(() => wallet.read(id)?.status).toBe('signed');
    const transactions = [{ params: use }, { params, existingTransaction: { id } }];
    const batch = wallet.transactions.addTransactionBatch({ ...request, disable7702: false, transactions });
    await expect(batch).rejects.toThrow('would fail');
    expect(wallet.read(id)?.txParams.gas).toBe(toHex(21_000));
  });

  it('is not left pending with a quoted gas price that is too low', async () => {
    const { allow, from, request, use } = await prepare();
    const transactions = [allow, use].map((call) => ({ params: { ...call, maxFeePerGas: toHex(1) } }));
    await expect(start().transactions.addTransactionBatch({ ...request, transactions })).rejects.toMatchObject({
      reason: 'price-rose',
    });
    expect(await chain.getTransactionCount({ address: from, blockTag: 'pending' })).toBe(0);
  });
});

describe.each([
  { way: 'one by one', hooks: {} },
  { way: 'together', hooks: { publishBatch: async () => undefined } },
])('an approved batch that is signed $way', ({ hooks }) => {
  /** The second call goes to a new address, which has no code while the user is asked. */
  async function ask(second: object = {}) {
    const from = nextAccount();
    const to = from.replace(/^0x.{8}/, '0x77777777') as Hex;
    const wallet = start({ hooks });
    const transactions = [{ params: { to: recipient as Hex } }, { params: { to, ...second } }];
    const request = { from, networkClientId: 'mainnet', origin: 'https://dapp.test', disable7702: true, transactions };
    const ended = wallet.transactions.addTransactionBatch(request);
    ended.catch(() => {});
    await vi.waitFor(() => expect(wallet.approvals.state.pendingApprovals).not.toEqual({}), 30_000);
    const shown = wallet.transactions.state.transactionBatches[0]!;
    const approve = () => {
      wallet.approvals.acceptRequest(shown.id).catch(() => {});
      return mineUntilSettled(ended);
    };
    return { approve, from, request, shown, to, wallet };
  }

  it('is signed exactly with the amount, limits and prices that were shown', async () => {
    const { approve, shown, to, wallet } = await ask({ value: '1000', nonce: '0x9' });
    await approve();
    expect(shown.transactions[1]?.params).toEqual({ to, value: '0x1000' });
    expect(shown.simulationData?.nativeBalanceChange?.difference).toBe('0x1000');
    expect(await chain.getBalance({ address: to })).toBe(0x1000n);
    const signed = wallet.transactions.state.transactions.map(({ txParams }) => txParams);
    expect(signed).toMatchObject(JSON.parse(JSON.stringify(shown.callCosts)));
  });

  it.each([
    { reason: 'would-fail', bytecode: '0xfe' },
    // This code writes to the contract's storage.
    { reason: 'needs-more-gas', bytecode: '0x600160005500' },
  ] as const)('ends before a call that has changed since: $reason', async ({ reason, bytecode }) => {
    const { approve, from, to } = await ask();
    await chain.setCode({ address: to, bytecode });
    await expect(approve()).rejects.toMatchObject({ reason });
    expect(await chain.getTransactionCount({ address: from, blockTag: 'pending' })).toBe(1);
  });

  it('ends when the gas price has risen above its maximum', async () => {
    const { approve, from, wallet } = await ask();
    const mineAt = async (gwei: string) => {
      await chain.setNextBlockBaseFeePerGas({ baseFeePerGas: parseGwei(gwei) });
      await chain.mine({ blocks: 1 });
    };
    onTestFinished(() => mineAt('1'));
    await mineAt('5000');
    await wallet.networks.getNetworkClientById('mainnet').blockTracker.checkForLatestBlock();
    await expect(approve()).rejects.toMatchObject({ reason: 'price-rose' });
    expect(await spentWei(from)).toBe(0n);
  });

  it('keeps a unique id, while it waits and after a restart', async () => {
    const { approve, request, shown, wallet } = await ask();
    const twin = { ...request, batchId: `0x${shown.id.slice(2).toUpperCase()}` as Hex };
    await expect(wallet.transactions.addTransactionBatch(twin)).rejects.toThrow('Another batch has this id');
    expect(wallet.transactions.state.transactionBatches).toEqual([shown]);
    await approve();
    const restarted = start({ disk: wallet.transactions.state });
    await expect(restarted.transactions.addTransactionBatch(twin)).rejects.toThrow('Another batch has this id');
  });
});

describe('money leaves once', () => {
  const amountWei = parseEther('1');
  const isSending = (init: RequestInit | undefined) => String(init?.body).includes('eth_sendRawTransaction');
  const never = () => new Promise<never>(() => {});

  it('when the node dies between the signature and the publication', async () => {
    const from = nextAccount();
    const setScenario = (scenario: string) =>
      controlWorld(world.url).setChainScenario({ network: 'mainnet', scenario });
    const wallet = start({ flush: async () => void (await setScenario('down')) });
    const { id } = await wallet.send(payment({ from, to: recipient, valueWei: amountWei }));
    expect(wallet.read(id)?.status).toBe('submitted');
    await setScenario('normal');
    await mineUntil(wallet, { [id]: 'confirmed' });
    expect(await chain.getTransactionCount({ address: from })).toBe(1);
  });

  it('or not at all when it could not be sent for a long time', async () => {
    const from = nextAccount();
    const setScenario = (scenario: string) =>
      controlWorld(world.url).setChainScenario({ network: 'mainnet', scenario });
    const wallet = start({ flush: async () => void (await setScenario('down')) });
    const { id } = await wallet.send(payment({ from, to: recipient, valueWei: amountWei }));
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_000 });
    await setScenario('normal');
    await mineUntil(wallet, { [id]: 'failed' });
    vi.useRealTimers();
    expect(await chain.getTransactionCount({ address: from })).toBe(0);
  });

  it('and is not dropped if a node has ever accepted it', async () => {
    const from = nextAccount();
    let sendings = 0;
    const wallet = start({
      fetchFunction: async (url, init) => {
        if (isSending(init) && ++sendings > 1) throw new TypeError('fetch failed');
        return fetch(url, init);
      },
    });
    const { id, hash } = await wallet.send(payment({ from, to: recipient, valueWei: amountWei }));
    // This node drops the transaction. Others can still have it.
    await chain.dropTransaction({ hash });
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_000, shouldAdvanceTime: true });
    onTestFinished(() => void vi.useRealTimers());
    // Each sending is tried twice; the third attempt happens in the check that drops transactions that never arrived.
    await vi.waitFor(
      async () => {
        await chain.mine({ blocks: 1 });
        expect(sendings).toBeGreaterThan(6);
      },
      { timeout: 10_000, interval: 250 },
    );
    expect(wallet.read(id)?.status).toBe('submitted');
  });

  it('or not at all when it was marked as failed while it waited for its signature', async () => {
    const from = nextAccount();
    const wallet: TestWalletInUse = start({
      hooks: {
        beforeSign: async ({ transactionMeta }) =>
          void wallet.transactions.failTransaction(transactionMeta.id, new Error('Given up')),
      },
    });
    await expect(wallet.send(payment({ from, to: recipient, valueWei: amountWei }))).rejects.toThrow('already failed');
    expect(wallet.read(lastId(wallet))).toMatchObject({ status: 'failed', error: { message: 'Given up' } });
    expect(await countPending(from)).toBe(0);
  });

  it('when the node’s answer is lost', async () => {
    const from = nextAccount();
    const wallet = start({
      fetchFunction: async (url, init) => {
        const response = await fetch(url, init);
        if (isSending(init)) throw new TypeError('fetch failed');
        return response;
      },
    });
    const { id } = await wallet.send(payment({ from, to: recipient, valueWei: amountWei }));
    await mineUntil(wallet, { [id]: 'confirmed' });
    expect(await chain.getTransactionCount({ address: from })).toBe(1);
  });

  it.each([
    { killed: 'while the user is asked', leaves: false, end: undefined },
    { killed: 'before the signature is on disk', leaves: false, end: 'failed' },
    { killed: 'before the transaction is sent', leaves: false, end: 'failed' },
    { killed: 'before the node has answered', leaves: true, end: 'confirmed' },
    { killed: 'before it is in a block', leaves: true, end: 'confirmed' },
  ] as const)('when the app is killed $killed', async ({ killed, leaves, end }) => {
    const from = nextAccount();
    let disk: WalletOptions['disk'];
    const save = () => {
      disk = JSON.parse(JSON.stringify(wallet.transactions.state));
    };
    const wallet: TestWalletInUse = start({
      flush: async () => {
        if (killed === 'before the signature is on disk') return never();
        save();
        if (killed === 'before the transaction is sent') return never();
      },
      fetchFunction: async (url, init) => {
        const response = await fetch(url, init);
        return killed === 'before the node has answered' && isSending(init) ? never() : response;
      },
    });
    wallet.root.subscribe('TransactionController:transactionApproved', save);
    wallet.root.subscribe('TransactionController:transactionSubmitted', save);
    const { transactionMeta } = await wallet.transactions.addTransaction(
      payment({ from, to: recipient, valueWei: amountWei }),
      { networkClientId: 'mainnet' },
    );
    const { id } = transactionMeta;
    save();
    if (killed !== 'while the user is asked') {
      await wallet.approvals.acceptRequest(id);
      const wanted = { 'before it is in a block': 'submitted', 'before the signature is on disk': 'signed' };
      const status = wanted[killed as keyof typeof wanted] ?? 'signed';
      await vi.waitFor(() => expect(wallet.read(id)?.status).toBe(status));
    }
    if (leaves) await vi.waitFor(async () => expect(await countPending(from)).toBe(1));
    wallet.stop();

    const restarted = start({ disk });
    // The next payment must neither wait forever nor replace the first.
    const next = await restarted.send(payment({ from, to: recipient, valueWei: amountWei }));
    await mineUntil(restarted, { [id]: end, [next.id]: 'confirmed' } as Record<string, TransactionMeta['status']>);
    const paidCount = leaves ? 2 : 1;
    expect(await chain.getTransactionCount({ address: from })).toBe(paidCount);
    expect((await spentWei(from)) / amountWei).toBe(BigInt(paidCount));
  });

  it('and is shown as confirmed after a node that did not know it made it look failed', async () => {
    const from = nextAccount();
    let disk: WalletOptions['disk'];
    const save = (wallet: TestWalletInUse) => {
      disk = JSON.parse(JSON.stringify(wallet.transactions.state));
    };
    const killed: TestWalletInUse = start({ flush: async () => save(killed) });
    const { id, hash } = await killed.send(payment({ from, to: recipient, valueWei: amountWei }));
    expect(disk?.transactions?.[0]?.status).toBe('signed');
    killed.stop();

    const misled = start({
      disk,
      fetchFunction: (url, init) =>
        String(init?.body).includes(hash)
          ? Promise.resolve(Response.json({ jsonrpc: '2.0', id: 1, result: null }))
          : fetch(url, init),
    });
    await vi.waitFor(() => expect(misled.read(id)?.status).toBe('failed'), 30_000);
    save(misled);
    misled.stop();
    await chain.mine({ blocks: 1 });
    const restarted = start({ disk });
    await vi.waitFor(() => expect(restarted.read(id)).toMatchObject({ status: 'confirmed', hash }));
    expect(restarted.read(id)).not.toHaveProperty('error');
  });

  const countPending = (address: Hex) => chain.getTransactionCount({ address, blockTag: 'pending' });
});
