/*
 * Starts the wallet's engine on migrated files of older installs and pays with it on a local
 * chain, which shows that the result is not only well formed but usable. One world serves all
 * versions, while each case clears the phone, writes its install and migrates it before the engine
 * starts, because the engine is to find the finished files.
 */
import { toHex } from '@nembra/primitives';
import { testWallets } from 'local-world';
import { createStoredInstalls, storedInstallFacts } from 'local-world/wallets';
import { parseEther } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';

const { recoveryPhrase, password } = testWallets.funded;
const addresses = [testWallets.funded.addresses[0], '0x0D3eB21b6b21833A4939Cfff4810E9AE0758e12C'] as const;
const to = `0x${'66'.repeat(20)}` as const;

/**
 * The type argument [1] makes the chains a tuple, so the first one is known to exist.
 */
let place: Awaited<ReturnType<typeof startAppWorld<[1]>>>;

beforeAll(async () => {
  place = await startAppWorld(1);
});
afterAll(() => place.world.stop());

it.each([-1, 40, 100, 138])('unlocks an install of version %s as it was left, and pays exactly', async (version) => {
  const [chain] = place.chains;
  // Imported only here, after beforeAll, so that this test doesn't load these modules before the
  // world runs.
  const { fileStorage } = await import('~/platform/file-storage');
  const { diskFolder } = await import('~/platform/simulated-phone');
  const { clearPhone } = await import('~/test/clearPhone');
  const { createVault } = await import('~/test/filesOfWallet');
  const { bringStoredStateUpToDate } = await import('.');
  const vault = await createVault({ recoveryPhrase, password, addresses });
  const { files, older = {} } = createStoredInstalls({ vault, addresses }).find((it) => it.version === version)!;
  await clearPhone();
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  for (const [name, text] of Object.entries(files)) await fileStorage.write(name, text);
  for (const [key, text] of Object.entries(older)) await diskFolder('older').write(key, text);
  await bringStoredStateUpToDate();

  const { startEngine } = await import('~/test/startEngine');
  const wallet = await startEngine({ isNew: false });
  try {
    const { context } = wallet.Engine;
    context.AccountTreeController.init();
    const [tree] = context.AccountTreeController.getAccountWalletObjects();
    expect(Object.values(tree!.groups).map(({ metadata }) => metadata.name)).toEqual(storedInstallFacts.accountNames);
    const selected = context.AccountsController.getSelectedAccount();
    expect(selected.address).toBe(addresses[1]);
    // The selected group and the selected account are stored apart, and must still agree after the
    // migration.
    expect(context.AccountTreeController.getAccountsFromSelectedAccountGroup().map(({ id }) => id)).toEqual([
      selected.id,
    ]);
    expect(context.AssetsController.state.customAssets[selected.id]).toHaveLength(1);
    expect(context.AddressBookController.list()).toMatchObject([storedInstallFacts.contact]);
    expect(context.NetworkController.getNetworkConfigurationByChainId('0x4d2')?.name).toBe('Home net');
    expect(Object.keys(context.PermissionController.state.subjects)).toContain(storedInstallFacts.site);

    // The cases share the chain and the recipient, who already has 0.5 ether more after the first
    // payment. So only the difference counts.
    const before = await chain.getBalance({ address: to });
    // Covers the 0.5 ether and the fee, whatever an earlier case has spent.
    await chain.setBalance({ address: addresses[1], value: parseEther('2') });
    const { transactionMeta, result } = await wallet.add({
      from: addresses[1].toLowerCase() as `0x${string}`,
      to,
      value: toHex(parseEther('0.5')),
    });
    await wallet.approve(transactionMeta.id);
    await result;
    // The status can follow later than the result, so it is polled for up to 30 seconds.
    await vi.waitFor(() => expect(wallet.read(transactionMeta.id)?.status).toBe('confirmed'), 30_000);
    expect(await chain.getBalance({ address: to })).toBe(before + parseEther('0.5'));
  } finally {
    // Also runs after a failed expectation, so that no engine is left running beside that of the
    // next case.
    await wallet.Engine.destroyEngine();
  }
});
