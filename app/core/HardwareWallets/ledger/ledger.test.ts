import { DeviceEvent, type DeviceEventPayload, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { type Hex, toHex } from '@nembra/primitives';
import { type connectToChain, type controlWorld, fundAccount, type LocalWorld } from 'local-world';
import { parseEther, recoverMessageAddress } from 'viem';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { simulatedPhone } from '~/platform/simulated-phone';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';
import type { HardwareWalletAdapter } from '../adapters/types';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;
const asked = vi.fn();

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(1));
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (input: RequestInfo | URL, init?: RequestInit) => {
    asked(new URL(input instanceof Request ? input.url : input).hostname);
    return fetch(input, init);
  });
  wallet = await startEngine();
});
afterEach(async () => {
  simulatedPhone.restoreDefaults();
  await control.setScenario('ledger', 'normal');
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const load = () => import('~/core/HardwareWallets');
const recipient: Hex = '0x00000000000000000000000000000000000b0b01';

async function open(useDmk: boolean) {
  const { createAdapter } = await load();
  const events: DeviceEventPayload[] = [];
  const adapter = createAdapter(HardwareWalletType.Ledger, { onDeviceEvent: (event) => events.push(event) }, useDmk);
  return { adapter, events };
}

const find = (adapter: HardwareWalletAdapter) =>
  new Promise<string>((resolve, reject) => {
    adapter.startDeviceDiscovery(({ id }) => resolve(id), reject);
  }).finally(() => adapter.stopDeviceDiscovery());

const accountsOfDevice = async (): Promise<Hex[]> => {
  const { withLedgerKeyring } = await load();
  return withLedgerKeyring(async ({ keyring }) => (await keyring.getAccounts()).map(({ address }) => address as Hex));
};

describe.each([
  { way: 'plain Bluetooth', useDmk: false },
  { way: "the maker's kit", useDmk: true },
])('over $way', ({ useDmk }) => {
  it('adds accounts under all three paths, and pays, speeds up and signs with them after a restart', async () => {
    const { getLedgerAccountsByOperation, LEDGER_PATHS, setLedgerPath, unlockLedgerWalletAccount } = await load();
    const first = await open(useDmk);
    const deviceId = await find(first.adapter);
    expect(await first.adapter.ensureDeviceReady(deviceId)).toBe(true);
    const index = useDmk ? 3 : 1;
    const chosen: string[] = [];
    for (const { path } of LEDGER_PATHS) {
      await setLedgerPath(path);
      const page = await getLedgerAccountsByOperation(0);
      chosen.push(page[index]!.address);
      await unlockLedgerWalletAccount(index);
      const { metadata, address } = wallet.Engine.context.AccountsController.getSelectedAccount();
      expect(address.toLowerCase()).toBe(page[index]!.address.toLowerCase());
      expect(metadata.name).toMatch(/^Ledger \d$/);
    }
    expect(await accountsOfDevice()).toEqual(expect.arrayContaining(chosen));
    first.adapter.destroy();

    await wallet.Engine.destroyEngine();
    wallet = await startEngine({ isNew: false });
    const { adapter } = await open(useDmk);
    expect(await adapter.ensureDeviceReady(deviceId)).toBe(true);
    for (const [place, address] of chosen.entries()) {
      await fundAccount({ worldUrl: world.url, address });
      const before = await chain.getBalance({ address: recipient });
      const value = parseEther('0.25') + BigInt(place);
      const from = address as Hex;
      await control.setBlocks({ chainId: 1, blocks: 'manual' });
      const fees = place === 0 ? { type: '0x0' as const, gasPrice: toHex(30_000_000_000n) } : {};
      const data = place === 1 ? (`0x${'ab'.repeat(900)}` as const) : undefined;
      const { transactionMeta, result } = await wallet.add({ from, to: recipient, value: toHex(value), data, ...fees });
      result.catch(() => undefined);
      await wallet.approve(transactionMeta.id);
      const { speedUpTransaction } = await import('~/util/transaction-controller');
      await speedUpTransaction(transactionMeta.id);
      await control.setBlocks({ chainId: 1, blocks: 'instant' });
      await vi.waitFor(async () => {
        expect(await chain.getBalance({ address: recipient })).toBe(before + value);
      }, 30_000);
      expect(await chain.getTransactionCount({ address: from })).toBe(1);
    }
    const signature = await wallet.Engine.context.KeyringController.signPersonalMessage({
      from: chosen[2]!,
      data: '0x1234',
    });
    expect(await recoverMessageAddress({ message: { raw: '0x1234' }, signature: signature as Hex })).toBe(chosen[2]);
    adapter.destroy();
    expect(new Set(asked.mock.calls.map(([host]) => host))).toEqual(new Set(['127.0.0.1']));
  });

  it('reports what keeps the device from signing, and is ready once that has passed', async () => {
    const { parseErrorByType } = await load();
    const { adapter, events } = await open(useDmk);
    const deviceId = await find(adapter);
    await control.setScenario('ledger', 'locked');
    const error = await adapter.ensureDeviceReady(deviceId).catch((thrown) => thrown);
    expect(parseErrorByType(error, HardwareWalletType.Ledger).code).toContain('device-locked');
    expect(events.at(-1)?.event).toBe(DeviceEvent.DeviceLocked);

    await control.setScenario('ledger', 'another-app');
    expect(await adapter.ensureDeviceReady(deviceId)).toBe(false);
    expect(events.at(-1)).toMatchObject({ event: DeviceEvent.AppNotOpen, currentAppName: 'Ethereum' });
    // The first attempt closed the other app, the second one opens the right one.
    expect(await adapter.ensureDeviceReady(deviceId)).toBe(false);
    expect(await adapter.ensureDeviceReady(deviceId)).toBe(true);

    simulatedPhone.set({ isBluetoothOn: false });
    expect(await adapter.isTransportAvailable()).toBe(false);
    simulatedPhone.set({ isBluetoothOn: true });
    expect(await adapter.isTransportAvailable()).toBe(true);
    expect(await adapter.ensureDeviceReady(deviceId)).toBe(true);
    adapter.destroy();
    await expect(adapter.ensureDeviceReady(deviceId)).rejects.toThrow('has been ended');
  });

  it('goes on by itself once the Ethereum app is open', async () => {
    const { createAdapter } = await load();
    const { HardwareWalletSession } = await import('../HardwareWalletSession');
    const session = new HardwareWalletSession({
      createAdapter: (walletType, options) => createAdapter(walletType, options, useDmk),
      findWalletType: () => HardwareWalletType.Ledger,
    });
    session.setPendingOperationAddress(recipient);
    const { adapter } = await open(useDmk);
    const deviceId = await find(adapter);
    await adapter.ensureDeviceReady(deviceId);
    adapter.destroy();
    await control.setScenario('ledger', 'dashboard');
    expect(await session.ensureDeviceReady(deviceId)).toBe(true);
    session.end();
  });

  it('lets the wallet lock while it waits for the device, and sends nothing', async () => {
    const { adapter } = await open(useDmk);
    const deviceId = await find(adapter);
    await adapter.ensureDeviceReady(deviceId);
    const [from] = await accountsOfDevice();
    const sent = await chain.getTransactionCount({ address: from! });
    await control.setScenario('ledger', 'waits');
    const { transactionMeta, result } = await wallet.add({ from: from!, to: recipient, value: '0x1' });
    result.catch(() => undefined);
    const approval = wallet.approve(transactionMeta.id).catch(() => undefined);
    await vi.waitFor(async () => expect(await control.run('ledger', 'look', {})).toMatch(/^Send 1 wei/), 30_000);
    await wallet.Engine.context.KeyringController.setLocked();
    await approval;
    // The device has nothing left to approve.
    await vi.waitFor(async () => expect(await control.run('ledger', 'look', {})).toBe('Ethereum is ready'));
    expect(await control.run('ledger', 'press', { approve: true })).toBe(false);
    const { testWallets } = await import('local-world');
    await wallet.Engine.context.KeyringController.submitPassword(testWallets.funded.password);
    expect(await chain.getTransactionCount({ address: from! })).toBe(sent);

    await control.setScenario('ledger', 'normal');
    expect(await adapter.ensureDeviceReady(deviceId)).toBe(true);
    const next = await wallet.add({ from: from!, to: recipient, value: '0x1' });
    next.result.catch(() => undefined);
    await wallet.approve(next.transactionMeta.id);
    await vi.waitFor(async () => expect(await chain.getTransactionCount({ address: from! })).toBe(sent + 1), 30_000);
    adapter.destroy();
  });
});

it('forgets the device together with its accounts', async () => {
  const { forgetLedger } = await load();
  const gone = await accountsOfDevice();
  expect(gone.length).toBeGreaterThan(0);
  await forgetLedger();
  const { AccountsController } = wallet.Engine.context;
  const left = Object.values(AccountsController.state.internalAccounts.accounts).map(({ address }) => address);
  expect(left.filter((address) => gone.some((of) => of.toLowerCase() === address.toLowerCase()))).toEqual([]);
  expect(left).toContain(AccountsController.getSelectedAccount().address);
});
