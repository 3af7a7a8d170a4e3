import type { MoxelKeyringCallbacks } from '@nembra/moxel-keyring';
import { areAddressesEqual, cleanLabel, type InternalAccount, providerErrors } from '@nembra/primitives';
import { isMoxelPreinstalled } from '~/constants/preinstalledMoxels';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { getMoxelName } from '../getMoxelName';
import type { MoxelKeyringBuilderMessenger } from './messenger';
import { showAccountNameSuggestionDialog } from './showAccountNameSuggestionDialog';
import { trackMoxelAccountEvent } from './trackMoxelAccountEvent';

/** Handles the requests of a Moxel's keyring to the wallet. */
export class MoxelKeyringImpl implements MoxelKeyringCallbacks {
  readonly #messenger: MoxelKeyringBuilderMessenger;

  constructor(messenger: MoxelKeyringBuilderMessenger) {
    this.#messenger = messenger;
  }

  /** Every new account needs the user's consent, except those of Moxels that ship with the wallet. */
  async addAccount({
    moxelId,
    decide,
    created,
    accountNameSuggestion,
    options: { displayConfirmation = true, displayAccountNameSuggestion = true },
  }: Parameters<MoxelKeyringCallbacks['addAccount']>[0]): Promise<void> {
    const isSilent = isMoxelPreinstalled(moxelId) && !displayConfirmation && !displayAccountNameSuggestion;
    if (isSilent) {
      decide(true);
      await created;
      return;
    }
    const suggested = getUniqueAccountName(
      this.#messenger.call('AccountsController:listMultichainAccounts'),
      cleanLabel(accountNameSuggestion) ||
        getMoxelName(moxelId, this.#messenger.call('MoxelController:getMoxel', moxelId)),
    );
    const { success, name } = await showAccountNameSuggestionDialog(moxelId, this.#messenger, suggested);
    decide(success);
    if (!success) throw providerErrors.userRejectedRequest();
    const accountId = await created;
    try {
      const accounts = this.#messenger.call('AccountsController:listMultichainAccounts');
      const freeName = getUniqueAccountName(accounts, name ?? suggested);
      this.#messenger.call('AccountsController:setAccountName', accountId, freeName);
      // The lists show the names of groups, and this group already has a default name.
      const groupId = this.#messenger.call('AccountTreeController:getAccountContext', accountId)?.groupId;
      const group = groupId && this.#messenger.call('AccountTreeController:getAccountGroupObject', groupId);
      if (group && group.accounts.length === 1) {
        this.#messenger.call('AccountTreeController:setAccountGroupName', group.id, freeName, true);
      }
      this.#messenger.call('AccountsController:setSelectedAccount', accountId);
    } catch (error) {
      // The account exists and is in the vault. The user can still name and select it.
      AppLogger.error(error, "A Moxel's new account could not be named");
    }
  }

  async removeAccount({
    address,
    moxelId,
    decide,
  }: Parameters<MoxelKeyringCallbacks['removeAccount']>[0]): Promise<void> {
    // An account is removed by its address: if a Moxel could name any address, it could remove the user's own key.
    if (this.#findAccounts(address).some(({ metadata }) => metadata.moxel?.id !== moxelId)) {
      throw new Error(`Account address '${address}' is not the Moxel's own`);
    }
    await this.#messenger.call('KeyringController:removeAccount', address);
    await decide(true);
    const name = getMoxelName(moxelId, this.#messenger.call('MoxelController:getMoxel', moxelId));
    trackMoxelAccountEvent(KestlyticsEvents.ACCOUNT_REMOVED, moxelId, name);
  }

  async saveState(): Promise<void> {
    await this.#messenger.call('KeyringController:persistAllKeyrings');
  }

  /** Shows where the Moxel continues a request, and opens that page if the user wants it. */
  async redirectUser({ moxelId, url, message }: Parameters<MoxelKeyringCallbacks['redirectUser']>[0]): Promise<void> {
    const isDangerous = url !== '' && this.#messenger.call('PhishingController:testOrigin', url);
    if (isDangerous) throw new Error('The page to which the Moxel leads is known for phishing');
    const name = getMoxelName(moxelId, this.#messenger.call('MoxelController:getMoxel', moxelId));
    const lines = [cleanLabel(message), url && new URL(url).origin].filter(Boolean);
    const close = { text: strings('controls.close'), style: 'cancel' as const };
    const open = { text: strings('moxels.open_page'), onPress: () => openInBrowser(url) };
    showAlert({
      title: strings('moxels.goes_on_elsewhere', { name }),
      message: lines.join('\n\n'),
      buttons: url ? [close, open] : [close],
    });
  }

  /**
   * Addresses and ids must be unique: a Moxel that claimed another's account could act in its place, or have it
   * removed.
   */
  async assertAccountCanBeUsed({
    id,
    address,
  }: Parameters<MoxelKeyringCallbacks['assertAccountCanBeUsed']>[0]): Promise<void> {
    const accounts = this.#messenger.call('AccountsController:listMultichainAccounts');
    if (accounts.some((account) => account.id === id)) throw new Error(`Account '${id}' already exists`);
    if (this.#findAccounts(address).length > 0) throw new Error(`Account address '${address}' already exists`);
  }

  #findAccounts(address: string): InternalAccount[] {
    return this.#messenger
      .call('AccountsController:listMultichainAccounts')
      .filter((account) => areAddressesEqual(account.address, address));
  }
}

/** Returns the name. If an account has it already, adds the first free number from 2 on. */
export function getUniqueAccountName(accounts: Pick<InternalAccount, 'metadata'>[], name: string): string {
  const taken = new Set(accounts.map(({ metadata }) => metadata.name));
  if (!taken.has(name)) return name;
  let number = 2;
  while (taken.has(`${name} ${number}`)) number += 1;
  return `${name} ${number}`;
}
