import { Tag } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { TokenAvatar } from '~/components/UI/Tokens';
import { locale, strings } from '~/locales/i18n';
import { selectIsTokenUnverified } from '~/selectors/assets/vouchedAssets';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import type { PayToken } from '~/selectors/payTokens';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { formatUsd } from '~/util/amounts';
import { isMatchingPayToken } from '~/util/pay';
import { useTransactionPayFiatPayment, useTransactionPayOverride, useTransactionPayToken } from '../state/payData';
import { PayWithSheetTestIds } from '../testIds';
import type { PaymentMethodRowProps } from './PaymentMethodRow';
import { usePayWithSheet } from './PayWithSheetContext';
import { useLastUsedPaymentMethod } from './useLastUsedPaymentMethod';

export function usePayTokenRows(): (token: PayToken) => PaymentMethodRowProps {
  const { handlePayTokenSelection } = usePayWithSheet();
  const { payToken } = useTransactionPayToken();
  const paysWithMoney = useTransactionPayFiatPayment()?.selectedPaymentMethodId !== undefined;
  const isOfAnother = useTransactionPayOverride() !== undefined;
  const { renderLastUsedTag } = useLastUsedPaymentMethod();
  const describe = useTokenRows();

  return (token) => {
    const row = describe(token);
    return {
      ...row,
      tag: renderLastUsedTag(token.address, token.chainId) ?? row.tag,
      isSelected: !paysWithMoney && !isOfAnother && isMatchingPayToken(payToken, token),
      onPress: () => handlePayTokenSelection(token),
    };
  };
}

/** Describes tokens with their networks and balances. */
export function useTokenRows(): (token: PayToken) => Omit<PaymentMethodRowProps, 'onPress'> {
  const networks = useSelector(selectEvmNetworkConfigurationsByChainId);
  const isPrivate = useSelector(selectPrivacyMode);

  return (token) => {
    const { address, balance, balanceUsd, chainId, image, name, symbol } = token;
    const isHeld = Number(balance) > 0 && !isPrivate;
    const held = isHeld ? `${formatTokenQuantity(balance, locale)} ${symbol}` : undefined;
    const worth = isHeld && balanceUsd !== undefined ? formatUsd(balanceUsd) : undefined;
    const network = networks[chainId]?.name ?? chainId;
    return {
      id: `${chainId}-${address.toLowerCase()}`,
      avatar: <TokenAvatar address={address} chainId={chainId} name={name} image={image} />,
      title: name || symbol,
      tag: <UnverifiedTag token={token} />,
      description: held ? network : `${symbol} · ${network}`,
      value: held,
      subvalue: worth,
      testID: PayWithSheetTestIds.token(chainId, address),
    };
  };
}

/** Marks an unverified token, because anybody can send tokens with the name of a known coin. */
function UnverifiedTag({ token }: { token: PayToken }) {
  const isUnverified = useSelector((state: RootState) => selectIsTokenUnverified(state, token));
  return isUnverified ? (
    <Tag severity="warning" twClassName="self-center">
      {strings('token.unverified')}
    </Tag>
  ) : null;
}
