import { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import type { Hex } from '@nembra/primitives';
import { expect, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';

type Hardware = Pick<typeof import('~/core/HardwareWallets'), 'hardwareWalletSession' | 'unlockLedgerWalletAccount'>;

/** Connects the simulated Ledger, and adds and selects its first account. */
export async function addLedgerAccount({
  hardwareWalletSession: session,
  unlockLedgerWalletAccount,
}: Hardware): Promise<Hex> {
  const isReady = session.ensureDeviceReady(undefined, { walletType: HardwareWalletType.Ledger });
  await vi.waitFor(() => expect(session.getState().selectedDevice).toBeDefined(), 30_000);
  session.confirmDevice();
  expect(await isReady).toBe(true);
  await unlockLedgerWalletAccount(0);
  return EngineHolder.context.AccountsController.getSelectedAccount().address as Hex;
}
