import type { Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { type connectToChain, type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { erc20Abi, parseEther, toHex } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine, tokenPayment } from '~/test/startEngine';

const BNB = 56;
const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const to = `0x${'77'.repeat(20)}` as const;
const valueWei = parseEther('1');

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;
let networkClientId: string;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(BNB));
  wallet = await startEngine();
  networkClientId = wallet.Engine.context.NetworkController.findNetworkClientIdByChainId(toHex(BNB));
});
afterEach(async () => {
  vi.restoreAllMocks();
  await control.setScenario('smart-transactions', 'normal');
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

/**
 * Sets the balance in a block that the wallet already knows, because the wallet reads a balance once for each block.
 */
async function setCoins(value: bigint): Promise<void> {
  await chain.setBalance({ address: from, value });
  await chain.mine({ blocks: 1 });
  const { number } = await chain.getBlock();
  const { blockTracker } = wallet.Engine.context.NetworkController.getNetworkClientById(networkClientId);
  // The first answer may belong to an earlier request from before that block.
  await vi.waitFor(async () => expect(BigInt(await blockTracker.checkForLatestBlock())).toBeGreaterThanOrEqual(number));
}

async function pay(): Promise<{ id: string; result: Promise<string> }> {
  const { transactionMeta, result } = await wallet.add({ from, to, value: toHex(valueWei) }, { networkClientId });
  result.catch(() => {});
  await wallet.approve(transactionMeta.id).catch(() => {});
  return { id: transactionMeta.id, result };
}

const waitFor = (id: string, status: TransactionMeta['status'], timeout = 15_000) =>
  vi.waitFor(() => expect(wallet.read(id)?.status).toBe(status), timeout);

const paidWei = () => chain.getBalance({ address: to });

async function readSubmissions(): Promise<unknown[]> {
  const requests = await control.readRequests('smart-transactions');
  return requests.filter(({ method, path }) => method === 'POST' && path?.endsWith('/submissions'));
}

describe('with a token for the fee, in one bundle', () => {
  let token: Hex;
  const balanceOf = (address: Hex) =>
    chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [address] });

  beforeAll(async () => {
    token = await chain.deploy('Token', ['Bundle Dollar', 'BUSD', 6]);
    await chain.mint({ token, to: from, amount: 1_000_000_000n });
    await control.run('vigilo', 'offer', { chainId: BNB, feeToken: token });
  });
  beforeEach(() => setCoins(0n));
  afterEach(() => setCoins(parseEther('100')));

  async function payInTokens(): Promise<{ id: string; fee: bigint; result: Promise<string> }> {
    const { transactionMeta, result } = await wallet.add(tokenPayment({ from, token, to, units: 5_000_000n }), {
      networkClientId,
    });
    result.catch(() => {});
    const { id } = transactionMeta;
    await vi.waitFor(() => expect(wallet.read(id)?.selectedGasFeeToken).toBe(token), 30_000);
    const fee = BigInt(wallet.read(id)!.gasFeeTokens![0]!.amount);
    await wallet.approve(id).catch(() => {});
    return { id, fee, result };
  }

  it('pays from an account without coins', async () => {
    const { id, fee, result } = await payInTokens();
    await result;
    await waitFor(id, 'confirmed');
    expect(await balanceOf(to)).toBe(5_000_000n);
    expect(await balanceOf(from)).toBe(1_000_000_000n - 5_000_000n - fee);
  });

  it('offers no token for a batch that also upgrades the account, which a bundle cannot pay', async () => {
    const { ApprovalController, TransactionController } = wallet.Engine.context;
    const { data, to: address } = tokenPayment({ from, token, to, units: 5n }) as { data: Hex; to: Hex };
    const call = { params: { data, to: address } };
    const request = { from, networkClientId, origin: 'https://harbor.example', disableHook: true } as const;
    const batch = { ...request, disableSequential: true, transactions: [call, call] };
    TransactionController.addTransactionBatch(batch).catch(() => {});
    const find = () => TransactionController.state.transactions.find(({ txParams }) => txParams.authorizationList);
    await vi.waitFor(() => expect(find()?.gasFeeTokens).toEqual([]), 30_000);
    ApprovalController.rejectRequest(find()!.id, new Error('Not now'));
    const offered = await TransactionController.getGasFeeTokens({ chainId: toHex(BNB), from, ...call.params });
    expect(offered).toEqual([]);
  });

  it('fails when the relay refuses it and no block contains it after a while, and holds up no later payment', async () => {
    await control.setScenario('smart-transactions', 'refused');
    const before = await balanceOf(to);
    const { id, result } = await payInTokens();
    expect(wallet.read(id)).toMatchObject({ status: 'signed', isUnacknowledged: true });
    const realNow = Date.now;
    vi.spyOn(Date, 'now').mockImplementation(() => realNow() + 31_000);
    await expect(result).rejects.toThrow('The relay refused the payment');
    vi.mocked(Date.now).mockRestore();
    expect(wallet.read(id)).toMatchObject({ status: 'failed', error: { name: 'RelayGaveUpError' } });
    await control.setScenario('smart-transactions', 'normal');
    await waitFor((await payInTokens()).id, 'confirmed');
    expect(await balanceOf(to)).toBe(before + 5_000_000n);
  });

  it('is made when the relay has refused another one a moment earlier', async () => {
    await control.setScenario('smart-transactions', 'refused');
    const before = await balanceOf(to);
    const first = await payInTokens();
    await control.setScenario('smart-transactions', 'normal');
    const second = payInTokens();
    const { TransactionController } = wallet.Engine.context;
    await vi.waitFor(
      () => expect(TransactionController.state.transactions.map(({ status }) => status)).toContain('approved'),
      { interval: 5, timeout: 10_000 },
    );
    const realNow = Date.now;
    vi.spyOn(Date, 'now').mockImplementation(() => realNow() + 31_000);
    await waitFor(first.id, 'failed');
    vi.mocked(Date.now).mockRestore();
    await waitFor((await second).id, 'confirmed');
    expect(await balanceOf(to)).toBe(before + 5_000_000n);
  });

  it.each([
    { copy: 'has been carried out', blocks: 'instant' },
    { copy: 'waits for a block', blocks: 'manual' },
  ] as const)(
    "is not called unpaid when the phone's system sends it again while the first copy $copy",
    async ({ blocks }) => {
      const send = globalThis.fetch;
      onTestFinished(async () => {
        globalThis.fetch = send;
        await control.setBlocks({ chainId: BNB, blocks: 'instant' });
      });
      const answers: number[] = [];
      globalThis.fetch = async (url, init) => {
        const answer = await send(url, init);
        if (init?.method !== 'POST' || !String(url).endsWith('/submissions')) return answer;
        const second = await send(url, init);
        answers.push(answer.status, second.status);
        return second;
      };
      const before = await balanceOf(to);
      await control.setBlocks({ chainId: BNB, blocks });
      const { id } = await payInTokens();
      await vi.waitFor(() => expect(answers).toEqual([200, 400]), 10_000);
      if (blocks === 'manual') {
        await new Promise((resolve) => setTimeout(resolve, 2_000));
        expect(wallet.read(id)?.status).toBe('signed');
        await chain.mine({ blocks: 1 });
      }
      await waitFor(id, 'confirmed');
      expect(await balanceOf(to)).toBe(before + 5_000_000n);
    },
  );

  it('reports the outcome of two payments at once, and makes the next one', async () => {
    const before = await balanceOf(to);
    const payments = await Promise.all([payInTokens(), payInTokens()]);
    const realNow = Date.now;
    vi.spyOn(Date, 'now').mockImplementation(() => realNow() + 31_000);
    const ends = await Promise.allSettled(payments.map(({ result }) => result));
    vi.mocked(Date.now).mockRestore();
    const paidCount = BigInt(ends.filter(({ status }) => status === 'fulfilled').length);
    expect(await balanceOf(to)).toBe(before + paidCount * 5_000_000n);
    // A bundle may leave more coins than the next fee needs.
    await setCoins(0n);
    await waitFor((await payInTokens()).id, 'confirmed');
    expect(await balanceOf(to)).toBe(before + (paidCount + 1n) * 5_000_000n);
  });

  it('ends in the state of the chain after the app was killed', async () => {
    await control.setScenario('smart-transactions', 'held');
    const before = await balanceOf(to);
    const { id } = await payInTokens();
    await vi.waitFor(() => expect(wallet.read(id)?.relay?.uuid).toBeDefined(), 30_000);
    await wallet.Engine.destroyEngine();
    wallet = await startEngine({ isNew: false });
    await control.run('smart-transactions', 'release', {});
    await waitFor(id, 'confirmed');
    const { transactions } = wallet.Engine.context.TransactionController.state;
    await vi.waitFor(() => expect(transactions.filter(({ status }) => status === 'signed')).toEqual([]), 30_000);
    expect(await balanceOf(to)).toBe(before + 5_000_000n);
  });

  it('is not paid with coins instead after the app was killed', async () => {
    await control.setScenario('smart-transactions', 'held');
    const before = await balanceOf(to);
    const { TransactionController } = wallet.Engine.context;
    const transfer = (units: bigint) => {
      const { to: address, data } = tokenPayment({ from, token, to, units });
      return { to: address as Hex, data: data as Hex };
    };
    const calls = [{ params: transfer(5_000_000n) }, { params: transfer(1n), type: 'gasPayment' as const }];
    const request = { from, networkClientId, origin: 'nembra', isInternal: true, requireApproval: false } as const;
    const only = { disable7702: true, disableSequential: true };
    TransactionController.addTransactionBatch({ ...request, ...only, transactions: calls }).catch(() => {});
    const readHeld = () =>
      wallet.Engine.context.TransactionController.state.transactions.filter(({ relay }) => relay?.uuid);
    await vi.waitFor(() => expect(readHeld().filter(({ status }) => status === 'signed')).toHaveLength(2), 30_000);
    const ids = readHeld()
      .filter(({ status }) => status === 'signed')
      .map(({ id }) => id);
    await wallet.Engine.destroyEngine();
    await chain.setBalance({ address: from, value: parseEther('100') });
    await control.setScenario('smart-transactions', 'down');
    const realNow = Date.now;
    vi.spyOn(Date, 'now').mockImplementation(() => realNow() + 160_000);
    wallet = await startEngine({ isNew: false });
    await new Promise((resolve) => setTimeout(resolve, 4000));
    expect(await balanceOf(to)).toBe(before);
    // The next payment does not wait for these.
    await waitFor((await pay()).id, 'confirmed');
    vi.mocked(Date.now).mockRestore();
    await vi.waitFor(() => {
      for (const id of ids) expect(['failed', 'dropped']).toContain(wallet.read(id)?.status);
    }, 30_000);
    expect(await balanceOf(to)).toBe(before);
  });

  it('does not block later payments when it never arrives', async () => {
    await control.setScenario('smart-transactions', 'held');
    const tokens = await balanceOf(to);
    const before = await paidWei();
    const first = await payInTokens();
    expect(wallet.read(first.id)?.status).toBe('signed');
    await setCoins(parseEther('100'));
    await control.setScenario('smart-transactions', 'down');
    const second = await pay();
    expect(wallet.read(second.id)?.status).toBe('submitted');
    const realNow = Date.now;
    vi.spyOn(Date, 'now').mockImplementation(() => realNow() + 160_000);
    await waitFor(second.id, 'confirmed');
    vi.mocked(Date.now).mockRestore();
    await vi.waitFor(() => expect(['failed', 'dropped']).toContain(wallet.read(first.id)?.status), 30_000);
    expect(await paidWei()).toBe(before + valueWei);
    expect(await balanceOf(to)).toBe(tokens);
  });
});

it('goes through the relay, at a fee that was approved', async () => {
  const before = await paidWei();
  const { id, result } = await pay();
  const hash = (await result) as Hex;
  await waitFor(id, 'confirmed');
  expect(wallet.read(id)).toMatchObject({ hash, relay: { by: 'smartTransaction', uuid: expect.any(String) } });
  expect(await paidWei()).toBe(before + valueWei);
  const mined = await chain.getTransaction({ hash });
  expect(mined.maxFeePerGas).toBeLessThanOrEqual(BigInt(wallet.read(id)!.txParams.maxFeePerGas!));
});

it('has asked the relay before the node answers, since the user waits', async () => {
  const send = globalThis.fetch;
  onTestFinished(() => {
    globalThis.fetch = send;
  });
  const asked: string[] = [];
  globalThis.fetch = async (url, init) => {
    asked.push(String(url));
    const answer = await send(url, init);
    const isNonce = String(init?.body).includes('eth_getTransactionCount');
    if (isNonce) await vi.waitFor(() => expect(asked.join()).toContain('/fees'), 5_000);
    return answer;
  };
  await waitFor((await pay()).id, 'confirmed');
});

it('is not shown as unpaid while a node counts its nonce but lacks its receipt', async () => {
  const send = globalThis.fetch;
  onTestFinished(() => {
    globalThis.fetch = send;
  });
  globalThis.fetch = async (url, init) =>
    String(init?.body).includes('eth_getTransactionReceipt')
      ? Response.json({ jsonrpc: '2.0', id: 1, result: null })
      : send(url, init);
  const before = await paidWei();
  const { id } = await pay();
  await vi.waitFor(async () => expect(await paidWei()).toBe(before + valueWei), 30_000);
  await new Promise((resolve) => setTimeout(resolve, 6_000));
  expect(wallet.read(id)?.status).toBe('signed');
  globalThis.fetch = send;
  await waitFor(id, 'confirmed');
});

describe('in the ordinary way, with the fee paid in coins', () => {
  it.each(['not-live', 'greedy', 'wrong', 'down'])('with a relay that is %s', async (scenario) => {
    await control.setScenario('smart-transactions', scenario);
    await control.forgetRequests('smart-transactions');
    const before = await paidWei();
    const { id } = await pay();
    await waitFor(id, 'confirmed');
    expect(await paidWei()).toBe(before + valueWei);
    expect(await readSubmissions()).toEqual([]);
  });

  it.each(['refused', 'answer-lost'])('and once, when the submission is %s', async (scenario) => {
    await control.setScenario('smart-transactions', scenario, { only: '/submissions' });
    const before = await paidWei();
    const { id } = await pay();
    await waitFor(id, 'confirmed');
    expect(await paidWei()).toBe(before + valueWei);
  });
});

it.each(['dropped', 'abandoned'])('fails when the relay is %s, and holds up no later payment', async (scenario) => {
  await control.setScenario('smart-transactions', scenario);
  const before = await paidWei();
  const { id, result } = await pay();
  await expect(result).rejects.toThrow();
  expect(wallet.read(id)).toMatchObject({ status: 'failed', error: { name: 'RelayOvertakenError' } });
  expect(await paidWei()).toBe(before);
  await control.setScenario('smart-transactions', 'normal');
  await waitFor((await pay()).id, 'confirmed');
  expect(await paidWei()).toBe(before + valueWei);
});

it('keeps a relay from sending a payment that it has given up', async () => {
  await control.setScenario('smart-transactions', 'abandoned');
  await control.forgetRequests('smart-transactions');
  const before = await paidWei();
  const { id, result } = await pay();
  await expect(result).rejects.toThrow('It was not paid');
  expect(wallet.read(id)?.status).toBe('failed');
  const [submission] = (await readSubmissions()) as { body: { transactions: Hex[][] } }[];
  for (const serializedTransaction of submission!.body.transactions.flat()) {
    await chain.sendRawTransaction({ serializedTransaction }).catch(() => {});
  }
  expect(await paidWei()).toBe(before);
});

it('uses up the nonce of a payment that the relay gives up, so that a later one does not wait for it', async () => {
  await control.setScenario('smart-transactions', 'held');
  const before = await paidWei();
  const first = await pay();
  await control.setScenario('smart-transactions', 'down', { only: '/fees' });
  const second = await pay();
  expect(wallet.read(second.id)?.status).toBe('submitted');
  await control.run('smart-transactions', 'abandon', {});
  await control.setScenario('smart-transactions', 'normal');
  await waitFor(second.id, 'confirmed');
  await vi.waitFor(() => expect(['failed', 'dropped']).toContain(wallet.read(first.id)?.status), 30_000);
  expect(await paidWei()).toBe(before + valueWei);
});

it("opens the status of a site's payment, which any other request replaces, and which stops nothing", async () => {
  await control.setScenario('smart-transactions', 'held');
  const { ApprovalController } = wallet.Engine.context;
  const readTypes = () => Object.values(ApprovalController.state.pendingApprovals).map(({ type }) => type);
  const origin = 'https://harbor.example';
  const { transactionMeta } = await wallet.add({ from, to, value: toHex(valueWei) }, { networkClientId, origin });
  await wallet.approve(transactionMeta.id);
  await vi.waitFor(() => expect(readTypes()).toEqual(['smart_transaction_status']), 30_000);
  const other = ApprovalController.addRequest({ id: 'other', origin, type: 'wallet_watchAsset' }, true);
  await vi.waitFor(() => expect(readTypes()).toEqual(['wallet_watchAsset']));
  await ApprovalController.acceptRequest('other');
  await other;
  await control.run('smart-transactions', 'release', {});
  await waitFor(transactionMeta.id, 'confirmed');
});

it('publishes the payment itself when the relay goes silent, and is paid once if the relay comes back', async () => {
  await control.setScenario('smart-transactions', 'held');
  const before = await paidWei();
  const { id } = await pay();
  expect(wallet.read(id)).toMatchObject({ status: 'signed', relay: { uuid: expect.any(String) } });
  const realNow = Date.now;
  vi.spyOn(Date, 'now').mockImplementation(() => realNow() + 160_000);
  await waitFor(id, 'confirmed');
  vi.mocked(Date.now).mockRestore();
  await control.run('smart-transactions', 'release', {}).catch(() => {});
  expect(await paidWei()).toBe(before + valueWei);
});

it('cancels a payment that a silent relay has kept for too long', async () => {
  await control.setScenario('smart-transactions', 'held');
  const before = await paidWei();
  const { id, result } = await pay();
  await control.setScenario('smart-transactions', 'down');
  const realNow = Date.now;
  vi.spyOn(Date, 'now').mockImplementation(() => realNow() + 11 * 60_000);
  await expect(result).rejects.toThrow('It was not paid');
  vi.mocked(Date.now).mockRestore();
  expect(wallet.read(id)?.status).toBe('failed');
  await control.run('smart-transactions', 'release', {}).catch(() => {});
  expect(await paidWei()).toBe(before);
});

it('is paid once when the app was killed before the relay had answered', async () => {
  await control.setScenario('smart-transactions', 'silent', { only: '/submissions' });
  const before = await paidWei();
  const { transactionMeta } = await wallet.add({ from, to, value: toHex(valueWei) }, { networkClientId });
  void wallet.approve(transactionMeta.id).catch(() => {});
  await vi.waitFor(() => expect(wallet.read(transactionMeta.id)?.relay).toBeDefined(), 30_000);
  await wallet.Engine.destroyEngine();
  wallet = await startEngine({ isNew: false });
  await waitFor(transactionMeta.id, 'confirmed');
  expect(await paidWei()).toBe(before + valueWei);
});

it('ends in the state of the chain after the app was killed, and is paid once', async () => {
  await control.setScenario('smart-transactions', 'held');
  const before = await paidWei();
  const { id } = await pay();
  await vi.waitFor(() => expect(wallet.read(id)?.relay?.uuid).toBeDefined(), 30_000);
  await wallet.Engine.destroyEngine();
  wallet = await startEngine({ isNew: false });
  expect(wallet.read(id)?.status).toBe('signed');
  await control.run('smart-transactions', 'release', {});
  await waitFor(id, 'confirmed');
  expect(await paidWei()).toBe(before + valueWei);
});

it("does not call a site's two payments incomplete that the relay had when the app was killed", async () => {
  await control.setScenario('smart-transactions', 'held');
  const before = await paidWei();
  const params = { to, value: toHex(valueWei) };
  const request = { from, networkClientId, origin: 'https://harbor.example', disable7702: true } as const;
  const { ApprovalController, TransactionController } = wallet.Engine.context;
  TransactionController.addTransactionBatch({ ...request, transactions: [{ params }, { params }] }).catch(() => {});
  await vi.waitFor(() => expect(TransactionController.state.transactionBatches).toHaveLength(1), 15_000);
  const { id } = TransactionController.state.transactionBatches[0]!;
  await vi.waitFor(() => expect(ApprovalController.hasRequest({ id })).toBe(true));
  void wallet.approve(id).catch(() => {});
  const readStatuses = () =>
    wallet.Engine.context.TransactionController.state.transactions
      .filter(({ batchId, relay }) => batchId === id && relay?.uuid)
      .map(({ status }) => status);
  await vi.waitFor(() => expect(readStatuses()).toEqual(['signed', 'signed']), 30_000);
  await wallet.Engine.destroyEngine();
  wallet = await startEngine({ isNew: false });
  expect(wallet.Engine.context.TransactionController.state.transactionBatches).toEqual([]);
  await control.run('smart-transactions', 'release', {});
  await vi.waitFor(() => expect(readStatuses()).toEqual(['confirmed', 'confirmed']), 30_000);
  expect(await paidWei()).toBe(before + 2n * valueWei);
});
