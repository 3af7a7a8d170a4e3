/*
 * Offers the same Bluetooth interface in a browser by sending requests to simulated devices and
 * reading the radio's state from the simulated phone. Scanning is repeated polling of
 * `listDevices`, and `openLedger` uses the same list to test whether a device is near. An open
 * line ends once, through `end`, whether the caller closes it, Bluetooth is switched off or an
 * exchange fails. The kit's transport is built from the same two functions.
 */
import { createKitTransport, DisconnectedDevice } from '@nembra/ledger-keyring';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { playedDevicesUrl } from '~/platform/build-settings';
import { simulatedPhone } from '~/platform/simulated-phone';
import type { Bluetooth, BluetoothLine, NearbyDevice } from './types';

export type { Bluetooth, BluetoothLine, NearbyDevice } from './types';

const LOOK_AGAIN_MS = 500;

/** A browser cannot reach a device. The bytes are sent to one that the local back ends simulate. */
export const bluetooth: Bluetooth = {
  async ensurePermissions() {
    const { mayUseBluetooth } = simulatedPhone.settings;
    // Stands in for opening the phone's settings, which would put the app in the background.
    if (!mayUseBluetooth) simulatedPhone.set({ appPhase: 'background' });
    return mayUseBluetooth;
  },
  watchState(listener) {
    // Starts as undefined, so that the first `tell` reports the state even if Bluetooth is off.
    // Later calls report only differences.
    let last: boolean | undefined;
    const tell = () => {
      const { isBluetoothOn } = simulatedPhone.settings;
      if (isBluetoothOn !== last) listener(isBluetoothOn);
      last = isBluetoothOn;
    };
    tell();
    return simulatedPhone.onChange(tell);
  },
  scanForLedgers({ onDevice, onError }) {
    let isStopped = false;
    const look = async () => {
      const devices = await listDevices();
      // The list may arrive after the scan was stopped, so the flag is tested after the wait. A
      // device that stays near is reported again on each look.
      if (!isStopped) devices.forEach(onDevice);
    };
    const timer = setInterval(() => look().catch(onError), LOOK_AGAIN_MS);
    look().catch(onError);
    return () => {
      isStopped = true;
      clearInterval(timer);
    };
  },
  openLedger,
  createKitTransport: () =>
    createKitTransport({
      listDevices,
      open: async (deviceId, onDisconnect) => {
        const line = await openLedger(deviceId);
        line.onEnd(onDisconnect);
        return line;
      },
    }),
};

async function listDevices(): Promise<NearbyDevice[]> {
  if (!simulatedPhone.settings.isBluetoothOn) return [];
  const response = await fetch(`${playedDevicesUrl}/ledger/devices`);
  return response.json();
}

async function openLedger(deviceId: string): Promise<BluetoothLine> {
  const isNear = (await listDevices()).some(({ id }) => id === deviceId);
  if (!isNear) throw new DisconnectedDevice(`Device ${deviceId} was not found`);
  const ended = new AbortController();
  const listeners = new Set<(error?: Error) => void>();
  const end = (error?: Error) => {
    // Makes a second call do nothing. Aborting makes a pending exchange fail, and its `catch`
    // calls `end` again.
    if (ended.signal.aborted) return;
    ended.abort();
    stopWatching();
    for (const listener of listeners) listener(error);
  };
  // `watchState` calls its listener before it returns. If Bluetooth is already off, calling `end`
  // directly would use `stopWatching` before it has a value, so the call waits for a microtask.
  const stopWatching = bluetooth.watchState((isOn) => isOn || queueMicrotask(end));
  return {
    async exchange(apdu) {
      if (ended.signal.aborted) throw new DisconnectedDevice();
      try {
        const response = await fetch(`${playedDevicesUrl}/ledger/devices/${deviceId}/exchange`, {
          method: 'POST',
          headers: { 'content-type': 'application/json' },
          body: JSON.stringify({ apdu: `0x${bytesToHex(apdu)}` }),
          signal: ended.signal,
        });
        if (!response.ok) throw new DisconnectedDevice();
        const { answer } = await response.json();
        // Drops the `0x` prefix: `0x9000` becomes the two bytes 0x90 and 0x00.
        return hexToBytes(answer.slice(2));
      } catch {
        // Any failure, even an unreadable answer, ends the whole line and not just this exchange.
        end();
        throw new DisconnectedDevice();
      }
    },
    close: async () => end(),
    onEnd(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}
