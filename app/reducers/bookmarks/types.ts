export type Bookmark = { name: string; url: string };

/** In the order in which they were added. */
export type BookmarksState = Bookmark[];
