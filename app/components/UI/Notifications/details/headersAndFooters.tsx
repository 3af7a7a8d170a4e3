import { Button, ButtonSize, ButtonVariant, useTailwind } from '@nembra/design-system';
import type { ProcessedNotification } from '@nembra/notification-services-controller';
import { useState } from 'react';
import { Image, View } from 'react-native';
import { useSelector } from 'react-redux';
import { ActivityDetailsBlockExplorerButton } from '~/components/UI/Activity';
import { NftMediaView } from '~/components/UI/NftMedia';
import { ModalFooterType, ModalHeaderType } from '~/constants/notifications';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectNft } from '~/selectors/nftController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { findBlockExplorerUrlForChain } from '~/util/networks';
import { notificationAnalyticsProperties, trackNotificationEvent } from '../analytics';
import type { ModalFooterRecord, ModalHeaderRecord, NftPicture } from '../kinds/types';
import { canOpenNotificationLink, openNotificationLink } from '../links';

export function ModalHeader({ modalHeader }: { modalHeader: ModalHeaderRecord }) {
  switch (modalHeader.type) {
    case ModalHeaderType.ANNOUNCEMENT_IMAGE:
      return <AnnouncementImageHeader imageUrl={modalHeader.imageUrl} />;
    case ModalHeaderType.NFT_IMAGE:
      return <NftImageHeader nft={modalHeader.nft} />;
    default:
      return null;
  }
}

export function AnnouncementImageHeader({ imageUrl }: { imageUrl: string }) {
  const tw = useTailwind();
  const [hasFailed, setFailed] = useState(false);
  // The image's server learns who opens the notification.
  const mayFetch = useSelector(selectBasicFunctionalityEnabled);
  if (hasFailed || !mayFetch) return null;
  return (
    <View style={tw('mb-4 overflow-hidden rounded-xl bg-muted')}>
      <Image
        source={{ uri: imageUrl }}
        style={{ width: '100%', aspectRatio: 16 / 9 }}
        resizeMode="cover"
        onError={() => setFailed(true)}
        aria-hidden
      />
    </View>
  );
}

/** Hidden when the NFT is considered spam or has left the wallet. */
function NftImageHeader({ nft }: { nft: NftPicture }) {
  const tw = useTailwind();
  const listed = useSelector((state: RootState) => selectNft(state, nft, nft.owner));
  return listed ? (
    <View style={tw('pb-4')}>
      <NftMediaView collectible={listed} big />
    </View>
  ) : null;
}

type FooterProps = { modalFooter: ModalFooterRecord; notification: ProcessedNotification };

export function ModalFooter({ modalFooter, notification }: FooterProps) {
  switch (modalFooter.type) {
    case ModalFooterType.BLOCK_EXPLORER:
      return <BlockExplorerFooter {...modalFooter} notification={notification} />;
    case ModalFooterType.ANNOUNCEMENT_CTA:
      return <AnnouncementCtaFooter {...modalFooter} notification={notification} />;
    default:
      return null;
  }
}

type Own<Type extends ModalFooterRecord['type']> = Extract<ModalFooterRecord, { type: Type }> & {
  notification: ProcessedNotification;
};

/** Opens the wallet's own explorer for the chain, or the record's URL for a network that the wallet does not have. */
function BlockExplorerFooter({ chainId, txHash, url, notification }: Own<typeof ModalFooterType.BLOCK_EXPLORER>) {
  const isKnown = useSelector((state: RootState) =>
    Boolean(findBlockExplorerUrlForChain(chainId, selectEvmNetworkConfigurationsByChainId(state))),
  );
  const count = () => trackClick(notification, 'block_explorer');
  if (isKnown) {
    return (
      <ActivityDetailsBlockExplorerButton
        chainId={chainId}
        hash={txHash}
        location="notification_details"
        onOpen={count}
      />
    );
  }
  const page = url && `${url.replace(/\/+$/, '')}/tx/${txHash}`;
  if (!page || !canOpenNotificationLink(page)) return null;
  return (
    <LinkButton
      label={strings('activity_details.view_on_block_explorer')}
      onPress={() => {
        count();
        openNotificationLink(page);
      }}
    />
  );
}

/** Prefers a link into the app to an external page. */
function AnnouncementCtaFooter({
  mobileLink,
  externalLink,
  notification,
}: Own<typeof ModalFooterType.ANNOUNCEMENT_CTA>) {
  const action = [mobileLink, externalLink].find((link) => link && canOpenNotificationLink(link.url));
  if (!action) return null;
  return (
    <LinkButton
      label={action.text || strings('notifications.modal.view_page')}
      onPress={() => {
        trackClick(notification, 'cta_button');
        openNotificationLink(action.url);
      }}
    />
  );
}

const trackClick = (notification: ProcessedNotification, clicked_item: string) =>
  trackNotificationEvent(KestlyticsEvents.NOTIFICATION_DETAIL_CLICKED, {
    ...notificationAnalyticsProperties(notification),
    clicked_item,
  });

function LinkButton({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Button variant={ButtonVariant.Secondary} size={ButtonSize.Lg} isFullWidth endIconName="Export" onPress={onPress}>
      {label}
    </Button>
  );
}
