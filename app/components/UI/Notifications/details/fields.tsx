import {
  BannerAlert,
  Figure,
  FontWeight,
  KeyValueRow,
  maskOf,
  SensitiveTextLength,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import {
  isOnChainNotification,
  type ProcessedNotification,
  TRIGGER_TYPES,
} from '@nembra/notification-services-controller';
import { toFormattedAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import {
  ActivityDetailsAccountValue,
  ActivityDetailsNetworkValue,
  ActivityDetailsTransactionId,
  useActivityNetworkName,
} from '~/components/UI/Activity';
import { MoxelHeading, MoxelUIRenderer } from '~/components/UI/Moxels';
import { shortenTokenId } from '~/components/UI/NftMedia';
import { TokenAvatar } from '~/components/UI/Tokens';
import { ModalFieldType } from '~/constants/notifications';
import { strings } from '~/locales/i18n';
import { selectMoxelInterface } from '~/selectors/moxels';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import type { ModalField as Field } from '../kinds/types';
import { useIsTokenUnverified } from '../useIsTokenUnverified';
import { AnnouncementDescription } from './AnnouncementDescription';
import { NetworkFeeField } from './NetworkFeeField';

type FieldOf<Type extends Field['type']> = Extract<Field, { type: Type }>;

/** One detail of a notification, rendered by its type. */
export function ModalField({ field, notification }: { field: Field; notification: ProcessedNotification }) {
  switch (field.type) {
    case ModalFieldType.ASSET:
      return isSoleAsset(notification) ? (
        <AssetFigure {...field} notification={notification} />
      ) : (
        <AssetRow {...field} />
      );
    case ModalFieldType.ADDRESS:
      return (
        <KeyValueRow
          keyLabel={field.label}
          value={<ActivityDetailsAccountValue address={field.address} chainId={field.chainId} />}
        />
      );
    case ModalFieldType.ANNOUNCEMENT_DESCRIPTION:
      return <AnnouncementDescription description={field.description} />;
    case ModalFieldType.TRANSACTION:
      return (
        <KeyValueRow
          keyLabel={strings('notifications.modal.transaction')}
          value={<ActivityDetailsTransactionId hash={field.txHash} />}
        />
      );
    case ModalFieldType.STAKING_PROVIDER:
      return <KeyValueRow keyLabel={strings('notifications.modal.staking_provider')} value={field.stakingProvider} />;
    case ModalFieldType.NETWORK_FEE:
      return (
        <NetworkFeeField
          getNetworkFees={field.getNetworkFees}
          notification={notification}
          symbol={isOnChainNotification(notification) ? notification.payload.network.native_symbol : ''}
        />
      );
    case ModalFieldType.NETWORK:
      return <NetworkRow {...field} />;
    case ModalFieldType.NFT_IMAGE:
      return (
        <KeyValueRow
          keyLabel={strings('notifications.modal.nft')}
          value={field.name || `#${shortenTokenId(field.tokenId)}`}
        />
      );
    case ModalFieldType.NFT_COLLECTION_IMAGE:
      return <KeyValueRow keyLabel={strings('notifications.modal.collection')} value={field.collectionName} />;
    case ModalFieldType.SWAP_RATE:
      return <KeyValueRow keyLabel={strings('notifications.modal.rate')} value={field.rate} />;
    case ModalFieldType.MOXEL_INTERFACE:
      return <MoxelField {...field} />;
    default:
      return null;
  }
}

const TRANSFERS: readonly string[] = [
  TRIGGER_TYPES.ETH_SENT,
  TRIGGER_TYPES.ETH_RECEIVED,
  TRIGGER_TYPES.ERC20_SENT,
  TRIGGER_TYPES.ERC20_RECEIVED,
];
const isSoleAsset = ({ type }: ProcessedNotification) =>
  TRANSFERS.includes(type) || type === TRIGGER_TYPES.LIDO_STAKE_READY_TO_BE_WITHDRAWN;

const ARRIVALS: readonly string[] = [TRIGGER_TYPES.ETH_RECEIVED, TRIGGER_TYPES.ERC20_RECEIVED];

type AssetProps = FieldOf<typeof ModalFieldType.ASSET>;

/** The amount of a notification. */
function AssetFigure({ amount, usd, token, notification }: AssetProps & { notification: ProcessedNotification }) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const isUnverified = useIsTokenUnverified(notification, token);
  const hasArrived = ARRIVALS.includes(notification.type) && !isUnverified;
  const end = amount.indexOf(' ');
  return (
    <View style={tw('gap-2 pb-4')}>
      <Figure
        amount={(hasArrived ? '+' : '') + amount.slice(0, end)}
        unit={amount.slice(end + 1)}
        color={hasArrived ? TextColor.SuccessDefault : undefined}
        isHidden={isHidden}
      />
      {usd && !isUnverified ? (
        <Text color={TextColor.TextAlternative}>{isHidden ? maskOf(SensitiveTextLength.Short) : usd}</Text>
      ) : null}
      {isUnverified ? (
        <BannerAlert
          severity="warning"
          title={strings('token.unverified')}
          description={strings('token.unverified_description', { address: toFormattedAddress(token.address) })}
        />
      ) : null}
    </View>
  );
}

/** Uses the wallet's own name of the network, as all other screens do, and the service's for an unknown one. */
function NetworkRow({ chainId, name }: FieldOf<typeof ModalFieldType.NETWORK>) {
  const ownName = useActivityNetworkName(chainId);
  return (
    <KeyValueRow
      keyLabel={strings('notifications.modal.network')}
      value={<ActivityDetailsNetworkValue chainId={chainId} name={ownName === chainId ? name : ownName} />}
    />
  );
}

function AssetRow({ label, amount, usd, token }: AssetProps) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const hide = (text: string) => (isHidden ? maskOf(SensitiveTextLength.Short) : text);
  return (
    <View style={tw('min-h-18 flex-row items-center gap-4 py-2')}>
      <TokenAvatar {...token} />
      <View style={tw('flex-1')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {label}
        </Text>
        <Text fontWeight={FontWeight.Medium}>{hide(amount)}</Text>
      </View>
      {usd ? <Text color={TextColor.TextAlternative}>{hide(usd)}</Text> : null}
    </View>
  );
}

/** The message and interface of a Moxel, under the Moxel's name. */
function MoxelField({ moxelId, heading, message, interfaceId }: FieldOf<typeof ModalFieldType.MOXEL_INTERFACE>) {
  const tw = useTailwind();
  const isThere = useSelector((state: RootState) => Boolean(selectMoxelInterface(state, interfaceId)));
  return (
    <View style={tw('gap-6 pb-4')}>
      <MoxelHeading moxelId={moxelId} />
      <View style={tw('gap-2')}>
        {heading ? <Text variant={TextVariant.SectionHeading}>{heading}</Text> : null}
        <Text>{message}</Text>
      </View>
      {isThere ? (
        <View style={tw('-mx-4')}>
          <MoxelUIRenderer interfaceId={interfaceId} useFooter />
        </View>
      ) : null}
    </View>
  );
}
