import { mapInTurns } from '@nembra/controller-host';
import { KeyringTypes } from '@nembra/keyring-controller';
import { cleanLabel } from '@nembra/primitives';
import { QrSyncSecretTypes } from '@nembra/qr-sync-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { flushPersistence } from '~/store/persistence';
import { getFirstAddress } from './getFirstAddress';

/** The data of a received secret that may be shown. */
export type IncomingWallet = {
  index: number;
  name: string;
  /** The first address. */
  address: string;
  /** Only for a recovery phrase. */
  accountCount?: number;
  /** Whether the secret is in this wallet, with all the accounts that the other device has of it. */
  isHere: boolean;
  isNewPhrase: boolean;
  /** Whether the phrase's first account is already here as a single imported key, which has to be removed before. */
  isBlocked: boolean;
};

/** Lists the received wallets, for the user to check before anything is imported. */
export async function listIncomingWallets(): Promise<IncomingWallet[]> {
  const { AccountsController, QrSyncController, SeedlessOnboardingController } = EngineHolder.context;
  // Without this, a wallet that an earlier sync could not store would be listed as "already here".
  await flushPersistence('KeyringController');
  const entries = QrSyncController.state.provisioningMetadata?.entries ?? [];
  return Promise.all(
    await mapInTurns(QrSyncController.getPendingSecretImports(), async (secret) => {
      const entry = entries.find(({ index }) => index === secret.index);
      const groups = entry?.type === QrSyncSecretTypes.MNEMONIC ? (entry.groups ?? []) : undefined;
      const address = await getFirstAddress(secret);
      const isPhrase = secret.type === QrSyncSecretTypes.MNEMONIC;
      const account = AccountsController.getAccountByAddress(address);
      const keyringType = account?.metadata.keyring.type;
      const isKnown = account !== undefined && (!isPhrase || keyringType === KeyringTypes.hd);
      // With a social backup, the phrase may be imported although its first key is already here.
      const isCovered = keyringType === KeyringTypes.simple && Boolean(SeedlessOnboardingController.state.vault);
      return {
        index: secret.index,
        name: cleanLabel(entry?.name ?? '') || strings('app_settings.add_device.unnamed'),
        address,
        ...(groups && { accountCount: Math.max(1, groups.length) }),
        isHere: isKnown && hasAccounts(address, groups ?? []),
        isNewPhrase: isPhrase && !isKnown,
        isBlocked: account !== undefined && !isKnown && !isCovered,
      };
    }),
  );
}

/** Accounts of a phrase that is on both devices may have been added only on the other one. */
function hasAccounts(firstAddress: string, groups: readonly { groupIndex: number }[]): boolean {
  const { keyrings } = EngineHolder.context.KeyringController.state;
  const keyring = keyrings.find(({ type, accounts }) => type === KeyringTypes.hd && accounts.includes(firstAddress));
  return groups.every(({ groupIndex }) => keyring?.groupIndices?.includes(groupIndex));
}
