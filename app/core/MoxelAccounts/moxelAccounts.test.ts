import { type CaipAssetType, requestClearedError, SolScope } from '@nembra/primitives';
import { controlWorld, type LocalWorld, startLocalWorld, testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { SOLANA_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import type { RunningWallet } from '~/test/startEngine';

const SOL = `${SolScope.Mainnet}/slip44:501` as const;
const { password, solana } = testWallets.funded;
/** The account of the same phrase at m/44'/501'/2'/0'. */
const THIRD = 'AFG4eoTGSCdNemYFQhhJBqT7tJwo3WdC4Raeq9SkXx7p';

let world: LocalWorld;
let wallet: RunningWallet;

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
  const { startEngine } = await import('~/test/startEngine');
  wallet = await startEngine();
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { setCompletedOnboarding } = await import('~/actions/onboarding');
  ReduxService.store.dispatch(setCompletedOnboarding(true));
  wallet.Engine.context.ClientController.setUiOpen(true);
  await logIn();
  const { bringMoxelAccountsUpToDate } = await import('./index');
  await bringMoxelAccountsUpToDate();
});

afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world?.stop();
});

const soon = <Value>(read: () => Value) => expect.poll(read, { timeout: 20_000, interval: 50 });
const findAccount = () => wallet.Engine.context.AccountsController.getAccountByAddress(solana)!;
const amountOf = (assetId: CaipAssetType) =>
  wallet.Engine.context.AssetsController.state.assetsBalance[findAccount().id]?.[assetId]?.amount;
const statusOf = () => wallet.Engine.context.AssetsController.state.balanceStatus[findAccount().id]?.[SolScope.Mainnet];

async function logIn(): Promise<void> {
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
  await wallet.Engine.context.MultichainAccountService.init();
}

async function askToPay() {
  const { handleMoxelRequest } = await import('~/core/Moxels');
  const params = { fromAccountId: findAccount().id, toAddress: testWallets.new.solana, amount: '1', assetId: SOL };
  const payment = handleMoxelRequest(wallet.Engine.controllerMessenger, {
    moxelId: SOLANA_WALLET_MOXEL_ID,
    origin: 'nembra',
    handler: 'onClientRequest',
    request: { method: 'confirmSend', params },
  });
  payment.catch(() => undefined);
  const { ApprovalController } = wallet.Engine.context;
  await soon(() => Object.keys(ApprovalController.state.pendingApprovals)).toHaveLength(1);
  return { payment, ApprovalController };
}

it('adds accounts on other chains to an existing wallet, all in the group of its first address', async () => {
  const { AccountTreeController, AccountsController } = wallet.Engine.context;
  const group = AccountTreeController.getAccountsFromSelectedAccountGroup();
  expect(group.map(({ type }) => type.split(':')[0]).sort()).toEqual(['bip122', 'eip155', 'solana', 'stellar', 'tron']);
  expect(AccountsController.listMultichainAccounts()).toHaveLength(5);
  await soon(() => amountOf(SOL)).toBe('20');
  // Any token can call itself that. This one is on the token list.
  const listAssets = () => Object.values(wallet.Engine.context.AssetsController.state.assetsInfo);
  await soon(listAssets).toContainEqual(expect.objectContaining({ type: 'spl', symbol: 'USDC', occurrences: 3 }));
});

it('locks while a payment waits for the user, and nothing is paid afterwards', async () => {
  const { KeyringController } = wallet.Engine.context;
  const { payment, ApprovalController } = await askToPay();
  const started = performance.now();
  await KeyringController.setLocked();
  expect(performance.now() - started).toBeLessThan(1_000);
  ApprovalController.clearRequests(requestClearedError());
  const outcome = await payment.catch((error) => error);
  expect(outcome).not.toMatchObject({ status: 'submitted' });
  await KeyringController.submitPassword(password);
  await logIn();
  await new Promise((resolve) => setTimeout(resolve, 1_000));
  expect(await (await askToRead('getBalance', solana)).result.value).toBe(20_000_000_000);
});

it('opens while its Moxels cannot run, with old data, and has the same accounts when they have lost theirs', async () => {
  const { AccountsController, AssetsController, KeyringController, MoxelController } = wallet.Engine.context;
  const before = AccountsController.listMultichainAccounts().map(({ id }) => id);
  await controlWorld(world.url).setScenario('solana', 'down');
  const read = () => AssetsController.getAssets([findAccount()], { forceUpdate: true }).catch(() => undefined);
  await soon(() => read().then(statusOf)).toBe('stale');
  expect(amountOf(SOL)).toBe('20');

  await KeyringController.setLocked();
  const request = vi.spyOn(MoxelController, 'handleRequest').mockReturnValue(new Promise(() => {}));
  const started = performance.now();
  await KeyringController.submitPassword(password);
  await logIn();
  expect(performance.now() - started).toBeLessThan(3_000);
  expect(AccountsController.listMultichainAccounts().map(({ id }) => id)).toEqual(before);
  expect(amountOf(SOL)).toBe('20');
  request.mockRestore();

  await controlWorld(world.url).setScenario('solana', 'normal');
  await MoxelController.clearMoxelState(SOLANA_WALLET_MOXEL_ID, true);
  await MoxelController.clearMoxelState(SOLANA_WALLET_MOXEL_ID, false);
  const { bringMoxelAccountsUpToDate } = await import('./index');
  await bringMoxelAccountsUpToDate();
  expect(AccountsController.listMultichainAccounts().map(({ id }) => id)).toEqual(before);
  await soon(() => read().then(statusOf)).toBe('fresh');
});

it('finds a third account that was used on Solana alone', async () => {
  const { AccountsController, MultichainAccountService } = wallet.Engine.context;
  await controlWorld(world.url).run('solana', 'fund', { address: THIRD, coins: '1', dollars: '0' });
  const phrase = findAccount().options.entropySource as string;
  const found = MultichainAccountService.getMultichainAccountWallet({ entropySource: phrase });
  await found.discoverAccounts();
  await soon(() => found.getAccountGroups().length).toBe(3);
  await soon(() => AccountsController.getAccountByAddress(THIRD)?.options.entropy?.groupIndex).toBe(2);
});

it('removes a phrase while no Moxel answers, and later restores it with accounts that sign on all chains', async () => {
  const { AccountsController, KeyringController, MoxelController } = wallet.Engine.context;
  const { importNewSecretRecoveryPhrase, removeRecoveryPhrase } = await import('~/core/Wallets');
  const { bringMoxelAccountsUpToDate } = await import('./index');
  const listOf = (source: string) =>
    AccountsController.listMultichainAccounts()
      .filter(({ options }) => options.entropy?.id === source)
      .map(({ address }) => address)
      .sort();
  const bring = async () => {
    await importNewSecretRecoveryPhrase(testWallets.new.recoveryPhrase);
    const source = KeyringController.state.keyrings.filter(({ type }) => type === 'HD Key Tree').at(-1)!.metadata.id;
    await bringMoxelAccountsUpToDate();
    await soon(() => listOf(source).length).toBe(5);
    return source;
  };
  const ask = (moxelId: string, handler: 'onKeyringRequest' | 'onClientRequest', method: string, params = {}) =>
    MoxelController.handleRequest({ moxelId, origin: 'nembra', handler, request: { method, params } });
  const listKept = async (moxelIds: string[]) => {
    const lists = await Promise.all(moxelIds.map((id) => ask(id, 'onKeyringRequest', 'keyring_listAccounts')));
    return (lists as { address: string }[][]).flat().map(({ address }) => address);
  };
  const source = await bring();
  const addresses = listOf(source);
  const moxelIds = AccountsController.listMultichainAccounts().flatMap(({ metadata }) => metadata.moxel?.id ?? []);
  const others = AccountsController.listMultichainAccounts().length - addresses.length;

  const request = vi.spyOn(MoxelController, 'handleRequest').mockReturnValue(new Promise(() => {}));
  const started = performance.now();
  await removeRecoveryPhrase(source);
  // A single Moxel that is waited for would take a minute.
  expect(performance.now() - started).toBeLessThan(30_000);
  expect(listOf(source)).toEqual([]);
  request.mockRestore();
  await bringMoxelAccountsUpToDate();
  expect(AccountsController.listMultichainAccounts()).toHaveLength(others);
  expect(await listKept(moxelIds)).not.toEqual(expect.arrayContaining([expect.toBeOneOf(addresses)]));

  const expectAllToSign = async (phrase: string) => {
    expect(listOf(phrase)).toEqual(addresses);
    for (const { id, address, options, metadata } of AccountsController.listMultichainAccounts()) {
      if (options.entropy?.id !== phrase || !metadata.moxel) continue;
      const message = btoa(`rewards,${address},1767225600`);
      const signing = ask(metadata.moxel.id, 'onClientRequest', 'signRewardsMessage', { accountId: id, message });
      expect(await signing).toHaveProperty('signature');
    }
  };
  let back = await bring();
  await expectAllToSign(back);

  // The Moxels cannot be told of the removal before the phrase is back.
  vi.spyOn(MoxelController, 'handleRequest').mockRejectedValue(new Error('Switched off'));
  await removeRecoveryPhrase(back);
  vi.mocked(MoxelController.handleRequest).mockRestore();
  back = await bring();
  await expectAllToSign(back);

  // Simulates an app that ended when only the phrase itself had been removed.
  const removePhraseAlone = (id: string) =>
    KeyringController.withKeyring({ id }, async ({ keyring }) => {
      for (const address of await keyring.getAccounts()) await keyring.removeAccount?.(address);
    });
  await removePhraseAlone(back);
  back = await bring();
  await expectAllToSign(back);
  await removePhraseAlone(back);
  expect(listOf(back)).toHaveLength(4);
  await removeRecoveryPhrase(back);
  expect(listOf(back)).toEqual([]);

  // At no point does the vault hold an account that cannot sign, so the app may end at any time.
  back = await bring();
  // The search for used accounts creates what it finds before there is a group for it.
  await KeyringController.withKeyringV2(
    { filter: (keyring) => 'moxelId' in keyring && keyring.moxelId === SOLANA_WALLET_MOXEL_ID },
    ({ keyring }) => keyring.createAccounts({ type: 'bip44:derive-index', entropySource: back, groupIndex: 1 }),
  );
  expect(listOf(back)).toHaveLength(6);
  const vaults: { hasPhrase: boolean; accounts: number }[] = [];
  const note = () => {
    const { keyrings } = KeyringController.state;
    const hasPhrase = keyrings.some(({ metadata }) => metadata.id === back);
    vaults.push({ hasPhrase, accounts: keyrings.flatMap((one) => (one.type === 'moxel' ? one.accounts : [])).length });
  };
  wallet.Engine.controllerMessenger.subscribe('KeyringController:stateChange', note);
  await removeRecoveryPhrase(back);
  wallet.Engine.controllerMessenger.unsubscribe('KeyringController:stateChange', note);
  expect(listOf(back)).toEqual([]);
  const rest = vaults.at(-1)!.accounts;
  expect(vaults.length).toBeGreaterThan(4);
  expect(vaults.filter(({ hasPhrase, accounts }) => !hasPhrase && accounts > rest)).toEqual([]);
}, 180_000);

async function askToRead(method: string, ...params: unknown[]) {
  const body = JSON.stringify({ jsonrpc: '2.0', id: 1, method, params });
  const response = await fetch(`${world.url}/solana`, { method: 'POST', body });
  return response.json();
}
