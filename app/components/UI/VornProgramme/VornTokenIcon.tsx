import { type AvatarBaseSize, AvatarToken } from '@nembra/design-system';
import { vornPaymentLogos } from '~/images/vorn';

/** Icon of a token that the programme uses. */
export function VornTokenIcon({ symbol, size = 'md' }: { symbol: string; size?: AvatarBaseSize }) {
  const uri = vornPaymentLogos.get(symbol);
  return <AvatarToken name={symbol} src={uri ? { uri } : undefined} size={size} />;
}
