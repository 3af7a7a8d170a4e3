import { FontWeight, Tag, TextVariant } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

/** Shown instead of a fee that the user did not pay. */
export function PaidByNembra() {
  return (
    <Tag
      severity="success"
      testID="paid-by-nembra"
      twClassName="self-center"
      textProps={{ variant: TextVariant.BodySm, fontWeight: FontWeight.Regular }}
    >
      {strings('transactions.paid_by_nembra')}
    </Tag>
  );
}
