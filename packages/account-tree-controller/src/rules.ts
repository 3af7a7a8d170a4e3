import { isNormalKeyringType, keyringTypeToName } from '@nembra/accounts-controller';
import { KeyringTypes } from '@nembra/keyring-controller';
import { type InternalAccount, isBip44Account, isEvmAccountType } from '@nembra/primitives';
import type { AccountTreeControllerMessenger } from './AccountTreeController';
import { toMultichainAccountGroupId, toMultichainAccountWalletId } from './ids';
import { type AccountGroupObject, AccountGroupType, type AccountWalletObject, AccountWalletType } from './types';

/** The wallet and group of an account. */
export type RuleResult = {
  wallet: Pick<AccountWalletObject, 'type' | 'id'> & { metadata: Omit<AccountWalletObject['metadata'], 'name'> };
  group: Pick<AccountGroupObject, 'type' | 'id'> & { metadata: Partial<AccountGroupObject['metadata']> };
};

/** Assigns accounts to one kind of wallet, and makes the default names of its wallets and groups. */
export abstract class BaseRule {
  abstract readonly walletType: AccountWalletType;
  abstract readonly groupType: AccountGroupType;

  constructor(protected readonly messenger: AccountTreeControllerMessenger) {}

  abstract match(account: InternalAccount): RuleResult | undefined;
  /** `taken` has the names of all wallets. */
  abstract getDefaultAccountWalletName(wallet: AccountWalletObject, taken: readonly string[]): string;
  abstract getDefaultAccountGroupPrefix(wallet: AccountWalletObject): string;

  /** The name that one of the group's accounts had before groups had names, preferably the EVM account's. */
  getComputedAccountGroupName({ accounts }: AccountGroupObject): string {
    const named = accounts
      .flatMap((accountId) => this.messenger.call('AccountsController:getAccount', accountId) ?? [])
      .filter(({ metadata }) => metadata.name !== '');
    return (named.find(({ type }) => isEvmAccountType(type)) ?? named[0])?.metadata.name ?? '';
  }
}

/** One wallet for each recovery phrase; a group holds the accounts of all chains at one index. */
export class EntropyRule extends BaseRule {
  readonly walletType = AccountWalletType.Entropy;
  readonly groupType = AccountGroupType.MultichainAccount;

  match(account: InternalAccount): RuleResult | undefined {
    if (!isBip44Account(account)) return undefined;
    const { id: entropySource, groupIndex } = account.options.entropy;
    if (this.getEntropySourceIndex(entropySource) === -1) return undefined;
    const walletId = toMultichainAccountWalletId(entropySource);
    return {
      wallet: { type: this.walletType, id: walletId, metadata: { entropy: { id: entropySource } } },
      group: {
        type: this.groupType,
        id: toMultichainAccountGroupId(walletId, groupIndex),
        metadata: { entropy: { groupIndex } },
      },
    };
  }

  /** The index of the phrase among all phrases; -1 for an unknown one. */
  getEntropySourceIndex(entropySource: string): number {
    return this.messenger
      .call('KeyringController:getState')
      .keyrings.filter(({ type }) => type === KeyringTypes.hd)
      .findIndex(({ metadata }) => metadata.id === entropySource);
  }

  getDefaultAccountWalletName({ metadata }: AccountWalletObject, taken: readonly string[]): string {
    let number = this.getEntropySourceIndex(metadata.entropy?.id ?? '') + 1;
    while (taken.includes(`Wallet ${number}`)) number += 1;
    return `Wallet ${number}`;
  }

  getDefaultAccountGroupPrefix(): string {
    return 'Account';
  }
}

/** One wallet for the accounts of each Moxel that come from no recovery phrase. */
export class MoxelRule extends BaseRule {
  readonly walletType = AccountWalletType.Moxel;
  readonly groupType = AccountGroupType.SingleAccount;

  match({ id, metadata }: InternalAccount): RuleResult | undefined {
    if (!metadata.moxel || isNormalKeyringType(metadata.keyring.type)) return undefined;
    const { id: moxelId, name } = metadata.moxel;
    // Replace slashes: they separate the parts of a wallet id.
    const walletId = `moxel:${moxelId.replaceAll('/', '|')}`;
    return {
      wallet: { type: this.walletType, id: walletId, metadata: { moxel: { id: moxelId, ...(name && { name }) } } },
      group: { type: this.groupType, id: `${walletId}/${id}`, metadata: {} },
    };
  }

  getDefaultAccountWalletName({ metadata }: AccountWalletObject): string {
    return metadata.moxel?.name ?? metadata.moxel?.id ?? 'Moxel';
  }

  getDefaultAccountGroupPrefix(): string {
    return 'Account';
  }
}

/** One wallet for each other kind of keyring: imported keys, and each make of hardware wallet. */
export class KeyringRule extends BaseRule {
  readonly walletType = AccountWalletType.Keyring;
  readonly groupType = AccountGroupType.SingleAccount;

  match({ id, metadata }: InternalAccount): RuleResult {
    const { type } = metadata.keyring;
    const walletId = `keyring:${type}`;
    return {
      wallet: { type: this.walletType, id: walletId, metadata: { keyring: { type } } },
      group: { type: this.groupType, id: `${walletId}/${id}`, metadata: {} },
    };
  }

  getDefaultAccountWalletName({ metadata }: AccountWalletObject): string {
    const type = metadata.keyring?.type ?? '';
    return type === KeyringTypes.simple ? 'Imported accounts' : keyringTypeToName(type);
  }

  getDefaultAccountGroupPrefix({ metadata }: AccountWalletObject): string {
    return `${keyringTypeToName(metadata.keyring?.type ?? '')} account`;
  }
}
