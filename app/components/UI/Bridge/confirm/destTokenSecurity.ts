import { SecurityDataType } from '@nembra/bridge-controller';
import { createSelector } from 'reselect';
import { selectControllerFields, selectDestToken } from '~/selectors/bridge';
import type { RootState } from '~/store/types';

export type TokenFeatureRow = { featureId?: string; type?: string; description?: string };
export type DestTokenSecurity = { type: SecurityDataType | undefined; features: TokenFeatureRow[] };

/** The most serious first. */
const BY_GRAVITY = [SecurityDataType.Malicious, SecurityDataType.Spam, SecurityDataType.Warning];

/**
 * The security result for the token to buy. Quotes include one, but a token from a balance or a link may not have any.
 */
export const selectDestTokenSecurity: (state: RootState) => DestTokenSecurity = createSelector(
  [selectDestToken, (state: RootState) => selectControllerFields(state).tokenWarnings],
  (destToken, tokenWarnings) => {
    const { type, metadata } = destToken?.securityData ?? {};
    const known = metadata?.features ?? [];
    const told = tokenWarnings
      .filter(({ feature_id }) => !known.some(({ featureId }) => featureId === feature_id))
      .map(({ feature_id, type, description }) => ({ featureId: feature_id, type, description }));
    const gravest = BY_GRAVITY.find((grave) => type === grave || told.some((feature) => feature.type === grave));
    return { type: gravest ?? type, features: [...known, ...told] };
  },
);
