import { type ActivityItem, getLocalGroup, isUnacknowledged } from '@nembra/activity-formatting';
import { Box, Icon, IconColor, ProgressRuler, Text, TextColor, TextVariant } from '@nembra/design-system';
import { MINUTE, SECOND } from '~/constants/time';
import { strings } from '~/locales/i18n';
import { getUnusedPurchase } from '~/util/pay';
import { formatTime, formatWait } from '../formatDates';
import { usePendingActions } from '../replace/usePendingActions';
import { useNow } from '../source/useNow';
import { ActivityDetailsSelectorsIDs } from '../testIds';
import { getOutcome } from './getOutcome';

const RULER_MINUTES = 10;
const QUIET = { variant: TextVariant.BodySm, color: TextColor.TextAlternative };

/** How long an item has been pending, or why it failed. */
export function ActivityDetailsOutcome({ item }: { item: ActivityItem }) {
  if (item.status === 'pending') return <Waiting item={item} />;
  const outcome = getOutcome(item);
  if (!outcome) return null;
  const isFailed = item.status === 'failed';
  const bought = getUnusedPurchase(getLocalGroup(item)?.primaryTransaction.error);
  return (
    <Box twClassName="gap-2 py-3" testID={ActivityDetailsSelectorsIDs.OUTCOME}>
      <Box twClassName="flex-row items-center gap-2">
        <Icon
          name={isFailed ? 'CircleX' : 'Info'}
          color={isFailed ? IconColor.ErrorDefault : IconColor.IconAlternative}
        />
        <Text variant={TextVariant.HeadingSm} twClassName="shrink">
          {strings(`activity_details.outcomes.${outcome}.title`, { bought })}
        </Text>
      </Box>
      <Text color={TextColor.TextAlternative}>{strings(`activity_details.outcomes.${outcome}.text`, { bought })}</Text>
    </Box>
  );
}

function Waiting({ item }: { item: ActivityItem }) {
  const waitedMs = useNow(SECOND) - item.timestamp;
  const title = strings('activity_details.waiting_for', { time: formatWait(waitedMs) });
  const actions = usePendingActions(item);
  const advice = getAdvice(item, actions);
  if (actions.sign) {
    return (
      <Box twClassName="gap-2 py-3" testID={ActivityDetailsSelectorsIDs.OUTCOME}>
        <Text variant={TextVariant.HeadingSm}>{strings('activity_details.unsigned.title')}</Text>
        <Text color={TextColor.TextAlternative}>{strings('activity_details.unsigned.text')}</Text>
      </Box>
    );
  }
  return (
    <Box twClassName="gap-3 py-3" testID={ActivityDetailsSelectorsIDs.OUTCOME}>
      <Text variant={TextVariant.HeadingSm}>{title}</Text>
      <Box gap={2}>
        <ProgressRuler
          progress={Math.min(1, waitedMs / (RULER_MINUTES * MINUTE))}
          fields={RULER_MINUTES}
          ticksPerField={6}
          isDecoration
        />
        <Box twClassName="flex-row justify-between">
          <Text {...QUIET}>{strings('activity_details.sent_at', { time: formatTime(item.timestamp) })}</Text>
          <Text {...QUIET}>{formatWait(RULER_MINUTES * MINUTE)}</Text>
        </Box>
      </Box>
      {advice ? <Text color={TextColor.TextAlternative}>{strings(`activity_details.advice.${advice}`)}</Text> : null}
    </Box>
  );
}

function getAdvice(item: ActivityItem, { speedUp, closeGap, isQueued }: ReturnType<typeof usePendingActions>) {
  if (closeGap) return 'gap';
  if (isUnacknowledged(item)) return 'unanswered';
  const group = getLocalGroup(item);
  if (group?.hasCancelled) return 'canceling';
  const { nembraPay, relay } = group?.primaryTransaction ?? {};
  if (relay?.by === 'pay' && nembraPay?.claim === 'returning') return 'returning';
  if (relay?.by === 'pay') return relay.isHandedOver ? 'carried' : undefined;
  return isQueued ? 'queued' : speedUp && 'choices';
}
