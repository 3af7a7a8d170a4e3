/*
 * Runs the Ledger keyring against a simulated device, once over a plain line and once through the
 * maker's kit. `connect` joins device, switch and keyring, and hands out controls to change the
 * device's mood, plug it in again and see which commands it was sent. The signing tests mostly
 * recover the signer with viem, which shows, independently of the keyring, that the expected key
 * signed the expected content. The tests after the suite cover old stored records and the parsing
 * of paths.
 */
import { ErrorCode } from '@nembra/hardware-wallet-sdk';
import { type LedgerMood, SimulatedLedger } from 'local-world';
import {
  hashTypedData,
  parseEther,
  parseSignature,
  recoverAddress,
  recoverMessageAddress,
  recoverTransactionAddress,
  serializeTransaction,
  type TransactionSerializable,
} from 'viem';
import { hashAuthorization } from 'viem/utils';
import { describe, expect, it } from 'vitest';
import {
  createKitTransport,
  getAccountPath,
  LEDGER_BIP44_PATH,
  LEDGER_LEGACY_PATH,
  LEDGER_LIVE_PATH,
  LedgerBridgeSwitch,
  LedgerDmkBridge,
  LedgerKeyring,
  LedgerKeyringV2,
  parseDerivationPath,
} from './index';

type Line = { exchange(apdu: Uint8Array): Promise<Uint8Array>; close(): Promise<void> };

/** Both ways to connect to the same device. */
const ways: Record<string, (bridge: LedgerBridgeSwitch, openLine: () => Line) => Promise<void>> = {
  'the plain line': (bridge, openLine) => bridge.updateTransportMethod(openLine()),
  "the maker's kit": async (bridge, openLine) => {
    const listDevices = async () => [{ id: 'nano', name: 'Ledger Nano X' }];
    const transportFactory = await createKitTransport({ listDevices, open: async () => openLine() });
    const kit = await LedgerDmkBridge.create({ transportFactory });
    // The first list that arrives settles the promise, and later ones have no effect on it.
    const [device] = await new Promise<Parameters<typeof kit.openSession>[0][]>((next, error) => {
      kit.listenToAvailableDevices().subscribe({ next, error, complete: () => undefined });
    });
    // The kit gets its session before it becomes the current bridge, so no request reaches it
    // without one.
    kit.useSession(await kit.openSession(device!));
    bridge.use(kit);
  },
};

describe.each(Object.keys(ways))('over %s', (way) => {
  async function connect(mood: LedgerMood = {}) {
    // The device reads the mood through a closure over this object, so a later `setMood` changes a
    // device that is already connected.
    const state = { mood };
    const ledger = new SimulatedLedger(() => state.mood);
    const asked: number[] = [];
    const bridge = new LedgerBridgeSwitch();
    const plugIn = () =>
      ways[way]!(bridge, () => {
        // A connection gets its own controller, so closing it aborts the exchanges on that line
        // while the device lives on for the next `plugIn`.
        const line = new AbortController();
        return {
          exchange: (apdu) => {
            // The second byte of an APDU is its instruction code.
            asked.push(apdu[1]!);
            return ledger.exchange(apdu, line.signal);
          },
          close: async () => line.abort(),
        };
      });
    await plugIn();
    const keyring = new LedgerKeyring({ bridge });
    keyring.setDeviceId('nano');
    return {
      keyring,
      bridge,
      ledger,
      asked,
      plugIn,
      // The mood is replaced as a whole, so `setMood({})` returns the device to its normal
      // behaviour.
      setMood: (next: LedgerMood) => Object.assign(state, { mood: next }),
    };
  }

  const to = '0x58A57ed9d8d624cBD12e2C467D34787555bB1b25';
  const legacy = { type: 'legacy', to, nonce: 3, gas: 21_000n, gasPrice: 7n, value: parseEther('1.5') } as const;
  const withFees = { type: 'eip1559', to, nonce: 0, gas: 90_000n, maxFeePerGas: 9n, maxPriorityFeePerGas: 1n } as const;

  // For a legacy signature, v is twice the chain id plus 35 or 36. Chain 59,144 gives 118,323 or
  // 118,324, which needs three bytes. The long data has 2,000 bytes, far more than the 255 that a
  // short APDU can carry, so it has to be split.
  it.each<{ what: string; transaction: TransactionSerializable }>([
    { what: 'legacy', transaction: { ...legacy, chainId: 1 } },
    { what: 'legacy on a chain whose v has more than a byte', transaction: { ...legacy, chainId: 59_144 } },
    {
      what: 'legacy on a chain whose id has more than four bytes',
      transaction: { ...legacy, chainId: 7_777_777_777_777 },
    },
    { what: 'EIP-1559', transaction: { ...withFees, chainId: 42_161, value: 1n } },
    { what: 'long data', transaction: { ...withFees, chainId: 1, data: `0x${'a9'.repeat(2000)}` } },
    { what: 'a new contract', transaction: { ...withFees, to: undefined, chainId: 1, data: '0x6001' } },
  ])('signs a transaction: $what', async ({ transaction }) => {
    const { keyring } = await connect();
    const [address] = await keyring.addAccounts(1);
    const signed = await keyring.signTransaction(address!, transaction);
    expect(signed).toMatchObject(transaction);
    // The cast only satisfies viem's types: a legacy transaction does not start with 0x02.
    const serializedTransaction = serializeTransaction(signed) as `0x02${string}`;
    expect(await recoverTransactionAddress({ serializedTransaction })).toBe(address);
  });

  it.runIf(way === 'the plain line')(
    'never splits a legacy transaction where the device would treat the first part as complete',
    async () => {
      const { keyring } = await connect();
      const [address] = await keyring.addAccounts(1);
      // With one of these lengths, the first command ends right before the chain id.
      for (let length = 170; length < 215; length++) {
        // Nothing is asserted here because the keyring checks the signature itself and rejects a
        // wrong one. An extra byte of data moves the chain id by one position, so the 45 lengths
        // try neighbouring places for the cut.
        await keyring.signTransaction(address!, { ...legacy, chainId: 137, data: `0x${'07'.repeat(length)}` });
      }
    },
  );

  it('signs messages, also long ones and plain text', async () => {
    const { keyring } = await connect();
    const [address] = await keyring.addAccounts(1);
    const sign = async (data: string) => (await keyring.signPersonalMessage(address!, data)) as `0x${string}`;
    expect(await recoverMessageAddress({ message: 'Grüße', signature: await sign('Grüße') })).toBe(address);
    // Hex input must be signed as the 700 bytes it stands for, not as the text of its digits.
    const raw = `0x${'f0'.repeat(700)}` as const;
    expect(await recoverMessageAddress({ message: { raw }, signature: await sign(raw) })).toBe(address);
  });

  // The values are chosen for their encodings: a negative number, which as an int16 is 0xfed4, an
  // empty list, a list of fixed-size lists, a uint256 with its top bit set, empty bytes, and a
  // note of 800 bytes in UTF-8.
  const order = {
    domain: { name: 'Shop', chainId: 1, verifyingContract: to, salt: `0x${'5a'.repeat(32)}` },
    types: {
      Item: [
        { name: 'id', type: 'bytes4' },
        { name: 'change', type: 'int16' },
        { name: 'sizes', type: 'uint8[2][]' },
      ],
      Order: [
        { name: 'buyer', type: 'address' },
        { name: 'items', type: 'Item[]' },
        { name: 'amount', type: 'uint256' },
        { name: 'isGift', type: 'bool' },
        { name: 'note', type: 'string' },
        { name: 'data', type: 'bytes' },
      ],
    },
    primaryType: 'Order',
    message: {
      buyer: to,
      items: [
        {
          id: '0x01020304',
          change: -300,
          sizes: [
            [1, 2],
            [3, 4],
          ],
        },
        { id: '0xffffffff', change: 300, sizes: [] },
      ],
      amount: (2n ** 255n).toString(),
      isGift: true,
      note: 'ß'.repeat(400),
      data: '0x',
    },
  } as const;

  it('makes the device hash typed data itself, with lists, records and long texts', async () => {
    const { keyring, asked } = await connect({ signsBlindly: false });
    const [address] = await keyring.addAccounts(1);
    const signature = await keyring.signTypedData(address!, order as never, { version: 'V4' });
    const hash = hashTypedData(order as never);
    expect(await recoverAddress({ hash, signature: signature as `0x${string}` })).toBe(address);

    // The line keeps pushing to this same array, so it is emptied in place. That it stays empty
    // shows that V3 is refused before a command is sent.
    asked.length = 0;
    const error = await keyring.signTypedData(address!, order as never, { version: 'V3' }).catch((thrown) => thrown);
    expect(error.code).toBe(ErrorCode.DeviceStateOnlyV4Supported);
    expect(asked).toEqual([]);
  });

  it('signs an authorization for a contract to act for the account', async () => {
    const { keyring } = await connect();
    const [address] = await keyring.addAccounts(1);
    // The tuple holds the chain id, the contract and the nonce. The last byte of the signature has
    // to be the bare parity, 00 or 01, not 27 or 28.
    const signature = (await keyring.signEip7702Authorization(address!, [11_155_111, to, 70_000])) as `0x${string}`;
    expect(['00', '01']).toContain(signature.slice(-2));
    const hash = hashAuthorization({ chainId: 11_155_111, contractAddress: to, nonce: 70_000 });
    const { r, s } = parseSignature(signature);
    expect(await recoverAddress({ hash, signature: { r, s, yParity: Number(signature.slice(-2)) } })).toBe(address);
  });

  it('lists and adds accounts under all three paths as the device derives them', async () => {
    const { keyring, bridge } = await connect();
    const view = new LedgerKeyringV2(keyring, 'id');
    // The Live path comes twice, to show that returning to it finds the same account. Four rounds
    // therefore leave three accounts.
    for (const hdPath of [LEDGER_LIVE_PATH, LEDGER_BIP44_PATH, LEDGER_LIVE_PATH, LEDGER_LEGACY_PATH]) {
      view.setHdPath(hdPath);
      await view.getFirstPage();
      const page = await view.getNextPage();
      expect(page.map(({ index }) => index)).toEqual([5, 6, 7, 8, 9]);
      const path = getAccountPath(hdPath, 7);
      // The second page starts at index 5, so its entry 2 is index 7. Asking the device for that
      // path directly confirms the listed address.
      expect((await bridge.getPublicKey({ hdPath: path })).address).toBe(page[2]!.address);

      const [account] = await view.createAccounts({
        type: 'bip44:derive-path',
        entropySource: 'id',
        derivationPath: path,
      });
      expect(account).toMatchObject({
        address: page[2]!.address,
        options: { entropy: { groupIndex: 7, derivationPath: path } },
      });
      await keyring.signPersonalMessage(account!.address, 'hello');
    }
    expect(await keyring.getAccounts()).toHaveLength(3);

    const restored = new LedgerKeyring({ bridge });
    // The trip through JSON shows that the saved state survives being stored as text.
    await restored.deserialize(JSON.parse(JSON.stringify(await keyring.serialize())));
    expect(await new LedgerKeyringV2(restored, 'id').getAccounts()).toEqual(await view.getAccounts());
    await restored.signPersonalMessage((await restored.getAccounts())[1]!, 'hello');
  });

  it('adds accounts as they were listed, also when the first one belongs to two paths', async () => {
    const { keyring } = await connect();
    const view = new LedgerKeyringV2(keyring, 'id');
    view.setHdPath(LEDGER_BIP44_PATH);
    const page = await view.getFirstPage();
    // Index 0 is m/44'/60'/0'/0/0 under both the Live and the BIP44 path. Index 1 differs,
    // m/44'/60'/1'/0/0 against m/44'/60'/0'/0/1, so a wrong guess from the first account would
    // show in the second.
    for (const { index } of page.slice(0, 2)) {
      await view.createAccounts({ type: 'bip44:derive-index', entropySource: 'id', groupIndex: index });
    }
    expect(await keyring.getAccounts()).toEqual(page.slice(0, 2).map(({ address }) => address));
  });

  it('asks another device instead of deriving addresses from the key of the first', async () => {
    const { keyring, setMood } = await connect();
    keyring.setHdPath(LEDGER_BIP44_PATH);
    const [first] = await keyring.getFirstPage();
    const [address] = await keyring.addAccounts(1);
    expect(address).toBe(first!.address);

    setMood({ phrase: 'other' });
    keyring.setDeviceId('another nano');
    expect((await keyring.getFirstPage())[0]!.address).not.toBe(address);
    // The account is still in the keyring, but the device now holds other keys, so signing must
    // fail.
    await expect(keyring.signPersonalMessage(address!, 'hello')).rejects.toThrow(
      'does not belong to the connected device',
    );
  });

  it('adds no account that the device has lost with its recovery phrase', async () => {
    const { keyring, setMood } = await connect();
    keyring.setHdPath(LEDGER_LEGACY_PATH);
    const [listed] = await keyring.getFirstPage();
    // The device id stays the same, so nothing tells the keyring that the page it has just listed
    // is out of date.
    setMood({ phrase: 'other' });
    const address = await keyring.addAccountAt(0);
    expect(address).not.toBe(listed!.address);
    await keyring.signPersonalMessage(address, 'hello');
    setMood({});
    expect(await keyring.getFirstPage()).toContainEqual(listed);
  });

  it.each<{ mood: LedgerMood; code: ErrorCode }>([
    { mood: { owner: 'refuses' }, code: ErrorCode.UserRejected },
    { mood: { isLocked: true }, code: ErrorCode.AuthenticationDeviceLocked },
    { mood: { app: 'BOLOS' }, code: ErrorCode.DeviceStateEthAppClosed },
    { mood: { signsBlindly: false }, code: ErrorCode.DeviceInvalidRequest },
  ])('reports that it did not sign when $mood, and signs the next time', async ({ mood, code }) => {
    const { keyring, setMood } = await connect();
    const [address] = await keyring.addAccounts(1);
    const transaction = { ...withFees, chainId: 1, data: '0x12345678' } as const;
    // The account is added before the mood changes, because a locked device or a closed app could
    // not give its address.
    setMood(mood);
    await expect(keyring.signTransaction(address!, transaction)).rejects.toMatchObject({ code });
    setMood({});
    await keyring.signTransaction(address!, transaction);
  });

  it('refuses a signature of another key', async () => {
    const { keyring, bridge } = await connect();
    const [address] = await keyring.addAccounts(1);
    // The originals are kept so that the replacements below can call them without calling
    // themselves.
    const { deviceSignTransaction, deviceSignMessage } = bridge;
    const hdPath = getAccountPath(LEDGER_LIVE_PATH, 1);
    // The account has index 0, but the device is made to sign with the key of index 1.
    bridge.deviceSignTransaction = (request) => deviceSignTransaction({ ...request, hdPath });
    // Here the key is right and the message is not, so recovery leads to a different address.
    bridge.deviceSignMessage = (request) => deviceSignMessage({ ...request, message: 'ff' });
    await expect(keyring.signTransaction(address!, { ...legacy, chainId: 1 })).rejects.toThrow(
      'signature is not valid',
    );
    await expect(keyring.signPersonalMessage(address!, 'hello')).rejects.toThrow('doesnt match the right address');
  });

  it('releases a device without an answer, and signs over the next connection', async () => {
    const { keyring, ledger, setMood, plugIn } = await connect();
    const [address] = await keyring.addAccounts(1);
    setMood({ owner: 'waits' });
    // The handler is attached at once, so the later rejection is not reported as unhandled and can
    // be compared as a value.
    const signature = keyring.signPersonalMessage(address!, 'hello').catch((error) => error);
    // The interrupt must come after the device has shown its prompt, or it would not test a
    // request that is waiting for the user.
    await expect.poll(() => ledger.screen).toBe('Sign a message');
    keyring.interrupt();
    expect(await signature).toMatchObject({ code: ErrorCode.UserCancelled });
    expect(ledger.screen).toBe('Ethereum is ready');
    // A late press finds no prompt to approve.
    expect(ledger.press(true)).toBe(false);

    setMood({});
    await plugIn();
    await keyring.signPersonalMessage(address!, 'hello');
  });
});

it('finds the accounts of old records without details', async () => {
  const ledger = new SimulatedLedger();
  const transport = { exchange: (apdu: Uint8Array) => ledger.exchange(apdu), close: async () => {} };
  const plain = new LedgerBridgeSwitch();
  await plain.updateTransportMethod(transport);
  const keyring = new LedgerKeyring({ bridge: plain });
  const [first, second] = await keyring.addAccounts(2);
  const { bridge } = keyring;
  const old = new LedgerKeyring({ bridge });
  // The record has an index for the second address alone. The first cannot be placed on a path, so
  // it is left out.
  await old.deserialize({ hdPath: LEDGER_LIVE_PATH, accounts: [first, second], accountIndexes: { [second!]: 1 } });
  expect(await old.getAccounts()).toEqual([second]);
  await old.signPersonalMessage(second!, 'hello');

  // No device is connected when the wallet is unlocked.
  const lost = new LedgerKeyring({ bridge });
  // The call has to resolve even though the record gives no index: a throw here would stop the
  // wallet from unlocking.
  await lost.deserialize({ hdPath: LEDGER_BIP44_PATH, accounts: [first] });
  expect(await lost.getAccounts()).toEqual([]);
});

// Rows without an `index` are paths to refuse: one has another coin type, the other ends too
// early.
it.each([
  { path: "m/44'/60'/5'/0/0", basePath: LEDGER_LIVE_PATH, index: 5 },
  { path: "m/44'/60'/0'/0/7", basePath: LEDGER_BIP44_PATH, index: 7 },
  { path: "m/44'/60'/0'/7", basePath: LEDGER_LEGACY_PATH, index: 7 },
  { path: "m/44'/61'/0'/0/0" },
  { path: "m/44'/60'" },
])('reads the path $path', ({ path, ...parts }) => {
  if ('index' in parts) expect(parseDerivationPath(path)).toEqual(parts);
  else expect(() => parseDerivationPath(path)).toThrow(`Invalid derivation path format: ${path}.`);
});
