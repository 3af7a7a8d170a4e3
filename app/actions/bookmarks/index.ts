import type { Bookmark } from '~/reducers/bookmarks/types';

export const addBookmark = (bookmark: Bookmark) => ({ type: 'ADD_BOOKMARK', bookmark }) as const;
/** Removes all bookmarks of a URL. */
export const removeBookmark = (bookmark: Pick<Bookmark, 'url'>) => ({ type: 'REMOVE_BOOKMARK', bookmark }) as const;
