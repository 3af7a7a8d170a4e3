/*
 * Renders a single announcement as date, heading, body and, if it carries a link, a button. A
 * press hands the whole announcement to `useVornAnnouncementAction`, which copies or opens the
 * link and deals with the outcome itself.
 */
import { Button, ButtonVariant, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { VornAnnouncement } from '@nembra/vorn-protocol';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatVornDisplayDate } from '~/util/vorn/display-time';
import { useVornAnnouncementAction } from './useVornAnnouncementAction';

/** One announcement. The text comes from the back end, so it is rendered as plain text. */
export function Announcement({ announcement }: { announcement: VornAnnouncement }) {
  const tw = useTailwind();
  // The promise can go unawaited: a failed action ends as a toast and false, not as a rejection.
  const act = useVornAnnouncementAction();
  const { title, body, publishedAt, actionType, actionLabel, actionUrl } = announcement;
  // Chooses only the fallback label; a label from the announcement wins.
  const isCopied = actionType === 'COPY_URL';
  return (
    <View style={tw('gap-2')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {formatVornDisplayDate(publishedAt)}
      </Text>
      <Text variant={TextVariant.SectionHeading} accessibilityRole="header">
        {title}
      </Text>
      <Text>{body}</Text>
      {actionUrl ? (
        <Button variant={ButtonVariant.Secondary} onPress={() => act(announcement)} twClassName="mt-2 self-start">
          {actionLabel ?? strings(isCopied ? 'vorn_announcements.copy' : 'vorn_announcements.open')}
        </Button>
      ) : null}
    </View>
  );
}
