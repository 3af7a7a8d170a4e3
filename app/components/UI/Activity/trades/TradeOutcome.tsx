import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import { type BridgeHistoryItem, MAX_ATTEMPTS } from '@nembra/bridge-status-controller';
import { Box, Icon, IconColor, StationRuler, Text, TextColor, TextVariant } from '@nembra/design-system';
import { formatChainIdToCaip } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import { SECOND } from '~/constants/time';
import { strings } from '~/locales/i18n';
import { ActivityDetailsOutcome } from '../details/ActivityDetailsOutcome';
import { useActivityNetworkName } from '../details/cells';
import { formatWait } from '../formatDates';
import { ActivityDetailsSelectorsIDs } from '../testIds';

/** The progress of a trade, if its transaction alone does not show it. */
export function TradeOutcome({ item, trade }: { item: ActivityItem; trade: BridgeHistoryItem | undefined }) {
  const isBridge = item.type === 'bridge';
  const isMined = getLocalGroup(item)?.primaryTransaction.status === TransactionStatus.confirmed;
  if (trade && isBridge && item.status === 'pending') return <OnItsWay trade={trade} isMined={isMined} />;
  if (trade && isBridge && item.status === 'failed' && isMined) {
    const hasComeBack = trade.status.refund !== undefined;
    return (
      <Failure
        texts={hasComeBack ? 'activity_details.outcomes.pay_refunded' : 'bridge_transaction_details.undelivered'}
      />
    );
  }
  if (trade?.intentOrder && item.status === 'failed') return <Failure texts="bridge_transaction_details.unfilled" />;
  return <ActivityDetailsOutcome item={item} />;
}

function OnItsWay({ trade, isMined }: { trade: BridgeHistoryItem; isMined: boolean }) {
  const { attempts, estimatedProcessingTimeInSeconds: seconds, quote } = trade;
  const from = useActivityNetworkName(formatChainIdToCaip(quote.srcChainId));
  const to = useActivityNetworkName(formatChainIdToCaip(quote.destChainId));
  const isUnheard = (attempts?.counter ?? 0) >= MAX_ATTEMPTS;
  return (
    <Box twClassName="gap-3 py-3" testID={ActivityDetailsSelectorsIDs.OUTCOME}>
      <StationRuler
        accessibilityLabel={strings('bridge_transaction_details.progress')}
        stations={[strings('bridge_transaction_details.sent'), from, to]}
        position={isMined ? 1.5 : 0.5}
      />
      <Text color={TextColor.TextAlternative}>
        {isUnheard
          ? strings('bridge_transaction_details.unheard')
          : strings(`bridge_transaction_details.${isMined ? 'on_its_way' : 'leaving'}`, { from, to })}
        {seconds && !isUnheard
          ? ` ${strings('bridge_transaction_details.usual_time', { time: formatWait(seconds * SECOND) })}`
          : null}
      </Text>
    </Box>
  );
}

type FailureTexts =
  | 'activity_details.outcomes.pay_refunded'
  | 'bridge_transaction_details.undelivered'
  | 'bridge_transaction_details.unfilled';

function Failure({ texts }: { texts: FailureTexts }) {
  return (
    <Box twClassName="gap-2 py-3" testID={ActivityDetailsSelectorsIDs.OUTCOME}>
      <Box twClassName="flex-row items-center gap-2">
        <Icon name="CircleX" color={IconColor.ErrorDefault} />
        <Text variant={TextVariant.HeadingSm} twClassName="shrink">
          {strings(`${texts}.title`)}
        </Text>
      </Box>
      <Text color={TextColor.TextAlternative}>{strings(`${texts}.text`)}</Text>
    </Box>
  );
}
