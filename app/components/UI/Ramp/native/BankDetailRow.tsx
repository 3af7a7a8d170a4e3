import { Content, CopyButton, FontWeight, TextColor, TextVariant } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';

export const BANK_DETAIL_ROW_TEST_IDS = { COPY_BUTTON: 'copy-button' } as const;

const QUIET = { variant: TextVariant.BodySm, fontWeight: FontWeight.Regular, color: TextColor.TextAlternative };
/** Never cut, since people also type the value by hand. */
const WHOLE = {
  variant: TextVariant.BodyMd,
  fontWeight: FontWeight.Medium,
  color: TextColor.TextDefault,
  numberOfLines: undefined,
};

/** The value has the row's whole width: beside its label, an account number would not fit a small phone. */
export const BankDetailRow = ({ label, value }: { label: string; value: string }) => (
  <Content
    title={label}
    titleProps={QUIET}
    description={value}
    descriptionProps={WHOLE}
    endAccessory={
      <CopyButton
        testID={BANK_DETAIL_ROW_TEST_IDS.COPY_BUTTON}
        accessibilityLabel={strings('deposit.bank_details.copy', { label })}
        copyText={value}
        onCopy={ClipboardHelper.setString}
      />
    }
    style={{ minHeight: 0 }}
  />
);
