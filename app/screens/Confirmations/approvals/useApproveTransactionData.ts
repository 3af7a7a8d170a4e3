import { areAddressesEqual, ZERO_ADDRESS } from '@nembra/primitives';
import { type Approval, ApproveMethod, type NestedTransaction, readApproval } from '@nembra/transaction-controller';
import { TOKEN_VALUE_UNLIMITED_THRESHOLD } from '~/constants/confirmations';
import { AssetType, ERC20_DEFAULT_DECIMALS } from '~/constants/tokens';
import { strings } from '~/locales/i18n';
import { calcTokenAmount } from '~/util/transactions';
import { describeAmount } from '../amounts/describeAmount';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { type TokenAsset, useTokenAsset } from '../tokens/useTokenAsset';

export type ApproveData = Approval & {
  asset: TokenAsset;
  tokenStandard?: AssetType;
  isRevoke: boolean;
  /** Whether the approval has practically no limit. */
  isUnlimited: boolean;
  /** What may be taken: "100 LUSD", "All your LUSD", "Cats #7". */
  amountText: string;
  isLoading: boolean;
};

/** The approval in the given call, or else in the current transaction. */
export function useApproveTransactionData(call?: NestedTransaction): ApproveData | undefined {
  const transaction = useTransactionMetadataRequest();
  const approval = readApproval(call ?? transaction?.txParams);
  const asset = useTokenAsset(approval?.tokenAddress);
  if (!approval) return undefined;
  const described = describeApproval(approval, asset);
  // Above the other parts of a call, a revocation's "nothing" would read as if nothing could be lost.
  const takesBack = described.isRevoke || approval.approveMethod === ApproveMethod.DECREASE_ALLOWANCE;
  return takesBack && !approval.isAlone ? undefined : { ...approval, ...described, isLoading: asset.isPending };
}

export function describeApproval(
  { approveMethod, isOfLender, spender, value }: Pick<Approval, 'approveMethod' | 'isOfLender' | 'spender' | 'value'>,
  asset: TokenAsset,
) {
  if (approveMethod === ApproveMethod.SET_APPROVAL_FOR_ALL) {
    const amountText = strings('confirm.approval.all', { name: asset.name ?? asset.displayName });
    const ofCollection = asset.type === AssetType.ERC1155 ? asset.type : AssetType.ERC721;
    const tokenStandard = isOfLender ? AssetType.ERC20 : ofCollection;
    return { asset, tokenStandard, isRevoke: value === 0n, isUnlimited: value !== 0n, amountText };
  }
  if (asset.type === AssetType.ERC721) {
    const isRevoke = areAddressesEqual(spender, ZERO_ADDRESS);
    return {
      asset,
      tokenStandard: asset.type,
      isRevoke,
      isUnlimited: false,
      amountText: describeAmount(asset, 1n, value).text,
    };
  }
  // Without the token's decimals there is no figure, but an extremely large limit still gets its warning.
  const isUnlimited =
    approveMethod !== ApproveMethod.DECREASE_ALLOWANCE &&
    calcTokenAmount(value, asset.decimals ?? ERC20_DEFAULT_DECIMALS).gte(TOKEN_VALUE_UNLIMITED_THRESHOLD);
  const setsAmount = approveMethod === ApproveMethod.APPROVE || approveMethod === ApproveMethod.PERMIT2_APPROVE;
  return {
    asset,
    tokenStandard: asset.type,
    // Without decimals, zero may be the id of a collectible: old contracts do not say what they are.
    isRevoke: setsAmount && value === 0n && asset.type === AssetType.ERC20 && asset.decimals !== undefined,
    isUnlimited,
    amountText: isUnlimited
      ? strings('confirm.approval.all', { name: asset.displayName })
      : describeAmount(asset, value).text,
  };
}
