import { mapInTurns } from '@nembra/controller-host';
import { KeyringTypes } from '@nembra/keyring-controller';
import { cleanLabel } from '@nembra/primitives';
import { QrSyncSecretTypes } from '@nembra/qr-sync-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { flushPersistence } from '~/store/persistence';
import { getFirstAddress } from './getFirstAddress';

/** What may be shown of a received secret. */
export type IncomingWallet = {
  index: number;
  name: string;
  /** Its first one. */
  address: string;
  /** Of a recovery phrase. */
  accountCount?: number;
  isHere: boolean;
  /** Of a phrase whose first account is here without it, and has to be removed before. */
  isBlocked: boolean;
};

/** What a sync has brought, for its owner to look over before anything is imported. */
export async function listIncomingWallets(): Promise<IncomingWallet[]> {
  const { AccountsController, QrSyncController, SeedlessOnboardingController } = EngineHolder.context;
  // One that an earlier sync could not store would be called "already here".
  await flushPersistence('KeyringController');
  const entries = QrSyncController.state.provisioningMetadata?.entries ?? [];
  return Promise.all(
    await mapInTurns(QrSyncController.getPendingSecretImports(), async (secret) => {
      const entry = entries.find(({ index }) => index === secret.index);
      const address = await getFirstAddress(secret);
      const isPhrase = secret.type === QrSyncSecretTypes.MNEMONIC;
      const account = AccountsController.getAccountByAddress(address);
      const keyringType = account?.metadata.keyring.type;
      const isHere = account !== undefined && (!isPhrase || keyringType === KeyringTypes.hd);
      // With a backup, the phrase may cover an imported key.
      const isCovered = keyringType === KeyringTypes.simple && Boolean(SeedlessOnboardingController.state.vault);
      return {
        index: secret.index,
        name: cleanLabel(entry?.name ?? '') || strings('app_settings.add_device.unnamed'),
        address,
        ...(entry?.type === QrSyncSecretTypes.MNEMONIC && { accountCount: Math.max(1, entry.groups?.length ?? 0) }),
        isHere,
        isBlocked: account !== undefined && !isHere && !isCovered,
      };
    }),
  );
}
