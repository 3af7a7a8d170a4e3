import { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import type { Hex } from '@nembra/primitives';
import { expect, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';

type Hardware = Pick<typeof import('~/core/HardwareWallets'), 'hardwareWalletSession' | 'unlockLedgerWalletAccount'>;

/** Connects the simulated Ledger, and adds and selects the account with the given index. */
export async function addLedgerAccount(
  { hardwareWalletSession: session, unlockLedgerWalletAccount }: Hardware,
  index = 0,
): Promise<Hex> {
  const isReady = session.ensureDeviceReady(undefined, { walletType: HardwareWalletType.Ledger });
  await vi.waitFor(() => {
    // The first scan can end before the maker's kit has loaded, as that takes a busy machine longer than 30 seconds.
    if (!session.getState().isScanning) session.rescan();
    expect(session.getState().selectedDevice).toBeDefined();
  }, 90_000);
  session.confirmDevice();
  expect(await isReady).toBe(true);
  await unlockLedgerWalletAccount(index);
  return EngineHolder.context.AccountsController.getSelectedAccount().address as Hex;
}
