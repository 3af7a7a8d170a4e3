import type { TypedData } from '@nembra/signature-controller';
import { strings } from '~/locales/i18n';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import { getTypedData } from '../../typedData/permits';
import { type Alert, AlertKeys, Severity } from '../types';

/**
 * The exchange of the wallet's perps takes any order as a hash, which nobody can read, and lets its user name a key that
 * trades alone. Either is enough to lose all that lies there. Marketplaces take a hash for a whole list of orders.
 */
export function useTradingRightsAlert(): Alert[] {
  const data = getTypedData(useSignatureRequest());
  const key = data && findRight(data);
  if (!key) return [];
  return [
    {
      key,
      severity: key === AlertKeys.TradingKey ? Severity.Warning : Severity.Danger,
      title: strings(`alert_system.${key}.title`),
      message: strings(`alert_system.${key}.message`),
    },
  ];
}

function findRight({ domain, primaryType, types }: TypedData) {
  if (primaryType === 'Agent' && domain.name === 'Exchange') return AlertKeys.HiddenOrder;
  if (primaryType === 'HyperliquidTransaction:ApproveAgent') return AlertKeys.TradingKey;
  const [field, ...others] = types[primaryType] ?? [];
  return field?.type === 'bytes32' && others.length === 0 ? AlertKeys.UnseenOrder : undefined;
}
