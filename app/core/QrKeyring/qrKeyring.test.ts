/*
 * Pairs a simulated QR device with a running wallet, signs payments with it and checks them on a
 * local chain. The wallet puts a scan request into the Redux store, a helper waits for it, lets
 * the device answer and hands the scanned codes back to the scanner. The first test pairs the
 * device and sets the address that the later ones pay from, and the last one removes it, so the
 * order is fixed.
 */
import { QrScanRequestType } from '@nembra/hardware-wallet-sdk';
import { type Hex, toHex } from '@nembra/primitives';
import type { QrScanRequest } from '@nembra/qr-keyring';
import { URDecoder, UREncoder } from '@nembra/uniform-resources';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { type connectToChain, type controlWorld, type LocalWorld, payOnEthereum, testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { ReduxService } from '~/core/redux/ReduxService';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';
import { forgetQrDevice, withQrKeyring } from './withQrKeyring';

const recipient: Hex = '0x00000000000000000000000000000000000face2';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;
let address: Hex;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(1));
  await control.setScenario('flags', 'empty');
  wallet = await startEngine();
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const pending = () => ReduxService.store.getState().qrKeyringScanner.pendingScanRequest;
/**
 * Throws until a request of the wanted type is there, which makes waitFor try again. It resolves
 * with the request, so the caller can read its payload.
 */
const untilAsked = (type: QrScanRequestType): Promise<QrScanRequest> =>
  vi.waitFor(() => {
    const request = pending();
    if (request?.type !== type) throw new Error('Nothing is asked yet');
    return request;
  }, 30_000);

/**
 * A message can be spread over several codes. The decoder joins them, and the scanner takes the
 * content as hex.
 */
function scan(codes: string[]): void {
  const decoder = new URDecoder();
  for (const code of codes) decoder.receivePart(code);
  const { type, cbor } = decoder.resultUR();
  wallet.Engine.getQrKeyringScanner().resolvePendingScan({ type, cbor: bytesToHex(cbor) });
}

async function pair(): Promise<void> {
  await untilAsked(QrScanRequestType.PAIR);
  scan((await control.run('qr-device', 'showAccounts', {})) as string[]);
}

async function signWithDevice(): Promise<void> {
  const request = await untilAsked(QrScanRequestType.SIGN);
  // Only narrows the type for the compiler, as the wait above has already made sure of it.
  if (request.type !== QrScanRequestType.SIGN) return;
  const { type, cbor } = request.request.payload;
  // Splits the request into fragments of limited size, as the wallet's screen does with a series
  // of codes.
  const encoder = new UREncoder({ type, cbor: hexToBytes(cbor) }, 200);
  const codes = Array.from({ length: encoder.fragmentCount }, () => encoder.nextPart());
  // True means that the device has put the whole request together and can sign it.
  expect(await control.run('qr-device', 'see', { codes })).toBe(true);
  scan((await control.run('qr-device', 'sign', {})) as string[]);
}

it('locks while a pairing waits for the camera, and pairs after the next unlock', async () => {
  const { KeyringController } = wallet.Engine.context;
  const firstPage = withQrKeyring(({ keyring }) => keyring.getFirstPage());
  // The promise rejects during the lock, before the check below listens to it. Without this
  // handler that would be reported as an unhandled rejection.
  firstPage.catch(() => undefined);
  await untilAsked(QrScanRequestType.PAIR);
  await KeyringController.setLocked();
  await expect(firstPage).rejects.toThrow();
  // The lock must also clear the request, or the camera would go on waiting for a pairing that has
  // ended.
  expect(pending()).toBeUndefined();

  await KeyringController.submitPassword(testWallets.funded.password);
  // Both run together, because reading the first page finishes only when the pairing has been
  // scanned.
  const [page] = await Promise.all([withQrKeyring(({ keyring }) => keyring.getFirstPage()), pair()]);
  await withQrKeyring(({ keyring }) =>
    keyring.createAccounts({ type: 'bip44:derive-index', entropySource: keyring.entropySource, groupIndex: 1 }),
  );
  // The account was created with index 1, so it is the second entry of the page.
  address = page[1]!.address as Hex;
  expect(wallet.Engine.context.AccountsController.getAccountByAddress(address)).toBeDefined();
  // The account needs coins for the payments and their gas.
  await payOnEthereum({ worldUrl: world.url, address });
});

it.each([
  { name: 'an older', fees: { gasPrice: toHex(30_000_000_000) } },
  { name: 'a newer', fees: { maxFeePerGas: toHex(30_000_000_000), maxPriorityFeePerGas: toHex(1_000_000_000) } },
])('pays with $name transaction, exactly', async ({ fees }) => {
  const before = await chain.getBalance({ address: recipient });
  const { transactionMeta } = await wallet.add({ from: address, to: recipient, value: toHex(12_345), ...fees });
  // The approval waits for the device's signature, so awaiting it alone first would never finish.
  await Promise.all([wallet.approve(transactionMeta.id), signWithDevice()]);
  await vi.waitFor(() => expect(wallet.read(transactionMeta.id)).toMatchObject({ status: 'confirmed' }), 30_000);
  // The sender pays the gas, so the recipient's balance grows by the exact value.
  expect((await chain.getBalance({ address: recipient })) - before).toBe(12_345n);
  expect(pending()).toBeUndefined();
});

it('sends nothing when the wallet locks before the device has signed, and frees the nonce', async () => {
  const { KeyringController } = wallet.Engine.context;
  const sent = await chain.getTransactionCount({ address });
  const { transactionMeta } = await wallet.add({ from: address, to: recipient, value: toHex(1) });
  // The approval may fail because of the lock. The handler is attached at once, so that this does
  // not count as unhandled.
  const approved = wallet.approve(transactionMeta.id).catch(() => undefined);
  await untilAsked(QrScanRequestType.SIGN);
  // Locks after the device was asked but before it has answered.
  await KeyringController.setLocked();
  await approved;
  await KeyringController.submitPassword(testWallets.funded.password);
  expect(await chain.getTransactionCount({ address })).toBe(sent);

  const next = await wallet.add({ from: address, to: recipient, value: toHex(2) });
  await Promise.all([wallet.approve(next.transactionMeta.id), signWithDevice()]);
  await vi.waitFor(() => expect(wallet.read(next.transactionMeta.id)).toMatchObject({ status: 'confirmed' }), 30_000);
  // The count rises by one, so the new payment took the nonce of the abandoned one. With a gap it
  // would not have been mined.
  expect(await chain.getTransactionCount({ address })).toBe(sent + 1);
});

it.each(['speedUpTransaction', 'stopTransaction'] as const)(
  '%s asks the device once more, and one payment is mined',
  async (replace) => {
    const { TransactionController } = wallet.Engine.context;
    const sent = await chain.getTransactionCount({ address });
    // No block is mined by itself now, so the first payment stays pending and can still be
    // replaced.
    await control.setBlocks({ chainId: 1, blocks: 'manual' });
    const { transactionMeta } = await wallet.add({ from: address, to: recipient, value: toHex(3) });
    await Promise.all([wallet.approve(transactionMeta.id), signWithDevice()]);
    // The replacement is a different transaction, so the first signature does not fit it and the
    // device must sign again.
    await Promise.all([TransactionController[replace](transactionMeta.id), signWithDevice()]);
    await control.setBlocks({ chainId: 1, blocks: 'instant' });
    // Both transactions share one nonce, so only one can be mined and the count grows by one, not
    // two.
    await vi.waitFor(async () => expect(await chain.getTransactionCount({ address })).toBe(sent + 1), 30_000);
    expect(pending()).toBeUndefined();
  },
);

it('forgets the device together with its accounts', async () => {
  await forgetQrDevice();
  expect(wallet.Engine.context.AccountsController.getAccountByAddress(address)).toBeUndefined();
});
