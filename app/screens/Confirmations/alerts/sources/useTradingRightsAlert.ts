import { cleanLabel } from '@nembra/primitives';
import type { TypedData } from '@nembra/signature-controller';
import { strings } from '~/locales/i18n';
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
  const key = data && findRight(data);
  if (!data || !key) return [];
  const { amount, destination } = data.message;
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
/** It lets somebody take a small share of each trade, and moves nothing. */
const FEE_OF_BUILDER = `${EXCHANGE}ApproveBuilderFee`;

function findRight({ domain, primaryType, types }: TypedData) {
  if (primaryType === 'Agent' && domain.name === 'Exchange') return AlertKeys.HiddenOrder;
  if (primaryType === `${EXCHANGE}ApproveAgent`) return AlertKeys.TradingKey;
  if (primaryType.startsWith(EXCHANGE) && primaryType !== FEE_OF_BUILDER) return AlertKeys.ExchangePayment;
  const [field, ...others] = types[primaryType] ?? [];
  return field?.type === 'bytes32' && others.length === 0 ? AlertKeys.UnseenOrder : undefined;
}
