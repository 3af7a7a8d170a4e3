import { strings } from '~/locales/i18n';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import { getTypedData } from '../../typedData/permits';
import { type Alert, AlertKeys, Severity } from '../types';

/**
 * The exchange of the wallet's perps takes any order as a hash, which nobody can read, and lets its user name a key that
 * trades alone. Either is enough to lose all that lies there.
 */
export function useTradingRightsAlert(): Alert[] {
  const { domain, primaryType } = getTypedData(useSignatureRequest()) ?? {};
  if (primaryType === 'Agent' && domain?.name === 'Exchange') {
    return [
      {
        key: AlertKeys.HiddenOrder,
        severity: Severity.Danger,
        title: strings('alert_system.hidden_order.title'),
        message: strings('alert_system.hidden_order.message'),
      },
    ];
  }
  if (primaryType !== 'HyperliquidTransaction:ApproveAgent') return [];
  return [
    {
      key: AlertKeys.TradingKey,
      severity: Severity.Warning,
      title: strings('alert_system.trading_key.title'),
      message: strings('alert_system.trading_key.message'),
    },
  ];
}
