/*
 * Connects the app to Ledger devices over the phone's Bluetooth. Ledger's libraries are imported
 * on first use rather than at the start, and each path to them goes through `loadBuffer` first.
 * Because loading is asynchronous while `watchState` and `scanForLedgers` return their stop
 * functions at once, both keep an `isStopped` flag for a caller that stops before the library has
 * arrived. `openLedger` wraps the library's transport in a line that takes and returns plain
 * bytes.
 */
import { hexToBytes } from '@noble/hashes/utils';
// biome-ignore lint/correctness/useReactNativePlatformComponents: the app runs only on Android
import { Linking, type Permission, PermissionsAndroid, Platform } from 'react-native';
import { whilePhoneAsks } from '~/platform/phone-question';
import type { Bluetooth, BluetoothLine } from './types';

export type { Bluetooth, BluetoothLine, NearbyDevice } from './types';

/** Android 12, the first version with separate Bluetooth permissions. */
const BLUETOOTH_PERMISSIONS_SINCE = 31;
const { ACCESS_FINE_LOCATION, BLUETOOTH_CONNECT, BLUETOOTH_SCAN } = PermissionsAndroid.PERMISSIONS;

export const bluetooth: Bluetooth = {
  async ensurePermissions() {
    // A version that is not a number becomes 0 and so takes the branch for older systems: level 30
    // asks for the location, level 31 for the two Bluetooth permissions.
    const apiLevel = Number(Platform.Version) || 0;
    const needed: Permission[] =
      apiLevel >= BLUETOOTH_PERMISSIONS_SINCE ? [BLUETOOTH_CONNECT, BLUETOOTH_SCAN] : [ACCESS_FINE_LOCATION];
    const answers = await whilePhoneAsks(() => PermissionsAndroid.requestMultiple(needed));
    // Every permission has to be granted. One refusal, including a permanent one for which the
    // system shows no question, leads to the settings.
    const isGranted = needed.every((permission) => answers[permission] === PermissionsAndroid.RESULTS.GRANTED);
    if (!isGranted) await Linking.openSettings();
    return isGranted;
  },
  watchState(listener) {
    let isStopped = false;
    loadTransport().then(
      (Transport) => {
        if (isStopped) return;
        // Unsubscribing has no effect, so `isStopped` is checked instead.
        Transport.observeState({
          // Ignore the states in which the phone does not know yet.
          next: ({ type, available }) =>
            !isStopped && type !== 'Unknown' && type !== 'Resetting' && listener(available),
          error: () => undefined,
          complete: () => undefined,
        });
      },
      () => listener(false),
    );
    return () => {
      isStopped = true;
    };
  },
  scanForLedgers({ onDevice, onError }) {
    // Does nothing until the scan has started. Before that, `isStopped` alone keeps the scan from
    // starting.
    let stop = () => {};
    let isStopped = false;
    loadTransport().then((Transport) => {
      if (isStopped) return;
      const scan = Transport.listen({
        next: ({ type, descriptor }) => {
          if (type !== 'add') return;
          const { id, name, rssi } = descriptor;
          // A missing name becomes an empty string. Without a numeric signal strength the `rssi`
          // key is left out entirely, since spreading `false` adds nothing.
          onDevice({ id, name: name ?? '', ...(typeof rssi === 'number' && { rssi }) });
        },
        error: onError,
        complete: () => undefined,
      });
      stop = () => scan.unsubscribe();
    }, onError);
    return () => {
      isStopped = true;
      stop();
    };
  },
  async openLedger(deviceId): Promise<BluetoothLine> {
    const Transport = await loadTransport();
    const transport = await Transport.open(deviceId);
    return {
      async exchange(apdu) {
        const NodeBytes = await loadBuffer();
        const answer = await transport.exchange(NodeBytes.from(apdu));
        // Going through hex turns the library's `Buffer` into a plain `Uint8Array`.
        return hexToBytes(answer.toString('hex'));
      },
      // The library's `close` keeps the connection open for a while, and the device would continue to show its
      // question.
      close: () => Transport.disconnectDevice(deviceId),
      onEnd(listener) {
        transport.on('disconnect', listener);
        transport.on('error', listener);
        return () => {
          transport.off('disconnect', listener);
          transport.off('error', listener);
        };
      },
    };
  },
  async createKitTransport() {
    await loadBuffer();
    const { RNBleTransportFactory } = await import('@ledgerhq/device-transport-kit-react-native-ble');
    return RNBleTransportFactory;
  },
};

async function loadTransport() {
  // This has to finish before the import below, because the library's code expects the global. A
  // static import at the top would run too early.
  await loadBuffer();
  const { default: Transport } = await import('@ledgerhq/react-native-hw-transport-ble');
  return Transport;
}

/** Ledger's libraries need Node's `Buffer`, which React Native lacks. */
async function loadBuffer(): Promise<typeof globalThis.Buffer> {
  // Later calls find the global and skip the import, so calling this before each exchange costs
  // little.
  if (!globalThis.Buffer) {
    const { Buffer } = await import('@craftzdog/react-native-buffer');
    Object.assign(globalThis, { Buffer });
  }
  return globalThis.Buffer;
}
