import { useDispatch } from 'react-redux';
import type { AppDispatch } from '~/store/types';

/** The store's `dispatch`, typed to also accept thunks. */
export const useThunkDispatch = () => useDispatch<AppDispatch>();
