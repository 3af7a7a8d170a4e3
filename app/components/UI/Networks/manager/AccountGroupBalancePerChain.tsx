/*
 * Shows the selected account group's balance on one chain in the user's currency, hidden in
 * privacy mode.
 */
import { SensitiveText, TextColor, TextVariant } from '@nembra/design-system';
import type { CaipChainId } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectBalanceBySelectedAccountGroup } from '~/selectors/assets/balances';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { useFormatters } from '~/util/intl';

export function AccountGroupBalancePerChain({ caipChainId }: { caipChainId: CaipChainId }) {
  const { formatCurrency } = useFormatters();
  // The factory builds a new selector per call, so it is memoized by chain to keep the selector's
  // identity between renders. Without a balance, 0 in USD is shown.
  const balance = useSelector(useMemo(() => selectBalanceBySelectedAccountGroup([caipChainId]), [caipChainId]));
  return (
    <SensitiveText
      variant={TextVariant.BodySm}
      color={TextColor.TextAlternative}
      isHidden={useSelector(selectPrivacyMode)}
    >
      {formatCurrency(balance?.totalBalanceInUserCurrency ?? 0, balance?.userCurrency || 'USD')}
    </SensitiveText>
  );
}
