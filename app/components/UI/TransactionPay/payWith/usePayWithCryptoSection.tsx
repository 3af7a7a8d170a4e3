import { AvatarIcon } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { isMatchingPayToken } from '~/util/pay';
import { useTransactionPayToken } from '../state/payData';
import { useTransactionPayWithdraw } from '../state/payState';
import { PayWithSheetTestIds } from '../testIds';
import { usePayTokens } from '../tokens/usePayTokens';
import { usePayWithSheet } from './PayWithSheetContext';
import type { PayWithSectionConfig } from './types';
import { usePayTokenRows } from './usePayTokenRows';

const TOKENS_AT_ONCE = 3;

/** The most valuable tokens, including the selected one, and a link to all others. */
export function usePayWithCryptoSection(): PayWithSectionConfig | null {
  const tokens = usePayTokens();
  const { payToken } = useTransactionPayToken();
  const { isWithdraw } = useTransactionPayWithdraw();
  const { showTokens } = usePayWithSheet();
  const toRow = usePayTokenRows();
  if (tokens.length === 0) return null;

  const chosen = tokens.find((token) => isMatchingPayToken(payToken, token));
  const first = tokens.slice(0, TOKENS_AT_ONCE);
  const shown = chosen && !first.includes(chosen) ? [chosen, ...first.slice(0, -1)] : first;
  const others = {
    id: 'other-tokens',
    avatar: <AvatarIcon iconName="Search" size="lg" />,
    title: strings('pay.other_tokens'),
    onPress: showTokens,
    testID: PayWithSheetTestIds.OTHER_TOKENS,
  };
  return {
    id: 'crypto',
    // For a withdrawal this is the only section, so it needs no title.
    title: isWithdraw ? undefined : strings('pay.crypto'),
    rows: [...shown.map(toRow), ...(tokens.length > shown.length ? [others] : [])],
  };
}
