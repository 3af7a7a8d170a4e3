import { areAddressesEqual, cleanLabel } from '@nembra/primitives';
import type { TypedData } from '@nembra/signature-controller';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import { getTypedData } from '../../typedData/permits';
import { type Alert, AlertKeys, Severity } from '../types';

/**
 * The exchange of the wallet's perps takes any order as a hash, which nobody can read, and lets its user name a key that
 * trades alone. Either is enough to lose all that lies there, and so is a payment out of it, which whoever has the signature
 * carries out. Marketplaces take a hash for a whole list of orders.
 */
export function useTradingRightsAlert(): Alert[] {
  const data = getTypedData(useSignatureRequest());
  const ownAccounts = useSelector(selectInternalAccounts);
  const key = data && findRight(data);
  if (!data || !key) return [];
  const { amount, destination } = data.message;
  const isForOwner = ownAccounts.some(({ address }) => areAddressesEqual(address, String(destination)));
  if (key === AlertKeys.ExchangePayment && isForOwner) return [];
  return [
    {
      key,
      severity: key === AlertKeys.TradingKey ? Severity.Warning : Severity.Danger,
      title: strings(`alert_system.${key}.title`),
      message: strings(`alert_system.${key}.message`),
      // The exchange has them as texts, so no row names or converts them.
      alertDetails: [destination, amount].flatMap((text) => (typeof text === 'string' ? cleanLabel(text) : [])),
    },
  ];
}

const EXCHANGE = 'HyperliquidTransaction:';
/** They change how the account works or move money within it. The first lets somebody take a small share of each trade. */
const HARMLESS = [
  ...['ApproveBuilderFee', 'UsdClassTransfer', 'CDeposit', 'CWithdraw', 'TokenDelegate'],
  ...['UserDexAbstraction', 'UserSetAbstraction', 'UserPortfolioMargin'],
].map((name) => EXCHANGE + name);

function findRight({ domain, primaryType, types }: TypedData) {
  if (primaryType === 'Agent' && domain.name === 'Exchange') return AlertKeys.HiddenOrder;
  if (primaryType === `${EXCHANGE}ApproveAgent`) return AlertKeys.TradingKey;
  if (primaryType.startsWith(EXCHANGE)) return HARMLESS.includes(primaryType) ? undefined : AlertKeys.ExchangePayment;
  const [field, ...others] = types[primaryType] ?? [];
  return field?.type === 'bytes32' && others.length === 0 ? AlertKeys.UnseenOrder : undefined;
}
