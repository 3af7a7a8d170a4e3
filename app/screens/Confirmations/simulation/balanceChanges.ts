import { areAddressesEqual, type Hex } from '@nembra/primitives';
import type {
  BalanceChange as SimulatedChange,
  SimulationData,
  TokenBalanceChange,
} from '@nembra/transaction-controller';
import { AssetType } from '~/constants/tokens';
import type { Transfer } from '../request/readTransfer';

export type BalanceChange = {
  asset: { type: AssetType; address?: Hex; tokenId?: bigint };
  /** In the smallest unit; negative for what is sent. */
  amount: bigint;
  /** Set for what leaves another of the user's accounts. */
  taken?: { owner: Hex; recipient: Hex };
};

const ORDER: readonly string[] = [AssetType.Native, AssetType.ERC20, AssetType.ERC721, AssetType.ERC1155];
const TYPE_BY_STANDARD = { erc20: AssetType.ERC20, erc721: AssetType.ERC721, erc1155: AssetType.ERC1155 };

type SimulatedToken = Pick<TokenBalanceChange, 'address' | 'id' | 'standard'>;

export function toBalanceChanges({
  nativeBalanceChange,
  tokenBalanceChanges,
  takenTokens = [],
}: SimulationData): BalanceChange[] {
  const changes: BalanceChange[] = [
    ...takenTokens.map(({ owner, recipient, amount, ...token }) => ({
      asset: toAsset(token),
      amount: -BigInt(amount),
      taken: { owner, recipient },
    })),
    ...tokenBalanceChanges.map((change) => ({ asset: toAsset(change), amount: toAmount(change) })),
  ];
  if (nativeBalanceChange) changes.push({ asset: { type: AssetType.Native }, amount: toAmount(nativeBalanceChange) });
  return sortBalanceChanges(changes);
}

type Ranked = { asset: { type: string } };

export function compareBalanceChanges(one: Ranked, other: Ranked): number {
  return ORDER.indexOf(one.asset.type) - ORDER.indexOf(other.asset.type);
}

export function sortBalanceChanges<Change extends Ranked>(changes: readonly Change[]): Change[] {
  return [...changes].sort(compareBalanceChanges);
}

/** Whether the simulated changes are exactly those of the transfer. A token can take more, or something else. */
export function isJustTheTransfer(changes: BalanceChange[], { tokenAddress, amount, tokenId }: Transfer): boolean {
  const [change, ...others] = changes;
  if (!change) return amount === 0n;
  const { address } = change.asset;
  const isSameAsset = tokenAddress ? areAddressesEqual(address, tokenAddress) : !address;
  return (
    others.length === 0 && !change.taken && isSameAsset && change.asset.tokenId === tokenId && change.amount === -amount
  );
}

const toAsset = ({ address, id, standard }: SimulatedToken) => ({
  type: TYPE_BY_STANDARD[standard],
  address,
  tokenId: id === undefined ? undefined : BigInt(id),
});

const toAmount = ({ difference, isDecrease }: SimulatedChange) =>
  isDecrease ? -BigInt(difference) : BigInt(difference);
