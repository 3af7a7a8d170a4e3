/*
 * Runs the app's own engine against a local chain and follows one payment from its approval to its
 * confirmation. What matters most is the order of storing and sending: a spy on fetch reads the
 * stored state when a raw transaction leaves, before the request is passed on.
 */
import { parseEther, toHex } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { connectToChain, type LocalWorld, startLocalWorld, testWallets } from '..';

let world: LocalWorld;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  // The build settings read this when the app's modules load.
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
});
afterAll(() => world.stop());

it('sends a payment from the running app, after storing its record', async () => {
  // Imported here and not at the top, because the address of the world must be set before these
  // modules load.
  const { EngineService } = await import('~/core/EngineService');
  const { Engine } = await import('~/core/Engine');
  const { addTransaction } = await import('~/util/transaction-controller');
  const { mnemonicPhraseToBytes } = await import('@nembra/keyring-controller');
  const { ControllerStorage } = await import('~/store/persistence');
  const { createStore } = await import('~/store/createStore');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  ReduxService.store = createStore();
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  const { recoveryPhrase, password, addresses } = testWallets.funded;
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  // Starts the chain before the engine needs it.
  await chain.getBlockNumber();

  expect(await EngineService.start()).toBe(true);
  await Engine.context.KeyringController.createNewVaultAndRestore(password, mnemonicPhraseToBytes(recoveryPhrase));
  // Kept before the spy replaces it, since the spy must still pass requests on.
  const realFetch = fetch;
  const onDiskWhenSent: unknown[] = [];
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    if (String(init?.body).includes('eth_sendRawTransaction')) {
      const { backgroundState } = await ControllerStorage.getAllPersistedState();
      onDiskWhenSent.push(backgroundState.TransactionController);
    }
    return realFetch(url, init);
  });

  // Twenty bytes of 0x77, an address that starts with no balance, so the 2 ether can be compared
  // exactly.
  const to = `0x${'77'.repeat(20)}` as const;
  const { transactionMeta, result } = await addTransaction(
    { from: addresses[0], to, value: toHex(parseEther('2')) },
    { networkClientId: 'mainnet', origin: 'nembra' },
  );
  await Engine.acceptPendingApproval(transactionMeta.id, undefined, { waitForResult: true, handleErrors: false });
  const hash = await result;
  // A single entry shows that the transaction went out once, already stored as signed and with its
  // hash.
  expect(onDiskWhenSent).toMatchObject([{ transactions: [{ id: transactionMeta.id, status: 'signed', hash }] }]);
  await vi.waitFor(async () => expect(await chain.getBalance({ address: to })).toBe(parseEther('2')));
  const readStatus = () => Engine.context.TransactionController.state.transactions[0]?.status;
  await vi.waitFor(() => expect(readStatus()).toBe('confirmed'), 30_000);
  await Engine.destroyEngine();
});
