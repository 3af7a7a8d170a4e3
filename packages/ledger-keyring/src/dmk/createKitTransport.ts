/*
 * Adapts two functions, one that lists devices and one that opens a line, to the transport
 * interface of the kit. The libraries are loaded before the factory is returned, because the
 * factory itself cannot wait for them. An opened line is kept by device id from `connect` until
 * `disconnect`, which closes it. Failures to open or to exchange are returned as `Left` values and
 * not thrown.
 */
import type { TransportFactory } from '@ledgerhq/device-management-kit';
import { DisconnectedDevice } from '../errors';
import type { LedgerTransport } from '../types';

export type LineOpener = {
  listDevices(): Promise<{ id: string; name: string }[]>;
  open(deviceId: string, onDisconnect: () => void): Promise<LedgerTransport>;
};

const IDENTIFIER = 'plain-line';
const LOOK_AGAIN_MS = 1000;

/**
 * Lets the device-management kit use plain connections, on platforms that Ledger's own Bluetooth transport does not
 * support.
 */
export async function createKitTransport({ listDevices, open }: LineOpener): Promise<TransportFactory> {
  const kit = await import('@ledgerhq/device-management-kit');
  const { Observable } = await import('rxjs');
  const { Left, Right } = await import('purify-ts');
  const lines = new Map<string, LedgerTransport>();

  return ({ deviceModelDataSource }) => {
    const deviceModel = deviceModelDataSource.getDeviceModel({ id: kit.DeviceModelId.NANO_X });
    const watchDevices = () =>
      new Observable<{ id: string; name: string; deviceModel: typeof deviceModel; transport: string }[]>((observer) => {
        const look = () =>
          listDevices().then(
            (devices) => observer.next(devices.map((device) => ({ ...device, deviceModel, transport: IDENTIFIER }))),
            (error) => observer.error(error),
          );
        // The first look happens at once, since the interval fires only after a second. When a
        // look fails, the error ends the stream, and the returned function then stops the
        // interval.
        void look();
        const timer = setInterval(look, LOOK_AGAIN_MS);
        return () => clearInterval(timer);
      });
    return {
      getIdentifier: () => IDENTIFIER,
      isSupported: () => true,
      // Emits nothing and does not complete; devices are found through `listenToAvailableDevices`.
      startDiscovering: () => new Observable(() => undefined),
      stopDiscovering: () => undefined,
      listenToAvailableDevices: watchDevices,
      connect: async ({ deviceId, onDisconnect }) => {
        try {
          const line = await open(deviceId, () => onDisconnect(deviceId));
          lines.set(deviceId, line);
          const device = new kit.TransportConnectedDevice({
            id: deviceId,
            deviceModel,
            type: 'BLE',
            transport: IDENTIFIER,
            sendApdu: async (apdu) => {
              try {
                const answer = await line.exchange(apdu);
                // The last two bytes of an answer are the status word: `01 02 90 00` gives the
                // data `01 02` and the status `90 00`.
                return Right(new kit.ApduResponse({ data: answer.slice(0, -2), statusCode: answer.slice(-2) }));
              } catch (error) {
                return Left(new kit.DeviceDisconnectedWhileSendingError(String(error)));
              }
            },
          });
          return Right(device);
        } catch (error) {
          return Left(new kit.OpeningConnectionError(error ?? new DisconnectedDevice()));
        }
      },
      disconnect: async ({ connectedDevice }) => {
        await lines.get(connectedDevice.id)?.close();
        lines.delete(connectedDevice.id);
        return Right(undefined);
      },
    };
  };
}
