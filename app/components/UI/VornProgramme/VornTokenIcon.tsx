import { type AvatarBaseSize, AvatarToken } from '@nembra/design-system';
import { vornTokenLogos } from '~/images/vorn';

/** A token that the programme trades in. */
export function VornTokenIcon({ symbol, size = 'md' }: { symbol: string; size?: AvatarBaseSize }) {
  const uri = vornTokenLogos[symbol];
  return <AvatarToken name={symbol} src={uri ? { uri } : undefined} size={size} />;
}
