import { Messenger } from '@nembra/controller-host';
import { DELEGATION_MANAGER_ABI } from '@nembra/delegation-controller';
import type { Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { accountOf, connectToChain, type controlWorld, type LocalWorld, testWallets, tokens } from 'local-world';
import { decodeFunctionData, encodeFunctionData, erc20Abi, parseEther, parseUnits, toHex } from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine, tokenPayment } from '~/test/startEngine';
import type { DelegationTransactionMessenger } from './index';

const MONAD = 143;
const VALID_SECONDS = 180;
const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const to = `0x${'77'.repeat(20)}` as const;
const token = tokens.dollar.address;
const ten = parseUnits('10', 6);

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(1));
  await chain.setBalance({ address: from, value: 0n });
  wallet = await startEngine();
});
afterEach(() => control.setScenario('vigilo', 'normal'));
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const balanceOf = (address: Hex) =>
  chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [address] });

/** Requests a payment of ten dollars whose fee is paid in a token. Resolves with its record once the fee is chosen. */
async function prepare(sender = from): Promise<{ id: string; feeUnits: bigint; result: Promise<string> }> {
  const { transactionMeta, result } = await wallet.add(tokenPayment({ from: sender, token, to, units: ten }));
  const { id } = transactionMeta;
  result.catch(() => {});
  await vi.waitFor(() => expect(wallet.read(id)?.selectedGasFeeToken).toBe(token));
  return { id, feeUnits: BigInt(wallet.read(id)!.gasFeeTokens![0]!.amount), result };
}

const waitFor = (id: string, status: TransactionMeta['status']) =>
  vi.waitFor(() => expect(wallet.read(id)?.status).toBe(status), 30_000);

/** Advances the chain's time until the delegation has expired. */
async function letExpire(): Promise<void> {
  await chain.increaseTime({ seconds: VALID_SECONDS + 1 });
  await chain.mine({ blocks: 1 });
}

it('pays the fee in a token from an account without coins, twice', async () => {
  for (const _round of [1, 2]) {
    const [sender, recipient] = await Promise.all([balanceOf(from), balanceOf(to)]);
    const { id, feeUnits, result } = await prepare();
    await wallet.approve(id);
    expect(await result).toMatch(/^0x[\da-f]{64}$/);
    await waitFor(id, 'confirmed');
    expect(await balanceOf(to)).toBe(recipient + ten);
    expect(await balanceOf(from)).toBe(sender - ten - feeUnits);
  }
});

it('offers no fee token if the service charges a hundred times the fee', async () => {
  await control.setScenario('simulation', 'greedy');
  const { transactionMeta } = await wallet.add(tokenPayment({ from, token, to, units: ten }));
  await vi.waitFor(() => expect(wallet.read(transactionMeta.id)?.gasFeeTokens).toBeDefined());
  await control.setScenario('simulation', 'normal');
  expect(wallet.read(transactionMeta.id)).toMatchObject({ gasFeeTokens: [] });
  expect(wallet.read(transactionMeta.id)?.selectedGasFeeToken).toBeUndefined();
  wallet.Engine.rejectPendingApproval(transactionMeta.id);
});

it('reserves no nonce for a payment that uses none, so that later ones do not wait for it', async () => {
  const { transactionMeta } = await wallet.add({ ...tokenPayment({ from, token, to, units: ten }), nonce: '0x63' });
  const { id, networkClientId } = transactionMeta;
  await vi.waitFor(() => expect(wallet.read(id)?.selectedGasFeeToken).toBe(token));
  await wallet.approve(id);
  await waitFor(id, 'confirmed');
  const lock = await wallet.Engine.context.TransactionController.getNonceLock(from, networkClientId);
  lock.releaseLock();
  expect(lock.nextNonce).toBe(await chain.getTransactionCount({ address: from }));
  expect(wallet.read(id)?.txParams.nonce).toBeUndefined();
});

it('takes only the amount when the fee is sponsored', async () => {
  const monad = connectToChain({ worldUrl: world.url, chainId: MONAD });
  await monad.setBalance({ address: from, value: parseEther('3') });
  const networkClientId = wallet.Engine.context.NetworkController.findNetworkClientIdByChainId(toHex(MONAD));
  const { transactionMeta } = await wallet.add({ from, to, value: toHex(parseEther('3')) }, { networkClientId });
  await vi.waitFor(() => expect(wallet.read(transactionMeta.id)?.isGasFeeSponsored).toBe(true));
  await wallet.approve(transactionMeta.id);
  await waitFor(transactionMeta.id, 'confirmed');
  expect(await monad.getBalance({ address: to })).toBe(parseEther('3'));
  expect(await monad.getBalance({ address: from })).toBe(0n);
});

it('sends two payments at once from an account that is not upgraded yet', async () => {
  const key = generatePrivateKey();
  const fresh = privateKeyToAddress(key).toLowerCase() as Hex;
  await wallet.Engine.context.KeyringController.importAccountWithStrategy('privateKey', [key]);
  await chain.mint({ token, to: fresh, amount: 10n * ten });
  const before = await balanceOf(to);
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  const payments = await Promise.all([0, 1].map(() => prepare(fresh)));
  await Promise.all(payments.map(({ id }) => wallet.approve(id)));
  await chain.mine({ blocks: 1 });
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  for (const { id } of payments) await waitFor(id, 'confirmed');
  expect(await balanceOf(to)).toBe(before + 2n * ten);
});

function createMessenger(): DelegationTransactionMessenger {
  const messenger: DelegationTransactionMessenger = new Messenger({
    namespace: 'TransactionPayControllerInit',
    parent: wallet.Engine.controllerMessenger,
  });
  wallet.Engine.controllerMessenger.delegate({
    messenger,
    actions: [
      'DelegationController:signDelegation',
      'KeyringController:signEip7702Authorization',
      'NetworkController:getNetworkClientById',
      'TransactionController:getNonceLock',
      'TransactionController:isAtomicBatchSupported',
    ],
  });
  return messenger;
}

it('lets two equal payments through that a service holds at the same time', async () => {
  const messenger = createMessenger();
  const { getDelegationTransaction } = await import('./index');
  const before = await balanceOf(to);
  const delegated = [];
  for (const _payment of [1, 2]) {
    const { id } = await prepare();
    delegated.push(await getDelegationTransaction(messenger, wallet.read(id)!, false));
  }
  await chain.setBalance({ address: accountOf('payer').address, value: parseEther('1') });
  for (const { data, to } of delegated) {
    const hash = await chain.sendTransaction({ account: accountOf('payer'), to, data });
    expect(await chain.waitForTransactionReceipt({ hash })).toMatchObject({ status: 'success' });
  }
  expect(await balanceOf(to)).toBe(before + 2n * ten);
});

it('makes the calls for another payer, exactly and once', async () => {
  const messenger = createMessenger();
  const before = await balanceOf(to);
  const { data } = tokenPayment({ from, token, to, units: ten });
  const { networkClientId } = wallet.Engine.context.TransactionController.state.transactions[0]!;
  const call = { to: token, data };
  const transaction = { chainId: '0x1', networkClientId, nestedTransactions: [call, call], txParams: { from } };
  const { getDelegationTransaction } = await import('./index');
  const relayed = await getDelegationTransaction(messenger, transaction as unknown as TransactionMeta, false);
  const send = () =>
    chain.call({ account: accountOf('payer').address, to: relayed.to, data: relayed.data }).then(
      () => 'runs',
      () => 'reverts',
    );
  expect(await send()).toBe('runs');
  await chain.setBalance({ address: accountOf('payer').address, value: parseEther('1') });
  const hash = await chain.sendTransaction({ account: accountOf('payer'), to: relayed.to, data: relayed.data });
  expect(await chain.waitForTransactionReceipt({ hash })).toMatchObject({ status: 'success' });
  expect(await balanceOf(to)).toBe(before + 2n * ten);
  expect(await send()).toBe('reverts');
});

describe('a holder of the signed delegation', () => {
  const thief = accountOf('thief').address;
  const lower = (address: Hex) => address.slice(2).toLowerCase();

  it('can make this payment and no other, on this chain and once', async () => {
    await control.setScenario('vigilo', 'held');
    const { id, feeUnits } = await prepare();
    await wallet.approve(id);
    const calls = (await control.run('vigilo', 'calls', {})) as { to: Hex; data: Hex }[];
    const { to: manager, data } = calls.at(-1)!;
    const attempt = (changed: Hex, chainId = 1) =>
      connectToChain({ worldUrl: world.url, chainId })
        .call({ account: thief, to: manager, data: changed })
        .then(
          () => 'runs',
          () => 'reverts',
        );
    const { args } = decodeFunctionData({ abi: DELEGATION_MANAGER_ABI, data });
    const [contexts, modes, executions] = args as [Hex[], Hex[], Hex[]];
    /** Changes the calls, or the calls together with the terms that allow them. */
    const withOther = (old: string, other: string, isInTerms = false) => {
      const replace = (text: Hex) => text.replaceAll(old, other) as Hex;
      const changed = [isInTerms ? contexts.map(replace) : contexts, modes, executions.map(replace)] as const;
      expect(changed[2]).not.toEqual(executions);
      return encodeFunctionData({ abi: DELEGATION_MANAGER_ABI, functionName: 'redeemDelegations', args: changed });
    };
    const word = (units: bigint) => units.toString(16).padStart(64, '0');

    expect(await attempt(data)).toBe('runs');
    for (const isInTerms of [false, true]) {
      expect(await attempt(withOther(lower(to), lower(thief), isInTerms))).toBe('reverts');
      expect(await attempt(withOther(word(ten), word(ten * 2n), isInTerms))).toBe('reverts');
      expect(await attempt(withOther(word(feeUnits), word(feeUnits * 2n), isInTerms))).toBe('reverts');
      expect(await attempt(withOther(lower(token), lower(tokens.coin.address), isInTerms))).toBe('reverts');
    }
    // The account gets the same code on the other chain.
    const executor = await chain.getCode({ address: from });
    const optimism = connectToChain({ worldUrl: world.url, chainId: 10 });
    await optimism.setCode({ address: from, bytecode: executor! });
    await optimism.setCode({ address: token, bytecode: (await chain.getCode({ address: token }))! });
    expect(await attempt(data, 10)).toBe('reverts');

    await control.run('vigilo', 'release', {});
    await waitFor(id, 'confirmed');
    expect(await attempt(data)).toBe('reverts');
  });
});

describe('only the chain decides the outcome of a payment', () => {
  it('when the answer of the relay is lost', async () => {
    await control.setScenario('vigilo', 'answer-lost', { only: 'eth_sendRelayTransaction' });
    const before = await balanceOf(to);
    const { id } = await prepare();
    await wallet.approve(id);
    await waitFor(id, 'confirmed');
    expect(await balanceOf(to)).toBe(before + ten);
  });

  it('when the disk is full after the relay has got it', async () => {
    const { simulatedPhone } = await import('~/platform/simulated-phone');
    const send = globalThis.fetch;
    onTestFinished(() => {
      globalThis.fetch = send;
      simulatedPhone.set({ isFileStorageFailing: false });
    });
    const before = await balanceOf(to);
    const { id } = await prepare();
    globalThis.fetch = async (url, init) => {
      const isHandedOver = String(init?.body).includes('eth_sendRelayTransaction');
      if (isHandedOver) simulatedPhone.set({ isFileStorageFailing: true });
      return send(url, init);
    };
    await wallet.approve(id);
    await waitFor(id, 'confirmed');
    expect(await balanceOf(to)).toBe(before + ten);
  });

  it.each(['lying', 'dropped', 'refused', 'reverted'])(
    'with a relay that is %s: it fails once it cannot arrive',
    async (scenario) => {
      await control.setScenario('vigilo', scenario);
      const before = await balanceOf(from);
      const { id, result } = await prepare();
      await wallet.approve(id);
      await new Promise((resolve) => setTimeout(resolve, 1_500));
      expect(wallet.read(id)?.status).toBe('signed');
      await letExpire();
      await waitFor(id, 'failed');
      await expect(result).rejects.toThrow('cannot be sent any more');
      await control.run('vigilo', 'release', {});
      expect(await balanceOf(from)).toBe(before);
    },
  );

  it('when it was given up, and sent after all', async () => {
    await control.setScenario('vigilo', 'dropped');
    const { id } = await prepare();
    await wallet.approve(id);
    await control.run('vigilo', 'release', {});
    await waitFor(id, 'confirmed');
  });
});

it('signs nothing while the relay is unavailable, and pays with the coin only when told to', async () => {
  const { id, result } = await prepare();
  await control.setScenario('vigilo', 'down');
  await expect(wallet.approve(id)).rejects.toThrow('Nothing was signed or paid');
  await expect(result).rejects.toThrow('Nothing was signed or paid');
  expect(wallet.read(id)).toMatchObject({ status: 'failed' });
  expect(wallet.read(id)?.rawTx ?? wallet.read(id)?.relay).toBeUndefined();
});

describe('after the app was killed', () => {
  const restart = async () => {
    await wallet.Engine.destroyEngine();
    wallet = await startEngine({ isNew: false });
  };

  it.each([
    { name: 'before the relay got the payment', scenario: 'down', isSent: false },
    { name: 'while the relay had it', scenario: 'held', isSent: true },
    { name: 'while the relay had it for ever', scenario: 'held', isSent: false },
  ])('$name, it ends in the state of the chain', async ({ scenario, isSent }) => {
    const [sender, recipient] = await Promise.all([balanceOf(from), balanceOf(to)]);
    const { id, feeUnits } = await prepare();
    if (scenario === 'down') await control.setScenario('vigilo', 'silent', { only: 'eth_sendRelayTransaction' });
    else await control.setScenario('vigilo', scenario);
    void wallet.approve(id).catch(() => {});
    await vi.waitFor(() => expect(wallet.read(id)?.relay?.delegation).toBeDefined());
    if (scenario === 'held') await vi.waitFor(() => expect(wallet.read(id)?.relay?.uuid).toBeDefined());
    await restart();
    expect(wallet.read(id)?.status).toBe('signed');
    if (isSent) await control.run('vigilo', 'release', {});
    else await letExpire();
    await waitFor(id, isSent ? 'confirmed' : 'failed');
    expect(await balanceOf(from)).toBe(isSent ? sender - ten - feeUnits : sender);
    expect(await balanceOf(to)).toBe(isSent ? recipient + ten : recipient);
  });
});

it('pays the fee of a batch that also upgrades the account, although the relay takes bundles too', async () => {
  const { getVigiloClient } = await import('~/util/transactions');
  const { ApprovalController, RemoteFeatureFlagController, TransactionController } = wallet.Engine.context;
  await control.run('flags', 'override', { flag: 'smartTransactionsNetworks', value: { '0x1': { isActive: true } } });
  await control.run('vigilo', 'offer', { chainId: 1, sendBundle: true });
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  getVigiloClient().refresh();
  await chain.setCode({ address: from, bytecode: '0x' });
  await chain.mine({ blocks: 1 });
  const before = await balanceOf(to);
  const { data } = tokenPayment({ from, token, to, units: ten });
  const request = { from, networkClientId: 'mainnet', origin: 'https://harbor.example', disableHook: true } as const;
  const call = { params: { to: token, data } };
  const batch = { ...request, disableSequential: true, transactions: [call, call] };
  const end = TransactionController.addTransactionBatch(batch);
  const find = () => TransactionController.state.transactions.find(({ txParams }) => txParams.authorizationList);
  await vi.waitFor(() => expect(find()?.selectedGasFeeToken).toBe(token), 30_000);
  await vi.waitFor(() => expect(ApprovalController.hasRequest({ id: find()!.id })).toBe(true));
  await wallet.approve(find()!.id);
  await end;
  expect(await balanceOf(to)).toBe(before + 2n * ten);
});
