import type { ConfirmSendAnswer } from '@nembra/keyring-records';
import { testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';

const { manyAccounts, new: friend } = testWallets;
const SOLANA_QUESTION = JSON.stringify({ jsonrpc: '2.0', id: 1, method: 'getBalance', params: [friend.solana] });

/** By account type: the payment, and how the friend's balance is read from the chain, in the same unit. */
const PAYMENTS = {
  bip122: {
    chain: 'bitcoin',
    funds: { coins: '0.5' },
    assetId: 'bip122:000000000019d6689c085ae165831e93/slip44:0',
    amount: 0.001,
    read: async () => (await ask(`/bitcoin/address/${friend.bitcoin}`)).chain_stats.funded_txo_sum / 1e8,
  },
  solana: {
    chain: 'solana',
    funds: { coins: '5', dollars: '0' },
    assetId: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/slip44:501',
    amount: 0.01,
    read: async () => (await ask('/solana', { method: 'POST', body: SOLANA_QUESTION })).result.value / 1e9,
  },
  stellar: {
    chain: 'stellar',
    funds: { coins: '100' },
    assetId: 'stellar:pubnet/slip44:148',
    amount: 2,
    read: async () => Number((await ask(`/stellar/accounts/${friend.stellar}`)).balances?.at(-1).balance ?? 0),
  },
  tron: {
    chain: 'tron',
    funds: { coins: '100' },
    assetId: 'tron:728126428/slip44:195',
    amount: 3,
    read: async () => ((await ask(`/tron/v1/accounts/${friend.tron}`)).data[0]?.balance ?? 0) / 1e6,
  },
} as const;

let place: Awaited<ReturnType<typeof startAppWorld<[]>>>;
let phones: [Phone, Phone];

type Phone = Awaited<ReturnType<typeof start>>;

const ask = async (path: string, init?: RequestInit) => (await fetch(`${place.world.url}${path}`, init)).json();
const getPayment = (type: string) => PAYMENTS[type.split(':')[0] as keyof typeof PAYMENTS];

/** A phone with its own phrase, to which another phrase is added and from which it is removed again. */
async function start() {
  const { Engine } = await (await import('~/test/startEngine')).startEngine();
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { setCompletedOnboarding } = await import('~/actions/onboarding');
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  const { importNewSecretRecoveryPhrase, removeRecoveryPhrase } = await import('~/core/Wallets');
  const { handleMoxelRequest } = await import('~/core/Moxels');
  const { finishQrSync } = await import('~/core/QrSync');
  const { bringMoxelAccountsUpToDate } = await import('./index');
  const { AccountsController, ApprovalController, KeyringController, MoxelInterfaceController, QrSyncController } =
    Engine.context;
  ReduxService.store.dispatch(setCompletedOnboarding(true));
  Engine.context.ClientController.setUiOpen(true);
  await accountTreeInitService.initializeAccountTree();
  await Engine.context.MultichainAccountService.init();
  Engine.controllerMessenger.subscribe('ApprovalController:stateChange', () => {
    for (const { id, origin, type } of Object.values(ApprovalController.state.pendingApprovals)) {
      if (type.startsWith('moxel_dialog')) void MoxelInterfaceController.resolveInterface(origin, id, true);
    }
  });

  const findPhrase = () =>
    KeyringController.state.keyrings.filter(({ type }) => type === 'HD Key Tree')[1]!.metadata.id;
  const listAccounts = () =>
    AccountsController.listMultichainAccounts().filter(({ metadata, options: { entropy } }) => {
      return metadata.moxel && entropy?.id === findPhrase() && entropy.groupIndex === 0;
    });
  const waitForAccounts = async () => {
    await bringMoxelAccountsUpToDate();
    await vi.waitFor(() => expect(listAccounts()).toHaveLength(4), 30_000);
  };
  const waitForPhase = (phase: string) => vi.waitFor(() => expect(QrSyncController.state.phase).toBe(phase), 30_000);
  return {
    Engine,
    listAccounts,
    async typePhrase() {
      await importNewSecretRecoveryPhrase(manyAccounts.recoveryPhrase);
      await waitForAccounts();
    },
    async takePhraseFromOtherDevice() {
      void QrSyncController.handleScannedQrPayload((await place.control.run('sync-source', 'show', {})) as string);
      await waitForPhase('displaying-otp');
      await place.control.run('sync-source', 'typeCode', { code: QrSyncController.state.otp! });
      await waitForPhase('reviewing-import');
      await QrSyncController.importRemainingSecrets();
      await finishQrSync('test');
      await waitForAccounts();
    },
    removePhrase: () => removeRecoveryPhrase(findPhrase()),
    payOnAllChains: () =>
      Promise.all(
        listAccounts().map(({ id, type, metadata }) => {
          const { chain, assetId, amount } = getPayment(type);
          const params = { fromAccountId: id, toAddress: friend[chain], amount: `${amount}`, assetId };
          return handleMoxelRequest(Engine.controllerMessenger, {
            moxelId: metadata.moxel!.id,
            origin: 'nembra',
            handler: 'onClientRequest',
            request: { method: 'confirmSend', params },
          }) as Promise<ConfirmSendAnswer>;
        }),
      ),
  };
}

beforeAll(async () => {
  place = await startAppWorld();
  const first = await start();
  vi.resetModules();
  phones = [first, await start()];
}, 240_000);
afterAll(async () => {
  for (const { Engine } of phones ?? []) await Engine.destroyEngine();
  await place?.world.stop();
});

it('pays on all four chains from each phone that has the phrase, however often it was added and removed', async () => {
  const [first, second] = phones;
  let paid = 0;
  const expectToPay = async (phone: Phone) => {
    const sent = { status: 'submitted', transactionId: expect.any(String) };
    expect(await phone.payOnAllChains()).toEqual([sent, sent, sent, sent]);
    paid += 1;
    for (const { read, amount } of Object.values(PAYMENTS)) {
      await expect.poll(read, { timeout: 30_000, interval: 200 }).toBeCloseTo(paid * amount, 8);
    }
  };
  await first.typePhrase();
  for (const { address, type } of first.listAccounts()) {
    const { chain, funds } = getPayment(type);
    await place.control.run(chain, 'fund', { address, ...funds });
  }
  await expectToPay(first);
  await second.takePhraseFromOtherDevice();
  await expectToPay(second);
  await first.removePhrase();
  await expectToPay(second);
  await second.removePhrase();
  await second.typePhrase();
  await first.takePhraseFromOtherDevice();
  await expectToPay(first);
  await expectToPay(second);
}, 240_000);
