import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

/** Below the grid. A piece can be called "+3,000 USDC", and its picture can show a coin. */
export function NftNote() {
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
      {strings('nft_details.anybody')}
    </Text>
  );
}
