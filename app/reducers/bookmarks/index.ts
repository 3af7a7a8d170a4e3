import type { UnknownAction } from '@reduxjs/toolkit';
import type { forgetBrowser } from '~/actions/browser';
import type { CreatedActions } from '~/reducers/createSliceReducer';
import type { BookmarksState } from './types';

export type * from './types';

type Action = CreatedActions<typeof import('~/actions/bookmarks')> | ReturnType<typeof forgetBrowser>;

const NONE: BookmarksState = [];

export function bookmarksReducer(state: BookmarksState = NONE, unknown: UnknownAction): BookmarksState {
  const action = unknown as Action;
  if (action.type === 'ADD_BOOKMARK') return [...state, action.bookmark];
  if (action.type === 'REMOVE_BOOKMARK') return state.filter(({ url }) => url !== action.bookmark.url);
  return action.type === 'FORGET_BROWSER' ? NONE : state;
}
