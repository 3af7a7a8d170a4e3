import { useDispatch } from 'react-redux';
import type { AppDispatch } from '~/store/types';

/** The store's dispatch, which takes functions of `(dispatch, getState)` too. */
export const useThunkDispatch = () => useDispatch<AppDispatch>();
