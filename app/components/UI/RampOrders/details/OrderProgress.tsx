import { Box, ButtonIcon, Icon, IconColor, StationRuler, Text, TextColor, TextVariant } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { OrderFacts } from '../orderFacts';
import { RampsOrderDetailsSelectorsIDs } from '../testIds';
import { createProcessingInfoNavDetails } from './ProcessingInfoModal';

const FAILURES = { FAILED: 'failed', CANCELLED: 'cancelled', ID_EXPIRED: 'expired' } as const;
const STATIONS = { CREATED: 0, PRECREATED: 0, COMPLETED: 2 } as const;

/** The progress of an order, or why it has ended. `hasSent`: the crypto of a sale has been sent. */
export function OrderProgress({ order, hasSent = false }: { order: OrderFacts; hasSent?: boolean }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { isSale, status, statusText, pendingText } = order;
  const direction = isSale ? 'sell' : 'buy';
  const failure = FAILURES[status as keyof typeof FAILURES];
  if (failure) {
    return (
      <Box twClassName="gap-2 py-3" testID={RampsOrderDetailsSelectorsIDs.STATUS}>
        <Box twClassName="flex-row items-center gap-2">
          <Icon name="CircleX" color={IconColor.ErrorDefault} />
          <Text variant={TextVariant.HeadingSm} twClassName="shrink">
            {strings(`ramps_order_details.${failure}.title`)}
          </Text>
        </Box>
        <Text color={TextColor.TextAlternative}>{strings(`ramps_order_details.${failure}.${direction}`)}</Text>
        {statusText ? <Text color={TextColor.TextAlternative}>{statusText}</Text> : null}
      </Box>
    );
  }
  const station = STATIONS[status as keyof typeof STATIONS] ?? 1;
  const position = station === 0 && hasSent ? 1 : station;
  const stage = (['ordered', 'processing', 'done'] as const)[position] ?? 'processing';
  return (
    <Box twClassName="gap-3 pb-3 pt-6" testID={RampsOrderDetailsSelectorsIDs.STATUS}>
      <Box twClassName="flex-row items-center gap-1">
        <Text variant={TextVariant.HeadingSm} twClassName="shrink">
          {strings(`ramps_order_details.stage.${direction}.${stage}`)}
        </Text>
        {stage === 'processing' ? (
          <ButtonIcon
            iconName="Info"
            size="sm"
            accessibilityLabel={strings('ramps_order_details.processing_info.title')}
            onPress={() => navigate(...createProcessingInfoNavDetails({ isSale, pendingText }))}
          />
        ) : null}
      </Box>
      <StationRuler
        // Some languages have a long word here, which must not break.
        endShare={0.64}
        accessibilityLabel={strings('ramps_order_details.progress')}
        stations={(['first', 'second', 'third'] as const).map((one) =>
          strings(`ramps_order_details.stations.${direction}.${one}`),
        )}
        position={position === 1 ? 1.01 : position}
        tone={position === 2 ? 'success' : 'primary'}
      />
    </Box>
  );
}
