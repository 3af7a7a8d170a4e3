/*
 * Exercises the keyring classes against a simulated device, with every code drawn as a QR image
 * and read back from its pixels. A request leaves the keyring through the bridge, reaches the
 * device as a series of codes, and the device's own codes come back through `scan`. `pair` builds
 * both ends and returns the `mood` and `camera` objects they read, so a test can change the device
 * or the scan between two requests. The results are checked with viem, which derives addresses and
 * recovers signers without the keyring.
 */
import { HardwareWalletError } from '@nembra/hardware-wallet-sdk';
import { AccountCreationType, type CreateAccountOptions, type SignedTransaction } from '@nembra/keyring-controller';
import {
  QrKeyring,
  QrKeyringDeferredPromiseBridge,
  QrKeyringScannerBridge,
  QrKeyringV2,
  type QrScanRequest,
  type QrScanResult,
} from '@nembra/qr-keyring';
import { URDecoder, UREncoder } from '@nembra/uniform-resources';
import encodeQR from 'qr';
import decodeQR from 'qr/decode.js';
import {
  bytesToHex,
  hexToBytes,
  recoverMessageAddress,
  recoverTransactionAddress,
  recoverTypedDataAddress,
  serializeTransaction,
  type TransactionSerializable,
} from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { describe, expect, it } from 'vitest';
import { type QrDeviceMood, qrDevicePhrases, SimulatedQrDevice } from './SimulatedQrDevice';

/** Connects a wallet and a device: each scans the codes that the other shows. */
function pair(mood: QrDeviceMood = {}) {
  // The device gets a function instead of a copy, so that a test can alter `mood` after the
  // accounts were added.
  const device = new SimulatedQrDevice(() => mood);
  const requests: QrScanRequest[] = [];
  // `answers` is looked up for each signing request, so a test can replace it to record codes or
  // to show old ones.
  const camera = { answers: (codes: string[]) => codes };
  const answer = async (request: QrScanRequest): Promise<QrScanResult> => {
    if (request.type === 'pair') return scan(device.showAccounts());
    const { type, cbor } = request.request.payload;
    const encoder = new UREncoder({ type, cbor: hexToBytes(`0x${cbor}`) }, 200);
    // The device may need several codes: the transaction with 3000 bytes of data doesn't fit into
    // one part. Upper case lets a QR code use its compact alphanumeric mode, which has no
    // lower-case letters.
    while (!device.see(photograph(encoder.nextPart().toUpperCase())));
    return scan(camera.answers(await device.sign()));
  };
  const bridge = new QrKeyringScannerBridge({
    requestScan(request) {
      requests.push(request);
      return answer(request);
    },
  });
  const keyring = new QrKeyring({ bridge, createRequestId: () => crypto.randomUUID() });
  return { device, keyring, view: new QrKeyringV2(keyring, 'qr'), requests, camera, mood };
}

function scan(codes: string[]): QrScanResult {
  const decoder = new URDecoder();
  // Codes that are left over once the message is complete are skipped.
  for (const code of codes) if (!decoder.isSuccess()) decoder.receivePart(photograph(code));
  const { type, cbor } = decoder.resultUR();
  // Drops the "0x" of viem, as scan results and requests carry bare hex. `answer` puts it back
  // before it decodes a request.
  return { type, cbor: bytesToHex(cbor).slice(2) };
}

/**
 * Draws a text as a QR code and decodes the pixels, so a text that is too long for a code fails
 * here as it would in front of a camera.
 */
function photograph(text: string): string {
  const rows = encodeQR(text, 'raw', { ecc: 'medium', border: 4 });
  const scale = 4;
  const side = rows.length * scale;
  // Starts with white, opaque pixels of four bytes each. A dark pixel then clears just its three
  // colour bytes: x = 1, y = 0 clears bytes 4 to 6 and leaves the opacity in byte 7.
  const data = new Uint8Array(side * side * 4).fill(255);
  for (let y = 0; y < side; y += 1) {
    for (let x = 0; x < side; x += 1) {
      if (rows[Math.floor(y / scale)]![Math.floor(x / scale)]) data.fill(0, (y * side + x) * 4, (y * side + x) * 4 + 3);
    }
  }
  return decodeQR({ width: side, height: side, data });
}

/**
 * Reads the first page beforehand, since that is what makes the keyring ask for the pairing code.
 */
async function addAccount(view: QrKeyringV2, options: CreateAccountOptions): Promise<string> {
  await view.getFirstPage();
  return (await view.createAccounts(options))[0]!.address;
}

const typedData = {
  types: {
    Mail: [
      { name: 'to', type: 'address' },
      { name: 'text', type: 'string' },
    ],
  },
  primaryType: 'Mail',
  domain: { name: 'Post', chainId: 1 },
  message: { to: '0x00000000000000000000000000000000000000ff', text: 'Grüße' },
} as const;

// Runs the same tests for both path layouts. Index 2 is m/44'/60'/0'/0/2 in the first and
// m/44'/60'/2'/0/0 in the second, and each layout has its own way to ask for an account.
describe.each([
  {
    mode: 'hd' as const,
    pathOf: (index: number) => `m/44'/60'/0'/0/${index}` as const,
    options: (groupIndex: number) => ({ type: AccountCreationType.Bip44DeriveIndex, entropySource: 'qr', groupIndex }),
  },
  {
    mode: 'account' as const,
    pathOf: (index: number) => `m/44'/60'/${index}'/0/0` as const,
    options: (addressIndex: number) => ({ type: AccountCreationType.Custom, entropySource: 'qr', addressIndex }),
  },
])('a device in $mode mode', ({ mode, pathOf, options }) => {
  const addressOf = (index: number) => mnemonicToAccount(qrDevicePhrases.own, { path: pathOf(index) }).address;

  it('lists its addresses in pages, and keeps the chosen accounts', async () => {
    const { keyring, view, requests } = pair({ mode });
    expect(await view.getFirstPage()).toEqual([0, 1, 2, 3, 4].map((index) => ({ index, address: addressOf(index) })));
    // A page holds five addresses, so the second entry of the second page has index 6.
    expect((await view.getNextPage())[1]).toEqual({ index: 6, address: addressOf(6) });
    expect(view.getMode()).toBe(mode);
    // Index 3 comes twice: the repeat must not add a second account, and the accounts keep the
    // order in which they were first chosen.
    for (const index of [3, 1, 3]) await view.createAccounts(options(index));
    // One pairing scan serves both pages and all accounts.
    expect(requests).toHaveLength(1);

    const restarted = pair({ mode });
    // The detour through JSON shows that the saved state survives as plain text. The new keyring
    // has scanned nothing itself.
    await restarted.keyring.deserialize(JSON.parse(JSON.stringify(await keyring.serialize())));
    const accounts = await restarted.view.getAccounts();
    expect(accounts.map(({ address }) => address)).toEqual([addressOf(3), addressOf(1)]);
    expect(accounts[0]!.options.entropy).toMatchObject({ groupIndex: 3, derivationPath: pathOf(3) });
  });

  it('signs transactions, messages and typed data that recover to the account', async () => {
    const { keyring, view } = pair({ mode });
    const address = await addAccount(view, options(2));
    const common = { to: '0x00000000000000000000000000000000000000aa', value: 5n, gas: 21_000n, nonce: 3 } as const;
    const transactions: TransactionSerializable[] = [
      { ...common, type: 'legacy', chainId: 1, gasPrice: 7n },
      { ...common, type: 'legacy', chainId: 11_155_111, gasPrice: 7n, data: `0x${'ab'.repeat(3000)}` },
      { ...common, type: 'eip1559', chainId: 8453, maxFeePerGas: 9n, maxPriorityFeePerGas: 1n },
    ];
    for (const transaction of transactions) {
      const signed: SignedTransaction = await keyring.signTransaction(address, transaction);
      // The cast only satisfies the parameter's type; legacy transactions pass through here too.
      // For chain 11155111 their v is 22310257 or 22310258, which doesn't fit into one byte.
      const serializedTransaction = serializeTransaction(signed) as `0x02${string}`;
      expect(await recoverTransactionAddress({ serializedTransaction })).toBe(address);
    }
    for (const message of ['Hello', '0x00ff']) {
      const signature = (await keyring.signPersonalMessage(address, message)) as `0x${string}`;
      // The keyring signs "0x00ff" as two bytes. Without `raw`, viem would hash its six characters
      // and recover another address.
      const signedMessage = message === 'Hello' ? message : { raw: message as `0x${string}` };
      expect(await recoverMessageAddress({ message: signedMessage, signature })).toBe(address);
    }
    const signature = (await keyring.signTypedData(address, typedData, { version: 'V4' })) as `0x${string}`;
    expect(await recoverTypedDataAddress({ ...typedData, signature })).toBe(address);
    await expect(keyring.signTypedData(address, [], { version: 'V1' })).rejects.toBeInstanceOf(HardwareWalletError);
  });
});

it('rejects the signature of another device or for another request', async () => {
  const { keyring, view, camera, mood } = pair();
  const address = await addAccount(view, { type: 'bip44:derive-index', entropySource: 'qr', groupIndex: 0 });
  // The account was added with the first phrase, so a signature made now comes from a key that
  // doesn't belong to `address`.
  Object.assign(mood, { phrase: 'other', signsOther: true });
  await expect(keyring.signPersonalMessage(address, 'Hello')).rejects.toMatchObject({
    code: 'hardware-wallet/device-mismatch',
  });
  Object.assign(mood, { phrase: 'own' });
  let earlier: string[] = [];
  camera.answers = (codes) => {
    earlier = codes;
    return codes;
  };
  await keyring.signPersonalMessage(address, 'Hello');
  // Replays the codes of the previous answer. Message and key are the same, so only the id of the
  // request can give the replay away.
  camera.answers = () => earlier;
  await expect(keyring.signPersonalMessage(address, 'Hello')).rejects.toMatchObject({
    code: 'hardware-wallet/qr-scan-failed',
  });
});

it('fails a request that is cancelled or replaced, and the next one works', async () => {
  const shown: (QrScanRequest | undefined)[] = [];
  const bridge = new QrKeyringDeferredPromiseBridge({
    onScanRequested: (request) => shown.push(request),
    onScanEnded: () => shown.push(undefined),
  });
  const keyring = new QrKeyring({ bridge, createRequestId: () => crypto.randomUUID() });
  const first = keyring.getFirstPage();
  // Starting a second scan cancels the first, as only one can be pending.
  const second = keyring.getFirstPage();
  await expect(first).rejects.toMatchObject({ code: 'hardware-wallet/user-cancelled' });
  keyring.interrupt();
  await expect(second).rejects.toMatchObject({ code: 'hardware-wallet/user-cancelled' });
  const third = keyring.getFirstPage();
  // `third` must not be awaited before this line, since it settles only when the scan is handed
  // over.
  await bridge.resolvePendingScan(scan(new SimulatedQrDevice().showAccounts()));
  expect(await third).toHaveLength(5);
  // Each request is followed by one end, whether it was replaced, interrupted or answered.
  expect(shown.map((request) => request?.type)).toEqual(['pair', undefined, 'pair', undefined, 'pair', undefined]);
});
