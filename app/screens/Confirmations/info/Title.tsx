import { Icon, Tag, Text, TextColor, TextVariant, useTailwind, useTextScale } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { describeOrigin } from '../names/describeOrigin';
import { getTrustSignalIcon } from '../names/trustSignals';
import { useOriginTrustSignals } from '../names/useOriginTrustSignals';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { useTransactionBatchesMetadata, useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { ConfirmationSelectorsIDs } from '../testIds';
import { useTitle } from './useTitle';

/** A longer host would break in the middle of a word at the large size. */
const LONGEST_LARGE_ORIGIN = 16;

/** Who asks for what. A transfer has its amount in this place. */
export function Title() {
  const tw = useTailwind();
  const { origin } = useConfirmationRequest();
  const name = describeOrigin(origin);
  const icon = getTrustSignalIcon(useOriginTrustSignals(origin).state);
  const { subTitle } = useTitle();
  const isLong = name.length * useTextScale() > LONGEST_LARGE_ORIGIN;
  if (!subTitle) return null;
  return (
    <View style={tw('gap-1 pb-6')} testID={ConfirmationSelectorsIDs.TITLE}>
      <View style={tw('flex-row items-center gap-2')}>
        <Text variant={isLong ? TextVariant.HeadingLg : TextVariant.DisplayMd} twClassName="shrink">
          {name}
        </Text>
        {icon ? <Icon {...icon} testID="trust-signal-icon" /> : null}
      </View>
      <Text color={TextColor.TextAlternative}>{subTitle}</Text>
      <BatchedTransactionTag />
    </View>
  );
}

function BatchedTransactionTag() {
  const nested = useTransactionMetadataRequest()?.nestedTransactions;
  const count = (useTransactionBatchesMetadata()?.transactions ?? nested)?.length ?? 0;
  return count > 1 ? (
    <Tag twClassName="mt-2 self-start">{strings('confirm.batched_transactions', { count })}</Tag>
  ) : null;
}
