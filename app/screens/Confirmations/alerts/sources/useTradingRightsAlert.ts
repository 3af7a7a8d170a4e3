import { areAddressesEqual, cleanLabel } from '@nembra/primitives';
import type { TypedData } from '@nembra/signature-controller';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import { getTypedData } from '../../typedData/permits';
import { type Alert, AlertKeys, Severity } from '../types';

/**
 * Warns of signatures that give away trading rights. The perps exchange accepts orders as unreadable hashes, and lets
 * its user approve a key that trades alone; either can lose everything held there. A signed withdrawal can be submitted
 * by anybody who has it. Marketplaces accept one hash for a whole list of orders.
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
      // The exchange has these values as plain texts, so no row names the address or converts the amount.
      alertDetails: [destination, amount].flatMap((text) => (typeof text === 'string' ? cleanLabel(text) : [])),
    },
  ];
}

const EXCHANGE = 'HyperliquidTransaction:';
/** These change account settings or move money within the account. The first allows a small fee on each trade. */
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
