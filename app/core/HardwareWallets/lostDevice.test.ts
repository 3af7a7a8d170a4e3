import { ConnectionStatus, ErrorCode } from '@nembra/hardware-wallet-sdk';
import { type Hex, isUserRejection } from '@nembra/primitives';
import { connectToChain, controlWorld, fundAccount } from 'local-world';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { startEngine } from '~/test/startEngine';

const recipient: Hex = '0x00000000000000000000000000000000000b0b03';

beforeEach(() => void vi.resetModules());

it.each([
  { way: "the maker's kit", ledgerDmk: true },
  { way: 'plain Bluetooth', ledgerDmk: false },
])(
  'sends nothing when the device disconnects before it has signed over $way, and pays once it is back',
  async ({ ledgerDmk }) => {
    const { world } = await startAppWorld(1);
    onTestFinished(() => world.stop());
    const control = controlWorld(world.url);
    const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
    await control.run('flags', 'override', { flag: 'ledgerDmk', value: ledgerDmk });
    const wallet = await startEngine();
    onTestFinished(() => wallet.Engine.destroyEngine());
    const hardware = await import('~/core/HardwareWallets');
    const { addLedgerAccount } = await import('~/test/addLedgerAccount');
    const session = hardware.hardwareWalletSession;
    const { simulatedPhone } = await import('~/platform/simulated-phone');
    // Takes the place of the sheet.
    session.subscribe(() => {});
    // Each transport uses its own account, because the transactions of the other one are still on the phone.
    const from = await addLedgerAccount(hardware, ledgerDmk ? 0 : 1);
    await fundAccount({ worldUrl: world.url, address: from });

    const pay = async () => {
      const { transactionMeta, result } = await wallet.add({ from, to: recipient, value: '0x1' });
      result.catch(() => undefined);
      return wallet.approve(transactionMeta.id).then(() => 'sent', isUserRejection);
    };
    for (const leave of [
      () => control.setScenario('ledger', 'out-of-reach'),
      async () => simulatedPhone.set({ isBluetoothOn: false }),
    ]) {
      const count = await chain.getTransactionCount({ address: from });
      await control.setScenario('ledger', 'waits');
      const lost = pay();
      await vi.waitFor(async () => expect(await control.run('ledger', 'look', {})).toMatch(/^Send 1 wei/), 30_000);
      await leave();
      expect(await lost).toBe(true);
      const { connectionState } = session.getState();
      expect(connectionState).toMatchObject({
        status: ConnectionStatus.ErrorState,
        error: { code: ErrorCode.DeviceDisconnected },
      });
      simulatedPhone.restoreDefaults();
      await control.setScenario('ledger', 'normal');
      session.cancel();
      expect(await pay()).toBe('sent');
      await vi.waitFor(async () => expect(await chain.getTransactionCount({ address: from })).toBe(count + 1), 30_000);
    }
  },
  150_000,
);
