import { Tag } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectLastUsedPaymentMethod } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { isMatchingPayToken } from '~/util/pay';

/** The token with which the user last paid for a transaction of this type. */
export function useLastUsedPaymentMethod() {
  const { id, type } = useTransactionMetadataRequest() ?? {};
  const lastUsedToken = useSelector((state: RootState) => selectLastUsedPaymentMethod(state, type, id));
  const isLastUsed = (address: string, chainId: string) => isMatchingPayToken(lastUsedToken, { address, chainId });
  return {
    lastUsedToken,
    isLastUsed,
    renderLastUsedTag: (address: string, chainId: string, { testID }: { testID?: string } = {}) =>
      isLastUsed(address, chainId) ? <LastUsedTag testID={testID} /> : null,
  };
}

export function LastUsedTag({ testID = 'last-used-tag' }: { testID?: string }) {
  return (
    <Tag severity="info" testID={testID} twClassName="shrink-0 self-center">
      {strings('confirm.pay_with_bottom_sheet.last_used')}
    </Tag>
  );
}
