/*
 * Works out the title of the request, and mostly a sentence with it, by going from the most
 * specific case to the most general. A known theft comes first, then the transaction's own view,
 * approvals, the kinds of signature, and account changes. The first match returns, so the order of
 * the tests is part of the result.
 */
import { strings } from '~/locales/i18n';
import { readAccountTypeChange } from '../accountType/readAccountTypeChange';
import { useIsKnownTheft } from '../alerts/security/useSecurityAlertResponse';
import { useTokenAmount } from '../amounts/TransferProvider';
import { getApproveTitle } from '../approvals/getApproveTitle';
import { useApproveTransactionData } from '../approvals/useApproveTransactionData';
import { useConfirmationContext } from '../ConfirmationContext';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { isSIWESignatureRequest } from '../signatures/isSIWESignatureRequest';
import type { ConfirmationTitle } from '../tables';
import { getDelegatedPermission } from '../typedData/delegatedPermissions';
import { getPermit, type Permit } from '../typedData/permits';
import { getSignedDeal } from '../typedData/signedDeals';

/** The title of the bar, and the sentence that follows the requester's name. */
export function useTitle(): ConfirmationTitle {
  const { view } = useConfirmationContext();
  const transaction = useTransactionMetadataRequest();
  const signature = useSignatureRequest();
  const transfer = useTokenAmount();
  const approval = useApproveTransactionData();
  // Comes before everything else, so that no ordinary title hides a theft. It has no subtitle,
  // which makes the Title component render nothing. As a hook, this call must also stay above the
  // first return.
  if (useIsKnownTheft()) return { title: strings(transfer ? 'confirm.title.theft_address' : 'confirm.title.theft') };
  // A view may decline by returning nothing, for instance when a declared transfer turns out to be
  // another call. The tests below then decide.
  const ofView = transaction && view?.getTitle?.(transaction);
  if (ofView) return ofView;
  if (approval?.isAlone) return getApproveTitle(approval);
  const permit = getPermit(signature);
  if (permit) return getPermitTitle(permit);
  const delegated = getDelegatedPermission(signature);
  // A revocation is not worded as granting a permit. It passes on to the tests below.
  if (delegated && delegated.permission.type !== 'token-approval-revocation') return getTitleAndSubTitle('permit');
  const deal = getSignedDeal(signature);
  if (deal) return getTitleAndSubTitle(deal.isOrder ? 'signed_order' : 'signed_transfer');
  // Takes any signature that is left, so the narrower tests on signatures have to stay above it.
  if (signature) return getTitleAndSubTitle(isSIWESignatureRequest(signature) ? 'signature_siwe' : 'signature');
  const change = readAccountTypeChange(transaction);
  if (change?.isAlone) return getTitleAndSubTitle(change.isDowngrade ? 'switch_to_standard' : 'switch_to_smart');
  // A transaction without a recipient creates a contract. When there is no single transaction, as
  // for a batch sent one by one, the general wording applies.
  return getTitleAndSubTitle(transaction && !transaction.txParams.to ? 'contract_deployment' : 'contract_interaction');
}

function getPermitTitle({ grants, hasOtherCalls }: Permit) {
  // Only a value of zero for every token counts as revoking: grants of 0n and 5n give "permit". A
  // collectible rules it out whatever its value, and so do other calls.
  const isRevoke = !hasOtherCalls && grants.every(({ value, isCollectible }) => value === 0n && !isCollectible);
  const isOfCollectibles = grants.every(({ isCollectible }) => isCollectible);
  // Collectibles get their own wording only when all grants are for them; one token among them
  // leads back to "permit".
  return getTitleAndSubTitle(isRevoke ? 'permit_revoke' : isOfCollectibles ? 'permit_NFTs' : 'permit');
}

/**
 * Each kind is the last part of two text keys, so a new one needs a text under both: "permit"
 * reads "confirm.title.permit" and "confirm.sub_title.permit".
 */
type Kind =
  | 'permit'
  | 'permit_NFTs'
  | 'permit_revoke'
  | 'signature'
  | 'signature_siwe'
  | 'signed_order'
  | 'signed_transfer'
  | 'switch_to_standard'
  | 'switch_to_smart'
  | 'contract_deployment'
  | 'contract_interaction';

function getTitleAndSubTitle(kind: Kind) {
  return { title: strings(`confirm.title.${kind}`), subTitle: strings(`confirm.sub_title.${kind}`) };
}
