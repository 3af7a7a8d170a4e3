/*
 * Shows the full list of announcements on its own screen, whether or not they have been seen.
 * `useVornAnnouncements` supplies the data and the query state, and the body settles on one of
 * four displays: the items, a text for an empty list, an error with a retry button, or a skeleton
 * while nothing has arrived yet.
 */
import { Screen, Skeleton, TabEmptyState, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import { Announcement } from './Announcement';
import { VornAnnouncementsSelectorsIDs as IDs } from './testIds';
import { useVornAnnouncements } from './useVornAnnouncements';

/** All announcements of the programme. */
export function VornAnnouncementsView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  // `announcements` is undefined until the first success. Loaded data wins over `isError`, so a
  // failed refetch leaves the list on screen.
  const { announcements, isError, isFetching, refetch } = useVornAnnouncements();
  return (
    <Screen onBack={goBack} testID={IDs.SCREEN}>
      <PageTitle title={strings('vorn_announcements.title')} />
      <View style={tw('gap-10 pt-4')}>
        {announcements?.map((announcement) => (
          <Announcement key={announcement.version} announcement={announcement} />
        ))}
        {announcements?.length === 0 ? (
          <Text color={TextColor.TextAlternative}>{strings('vorn_announcements.none')}</Text>
        ) : null}
        {announcements ? null : isError ? (
          <TabEmptyState
            twClassName="self-center py-12"
            description={strings('vorn.load_failed')}
            actionButtonText={strings('vorn.try_again')}
            actionButtonProps={{ isLoading: isFetching }}
            onAction={() => refetch()}
          />
        ) : (
          <Skeleton height={120} />
        )}
      </View>
    </Screen>
  );
}
