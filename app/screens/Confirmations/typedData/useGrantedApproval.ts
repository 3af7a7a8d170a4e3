import { ZERO_ADDRESS } from '@nembra/primitives';
import { ApproveMethod } from '@nembra/transaction-controller';
import { AssetType } from '~/constants/tokens';
import { strings } from '~/locales/i18n';
import { type ApproveData, describeApproval } from '../approvals/useApproveTransactionData';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { useTokenAsset } from '../tokens/useTokenAsset';
import { getPermit, type Permit, type PermitGrant } from './permits';

/** Converts a permit's grant into the form of a transaction's approval. */
export function useGrantedApproval(
  grant: PermitGrant | undefined,
  spender: Permit['spender'] = ZERO_ADDRESS,
): ApproveData | undefined {
  const found = useTokenAsset(grant?.tokenAddress);
  if (!grant) return undefined;
  const { approveMethod = ApproveMethod.APPROVE, isCollectible, tokenAddress, value } = grant;
  const asset = isCollectible ? { ...found, type: AssetType.ERC721, decimals: undefined } : found;
  const approval = { approveMethod, spender, tokenAddress, value: value ?? 0n, isAlone: true };
  const described = describeApproval(approval, asset);
  // An amount that cannot be read must not look like zero.
  const unreadable = value === undefined && {
    isRevoke: false,
    isUnlimited: false,
    amountText: strings('confirm.unreadable_amount'),
    asset: { ...asset, decimals: undefined },
  };
  // Unlike a transaction's approval, a permit itself says whether its zero is an amount.
  const isRevoke = isCollectible ? described.isRevoke : value === 0n;
  return { ...approval, ...described, isRevoke, ...unreadable, isLoading: asset.isPending };
}

/** The approval in the waiting signature request, if it is a permit for one token. */
export function usePermitApproval(): ApproveData | undefined {
  const permit = getPermit(useSignatureRequest());
  const isForOne = permit?.grants.length === 1;
  return useGrantedApproval(isForOne ? permit.grants[0] : undefined, permit?.spender);
}
