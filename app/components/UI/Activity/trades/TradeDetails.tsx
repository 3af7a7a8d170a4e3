import type { ActivityItem, ActivityKind } from '@nembra/activity-formatting';
import { Button, KeyValueRow } from '@nembra/design-system';
import { getChainIdOfAsset } from '@nembra/primitives';
import { strings, type TextKey } from '~/locales/i18n';
import { ActivityDetailsStandardTemplate } from '../details/ActivityDetailsStandardTemplate';
import { ActivityDetailsTransactionId } from '../details/cells';
import { ActivityDetailsAmountHeader } from '../details/heroes';
import { ActivityDetailsSelectorsIDs } from '../testIds';
import { BridgeExplorersButton } from './BridgeExplorersButton';
import { BridgeNetworkValue } from './BridgeNetworkValue';
import { TradeOutcome } from './TradeOutcome';
import { useBridgeAgain } from './useBridgeAgain';
import { useTrades } from './useTrades';

/** The details of a swap, a bridge, a wrapped coin or a batch sale, with its progress on every chain involved. */
export function TradeDetails({ item }: { item: ActivityItem }) {
  const [trade] = useTrades(item);
  const { sourceToken, destinationToken } = item.data;
  const again = useBridgeAgain(item, trade);
  const destinationHash = item.type === 'bridge' ? trade?.status.destChain?.txHash : undefined;

  return (
    <ActivityDetailsStandardTemplate
      item={item}
      header={<ActivityDetailsAmountHeader item={item} />}
      outcome={<TradeOutcome item={item} trade={trade} />}
      token={sourceToken}
      // A network fee deducted from the received token is already included in the price.
      showTotal={!item.data.fees?.some(({ type, assetId }) => type === 'gasToken' && assetId !== sourceToken?.assetId)}
      networkValue={
        <BridgeNetworkValue
          sourceChainId={item.chainId}
          destinationChainId={destinationToken?.assetId && getChainIdOfAsset(destinationToken.assetId)}
        />
      }
      hashRows={
        destinationHash ? (
          <KeyValueRow
            keyLabel={strings('bridge_transaction_details.destination_transaction_id')}
            value={<ActivityDetailsTransactionId hash={destinationHash} />}
          />
        ) : null
      }
      explorerButton={
        item.type === 'bridge' && trade?.status.srcChain.txHash ? (
          <BridgeExplorersButton trade={trade} isQuiet={item.status === 'pending'} />
        ) : undefined
      }
      actions={
        again ? (
          <Button size="lg" isFullWidth onPress={again} testID={ActivityDetailsSelectorsIDs.DO_IT_AGAIN_BUTTON}>
            {strings(getSwapAgainLabel(item.type))}
          </Button>
        ) : null
      }
    />
  );
}

function getSwapAgainLabel(kind: ActivityKind): TextKey {
  if (kind === 'wrap') return 'activity_details.wrap_again';
  return kind === 'unwrap' ? 'activity_details.unwrap_again' : 'activity_details.swap_again';
}
