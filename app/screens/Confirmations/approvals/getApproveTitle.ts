/*
 * Picks the title and subtitle of an approval from its method, whether it revokes, and the kind of
 * token.
 */
import { ApproveMethod } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';
import { isCollectible } from '../tokens/useTokenAsset';
import type { ApproveData } from './useApproveTransactionData';

/**
 * Without any data, the plain permit texts are the result.
 */
export function getApproveTitle({ approveMethod, isRevoke, tokenStandard }: Partial<ApproveData> = {}): {
  title: string;
  subTitle: string;
} {
  // Comes first so that a decrease keeps its own subtitle, whatever the token's standard or
  // `isRevoke` say.
  if (approveMethod === ApproveMethod.DECREASE_ALLOWANCE) {
    return { title: strings('confirm.title.permit'), subTitle: strings('confirm.sub_title.decrease_allowance') };
  }
  const isNft = isCollectible({ type: tokenStandard });
  // The wording of a revocation depends on the kind of token, so it is used only once the standard
  // is known.
  if (isRevoke && tokenStandard) {
    const subTitle = strings(isNft ? 'confirm.sub_title.permit_revoke_NFTs' : 'confirm.sub_title.permit_revoke');
    return { title: strings('confirm.title.permit_revoke'), subTitle };
  }
  return isNft
    ? { title: strings('confirm.title.permit_NFTs'), subTitle: strings('confirm.sub_title.permit_NFTs') }
    : { title: strings('confirm.title.permit'), subTitle: strings('confirm.sub_title.permit') };
}
