import { useNavigation } from '@react-navigation/native';
import { useDispatch, useSelector } from 'react-redux';
import { addBookmark, removeBookmark } from '~/actions/bookmarks';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectBookmarks } from '~/selectors/browser';
import { useAnalytics } from '~/util/analytics';

/** Adds a page to the favorites after asking for its name, or removes it. */
export function useAddBookmark() {
  const navigation = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const bookmarks = useSelector(selectBookmarks);
  const { trackEvent, createEventBuilder } = useAnalytics();

  function ask({ url, title }: { url: string; title: string }): void {
    navigation.navigate('AddBookmarkView', {
      screen: 'AddBookmark',
      params: {
        title,
        url,
        onAddBookmark: (bookmark: { name: string; url: string }) => dispatch(addBookmark(bookmark)),
      },
    });
    const added = createEventBuilder(KestlyticsEvents.BROWSER_ADD_FAVORITES);
    trackEvent(added.addProperties({ dapp_name: title }).build());
    const named = createEventBuilder(KestlyticsEvents.DAPP_ADD_TO_FAVORITE);
    trackEvent(named.addProperties({ action: 'Dapp View', name: 'Add to Favorites' }).build());
  }

  const isBookmarked = (url: string | undefined) => bookmarks.some((bookmark) => bookmark.url === url);
  return {
    isBookmarked,
    toggle: (page: { url: string; title: string }) =>
      isBookmarked(page.url) ? dispatch(removeBookmark(page)) : ask(page),
  };
}
