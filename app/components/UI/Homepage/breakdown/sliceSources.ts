/*
 * Registers the tokens slice in the home's table, with its hook and its screen.
 */
import { RouteNames } from '~/navigation/routes';
import { openTable } from '~/util/tables';
import { useTokensSlice } from './useTokensSlice';

export const sliceSources = openTable('home', 'slices', {
  tokens: () => ({ useSlice: useTokensSlice, open: (navigate) => navigate(RouteNames.WALLET.TOKENS_FULL_VIEW) }),
});
