import { ConnectionStatus, DeviceEvent, ErrorCode, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { expect, it, vi } from 'vitest';
import { NonHardwareAdapter } from './adapters/NonHardwareAdapter';
import type { HardwareWalletAdapter, HardwareWalletAdapterOptions, HardwareWalletDevice } from './adapters/types';
import { HardwareWalletSession } from './HardwareWalletSession';

type Answer = boolean | Error | 'app-closed' | 'silence';

/** Simulates a Ledger that gives these answers one after the other, and is ready after the last one. */
function setUp({ answers = [] as Answer[], isOn = true } = {}) {
  const phone = { isOn, isAllowed: true };
  const asked: string[] = [];
  let found: (device: HardwareWalletDevice) => void = () => {};
  let options: HardwareWalletAdapterOptions | undefined;
  const base = new NonHardwareAdapter();
  const adapter: HardwareWalletAdapter = Object.assign(Object.create(base), {
    walletType: HardwareWalletType.Ledger,
    requiresDeviceDiscovery: true,
    ensurePermissions: async () => phone.isAllowed,
    isTransportAvailable: async () => phone.isOn,
    getTransportDisabledErrorCode: () => ErrorCode.BluetoothDisabled,
    getRequiredAppName: () => 'Ethereum',
    startDeviceDiscovery: (onDeviceFound: typeof found) => {
      found = onDeviceFound;
      return () => {};
    },
    ensureDeviceReady: async (id: string) => {
      asked.push(id);
      const answer = answers.shift() ?? true;
      if (answer === 'silence') return new Promise(() => {});
      if (answer === 'app-closed')
        options?.onDeviceEvent({ event: DeviceEvent.AppNotOpen, currentAppName: 'Ethereum' });
      if (answer instanceof Error) throw answer;
      return answer === true;
    },
  });
  const session = new HardwareWalletSession({
    createAdapter: (_type, given) => {
      options = given;
      return adapter;
    },
    findWalletType: (address) => (address === '0xdevice' ? HardwareWalletType.Ledger : undefined),
  });
  session.setPendingOperationAddress('0xdevice');
  const shown = () => session.getState().connectionState;
  const see = (status: ConnectionStatus) => vi.waitFor(() => expect(shown().status).toBe(status));
  const find = (id: string) => found({ id, name: id });
  return { session, phone, asked, shown, see, find, hear: (event: DeviceEvent) => options?.onDeviceEvent({ event }) };
}

const locked = Object.assign(new Error('Locked'), { name: 'TransportStatusError', statusCode: 0x5515 });
const gone = Object.assign(new Error('Gone'), { name: 'DisconnectedDevice' });

it('shows nothing for accounts whose key the wallet holds', async () => {
  const { session, asked } = setUp();
  session.setPendingOperationAddress('0xown');
  expect(await session.ensureDeviceReady('x')).toBe(true);
  expect(asked).toEqual([]);
});

it('leads from each obstacle to the ready device, and the waiting operation continues', async () => {
  const { session, phone, see, shown, hear, asked } = setUp({ answers: [locked, 'app-closed'], isOn: false });
  phone.isAllowed = false;
  const isReady = session.ensureDeviceReady('known');
  const meet = async (code: ErrorCode) => {
    await vi.waitFor(() => expect(shown()).toMatchObject({ error: { code } }));
  };
  await meet(ErrorCode.PermissionBluetoothDenied);
  phone.isAllowed = true;
  void session.retry();
  await meet(ErrorCode.BluetoothDisabled);
  phone.isOn = true;
  void session.retry();
  await meet(ErrorCode.AuthenticationDeviceLocked);
  void session.retry();
  await see(ConnectionStatus.AwaitingApp);
  hear(DeviceEvent.AppOpened);
  expect(await isReady).toBe(true);
  expect(asked).toEqual(['known', 'known', 'known']);
  await see(ConnectionStatus.Disconnected);
});

it('offers a scan when the known device is not found, and then keeps to the one that was picked', async () => {
  const { session, see, find, hear, asked } = setUp({ answers: [gone, 'app-closed'] });
  const isReady = session.ensureDeviceReady('old');
  await see(ConnectionStatus.Scanning);
  find('near');
  find('far');
  find('near');
  expect(session.getState().devices).toHaveLength(2);
  session.selectDevice({ id: 'far', name: 'far' });
  session.confirmDevice();
  await see(ConnectionStatus.AwaitingApp);
  hear(DeviceEvent.AppOpened);
  expect(await isReady).toBe(true);
  expect(asked).toEqual(['old', 'far', 'far']);
  expect(session.getState().readyDeviceId).toBe('far');
});

it('offers the list after another device had answered', async () => {
  const { session, see } = setUp();
  expect(await session.ensureDeviceReady('wrong')).toBe(true);
  session.showHardwareWalletError(new Error('The account does not belong to the connected device'));
  void session.retry();
  await see(ConnectionStatus.Scanning);
});

it.each(['cancel', 'end'] as const)('answers the waiting caller on %s, and ignores a late device', async (way) => {
  const { session, asked, shown } = setUp({ answers: ['silence'] });
  const isReady = session.ensureDeviceReady('slow');
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  session[way]();
  expect(await isReady).toBe(false);
  expect(shown().status).toBe(ConnectionStatus.Disconnected);
  expect(await session.ensureDeviceReady('slow')).toBe(true);
});
