import { Tag, Text, TextColor, TextVariant, useTailwind, useTextScale } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { isDappOrigin } from '~/util/origins';
import { ApprovalOriginHeader } from '../approvals/ApprovalOriginHeader';
import { useApproveTransactionData } from '../approvals/useApproveTransactionData';
import { describeOrigin } from '../names/describeOrigin';
import { OriginTrustIcon } from '../names/OriginTrustIcon';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { useTransactionBatchesMetadata, useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { ConfirmationSelectorsIDs } from '../testIds';
import { getBeneficiary, getSignedDeal } from '../typedData/signedDeals';
import { useTitle } from './useTitle';

/** A longer host name would break in the middle of a word at the large size. */
const LONGEST_LARGE_ORIGIN = 16;
const LONGEST_MIDDLE_ORIGIN = 24;

/** Who asks, and for what. For a transfer, the amount takes this place. */
export function Title() {
  const tw = useTailwind();
  const { origin } = useConfirmationRequest();
  const name = describeOrigin(origin);
  const { subTitle } = useTitle();
  const variant = findVariant(name.length * useTextScale());
  const approval = useApproveTransactionData();
  const signature = useSignatureRequest();
  const isPayment = getBeneficiary(signature) !== undefined && !getSignedDeal(signature)?.isOrder;
  // Vornel itself never takes the tokens that it asks about. The rows below tell who may.
  if (!subTitle || (approval?.isAlone && !isDappOrigin(origin))) return null;
  // For an approval or a payment by signature, the amount is the main figure.
  if (approval?.isAlone || isPayment) {
    return (
      <View testID={ConfirmationSelectorsIDs.TITLE}>
        <ApprovalOriginHeader subTitle={subTitle} />
      </View>
    );
  }
  return (
    <View style={tw('gap-1 pb-6')} testID={ConfirmationSelectorsIDs.TITLE}>
      <View style={tw('flex-row items-center gap-2')}>
        <Text variant={variant} twClassName="shrink">
          {name}
        </Text>
        <OriginTrustIcon />
      </View>
      <Text color={TextColor.TextAlternative}>{subTitle}</Text>
      <BatchedTransactionTag />
    </View>
  );
}

function findVariant(length: number): TextVariant {
  if (length <= LONGEST_LARGE_ORIGIN) return TextVariant.DisplayMd;
  return length <= LONGEST_MIDDLE_ORIGIN ? TextVariant.HeadingLg : TextVariant.HeadingSm;
}

function BatchedTransactionTag() {
  const nested = useTransactionMetadataRequest()?.nestedTransactions;
  const count = (useTransactionBatchesMetadata()?.transactions ?? nested)?.length ?? 0;
  return count > 1 ? (
    <Tag twClassName="mt-2 self-start">{strings('confirm.batched_transactions', { count })}</Tag>
  ) : null;
}
