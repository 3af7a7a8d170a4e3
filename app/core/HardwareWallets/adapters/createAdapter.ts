import { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { ReduxService } from '~/core/redux/ReduxService';
import { FeatureFlagNames, selectRemoteFeatureFlags, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';
import { LedgerBluetoothAdapter } from '../ledger/LedgerBluetoothAdapter';
import { LedgerBluetoothDMKAdapter } from '../ledger/LedgerBluetoothDMKAdapter';
import { NonHardwareAdapter } from './NonHardwareAdapter';
import { QRWalletAdapter } from './QRWalletAdapter';
import type { HardwareWalletAdapter, HardwareWalletAdapterOptions } from './types';

type AdapterName = 'ledgerDmk' | 'ledgerPlain' | 'qr';

/** One entry for each adapter. */
const ADAPTERS: Record<AdapterName, (options: HardwareWalletAdapterOptions) => HardwareWalletAdapter> = {
  ledgerDmk: (options) => new LedgerBluetoothDMKAdapter(options),
  ledgerPlain: (options) => new LedgerBluetoothAdapter(options),
  qr: (options) => new QRWalletAdapter(options),
};

export function createAdapter(
  walletType: HardwareWalletType | undefined,
  options: HardwareWalletAdapterOptions,
  useDmk?: boolean,
): HardwareWalletAdapter {
  const name = nameAdapter(walletType, useDmk);
  return name ? ADAPTERS[name](options) : new NonHardwareAdapter();
}

/** Whether Ledger devices are reached through the device-management kit. */
export function isDmkEnabled(flags: Readonly<Record<string, unknown>> = {}): boolean {
  if (!Object.hasOwn(flags, FeatureFlagNames.ledgerDmk)) return false;
  const flag = flags[FeatureFlagNames.ledgerDmk];
  return typeof flag === 'boolean' ? flag : (validatedVersionGatedFeatureFlag(flag) ?? false);
}

function nameAdapter(
  walletType: HardwareWalletType | undefined,
  useDmk = walletType === HardwareWalletType.Ledger &&
    isDmkEnabled(selectRemoteFeatureFlags(ReduxService.store.getState())),
): AdapterName | undefined {
  if (walletType === HardwareWalletType.Ledger) return useDmk ? 'ledgerDmk' : 'ledgerPlain';
  return walletType === HardwareWalletType.Qr ? 'qr' : undefined;
}
