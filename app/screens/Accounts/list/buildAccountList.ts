import { type AccountGroupObject, type AccountWalletObject, AccountWalletType } from '@nembra/account-tree-controller';
import { type InternalAccount, isValidHexAddress } from '@nembra/primitives';
import { toSearchText } from '~/util/toSearchText';

export type AccountSelectorListItem =
  /** `walletName` is unique within the list, because it is the row's key. */
  | { type: 'header'; data: { title: string; walletName: string; walletId?: string } }
  | { type: 'cell'; data: AccountGroupObject }
  | { type: 'external'; data: { address: string; isValid: boolean } }
  | { type: 'footer'; data: { walletId: string; walletName: string } };

export type AccountListRequest = {
  wallets: readonly AccountWalletObject[];
  accountsById: Readonly<Record<string, InternalAccount>>;
  /** Part of a name or an address. Empty lists everything. */
  query?: string;
  /** The heading of the hidden groups, which come after all wallets. */
  hiddenTitle: string;
  /** Also offers an address outside the wallet when the user types it in full. */
  allowsExternalAddress?: boolean;
};

/** The rows of the list: each wallet with its groups, pinned ones first, and all hidden groups at the end. */
export function buildAccountList({
  wallets,
  accountsById,
  query = '',
  hiddenTitle,
  allowsExternalAddress = false,
}: AccountListRequest): AccountSelectorListItem[] {
  const wanted = toSearchText(query.trim());
  const matches = ({ metadata, accounts }: AccountGroupObject) =>
    toSearchText(metadata.name).includes(wanted) ||
    accounts.some((accountId) => accountsById[accountId]?.address.toLowerCase().includes(wanted));

  const items: AccountSelectorListItem[] = [];
  const hidden: AccountSelectorListItem[] = [];
  for (const { id: walletId, type, metadata, groups } of wallets) {
    const found = Object.values(groups).filter(matches);
    const shown = found.filter((group) => !group.metadata.hidden);
    const ordered = [...shown.filter(isPinned), ...shown.filter((group) => !isPinned(group))];
    hidden.push(...found.filter((group) => group.metadata.hidden).map(toCell));

    const canGrow = type === AccountWalletType.Entropy && wanted === '';
    if (ordered.length === 0 && !canGrow) continue;
    const walletName = getUniqueName({ id: walletId, metadata }, wallets);
    items.push({ type: 'header', data: { title: metadata.name, walletName, walletId } }, ...ordered.map(toCell));
    if (canGrow) items.push({ type: 'footer', data: { walletId, walletName } });
  }
  if (hidden.length > 0) {
    // Cannot equal the unique name of a wallet, because no wallet id ends like this.
    items.push({ type: 'header', data: { title: hiddenTitle, walletName: 'hidden/' } }, ...hidden);
  }
  if (items.length === 0 && allowsExternalAddress && isValidHexAddress(query.trim())) {
    const address = query.trim();
    const isValid = isValidHexAddress(address, { mixedCaseUseChecksum: true });
    items.push({ type: 'external', data: { address, isValid } });
  }
  return items;
}

export function keyExtractor(item: AccountSelectorListItem, index: number): string {
  switch (item.type) {
    case 'header':
    case 'footer':
      return `${item.type}-${item.data.walletName}`;
    case 'cell':
      return `account-${item.data.id}`;
    case 'external':
      return `external-${item.data.address}`;
    default:
      return `item-${index}`;
  }
}

function isPinned({ metadata }: AccountGroupObject): boolean {
  return metadata.pinned;
}

function toCell(data: AccountGroupObject): AccountSelectorListItem {
  return { type: 'cell', data };
}

// Two wallets may have the same name. Rows with equal keys would be lost or drawn twice.
function getUniqueName(
  { id, metadata: { name } }: Pick<AccountWalletObject, 'id' | 'metadata'>,
  wallets: readonly AccountWalletObject[],
): string {
  return wallets.some((other) => other.id !== id && other.metadata.name === name) ? `${name}/${id}` : name;
}
