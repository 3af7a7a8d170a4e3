import { Button, ButtonVariant, maskOf, SensitiveTextLength, useTailwind } from '@nembra/design-system';
import type { ProcessedNotification } from '@nembra/notification-services-controller';
import { memo, useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { shortenAddress, useAddressNames } from '~/components/UI/Activity';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { createMenuItem } from '../kinds/NotificationComponentState';
import type { Wording } from '../kinds/types';
import { NotificationMenuViewSelectorsIDs } from '../testIds';
import { useIsTokenUnverified } from '../useIsTokenUnverified';
import { useNotificationOnClick } from './hooks';
import { NotificationMenuItem } from './NotificationMenuItem';
import { useCollectorName } from './useCollectorName';

type RowProps = { notification: ProcessedNotification; navigation: Pick<NavigationReference, 'navigate'> };

export const keyExtractor = ({ id }: ProcessedNotification): string => id;

export const NotificationListRow = memo(function NotificationListRow({ notification, navigation }: RowProps) {
  const tw = useTailwind();
  const wording = useWording(useCollectorName(notification));
  const item = useMemo(() => createMenuItem(notification, wording), [notification, wording]);
  const { onNotificationPress } = useNotificationOnClick({ navigation });
  const isDoubtful = useIsTokenUnverified(notification, item?.image.token);
  if (!item) return null;

  const { title, description, image, badgeIcon, createdAt, cta } = item;
  const { isRead, id } = notification;
  const start = isDoubtful ? `${strings('token.unverified')} · ${description.unpriced}` : description.start;
  const open = () => onNotificationPress(notification, cta?.link);
  return (
    <View>
      <NotificationMenuItem.Root
        handleOnPress={open}
        isRead={isRead}
        testID={NotificationMenuViewSelectorsIDs.ITEM(id)}
      >
        <NotificationMenuItem.Icon image={image} badgeIcon={isDoubtful ? 'Question' : badgeIcon} />
        <NotificationMenuItem.Content title={title} description={{ start }} createdAt={createdAt} isRead={isRead} />
      </NotificationMenuItem.Root>
      {cta ? (
        <Button variant={ButtonVariant.Secondary} size="md" onPress={open} style={tw('mb-4 ml-20 mr-6 self-start')}>
          {cta.content}
        </Button>
      ) : null}
    </View>
  );
});

function useWording(collectorName: string | undefined): Wording {
  const getName = useAddressNames();
  const isHidden = useSelector(selectPrivacyMode);
  return useMemo(
    () => ({
      nameOf: (address, chainId) => getName(address, chainId) ?? collectorName ?? shortenAddress(address),
      write: (amount) => (isHidden ? maskOf(SensitiveTextLength.Short) : amount),
    }),
    [getName, collectorName, isHidden],
  );
}
