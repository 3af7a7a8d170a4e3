import type { Hex } from '@nembra/primitives';
import { URDecoder } from '@nembra/uniform-resources';
import { bytesToHex } from '@noble/hashes/utils';
import { expect, vi } from 'vitest';
import { Engine } from '~/core/Engine';
import { withQrKeyring } from '~/core/QrKeyring';
import { ReduxService } from '~/core/redux/ReduxService';
import { qrDevice } from './qrDevice';

/** Pairs the simulated QR device, and adds and selects its first account. */
export async function addQrAccount(): Promise<Hex> {
  const firstPage = withQrKeyring(({ keyring }) => keyring.getFirstPage());
  await vi.waitFor(() => expect(ReduxService.store.getState().qrKeyringScanner.isScanning).toBe(true));
  const decoder = new URDecoder();
  for (const code of await qrDevice.readAccounts()) decoder.receivePart(code);
  const { type, cbor } = decoder.resultUR();
  void Engine.getQrKeyringScanner().resolvePendingScan({ type, cbor: bytesToHex(cbor) });
  await firstPage;
  const [account] = await withQrKeyring(({ keyring }) =>
    keyring.createAccounts({ type: 'bip44:derive-index', entropySource: keyring.entropySource, groupIndex: 0 }),
  );
  const address = account!.address as Hex;
  Engine.setSelectedAddress(address);
  return address;
}
