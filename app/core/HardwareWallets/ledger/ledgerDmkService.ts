import { LedgerDmkBridge } from '@nembra/ledger-keyring';
import { bluetooth } from '~/platform/bluetooth';
import { VERIFICATION_DERIVATION_PATH } from '../errors/ledger';
import { getLedgerBridge } from './bridge';
import { connectLedger } from './ledgerService';

export type KitDevice = Parameters<LedgerDmkBridge['openSession']>[0];

let kit: Promise<LedgerDmkBridge> | undefined;

/** Returns the maker's kit, which is loaded when a device is first looked for. */
export function getLedgerDmkBridge(): Promise<LedgerDmkBridge> {
  kit ??= bluetooth
    .createKitTransport()
    .then((transportFactory) => LedgerDmkBridge.create({ transportFactory }))
    .catch((error) => {
      kit = undefined;
      throw error;
    });
  return kit;
}

export async function connectLedgerDmkDevice(device: KitDevice): Promise<string> {
  return (await getLedgerDmkBridge()).openSession(device);
}

/** Connects the keyring to the device of a session. Resolves with the name of the app that is running there. */
export async function connectLedgerDmkHardware(
  sessionId: string,
  deviceId: string,
  abortSignal: AbortSignal,
): Promise<string> {
  const bridge = await getLedgerDmkBridge();
  const bind = async () => {
    bridge.useSession(sessionId);
    getLedgerBridge().use(bridge);
  };
  return connectLedger({ deviceId, abortSignal, bind });
}

export async function getLedgerDmkPublicKey(hdPath = VERIFICATION_DERIVATION_PATH): Promise<void> {
  await (await getLedgerDmkBridge()).getPublicKey({ hdPath });
}
